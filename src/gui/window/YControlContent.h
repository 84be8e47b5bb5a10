#pragma once

#include "core/threads/YSynchronizer.h"
#include "gui/window/YControl.h"

// A control that shows one content, and is as large as that needs.
class YControlContent : public YControl {
public:
    YControlContent(YControl* parent, const YString& name, YContentRef shown = {}); // none: an empty one

    // Neither lays out anew: a content of another size needs Invalidate.
    void SetContent(YContentRef shown);
    void ReplaceContent(YContentRef shown); // without repainting

    virtual YContentRef GetContent() const;
    virtual YContentRef& GetContentRef() { return content; } // to write through; repaints nothing

    // With the background of a button, or with none. Repaints nothing.
    void SetStyleElementKind(bool isButton);

    void LoadFromXml(const YXMLItem& item) override;
    YSize GetMinimalContentSize() override;
    int32_t ComputePlasticSize(YAxis given, int32_t extent) override;
    void DrawBackground(YDrawer& drawer) override;
    void Paint(YDrawer& drawer) override;

protected:
    // Adapts a content that was just set, as a button centres it.
    virtual void PrepareContent(YContentRef&) { }

    YContentRef content; // always one
    mutable YLock contentLock; // taken inside the window's lock
};
