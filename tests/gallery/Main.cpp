/*
 * Shows gallery pages on the display, or writes pictures or manuals of them to a folder.
 * ParseArguments turns the command line into a Request, and main chooses by it: without pages it
 * prints the usage, without a folder ShowPages opens the windows and waits until they are closed,
 * and otherwise WritePages draws each page on a YDesktopDriver of its own. Errors are thrown as
 * exceptions up to main, which prints them and returns 1.
 */
#include "core/YException.h"
#include "core/files/YFile.h"
#include "core/text/YCharBuffer.h"
#include "core/text/YFormatter.h"
#include "gui/help/Documentation.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>
#include <cstdio>
#include <iostream>

namespace {

constexpr const char* kUsage =
    "gallery [--zoom FACTOR] PAGE...                 shows pages on the display\n"
    "gallery [--zoom FACTOR] --png FOLDER [PAGE...]  writes pictures, of all pages "
    "when none is named\n"
    "gallery [--zoom FACTOR] --manual FOLDER PAGE... writes the manuals of their windows\n"
    "With --size 1200x800, in units of the zoom, the topmost window of a picture is so large, or at its "
    "smallest with 0x0.\n"
    "A name also stands for all that go on with a hyphen. The pages:\n";

struct Request {
    // Keyed by name, so a page asked for twice, by itself and by its group, comes only once.
    std::map<std::string, const YGalleryPage*> pages;
    std::filesystem::path folder;
    bool wantsManuals = false; // in place of pictures
    double zoom = 1;
    std::optional<YSize> size;
};

void AddPages(Request& request, const std::string& wanted)
{
    bool exists = false;
    for (const auto& [name, page] : YGalleryPage::GetAll()) {
        // So "list" takes "list" and "list-long", but not "listing".
        if (name == wanted || name.starts_with(wanted + '-')) {
            request.pages.emplace(name, page);
            exists = true;
        }
    }
    if (!exists) {
        throw std::runtime_error("There is no page " + wanted + '.');
    }
}

YSize ParseSize(const std::string& text)
{
    YSize size;
    if (std::sscanf(text.c_str(), "%dx%d", &size.x, &size.y) != 2) {
        throw std::runtime_error("A size looks like 1200x800.");
    }
    return size;
}

Request ParseArguments(const std::vector<std::string>& arguments)
{
    Request request;
    for (size_t i = 0; i < arguments.size(); ++i) {
        // An option at the very end, without its value, falls through to AddPages and is reported
        // as an unknown page.
        if ((arguments[i] == "--png" || arguments[i] == "--manual") && i + 1 < arguments.size()) {
            request.wantsManuals = arguments[i] == "--manual";
            request.folder = arguments[++i];
        } else if (arguments[i] == "--zoom" && i + 1 < arguments.size()) {
            request.zoom = std::atof(arguments[++i].c_str());
        } else if (arguments[i] == "--size" && i + 1 < arguments.size()) {
            request.size = ParseSize(arguments[++i]);
        } else {
            AddPages(request, arguments[i]);
        }
    }
    // Text that is no number becomes 0 in atof and is refused here. The negated form refuses NaN
    // as well.
    if (!(request.zoom >= 0.5 && request.zoom <= 4)) {
        throw std::runtime_error("The zoom goes from 0.5 to 4.");
    }
    // Only pictures default to all pages; manuals without a page lead to the usage.
    if (request.pages.empty() && !request.folder.empty() && !request.wantsManuals) {
        request.pages = YGalleryPage::GetAll();
    }
    return request;
}

// For each window, from the lowest one up: 1/manual.htm, 2/manual.htm and so on.
void WriteManuals(YDesktopDriver& desktop, const std::filesystem::path& folder)
{
    const std::vector<YControl*> windows = desktop.GetShownWindows();
    for (size_t i = 0; i < windows.size(); ++i) {
        // The list starts with the topmost window: of three, that one gets number 3 and the last
        // gets 1.
        const YString written = FormatText("C:/manuals/{0}", static_cast<int32_t>(windows.size() - i));
        CreatePath(written);
        desktop.Run([&] { WriteDocumentation(*windows[i], written + "/manual.htm"); });
    }
    using enum std::filesystem::copy_options;
    std::filesystem::copy(Machine::NativePath(u"C:/manuals"), folder, recursive | overwrite_existing);
}

// Within the limits that hold for a user too.
void ResizeTopWindow(YDesktopDriver& desktop, YSize size)
{
    const std::vector<YControl*> shown = desktop.GetShownWindows();
    // An open menu may lie above the window that is meant, so menus are passed over. The page has
    // to show a window of another type.
    YControl& window = **std::ranges::find_if(
        shown, [](const YControl* control) { return control->controlType != YControlType::Menu; });
    desktop.Run([&] {
        // A direction that can't be resized keeps its length, and the other goes no lower than the
        // minimum: where that is 300 x 200, asking for 1200 x 100 gives 1200 x 200.
        const YSize extent{window.resizableX ? std::max(size.x, window.minimalSize.x) : window.size.x,
            window.resizableY ? std::max(size.y, window.minimalSize.y) : window.size.y};
        // The right and bottom edges belong to the rectangle, hence the - 1.
        window.SetWindowRect({0, 0, extent.x - 1, extent.y - 1});
        window.MoveToScreenCenter();
    });
}

void WritePages(const Request& request)
{
    std::filesystem::create_directories(request.folder);
    const double zoom = request.zoom;
    // Zoom 1.5 gives "@150", so pictures of several zooms can share a folder. It has to be
    // rounded, as 100 * 1.15 comes out just below 115.
    const std::string ending = zoom == 1 ? "" : '@' + std::to_string(std::lround(100 * zoom));
    const RECT screen{0, 0, static_cast<int32_t>(1920 * zoom), static_cast<int32_t>(1200 * zoom)};
    for (const auto& [name, page] : request.pages) {
        const std::filesystem::path path =
            request.folder / (name + ending + (request.wantsManuals ? "" : ".png"));
        // Flushed before the work begins, so that after a failure the last name printed is the
        // page it happened in.
        std::cout << path.string() << std::endl;

        YDesktopDriver desktop([zoom] { return CreateGalleryStyle(zoom); });
        desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
        page->Show(desktop);
        if (request.size) {
            const auto scale = [zoom](int32_t length) { return static_cast<int32_t>(length * zoom); };
            ResizeTopWindow(desktop, {scale(request.size->x), scale(request.size->y)});
        }
        if (request.wantsManuals) {
            WriteManuals(desktop, path);
        } else {
            SavePicture(desktop.TakePicture(), path);
        }
    }
}

// The windows of pages on the display.
class YShownPages : public YEventTarget {
public:
    explicit YShownPages(const Request& request)
    {
        if (!YGUIThread::Start(
                [&] { InitializeYWindows(GetModuleInstance(), CreateGalleryStyle(request.zoom)); })) {
            throw std::runtime_error("There is no display.");
        }
    }
    ~YShownPages() override
    {
        // The windows were created on the GUI thread and are destroyed there too, not on the
        // thread that runs this destructor.
        YGUIThread::CallToClose(nullptr, [this] { windows.clear(); });
    }

    void Show(const YGalleryPage& page)
    {
        YGUIThread::Call([&] {
            // The vector keeps the window after it has been closed, so the handler of OnClose need
            // only count.
            YControl& window = *windows.emplace_back(page.create());
            window.OnClose.AddHandler<&YShownPages::OnWindowClosed>(this);
            window.ShowWindow();
        });
    }

    void WaitUntilClosed()
    {
        // Takes one count for each window, in whatever order they close. A window closed before
        // the wait begins has already left its count.
        for (size_t i = 0; i < windows.size(); ++i) {
            closed.Lock(-1);
        }
    }

private:
    void OnWindowClosed() { closed.Unlock(); }

    // Members are destroyed in reverse order: the windows before the semaphore that their handler
    // uses, and this folder last.
    ScratchFolder scratch;
    YModuleHold module;
    YSemaphore closed;
    std::vector<std::unique_ptr<YControl>> windows;
};

void ShowPages(const Request& request)
{
    YShownPages shown(request);
    for (const auto& [name, page] : request.pages) {
        shown.Show(*page);
    }
    shown.WaitUntilClosed();
}

} // namespace

int main(int argc, char** argv)
{
    try {
        const Request request = ParseArguments({argv + 1, argv + argc});
        if (request.pages.empty()) {
            std::cout << kUsage;
            for (const auto& [name, page] : YGalleryPage::GetAll()) {
                std::cout << "    " << name << '\n';
            }
        } else if (request.folder.empty()) {
            ShowPages(request);
        } else {
            WritePages(request);
        }
        return 0;
    } catch (const YException& failure) {
        std::cerr << failure.GetMessage().ToUTF8().GetChars() << '\n';
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
    }
    return 1;
}
