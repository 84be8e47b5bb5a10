#pragma once

#include "core/containers/TaggedTable.h"
#include "core/threads/YEvent.h"
#include "gfx/YVector2DT.h"
#include "values/YContentData.h"
#include "values/YValueStorage.h"

// Describes a button that a window or a panel shows in its caption. The style makes the real one from it.
class YCaptionButton : public YEventTarget {
public:
    // One that is clicked.
    YCaptionButton(const YString& name, YContentRef content)
        : name(name)
        , content(std::move(content))
    {
    }

    // One that is switched on and off; mostly the state is a variable of the object that is being edited.
    YCaptionButton(const YString& name, YContentRef content, const YValueStorage<bool>& state)
        : name(name)
        , content(std::move(content))
        , state(state)
        , switchable(true)
    {
    }

    YString name;
    YString help;
    YContentRef content;
    YContentRef switchedContent; // when there is one, it is shown while the button is on
    YValueStorage<bool> state;
    YSize minClientSize;

    bool visible = true;
    bool enabled = true;
    bool switchable = false;
    bool maySwitchOff = true;
    bool separatorBefore = false;

    TaggedTable8 attachments;
    YEvent<YOnItemParams<YCaptionButton*>> OnClick;
};
