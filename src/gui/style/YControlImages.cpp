/*
 * Turns a style definition into the pictures, colours and metrics that controls are painted with,
 * and finds them again by control type. Load makes one ControlImagesLoader, whose methods look up
 * an element under the definition's root and read its image sets through one shared
 * YImageSetLoader. Zoom and main colours go into the result while loading, so a change of either
 * needs a new Load. The lookups at the end return pointers into the YControlImages object itself,
 * which therefore has to outlive them.
 */
#include "gui/style/YControlImages.h"

#include "core/YException.h"
#include "gui/style/YImageSetLoader.h"
#include "gui/style/ZoomedPictures.h"
#include "io/module/YResourceArchive.h"

namespace {

constexpr double kDefaultBaseAngle = 0.785398;

// Reads the element of each kind of control.
class ControlImagesLoader {
public:
    // Keeps references to the definition and its index, so the loader must not outlive the
    // archive. In Load it is a local that dies first.
    ControlImagesLoader(YResourceArchive& definition, const YMainColors& mainColors, YZoom zoom)
        : definition(definition)
        , root(definition.GetIndex())
        , sets(definition, mainColors, zoom)
        , zoom(zoom)
    {
    }

    // The named element has to exist. Sets that may be absent are looked up with FindSubItem
    // instead, as the rotary loader does.
    YImageSet LoadSet(const YXMLItem& kind, const char* name) const
    {
        return sets.LoadImageSet(kind.GetRequiredSubItem(name));
    }

    // One element serves twice here: its children are the states of the strip's image set, and its
    // attributes are the metrics of the caption.
    YCaptionImages LoadCaptionImages(const YXMLItem& element) const
    {
        YCaptionImages caption;
        // Assigns just the YImageSet part; the caption's own fields follow one by one.
        static_cast<YImageSet&>(caption) = sets.LoadImageSet(element);
        caption.textColor = ReadColor(element, "captiontextcolor", {255, 255, 255, 255});
        caption.textOp = ParseColorOp(element.GetAttribute("captiontextop"));
        caption.font = ParseStdFont(element.GetAttribute("captionfont"));
        // The height is kept unzoomed because it is also the default for the strip's height, which
        // is zoomed separately. With a captionheight of 20, no captionimageheight and a vertical
        // zoom of 1.5, both become 30; a default taken from caption.height would be zoomed twice,
        // to 45.
        const int32_t height = ReadRequiredInteger(element, "captionheight");
        caption.height = Zoomed(height, zoom.y);
        // Taken as written: of the caption's metrics, only the two heights are zoomed here.
        caption.topBorder = ReadInteger(element, "topborder");
        caption.stripHeight = Zoomed(ReadInteger(element, "captionimageheight", height), zoom.y);
        caption.contentBorders = {ReadInteger(element, "contentleftborder"),
            ReadInteger(element, "contenttopborder"), ReadInteger(element, "contentrightborder"),
            ReadInteger(element, "contentbottomborder")};
        caption.textOffset = ReadInteger(element, "captiontextoffset");
        caption.bodyStartsBelow = ReadInteger(element, "backgroundundercaption") != 0;
        caption.centresText = ReadInteger(element, "centertext", 1) != 0;
        return caption;
    }

    // The values are matched to the members of YFramedImages by position, so the captions must
    // stay in the order small, normal, large. A kind needs all three, even if its controls show
    // just one of them.
    YFramedImages LoadFramedImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "image"), LoadCaptionImages(kind.GetRequiredSubItem("smallcaption")),
            LoadCaptionImages(kind.GetRequiredSubItem("normalcaption")),
            LoadCaptionImages(kind.GetRequiredSubItem("largecaption"))};
    }

    YButtonImages LoadButtonImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "image"), ReadPair(kind, "contentmove")};
    }

    YCheckBoxImages LoadCheckBoxImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "image"), LoadSet(kind, "on"), LoadSet(kind, "off"), LoadSet(kind, "grayed")};
    }

    // Loads the track and the part that the value covers, then corrects what has to follow the
    // zoom. The initialiser goes by position, and the empty optional holds the place of the value
    // button until it is known whether there is one.
    YValueBarImages LoadValueBarImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        YValueBarImages bar{LoadSet(kind, "image"), LoadSet(kind, "selector"), std::nullopt,
            ReadInteger(kind, "selectoroverlay") != 0, ReadInteger(kind, "bordersize")};
        // Insets come from the definition unzoomed, while the bar grows with the zoom. An inset of
        // 4 in a bar 20 high becomes 6 at a zoom of 1.5, when the bar is 30 high, so the groove
        // keeps its share of the height. States that the set lacks are skipped, as their optional
        // is empty.
        for (YImageSet* groove : {&bar.image, &bar.selector}) { // it stays as slim as it is drawn
            for (std::optional<YStateImages>& state : groove->states) {
                if (state) {
                    state->inset.y = Zoomed(state->inset.y, zoom.y);
                }
            }
        }
        // Once the attribute switches the button on, its element is required; without the
        // attribute, the optional stays empty and the element isn't read.
        if (ReadInteger(kind, "enablevaluebutton") != 0) {
            bar.valueButton = LoadSet(kind, "valuebutton");
            // The normal state can be used unchecked, since LoadImageSet requires it, but it may
            // have no pictures.
            YArray<YStyleImage>& images = bar.valueButton->states[YImageSet::Normal]->images;
            if (!images.IsEmpty()) {
                // The first picture is tried first when drawing, and its least width is compared
                // with the real rectangle. At a horizontal zoom of 1.5 a least width of 10 becomes
                // 15, so a button 12 wide goes on to the next picture.
                images[0].minimalSize.x = Zoomed(images[0].minimalSize.x, zoom.x);
            }
        }
        return bar;
    }

    // A definition may do without rotators and knobs.
    YRotaryImages LoadRotaryImages(const char* name, const char* step) const
    {
        // Lives outside the guarded step, so that what was read before a failure is still
        // returned. The angle and the ratio are read last: if a set fails, both stay 0 and don't
        // get the defaults below.
        YRotaryImages rotary;
        RunGuarded(step, [&] {
            const YXMLItem& kind = root.GetRequiredSubItem(name);
            // Each of the three sets may be absent. It then keeps the default YImageSet, whose
            // normal state exists without pictures, so GetNormal() stays valid.
            for (const auto& [setName, set] :
                {std::pair("image", &rotary.image), std::pair("selector", &rotary.selector),
                    std::pair("valuebutton", &rotary.valueButton)}) {
                if (const YXMLItem* const element = kind.FindSubItem(setName)) {
                    *set = sets.LoadImageSet(*element);
                }
            }
            rotary.baseAngle = ReadReal(kind, "baseangle", kDefaultBaseAngle);
            rotary.selectorRatio = ReadReal(kind, "selectorratio", 0.5);
        });
        return rotary;
    }

    // A knob grows with its height, so that its face stays round.
    YRotaryImages LoadKnobImages() const
    {
        // The horizontal values take the vertical zoom: a border of 10 becomes 15 when zoom.y is
        // 1.5, whatever zoom.x is. After a failed load they may be 0, which zooming leaves alone.
        YRotaryImages knob = LoadRotaryImages("knob", "Load knob");
        knob.image.border.x = Zoomed(knob.image.border.x, zoom.y);
        knob.image.contentOffset.x = Zoomed(knob.image.contentOffset.x, zoom.y);
        return knob;
    }

    // The arrow size has no default, so a scroll bar without it makes the whole load fail.
    YScrollBarImages LoadScrollBarImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "image"), LoadSet(kind, "locator"), ReadRequiredInteger(kind, "arrowsize")};
    }

    YItemImages LoadItemImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "image"), LoadSet(kind, "item"), LoadSet(kind, "selecteditem")};
    }

    // Each name is used twice on the same element: as an attribute it gives the picture's id, and
    // as an optional child it gives the tints for that picture. Without the child the picture
    // keeps its colours. One alpha serves all three icons.
    YCheckIcons LoadCheckIcons() const
    {
        const YXMLItem& kind = root.GetRequiredSubItem("controlcheckbox");
        YCheckIcons icons;
        for (const auto& [name, icon] : {std::pair("iconon", &icons.on), std::pair("iconoff", &icons.off),
                 std::pair("icongrayed", &icons.grayed)}) {
            LoadControlPicture(*icon, definition, kind.GetRequiredAttribute(name), zoom);
            if (const YXMLItem* const tint = kind.FindSubItem(name)) {
                sets.TintPicture(*icon, *tint);
            }
        }
        icons.alpha = ReadByte(kind, "alpha", 255);
        return icons;
    }

    // The element may be shared with another loader: "menu" is read here for its rows and by
    // LoadFramedImages for its frame.
    YSelectionImages LoadSelectionImages(const char* name) const
    {
        const YXMLItem& kind = root.GetRequiredSubItem(name);
        return {LoadSet(kind, "selector"), LoadSet(kind, "selecteditem")};
    }

    // The element is required, but each of its values has a default.
    YTreeColors LoadTreeColors() const
    {
        const YXMLItem& kind = root.GetRequiredSubItem("treecontrol");
        return {ReadColor(kind, "linecolor", {0, 0, 0, 0xA0}),
            ReadColor(kind, "fillcolor", {0xC0, 0xC0, 0xC0, 0xC0}),
            ReadInteger(kind, "parentcrossoffset", 3)};
    }

private:
    YResourceArchive& definition;
    // Refers into the index that the archive owns; it isn't a copy.
    const YXMLItem& root;
    const YImageSetLoader sets;
    const YZoom zoom;
};

} // namespace

// The first required element that is missing ends the load with an exception, and no partly filled
// object gets out. Only the rotator and the knob are guarded against that.
YControlImages YControlImages::Load(YResourceArchive& definition, const YMainColors& mainColors, YZoom zoom)
{
    const YXMLItem& root = definition.GetIndex();
    const ControlImagesLoader loader(definition, mainColors, zoom);
    // The designated initialisers must follow the order in which the fields are declared, so a new
    // field goes to the same place in both. A definition without a radiobutton element has its
    // checkbox pictures loaded a second time for radio buttons.
    return {
        .window = loader.LoadFramedImages("window"),
        .panel = loader.LoadFramedImages("panel"),
        .control = loader.LoadFramedImages("control"),
        .edit = loader.LoadFramedImages("edit"),
        .menu = loader.LoadFramedImages("menu"),
        .button = loader.LoadButtonImages("button"),
        .captionButton = loader.LoadButtonImages("captionbutton"),
        .checkBox = loader.LoadCheckBoxImages("checkbox"),
        .radioButton =
            loader.LoadCheckBoxImages(root.FindSubItem("radiobutton") ? "radiobutton" : "checkbox"),
        .tracker = loader.LoadValueBarImages("tracker"),
        .progressBar = loader.LoadValueBarImages("progressbar"),
        .rotator = loader.LoadRotaryImages("rotator", "Load rotator"),
        .knob = loader.LoadKnobImages(),
        .horizontalScrollBar = loader.LoadScrollBarImages("hscrollbar"),
        .verticalScrollBar = loader.LoadScrollBarImages("vscrollbar"),
        .tabSet = loader.LoadItemImages("tabset"),
        .menuBar = loader.LoadItemImages("menubar"),
        .checkIcons = loader.LoadCheckIcons(),
        .listSelection = loader.LoadSelectionImages("listcontrol"),
        .menuSelection = loader.LoadSelectionImages("menu"),
        .tree = loader.LoadTreeColors(),
        .verticalSplitter = loader.LoadSet(root.GetRequiredSubItem("splitter"), "vimage"),
        .horizontalSplitter = loader.LoadSet(root.GetRequiredSubItem("splitter"), "himage"),
    };
}

// Types with a set of their own are answered by the switch; the rest get the image of their frame,
// if they have one. A list box, for example, falls through to control.image.
const YImageSet* YControlImages::GetBackground(YControlType type) const
{
    switch (type) {
    case YControlType::Button: return &button.image;
    case YControlType::CaptionButton: return &captionButton.image;
    case YControlType::CheckBox: return &checkBox.image;
    case YControlType::Tracker: return &tracker.image;
    case YControlType::ProgressBar: return &progressBar.image;
    case YControlType::Rotator: return &rotator.image;
    case YControlType::Knob: return &knob.image;
    case YControlType::HScrollBar: return &horizontalScrollBar.image;
    case YControlType::VScrollBar: return &verticalScrollBar.image;
    case YControlType::TabSet: return &tabSet.image;
    case YControlType::MenuBar: return &menuBar.image;
    default: break;
    }
    const YFramedImages* const framed = GetFramedImages(type);
    return framed ? &framed->image : nullptr;
}

// Several types share a frame: list boxes and trees use that of a plain control, and a switcher
// uses that of an edit. This also gives a switcher the edit's captions, which callers have to rule
// out themselves.
const YFramedImages* YControlImages::GetFramedImages(YControlType type) const
{
    switch (type) {
    case YControlType::Window: return &window;
    case YControlType::Panel: return &panel;
    case YControlType::Control:
    case YControlType::ListBox:
    case YControlType::TreeControl: return &control;
    case YControlType::Edit:
    case YControlType::Switcher: return &edit;
    case YControlType::Menu: return &menu;
    default: return nullptr;
    }
}

const YCaptionImages* YControlImages::GetCaptionImages(YControlType type, YCaptionType caption) const
{
    const YFramedImages* const framed = GetFramedImages(type);
    // A type without a frame is treated as having no caption, so the cases below never use a null
    // pointer. A button asked for its large caption ends in the default and gets null.
    switch (framed ? caption : YCaptionType::None) {
    case YCaptionType::Small: return &framed->smallCaption;
    case YCaptionType::Normal: return &framed->normalCaption;
    case YCaptionType::Large: return &framed->largeCaption;
    default: return nullptr;
    }
}
