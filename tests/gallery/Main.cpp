#include "core/YException.h"
#include "core/text/YCharBuffer.h"
#include "gui/window/YGUIThread.h"
#include "gui/window/YStyle.h"
#include "gui/window/YWindows.h"
#include "tests/gallery/YGalleryPage.h"

#include <cmath>
#include <iostream>

namespace {

constexpr const char* kUsage =
    "gallery [--zoom FACTOR] PAGE...                 shows pages on the display\n"
    "gallery [--zoom FACTOR] --png FOLDER [PAGE...]  writes pictures, of all pages "
    "when none is named\n"
    "A name also stands for all that go on with a hyphen. The pages:\n";

struct Request {
    std::map<std::string, const YGalleryPage*> pages;
    std::filesystem::path folder;
    double zoom = 1;
};

void AddPages(Request& request, const std::string& wanted)
{
    bool exists = false;
    for (const auto& [name, page] : YGalleryPage::GetAll()) {
        if (name == wanted || name.starts_with(wanted + '-')) {
            request.pages.emplace(name, page);
            exists = true;
        }
    }
    if (!exists) {
        throw std::runtime_error("There is no page " + wanted + '.');
    }
}

Request ParseArguments(const std::vector<std::string>& arguments)
{
    Request request;
    for (size_t i = 0; i < arguments.size(); ++i) {
        if (arguments[i] == "--png" && i + 1 < arguments.size()) {
            request.folder = arguments[++i];
        } else if (arguments[i] == "--zoom" && i + 1 < arguments.size()) {
            request.zoom = std::atof(arguments[++i].c_str());
        } else {
            AddPages(request, arguments[i]);
        }
    }
    if (!(request.zoom >= 0.5 && request.zoom <= 4)) {
        throw std::runtime_error("The zoom goes from 0.5 to 4.");
    }
    if (request.pages.empty() && !request.folder.empty()) {
        request.pages = YGalleryPage::GetAll();
    }
    return request;
}

void WritePicture(const YGalleryPage& page, double zoom, const std::filesystem::path& file)
{
    YDesktopDriver desktop([zoom] { return CreateGalleryStyle(zoom); });
    const RECT screen{0, 0, static_cast<int32_t>(1920 * zoom), static_cast<int32_t>(1200 * zoom)};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), screen, screen}});
    page.Show(desktop);
    SavePicture(desktop.TakePicture(), file);
}

void WritePictures(const Request& request)
{
    std::filesystem::create_directories(request.folder);
    const std::string ending =
        request.zoom == 1 ? ".png" : '@' + std::to_string(std::lround(100 * request.zoom)) + ".png";
    for (const auto& [name, page] : request.pages) {
        const std::filesystem::path file = request.folder / (name + ending);
        std::cout << file.string() << std::endl;
        WritePicture(*page, request.zoom, file);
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
        YGUIThread::CallToClose([this] { windows.clear(); });
    }

    void Show(const YGalleryPage& page)
    {
        YGUIThread::Call([&] {
            YControl& window = *windows.emplace_back(page.create());
            window.OnClose.AddHandler<&YShownPages::OnWindowClosed>(this);
            window.ShowWindow();
        });
    }

    void WaitUntilClosed()
    {
        for (size_t i = 0; i < windows.size(); ++i) {
            closed.Lock(-1);
        }
    }

private:
    void OnWindowClosed() { closed.Unlock(); }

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
            WritePictures(request);
        }
        return 0;
    } catch (const YException& failure) {
        std::cerr << failure.GetMessage().ToUTF8().GetChars() << '\n';
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << '\n';
    }
    return 1;
}
