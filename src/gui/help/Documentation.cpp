#include "gui/help/Documentation.h"

#include "core/Globals.h"
#include "core/files/DirectorySearch.h"
#include "core/files/Paths.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "gfx/ImageFiles.h"
#include "gui/dialogs/Messages.h"
#include "gui/help/HelpMarkup.h"
#include "gui/richtext/YDORU.h"
#include "gui/widgets/YPanel.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YContentPainter.h"
#include "gui/window/YDrawerUsingStyle.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "io/streams/YStdFileStream.h"
#include "io/xml/YXMLItem.h"

#include <map>
#include <span>

namespace {

constexpr const char* kGeneralUsage =
    "<p>Here we will discuss the general properties of all application controls. As the most important rule, "
    "the question-mark button, or the F1 key with the mouse over a control, always gives you detailed "
    "information about what the control does and how to use it. If F1 does not work, another application may "
    "be using that key; in that case try holding Ctrl, Alt, Shift or any combination of them.</p>";

constexpr int32_t kSmallestLargePicture = 8;

// ---- Pictures

// Presets give names to controls, so a name may hold anything.
YString KeepHarmlessCharacters(const YString& name)
{
    YString kept;
    for (int i = 0; i < name.GetLength(); ++i) {
        const char16_t unit = name[i];
        const bool isLetter = (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z');
        if (isLetter || (unit >= u'0' && unit <= u'9') || unit == u' ' || unit == u'_' || unit == u'-') {
            kept.Append(unit);
        }
    }
    return kept;
}

// Such as Main_Input_Gain.
YString GetControlPathName(const YControl& control)
{
    constexpr int kLongestName = 56;
    YString path;
    for (const YControl* step = &control; step; step = step->parent) {
        if (const YString name = step->GetName().SubString(0, kLongestName); !name.IsEmpty()) {
            path = path.IsEmpty() ? name : name + "_" + path;
        }
    }
    return KeepHarmlessCharacters(path);
}

// Into a file of its own, whose name it answers.
YString SaveImage(const YBitmap& picture, const YString& folder, const YString& baseName)
{
    constexpr int kMostNumbers = 1000;
    YString file = baseName + ".png";
    for (int number = 0; number < kMostNumbers && FileExists(JoinPath(folder, file)); ++number) {
        file = FormatText("{0}{1}.png", baseName, number);
    }
    YStdFileStream stream(JoinPath(folder, file), YFileMode::Create);
    SavePng(picture, stream);
    stream.Close();
    return file;
}

YString RenderControlImage(const YControl& control, const YBitmap& capture, const YString& folder)
{
    constexpr int kLongestBasePath = 250;
    if (capture.GetWidth() == 0 || capture.GetHeight() == 0) {
        return {};
    }
    YBitmap picture(control.GetEffectiveSize(), YBitmapMemory::Plain);
    YRect whole = picture.GetClipRect();
    picture.CopyRect(whole, capture, control.windowPosition);
    const int room = std::max(0, kLongestBasePath - folder.GetLength());
    return SaveImage(picture, folder, GetControlPathName(control).SubString(0, room));
}

YString RenderContentImage(
    YStyle& style, const YContentRef& content, const YString& folder, const YString& baseName)
{
    YDrawerUsingStyle measurer(style);
    YBitmap picture(YContentPainter(*content, measurer).ComputeSize(), YBitmapMemory::Plain);
    YDrawerUsingStyle drawer(style, &picture);
    const std::span pixels(picture.GetPixels(), picture.GetRow(picture.GetHeight()));
    std::ranges::fill(pixels, drawer.GetColor(YStdColor::Dark)); // drawing makes no pixel opaque
    YContentPainter(*content, drawer).Draw(picture.GetClipRect());
    return SaveImage(picture, folder, baseName);
}

YString RenderCaptionButtonImage(
    const YControl& control, YCaptionButton& button, const YBitmap& capture, const YString& folder)
{
    YStyle& style = control.GetStyle();
    if (const YControl* const shown = style.GetSpecialCaptionButtons(button)) {
        return RenderControlImage(*shown, capture, folder);
    }
    return RenderContentImage(style, button.content ? button.content : YContentRef::Create(), folder,
        GetControlPathName(control) + "_" + KeepHarmlessCharacters(button.name));
}

// ---- Texts, all of which have passed RestrictToHelpMarkup

// Of an icon's tag
using MakeText = std::function<YString(const YString& tag)>;

// Answers whether there was any.
bool ReplaceIcons(YString& text, const MakeText& makeReplacement)
{
    bool hasIcon = false;
    for (int start; (start = text.FindNoCase(kIconTagStart)) >= 0; hasIcon = true) {
        const int end = text.Find(u'>', start);
        const int length = (end < 0 ? text.GetLength() : end + 1) - start;
        const YString replacement = makeReplacement(text.SubString(start, length));
        text.Remove(start, length);
        text.Insert(start, replacement);
    }
    return hasIcon;
}

// The first icon for a name that none has, as the help window does.
YStdIcon ReadIcon(const YString& tag)
{
    const int start = YString(kIconTagStart).GetLength() + 1;
    const YString value = tag.SubString(start, tag.GetLength()) + " ";
    return ParseStdIcon(KeepHarmlessCharacters(value.SubString(0, value.Find(u' '))));
}

// What the first name tag holds, if there is one.
std::optional<YString> FindName(const YString& help)
{
    const YString opening = "<name>";
    const int found = help.FindNoCase(opening);
    if (found < 0) {
        return std::nullopt;
    }
    const int start = found + opening.GetLength();
    return help.SubString(start, std::max(0, help.FindNoCase("</name>") - start));
}

YString ToSmallImage(const YString& file) { return "<img src=\"images/" + file + "\" />"; }
YString ToLargeImage(const YString& file) { return "<img src=\"images/" + file + "\" align=\"center\" />"; }

// ---- The page

bool IsFrame(const YControl& control)
{
    return control.controlType == YControlType::Window || control.controlType == YControlType::Panel
        || control.controlType == YControlType::Control;
}

bool HasLargePicture(const YControl& control)
{
    const YSize size = control.GetEffectiveSize();
    return (IsFrame(control) || dynamic_cast<const YContainer*>(&control))
        && std::max(size.x, size.y) >= kSmallestLargePicture;
}

// The kinds stand as in a table of 32 buckets, not in the order of the alphabet.
struct KindOrder {
    bool operator()(const YString& a, const YString& b) const
    {
        const int32_t difference = (a.GetHash() & 31) - (b.GetHash() & 31);
        return (difference != 0 ? difference : CompareNoCase(a, b)) < 0;
    }
};

class YDocumentationWriter {
public:
    YDocumentationWriter(YControl& subject, YStream& page, const YString& imagesFolder)
        : subject(subject)
        , page(page)
        , imagesFolder(imagesFolder)
        , explainsKinds(!subject.GetOwner())
    {
        YWindows::Get().GetWindowSystem().CaptureWindowBitmap(*subject.root, capture);
    }

    void WritePage();

private:
    void WriteHead();
    void WriteControlDocumentation(YControl& control);
    YString GetControlName(const YControl& control, const YString& help) const;
    void WriteControlSection(const YControl& control, YString name, const YString& help);
    void WriteCaptionButtonSections(const YControl& control, YString name);
    void RecordKind(const YControl& control, const YXMLItem& help);
    void WriteKinds();
    YString ToPageText(YString help);
    YString ToParagraph(const YString& help);

    void WriteLine(const YString& text) { page.WriteString(text + "\n"); }
    void AppendFile(const YString& path);

    YControl& subject;
    YStream& page;
    const YString imagesFolder;
    const bool explainsKinds; // a dialog leaves that to the manual of its owner
    const YModule& module = *YWindows::Get().GetModule();
    YBitmap capture;
    std::map<YStdIcon, YString> iconImages; // those that texts show
    std::map<YString, YString, KindOrder> kindSections; // by their titles
};

void YDocumentationWriter::WritePage()
{
    WriteHead();
    WriteLine("<body>");
    AppendFile("C:/GENDOC_INTRO.txt");
    WriteLine(module.LoadDocumentation("DBEGIN"));
    if (subject.pluginEditorWindow) {
        WriteLine(module.LoadDocumentation("DBEGINMAIN"));
    }
    WriteControlDocumentation(subject);
    for (const YString& path : DocumentationInsertFiles) {
        AppendFile(path);
    }
    for (int number = 1; number <= 9; ++number) {
        AppendFile(FormatText("C:/GENDOC_{0}.txt", number));
    }
    if (explainsKinds) {
        WriteKinds();
    }
    WriteLine(module.LoadDocumentation("DEND"));
    AppendFile("C:/GENDOC_OUTRO.txt");
    WriteLine("</body>");
}

void YDocumentationWriter::WriteHead()
{
    WriteLine("<!DOCTYPE HTML PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\">");
    WriteLine("<?xml version=\"1.0\" encoding=\"iso-8859-1\"?><html xmlns=\"http://www.w3.org/1999/xhtml\">");
    WriteLine("<head>");
    WriteLine("<title>" + EscapeMarkup(module.GetName()) + "</title>");
    WriteLine(module.LoadDocumentation("DTAGS"));
    WriteLine("<link rel=\"stylesheet\" href=\"styles.css\" type=\"text/css\" />");
    WriteLine("</head>");
}

void YDocumentationWriter::WriteControlDocumentation(YControl& control)
{
    YXMLItem record;
    control.CollectHelp(record);
    const YString help = RestrictToHelpMarkup(record.GetAttribute("info"));
    const YString name = GetControlName(control, help);

    if (!help.IsEmpty() || !name.IsEmpty()) {
        WriteControlSection(control, name, help);
    }
    if (control.captionType != YCaptionType::None) {
        WriteCaptionButtonSections(control, name);
    }
    if (explainsKinds) {
        RecordKind(control, record);
    }
    for (YControl* child : control.children) {
        const bool isCaptionPanel = child->keepOnDeleteChildren; // whose buttons are written above
        if (child->visible && child->documented && !isCaptionPanel) {
            WriteControlDocumentation(*child);
        }
    }
}

YString YDocumentationWriter::GetControlName(const YControl& control, const YString& help) const
{
    if (control.pluginEditorWindow && (IsFrame(control) || !help.IsEmpty())) {
        return EscapeMarkup(module.GetName());
    }
    const YString name = FindName(help).value_or(YString());
    if (!name.IsEmpty() || control.controlType != YControlType::Window) {
        return name;
    }
    const YString& caption = control.GetCaption();
    return EscapeMarkup(caption.IsEmpty() ? control.GetName() : caption);
}

void YDocumentationWriter::WriteControlSection(const YControl& control, YString name, const YString& help)
{
    const auto render = [&] { return RenderControlImage(control, capture, imagesFolder); };
    const bool nameHasImage = ReplaceIcons(name, [&](const YString&) { return ToSmallImage(render()); });

    YString heading;
    if (HasLargePicture(control)) {
        const YString tag = control.controlType == YControlType::Window ? "h1" : "h2";
        heading = "<" + tag + ">" + name + "</" + tag + ">\n" + ToLargeImage(render()) + "\n";
    } else {
        heading = "<h3>" + (nameHasImage ? name : ToSmallImage(render()) + "\n" + name) + "</h3>";
    }
    page.WriteString("\n\n" + heading + ToParagraph(help));
}

// A button that gives no name stands under the last one.
void YDocumentationWriter::WriteCaptionButtonSections(const YControl& control, YString name)
{
    for (YCaptionButton* button : control.captionButtons) {
        if (!button->visible || button->help.IsEmpty()) {
            continue;
        }
        const YString help = RestrictToHelpMarkup(button->help);
        name = FindName(help).value_or(name);
        if (name.IsEmpty()) {
            continue;
        }
        const auto makeImage = [&](const YString&) {
            return ToSmallImage(RenderCaptionButtonImage(control, *button, capture, imagesFolder));
        };
        YString title = name;
        const YString heading = ReplaceIcons(title, makeImage)
            ? "\n<h3>" + title + "</h3>\n"
            : "\n\n<h3>" + makeImage({}) + "\n" + title + "</h3>";
        page.WriteString(heading + ToParagraph(help));
    }
}

void YDocumentationWriter::RecordKind(const YControl& control, const YXMLItem& help)
{
    const YString title = help.GetAttribute("controlname");
    if (title.IsEmpty() || kindSections.contains(title)) {
        return;
    }
    const YString folder = JoinPath(imagesFolder, "controls");
    CreatePath(folder);
    const YString image = ToLargeImage("controls/" + RenderControlImage(control, capture, folder));

    const auto convert = [this](const YString& text) { return ToPageText(RestrictToHelpMarkup(text)); };
    YString section = FormatText("<h2>{0}</h2>\n\n{1}\n\n<div class=\"controltypeinfo\">{2}</div>\n\n<ul>",
        convert(title), image, convert(help.GetAttribute("control")));
    for (YXMLItemIterator items(help, "controlitem"); const YXMLItem* item = items.Next();) {
        section.Append("<li>" + convert(item->GetText()) + "</li>\n");
    }
    kindSections.emplace(title, section + "</ul>");
}

void YDocumentationWriter::WriteKinds()
{
    WriteLine("\n\n\n\n<br /><h1>Control specification</h1><br />\n");
    WriteLine(TranslateText(kGeneralUsage));
    for (const auto& [title, section] : kindSections) {
        WriteLine(section + "\n\n");
    }
}

YString YDocumentationWriter::ToPageText(YString help)
{
    ConvertDORUToXHTML(help);
    ReplaceIcons(help, [this](const YString& tag) {
        const YStdIcon icon = ReadIcon(tag);
        YString& image = iconImages[icon];
        if (image.IsEmpty()) {
            image = ToSmallImage(RenderContentImage(subject.GetStyle(), YContentData::CreateWithStdIcon(icon),
                imagesFolder, "icon_" + GetStdIconName(icon)));
        }
        return image;
    });
    return help;
}

YString YDocumentationWriter::ToParagraph(const YString& help)
{
    return help.IsEmpty() ? YString() : "\n<p>\n" + ToPageText(help) + "\n</p>";
}

void YDocumentationWriter::AppendFile(const YString& path)
{
    if (FileExists(path)) {
        YStdFileStream(path, YFileMode::Read).CopyTo(page);
    }
}

} // namespace

void WriteDocumentation(YControl& control, const YString& pagePath)
{
    YStdFileStream page(pagePath, YFileMode::Create);

    // If the folder is of no use after this, the first picture will say so.
    const YString imagesFolder = GetDocumentationImagesFolder(pagePath);
    RunGuarded("WriteDocumentation", [&] { WalkDirectory(imagesFolder, DeleteWalkEntry); });
    RunGuarded("WriteDocumentation", [&] { CreatePath(imagesFolder); });

    YDocumentationWriter(control, page, imagesFolder).WritePage();
    page.Close();
}

bool GenerateDocumentation(YControl& control, const YString& pagePath)
{
    try {
        WriteDocumentation(control, pagePath);
        return true;
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), &control);
        return false;
    }
}

void OpenDocumentation(YControl& control)
{
    try {
        const YString name = MakeDocumentationName(control.GetName());
        const YString userFolder = YWindows::Get().GetModule()->GetUserDataFolder();
        const YString folder = JoinPath(ResolveRelativePath(userFolder, "Documentations"), name);
        CreatePath(folder);
        const YString pagePath = JoinPath(folder, name + "_documentation.htm");
        if (GenerateDocumentation(control, pagePath)) {
            YFile::ExecuteWWW(pagePath);
        }
    } catch (const YException& failure) {
        ShowErrorMessage(failure.GetMessage(), &control);
    }
}

YString GetDocumentationImagesFolder(const YString& pagePath)
{
    return ResolveRelativePath(pagePath, "images");
}

YString MakeDocumentationName(const YString& name)
{
    YString shortened = name;
    shortened.ReplaceNoCase("Corvelle ", "");
    shortened = TrimmedCopy(KeepHarmlessCharacters(shortened));
    return shortened.IsEmpty() ? "Control" : shortened;
}
