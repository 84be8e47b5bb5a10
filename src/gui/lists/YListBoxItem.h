#pragma once

#include "core/containers/AttachmentSlot.h"
#include "values/YContentData.h"

class YXMLItem;

// What every row of a list or a menu has. Who changes a row directly has the list repaint or actualise.
class YListBoxItemBaseWithFeatures : public YObject {
public:
    virtual YContentRef GetContent() const = 0;

    // By which a stored state finds the row again. Nothing is stored of a row without one.
    virtual YString GetText() const { return {}; }

    // A row that shows somebody's switch overrides all three, the last with nothing: else loading a window's
    // state would turn the switch off.
    virtual YCheckBoxState GetCheck() const { return check; }
    virtual void SetCheck(YCheckBoxState state) { check = state; }
    virtual void ClearCheckForLoading() { SetCheck(YCheckBoxState::Off); }

    bool enabled = true;
    bool selected = false; // in a list with `multiSelect`
    bool hasCheckBox = true; // in a list with `itemChecks`

private:
    YCheckBoxState check = YCheckBoxState::Off;
};

// A row with any content.
class YListBoxItem : public YListBoxItemBaseWithFeatures {
public:
    explicit YListBoxItem(YContentRef content, AttachmentSlot userData = {});
    explicit YListBoxItem(const YXMLItem& description);

    YContentRef GetContent() const override { return content; }
    YString GetText() const override { return content->GetText(); }

    YContentRef content; // always one
    AttachmentSlot userData;
};

// A row of plain text.
class YStringListBoxItem : public YListBoxItemBaseWithFeatures {
public:
    explicit YStringListBoxItem(const YString& text, AttachmentSlot userData = {});

    YContentRef GetContent() const override { return YContentData::CreateWithText(text); }
    YString GetText() const override { return text; }

    YString text;
    AttachmentSlot userData;
};
