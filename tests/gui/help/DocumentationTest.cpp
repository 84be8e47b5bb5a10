/*
 * Generates help pages from a sample window and checks their text, their pictures and the files
 * they leave on disk. Paths under C:/ lead into a scratch folder, so tests can name a file the way
 * the program does and read it through scratch.path. A page is made either through the Help
 * button, as a user would, or by calling WriteDocumentation. Machine records what would be opened
 * in a browser in the opened list. Pictures in the pages are compared with what the controls show
 * at that moment.
 */
#include "gui/help/Documentation.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/YCharBuffer.h"
#include "gfx/ImageFiles.h"
#include "gui/style/YCaptionPanel.h"
#include "gui/window/YCaptionButton.h"
#include "gui/window/YStyle.h"
#include "io/streams/YStdFileStream.h"
#include "tests/TextPrinting.h"
#include "tests/gallery/YGalleryPage.h"
#include "tests/gallery/help/YExplainedWindow.h"

#include <fstream>
#include <set>

namespace {

namespace fs = std::filesystem;
using Texts = std::vector<std::string>;

// With these held, the Help button offers to generate documentation when clicked and takes a
// screenshot when right-clicked.
constexpr uint32_t kAuthorKeys = YKey::Ctrl | YKey::Alt | YKey::Shift;

fs::path ToNative(const YString& path) { return Machine::NativePath(path.ToWideChars().GetWideChars()); }

std::string Read(const fs::path& file)
{
    // A missing file reads as an empty string, so comparisons with expected text fail instead of
    // throwing.
    std::ifstream stream(file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

void Write(const fs::path& file, const std::string& text)
{
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

// All that stands between the two.
Texts FindAll(const std::string& text, const std::string& before, const std::string& after)
{
    Texts found;
    // The search goes on right after the opening text, not after the closing one. Without a
    // closing text the rest of the whole string is taken, because substr cuts the oversized
    // length.
    for (size_t at = 0; (at = text.find(before, at)) != text.npos;) {
        at += before.size();
        found.push_back(text.substr(at, text.find(after, at) - at));
    }
    return found;
}

class Documentation : public testing::Test {
protected:
    Documentation()
    {
        Machine::RecordOpened(&opened);
        fs::create_directories(documents);
    }
    // Recording has to end before the list is destroyed along with the other members.
    ~Documentation() override { Machine::RecordOpened(nullptr); }

    YControl& GetHelpButton() { return desktop.Find("Help", YCaptionPanel::Find(window)); }

    void AskForBrowser(const YTarget& control)
    {
        // F1 explains the control under the pointer, so the pointer has to be there first.
        desktop.MoveTo(control);
        desktop.PressKey(YKeyCode::F1);
        desktop.Click("View in web browser");
    }

    void SaveAsManual()
    {
        // The typed name has no ending and no folder; the page becomes manual.htm in the documents
        // folder. If there are images to delete, a question is still open on return.
        desktop.Click(GetHelpButton(), kAuthorKeys);
        EXPECT_EQ(desktop.GetTopWindow().GetCaption(), "Generate documentation");
        desktop.Type("manual");
        desktop.PressKey(YKeyCode::Enter);
    }

    std::string WritePage(YControl& control)
    {
        desktop.Run([&] { WriteDocumentation(control, "C:/page.htm"); });
        return Read(scratch.path / "page.htm");
    }

    void ExpectPictureOf(const YControl& control, const YString& file)
    {
        YBitmap saved;
        YStdFileStream stream(file, YFileMode::Read);
        LoadPng(saved, stream);
        const YBitmap shown = desktop.TakePicture(control);
        // The sizes must agree before the pixels are compared, since std::equal takes the length
        // from the first range alone and would read past a smaller picture.
        ASSERT_EQ(saved.GetSize(), shown.GetSize());
        EXPECT_TRUE(std::equal(shown.GetPixels(), shown.GetRow(shown.GetHeight()), saved.GetPixels()));
    }

    void ExpectManualOfWindow(const YString& folder, const char* pageName);

    // Members are created in this order: the scratch folder comes before the paths that lead into
    // it and, being destroyed last, outlives the desktop. The window belongs to the desktop, so it
    // must follow it.
    const ScratchFolder scratch;
    const YString documentsPath = GetSystemFolder(YSystemFolder::Documents);
    const fs::path documents = ToNative(documentsPath);
    const YString manuals = GetSystemFolder(YSystemFolder::UserData) + "/Documentations";
    std::vector<Machine::Opened> opened;
    YDesktopDriver desktop{[] { return CreateGalleryStyle(); }};
    YExplainedWindow& window = desktop.Show<YExplainedWindow>();
};

void Documentation::ExpectManualOfWindow(const YString& folder, const char* pageName)
{
    const std::string page = Read(ToNative(folder) / pageName);
    const auto image = [](const std::string& name) {
        return "<img src=\"images/Corvelle Example_" + name + ".png\" />";
    };
    // The search starts at the body because the text "\n<h" would also match a head tag.
    EXPECT_EQ(FindAll(page.substr(page.find("<body>")), "\n<h", "</h"),
        (Texts{"1>Example window", "2>Input panel", "3>" + image("Input_CaptionPanel_Button0") + " button",
            "3>" + image("Input_Gain") + "\nGain", "3>" + image("Input_Mix") + "\nMix",
            "3>" + image("Note") + "\nNote", "2>Switcher", "2>Knob"}))
        << "the kinds are in the buckets 9 and 27";
    const std::string icon = "images/icon_enable.png";
    EXPECT_NE(
        page.find("<p>\n<span class=\"name\"><img src=\"" + icon + "\" /> button</span> enables"), page.npos);
    EXPECT_TRUE(FileExists(folder + "/" + icon.c_str()));
    // Six entries for the window and its controls, two for the kinds.
    EXPECT_EQ(FindAll(page, "<li><span class=\"control\">", "<").size(), 6u + 2u);

    YControl& panel = desktop.Find("Input");
    // In the order of the page: six pictures for the explained controls, then one example for each
    // kind, Note for the switcher and Gain for the knob.
    const YControl* const pictured[] = {&window, &panel, YCaptionPanel::FindButton(*panel.captionButtons[0]),
        &desktop.Find("Gain"), &desktop.Find("Mix"), &desktop.Find("Note"), &desktop.Find("Note"),
        &desktop.Find("Gain")};
    Texts sources = FindAll(page, "<img src=\"", "\"");
    // The icon is no picture of a control and has nothing to be compared with.
    std::erase(sources, icon);
    ASSERT_EQ(sources.size(), std::size(pictured));
    for (size_t i = 0; i < sources.size(); ++i) {
        SCOPED_TRACE(sources[i]);
        ExpectPictureOf(*pictured[i], folder + "/" + sources[i].c_str());
    }
}

TEST_F(Documentation, OpensInTheBrowserFromTheHelpWindow)
{
    const YString folder = manuals + "/Example";
    // Left over from an earlier page. The program's own folder is cleared without a question,
    // unlike one the user has chosen.
    Write(ToNative(folder) / "images/old/old.png", "");
    desktop.Click(GetHelpButton());
    desktop.PressKey(YKeyCode::Escape);
    // Looking at the help alone must not open anything.
    EXPECT_TRUE(opened.empty());

    desktop.Click(GetHelpButton());
    desktop.Click("View in web browser");
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_EQ(YString(opened[0].file.c_str()), folder + "/Example_documentation.htm");
    EXPECT_FALSE(FileExists(folder + "/images/old"));
    ExpectManualOfWindow(folder, "Example_documentation.htm");
}

TEST_F(Documentation, OfAButtonInACaptionHasItsText)
{
    YControl& button = *YCaptionPanel::FindButton(*desktop.Find("Input").captionButtons[0]);
    AskForBrowser(button);
    ASSERT_EQ(opened.size(), 1u);
    const std::string page = Read(ToNative(YString(opened[0].file.c_str())));
    EXPECT_NE(page.find("</span> enables or disables the panel."), page.npos);
}

TEST_F(Documentation, GoesIntoAChosenFileAndAsksBeforeItDeletesImages)
{
    Write(documents / "images/.mine", "photo");
    SaveAsManual();
    // Enter takes the default answer, which keeps the images and writes no page either.
    desktop.PressKey(YKeyCode::Enter); // No
    EXPECT_EQ(Read(documents / "images/.mine"), "photo");
    EXPECT_FALSE(fs::exists(documents / "manual.htm"));

    SaveAsManual();
    desktop.Click("Yes");
    // The picture comparison needs the window in the state in which it was saved, with nothing lit
    // by the pointer.
    desktop.MoveTo(YTarget::OnScreen({0, 0})); // else what lay under the button lights up
    EXPECT_FALSE(fs::exists(documents / "images/.mine"));
    ExpectManualOfWindow(documentsPath, "manual.htm");

    fs::remove_all(documents);
    fs::create_directories(documents / "images");
    SaveAsManual();
    EXPECT_TRUE(fs::exists(documents / "manual.htm")) << "an empty folder needs no question";
    EXPECT_TRUE(opened.empty());
}

TEST_F(Documentation, LetsNoScriptInAndNoFileOut)
{
    YControl& note = desktop.Find("Note");
    desktop.Run([&] {
        // Used as it stands, this name would climb two folders up. Cleaned, it is just x, which
        // names both the folder and the page.
        note.name = "..\\..\\x\"";
        note.SetHelp(
            "<name><script>a</script></name><img src=x onerror=b><b onclick=c>d</b><img icon=e onload=f>");
    });
    // Lists each file except those in the folder the page may use. Equal lists before and after
    // mean that nothing was added elsewhere and nothing deleted.
    const auto listOutside = [&] {
        std::set<fs::path> paths;
        for (const fs::path& path : fs::recursive_directory_iterator(scratch.path)) {
            if (!path.string().starts_with(ToNative(manuals + "/x").string()) && fs::is_regular_file(path)) {
                paths.insert(path);
            }
        }
        return paths;
    };
    // Files lie where the images folder would be if the name were not cleaned or only partly so.
    // Clearing one of these folders would remove its file from the list.
    for (const char* folder : {"/images", "/../images", "/../../x\"/images"}) {
        Write(ToNative(manuals).string() + folder + "/mine", "");
    }
    const std::set<fs::path> before = listOutside();

    AskForBrowser(note);
    EXPECT_EQ(listOutside(), before);
    const std::string page = Read(ToNative(manuals) / "x/x_documentation.htm");
    // The unknown tag becomes plain text, known tags lose their attributes, and an icon is turned
    // into a source chosen by the generator.
    EXPECT_EQ(FindAll(page, "<h3>", "\n</p>"),
        Texts{"<img src=\"images/Corvelle Example_x.png\" />\n&lt;script>a&lt;/script></h3>\n<p>\n"
              "<span class=\"name\">&lt;script>a&lt;/script></span><img><b>d</b><img "
              "src=\"images/icon_left.png\" />"});
    // When cleaning leaves nothing of a name, a fixed one takes its place.
    EXPECT_EQ(MakeDocumentationName("../ /.."), "Control");
}

TEST_F(Documentation, AFailureIsShownLeavesTheFormerPageAndOpensNothing)
{
    const fs::path page = ToNative(manuals) / "Example/Example_documentation.htm";
    Write(page, "former");
    desktop.Run([&] {
        auto& sizeless = window.Add<YControl>("sizeless");
        sizeless.help = "Cannot be pictured.";
        // An empty size makes saving the picture fail in the middle of the generation.
        sizeless.size = {};
    });
    desktop.Click(GetHelpButton());
    desktop.Click("View in web browser");
    EXPECT_TRUE(desktop.IsShown("Empty image cannot be saved to PNG."));
    desktop.PressKey(YKeyCode::Enter);
    // The former page survives because it is not overwritten before the pictures have been saved.
    EXPECT_EQ(Read(page), "former");
    EXPECT_TRUE(opened.empty());
}

TEST_F(Documentation, HasTheTextsOfItsAuthorsInTheirPlaces)
{
    // Written in another order than they are expected, so that the order on the page cannot come
    // from that of the files: LFO precedes MIDI and 1 precedes 9.
    for (const std::string name : {"INTRO", "MIDI", "LFO", "9", "1", "OUTRO"}) {
        Write(scratch.path / ("GENDOC_" + name + ".txt"), "[[" + name + "]]");
    }
    for (const std::string name : {"DTAGS", "DBEGIN", "DBEGINMAIN", "DEND"}) {
        Write(ToNative(GetModuleInstance().GetDataFolder()) / "DocEffects" / (name + ".txt"),
            "[[" + name + "]]");
    }
    window.help = "[[help]]";
    EXPECT_EQ(FindAll(WritePage(window), "[[", "]]"),
        (Texts{"DTAGS", "INTRO", "DBEGIN", "help", "LFO", "MIDI", "1", "9", "DEND", "OUTRO"}));

    window.pluginEditorWindow = true;
    const std::string page = WritePage(window);
    // A plug-in editor gets one more text, at the place where the help stood before, and a second
    // chapter about the kinds of controls.
    EXPECT_EQ(FindAll(page, "[[", "]]").at(3), "DBEGINMAIN");
    EXPECT_EQ(FindAll(page, "<h1>", "<"), (Texts{"tests_gui", "Control specification"}));
}

TEST_F(Documentation, OfADialogExplainsNoKindsAndNumbersItsPictures)
{
    YControl& dialog = desktop.Show<YExplainedWindow>();
    YControl& panel = desktop.Find("Input", &dialog);
    // Two controls now want the same picture name. The second gets a number, Gain0, while its
    // heading keeps the text Mix.
    desktop.Find("Mix", &dialog).name = "Gain";
    // Having an owner makes the window a dialog, whose page leaves out the chapter on kinds and
    // their pictures.
    desktop.Run([&] { dialog.SetOwner(&window); });
    panel.captionButtons[0]->help = "Has no name of its own.";

    const std::string page = WritePage(panel);
    // A caption button whose help gives no name is headed with the title of its panel.
    EXPECT_EQ(FindAll(page, "Example_Input_", "</h3>"),
        (Texts{"CaptionPanel_Button0.png\" />\nInput panel", "Gain.png\" />\nGain", "Gain0.png\" />\nMix"}));
    EXPECT_EQ(page.find("Control specification"), page.npos);
    EXPECT_FALSE(FileExists("C:/images/controls"));
}

TEST_F(Documentation, ScreenshotsAreNumberedAndGoWhereTheyMay)
{
    // Two of the three keys are not enough, so no screenshot is taken.
    desktop.RightClick(GetHelpButton(), YKey::Ctrl | YKey::Alt);
    EXPECT_FALSE(FileExists("C:/tests_gui00.png"));

    // A taken number is skipped rather than overwritten, so the first picture gets 01.
    Write(scratch.path / "tests_gui00.png", "mine");
    desktop.RightClick(GetHelpButton(), kAuthorKeys);
    EXPECT_EQ(Read(scratch.path / "tests_gui00.png"), "mine");
    ExpectPictureOf(window, "C:/tests_gui01.png");

    // Rights do not stop a test that runs as root, but folders in the way do.
    for (int number = 2; number <= 99; ++number) {
        MakeDirectory(YString::FromPrintf("C:/tests_gui%02d.png", number));
    }
    // With 00 to 99 taken, the picture goes to the documents folder, where counting starts again
    // at 00.
    desktop.RightClick(GetHelpButton(), kAuthorKeys);
    ExpectPictureOf(window, documentsPath + "/tests_gui00.png");
}

TEST(DocumentationInAPlainStyle, DrawsTheCaptionButtonsThatHaveNoControl)
{
    YDesktopDriver desktop;
    YControl& panel = desktop.Find("Input", &desktop.Show<YExplainedWindow>());
    // The path part is dropped from the file name, which ends in On.
    panel.captionButtons[0]->name = "../On";
    desktop.Run([&] { WriteDocumentation(panel, "C:/page.htm"); });

    YBitmap saved;
    YStdFileStream stream("C:/images/Corvelle Example_Input_On.png", YFileMode::Read);
    LoadPng(saved, stream);
    // There is no control to compare with, so it is enough that some pixel is not transparent and
    // differs from the first one: a blank picture would fail.
    EXPECT_TRUE(std::any_of(saved.GetPixels(), saved.GetRow(saved.GetHeight()),
        [&](YColor pixel) { return pixel.alpha != 0 && pixel != saved.GetPixels()[0]; }));
}

} // namespace
