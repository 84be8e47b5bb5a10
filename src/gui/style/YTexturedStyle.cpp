/*
 * Finds and loads a style definition, turns it into YControlImages and answers the layout
 * questions of controls from those images. LoadConfiguration picks the definition and LoadFromXml
 * builds the images from it, so they have to run in this order before anything is measured.
 * CreateConfiguredStyle does both at the start and falls back to the built-in style if either
 * throws.
 */
#include "gui/style/YTexturedStyle.h"

#include "core/YException.h"
#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "gui/dialogs/YTexturedStyleConfiguration.h"
#include "gui/window/YControl.h"
#include "io/module/Module.h"
#include "io/xml/XMLDocuments.h"

// Without the dot, as the file filter takes it; FindStyleFile adds the dot itself.
static constexpr char kStyleExtension[] = "yrf";

YStyleDescription YTexturedStyle::GetDescription() const
{
    return {0, 1, "YTexturedStyle", "Universal textured style using XML definition", "Corvelle"};
}

// A folder that was set explicitly wins, then the user's own folder if it exists. The common
// folder is the last resort and is returned without a check, so callers must cope with its
// absence.
YString YTexturedStyle::GetStylesFolder() const
{
    if (!stylesFolder.IsEmpty()) {
        return stylesFolder;
    }
    const auto inside = [](YSystemFolder folder) {
        return JoinPath(GetSystemFolder(folder), "YTexturedStyles");
    };
    const YString usersFolder = inside(YSystemFolder::UserData);
    return FileExists(usersFolder) ? usersFolder : inside(YSystemFolder::CommonData);
}

YStringList YTexturedStyle::ListStyleNames() const
{
    YArray<FileTypeFilter> filters;
    filters.Add({}).extensions.Add(kStyleExtension);
    const YString folder = GetStylesFolder();
    YStringList names;
    ListFiles({.files = true, .filters = &filters}, folder, folder, false, names);
    for (YString& name : names) {
        name = GetFileNameWithoutExtension(name);
    }
    names.Sort();
    // FindSorted needs the list sorted, hence the sorting before it and again after the addition.
    // The default name is offered even without a file, because LoadConfiguration can do without
    // one for it.
    if (names.FindSorted(kDefaultStyleName) < 0) {
        names.Add(kDefaultStyleName);
        names.Sort();
    }
    return names;
}

void YTexturedStyle::LoadConfiguration(YXMLItem& configuration)
{
    YString name = configuration.GetAttribute("Style");
    YString path = FindStyleFile(name);
    // The name changes together with the path, so that a style whose file has gone is remembered
    // as the default one and not under its old name.
    if (path.IsEmpty()) {
        name = kDefaultStyleName;
        path = FindStyleFile(name);
    }
    if (path.IsEmpty()) {
        // Neither the wanted style nor the default one has a file in the folder.
        FindStyleDefinition();
    } else {
        YStdFileStream file(path, YFileMode::Read);
        LoadDefinition(file);
    }
    // Set only after the definition has been read: if that throws, the old name stays.
    styleName = name;
    YBaseStyle::LoadConfiguration(configuration);
}

// Empty when there is none. A name cannot lead out of the folder.
YString YTexturedStyle::FindStyleFile(const YString& name) const
{
    if (name.IsEmpty() || name.Find(u'/') >= 0 || name.Find(u'\\') >= 0 || name.Find(u':') >= 0) {
        return {};
    }
    const YString path = JoinPath(GetStylesFolder(), name + "." + kStyleExtension);
    return FileExists(path) ? path : YString();
}

void YTexturedStyle::StoreConfiguration(YXMLItem& configuration)
{
    YBaseStyle::StoreConfiguration(configuration);
    configuration.SetAttribute("Style", styleName);
}

void YTexturedStyle::LoadFromXml(YWindows* served)
{
    YBaseStyle::LoadFromXml(served);
    // Load builds a complete new object before the assignment, so a definition that fails leaves
    // the previous images as they were. The sizes are raised afterwards because they are measured
    // from the new pictures.
    images = YControlImages::Load(GetStyleDefinition(), mainColors, zoom);
    RaiseControlSizes();
}

bool YTexturedStyle::ShowConfigurationWindow(YControl* owner)
{
    return YTexturedStyleConfiguration(owner, *this).Run();
}

// Changes only the definition and the name. LoadFromXml must follow before the images match them.
void YTexturedStyle::LoadBuiltInStyle()
{
    LoadBuiltInDefinition();
    styleName = kDefaultStyleName;
}

// No control is smaller than its pictures.
void YTexturedStyle::RaiseControlSizes()
{
    using enum YControlType;
    // Each type listed here must have a background, since the pointer is used unchecked; a type
    // for which GetBackground returns null can't be added.
    for (const YControlType type : {Panel, Control, Edit, Menu, Button, CaptionButton, Tracker, ProgressBar,
             HScrollBar, VScrollBar, TabSet, MenuBar}) {
        controlSizes[type].Raise(images.GetBackground(type)->GetNormal().GetNeededSize());
    }
    // These bars must have room for their items as well as for their own picture.
    controlSizes[TabSet].Raise(images.tabSet.item.GetNormal().GetNeededSize());
    controlSizes[MenuBar].Raise(images.menuBar.item.GetNormal().GetNeededSize());

    // A knob is measured by its value button and not by its face. Both sides are scaled
    // vertically, so it stays round, and the result replaces the old entry instead of raising it.
    // Without a picture the size is 0.
    const YSize knob = images.knob.valueButton.GetNormal().GetFirstImageSize();
    const YSize zoomedKnob{ScaleY(knob.x), ScaleY(knob.y)};
    controlSizes[Knob] = {zoomedKnob, zoomedKnob};
}

YSize YTexturedStyle::GetBorderSize(YControlType type, YBorderKind) const
{
    const YImageSet* const background = images.GetBackground(type);
    return background ? background->border : YSize{};
}

int32_t YTexturedStyle::GetCaptionMetric(YControlType type, YCaptionType caption, bool hasWindowBorders) const
{
    const YCaptionImages* const strip = images.GetCaptionImages(type, caption);
    // A switcher borrows the frame of an edit, and with it captions that it doesn't show.
    if (!strip || type == YControlType::Switcher) {
        return 0;
    }
    // With a height of 20 and a top border of 3 this gives 20 for a control with window borders
    // and 23 for one without.
    return hasWindowBorders ? strip->height : strip->height + strip->topBorder;
}

YSize YTexturedStyle::GetCaptionSize(const YControl& control) const
{
    const int32_t border = GetBorderSize(control.controlType, YBorderKind::Frame).y;
    const YCaptionImages* const strip = images.GetCaptionImages(control.controlType, control.captionType);
    // The strip takes the place of the upper border: with a border of 4, a caption of 20 gives 24,
    // and no caption gives 4 + 4 = 8.
    return {0, (strip ? strip->height : border) + border};
}

void YTexturedStyle::ComputeClientRect(const YControl& control, YRect& innerRect, YRect& clientRect) const
{
    // A tracker's value button comes first, then the rotator, which uses its whole control
    // rectangle; the base class handles the rest. The content offset is added in all three cases,
    // and it moves the rectangles without resizing them.
    const YRect valueButton = GetTrackerValueButtonRect(control);
    if (!valueButton.IsEmpty()) {
        innerRect = clientRect = valueButton;
    } else if (control.controlType == YControlType::Rotator) {
        innerRect = clientRect = GetControlRect(control);
    } else {
        YBaseStyle::ComputeClientRect(control, innerRect, clientRect);
    }
    if (const YImageSet* const background = images.GetBackground(control.controlType)) {
        innerRect = innerRect.MovedBy(background->contentOffset);
        clientRect = clientRect.MovedBy(background->contentOffset);
    }
}

YPoint YTexturedStyle::GetPressedOffset(const YControl& control) const
{
    if (!control.GetVisualState().pressed) {
        return {};
    }
    switch (control.controlType) {
    case YControlType::Button: return images.button.pressedOffset;
    case YControlType::CaptionButton: return images.captionButton.pressedOffset;
    default: return {};
    }
}

YString GetStyleConfigurationPath() { return JoinPath(GetModuleInstance().GetUserDataFolder(), "Style.cfg"); }

// A missing file and an unreadable one both give an empty configuration. The object being read is
// local to the try block, so a half-read one is never returned.
static YXMLItem ReadStyleConfiguration()
{
    try {
        YXMLItem configuration;
        if (const YString path = GetStyleConfigurationPath(); FileExists(path)) {
            ReadXMLFile(configuration, path);
        }
        return configuration;
    } catch (const YException& failure) {
        WriteToLog("ReadStyleConfiguration", failure.GetMessage());
        return YXMLItem();
    }
}

std::unique_ptr<YTexturedStyle> CreateConfiguredStyle()
{
    YXMLItem configuration = ReadStyleConfiguration();
    auto style = std::make_unique<YTexturedStyle>();
    try {
        style->LoadConfiguration(configuration);
        style->LoadFromXml(nullptr);
    } catch (const YException& failure) {
        WriteToLog("CreateConfiguredStyle", failure.GetMessage());
        style->LoadBuiltInStyle();
        // Calls the base version on purpose: the override would look for the style's file again
        // and could fail in the same way. The other settings of the configuration are still
        // applied, while the style name is now the default. An exception from here on reaches the
        // caller.
        style->YBaseStyle::LoadConfiguration(configuration);
        style->LoadFromXml(nullptr);
    }
    return style;
}
