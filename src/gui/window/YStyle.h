#pragma once

#include "core/threads/YEvent.h"
#include "gui/window/ControlTypes.h"
#include "values/StyleIdentifiers.h"

#include <memory>

class YAlphaMask;
class YBitmap;
class YCaptionButton;
class YControl;
class YCursor;
class YDrawer;
class YFont;
class YRenderer;
class YStream;
class YWindows;
class YXMLItem;
struct YSystemEvent;

struct YStyleDescription {
    int32_t majorVersion = 0;
    int32_t minorVersion = 0;
    YString name;
    YString description;
    YString author;
};

// How far a control's border reaches from its edge: to the inner rectangle, or on to the client rectangle.
enum class YBorderKind : bool { Frame, Content };

// How a row of a list, a menu or a tree, a tab or an item of a menu bar is shown.
struct YItemLook {
    bool enabled = true;
    bool selected = false;
    bool current = false; // the keys act on it
};

// Decides how every control looks and how large it is. Controls keep nothing of it: they ask whenever they
// measure or paint. Points and rectangles count in the control's own coordinates.
class YStyle : public YEventTarget {
public:
    YStyle();
    ~YStyle() override;

    // ---- Definition and configuration

    virtual YStyleDescription GetDescription() const = 0;
    virtual void LoadDefinition(YStream& stream) = 0;
    virtual void StoreDefinition(YStream& stream) = 0;
    virtual YString GetStylesFolder() const;

    // What the user chose. It shows once LoadFromXml has filled the tables anew.
    virtual void LoadConfiguration(YXMLItem&) { }
    virtual void StoreConfiguration(YXMLItem&) { }
    virtual void LoadFromXml(YWindows* served) { windows = served; }

    // Runs modally over its owner. True when the configuration was changed.
    virtual bool ShowConfigurationWindow(YControl*) { return false; }

    // ---- Standard resources

    virtual YBitmap& GetStdIcon(YStdIcon icon) = 0;
    virtual YBitmap& GetStdBitmap(YStdBitmap bitmap) = 0;
    virtual YFont& GetStdFont(YStdFont font) = 0;
    virtual YCursor& GetStdCursor(YStdCursor cursor) = 0;

    // For a control in a visual state; without a control, as it is defined.
    virtual YColor GetColor(YStdColor color, const YControl* control, YVisualState state) const = 0;
    virtual int32_t GetStdMetric(YStdMetric metric) const = 0;
    virtual uint8_t GetContentRendering(const YControl&) const { return 255; } // the alpha of text shadows

    // The zoom.
    virtual int32_t ScaleX(int32_t length) const { return length; }
    virtual int32_t ScaleY(int32_t length) const { return length; }

    // ---- Borders, captions and sizes

    // A caption takes the place of the top border.
    virtual void AddCaptionOffset(const YControl& control, YRect& rectangle) const = 0;

    // The frame on both sides.
    virtual int32_t AddBorderSize(const YControl& control, YAxis axis, int32_t length) const = 0;
    virtual int32_t SubtractBorderSize(const YControl& control, YAxis axis, int32_t length) const = 0;

    virtual void ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const = 0;
    virtual YSize ClientToWindowSize(const YControl& control, YSize clientSize, YBorderKind border) const = 0;
    virtual bool IsPointInside(const YControl& control, YPoint point) const = 0;
    virtual bool IsInCaption(const YControl& control, YPoint point) const = 0;

    virtual YSize GetMinimalControlSize(const YControl& control) const = 0; // without the frame
    virtual YSize GetDefaultControlSize(const YControl& control) const = 0;
    virtual YSize GetCaptionSize(const YControl& control) const = 0; // what is left of it when collapsed

    // The control that the style made for such a record, or null.
    virtual YControl* GetSpecialCaptionButtons(YCaptionButton& button) = 0;

    // ---- The life of a control

    virtual void PrepareControl(YControl& control) = 0; // whenever it was placed anew
    virtual void ReleaseControl(YControl& control) = 0; // undoes that

    // Sees each event before the control does. True consumes it.
    virtual bool PreviewInput(YControl& control, const YSystemEvent& event) = 0;

    // A mask that is filled becomes the shape of the window.
    virtual void GetWindowShape(YControl&, YAlphaMask&) { }

    // ---- Painting

    YRenderer& GetRenderer() { return *renderer; }
    virtual void DrawControlBackground(YControl& control, YDrawer& drawer) = 0;

    // How far the content of a button gives way while it is pressed.
    virtual YPoint GetPressedOffset(const YControl& control) const = 0;

    // ---- The parts of widgets. They are drawn in the drawer's visual state.

    virtual double GetTrackerFraction(const YControl& tracker, int32_t x) const = 0; // may leave 0 to 1
    virtual YRect GetTrackerValueButtonRect(const YControl& tracker) const = 0; // empty without one
    virtual void HandleScrollBarMouse(YControl& scrollBar, const YSystemEvent& event) = 0;
    virtual YStdCursor GetScrollBarCursor(const YControl& scrollBar, YPoint point) const = 0;

    virtual void DrawItemCheckBox(YDrawer& drawer, YCheckBoxState state, const YRect& rectangle) = 0;
    virtual void DrawItemBackground(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YItemLook look) = 0;

    // The bars of its plus or minus meet at `crossing`.
    virtual void DrawTreeExpander(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YPoint crossing, bool expanded) = 0;
    virtual void DrawTreeLine(YControl& control, YDrawer& drawer, YPoint from, YPoint to) = 0;
    virtual void DrawTabSetItem(
        YControl& control, YDrawer& drawer, const YRect& rectangle, bool selected) = 0;
    virtual void DrawMenuBarItem(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YItemLook look) = 0;

    // A vertical bar stands between columns.
    virtual void DrawSplitter(
        YControl& control, YDrawer& drawer, const YRect& rectangle, YAxis bar, bool pressed) = 0;

    YString stylesFolder; // in place of the standard one, unless it is empty

protected:
    YWindows* windows = nullptr; // that it serves

private:
    std::unique_ptr<YRenderer> renderer;
};
