/*
 * Opens a plug-in's library and makes the VST 2 or VST 3 object that plays it. Open loads the
 * file, enters the module for VST 3, finds the entry function and hands it to the plug-in class.
 * The library travels as a shared pointer whose deleter undoes these steps, and the finished
 * plug-in keeps it.
 */
#include "host/HostedPlugin.h"

#include "host/Vst2Plugin.h"
#include "host/Vst3Plugin.h"

#include "windows/user/Desktop.h"

#include <cstdio>
#include <cstring>
#include <stdexcept>

#include <dlfcn.h>
#include <sys/prctl.h>

namespace {

std::filesystem::path FindLibraryFile(const std::filesystem::path& path)
{
    // A whole path, since a bare name would be searched for among the system's libraries.
    if (!std::filesystem::is_directory(path))
        return std::filesystem::absolute(path);
    // The stem of a path that ends in a slash is empty. "/p/Echo.vst3/" thus leads to
    // "/p/Echo.vst3/Contents/x86_64-linux/Echo.so".
    const std::filesystem::path bundle = (path / "").parent_path(); // without a slash at its end
    return std::filesystem::absolute(bundle / "Contents" / "x86_64-linux" / bundle.stem()) += ".so";
}

std::shared_ptr<void> OpenLibrary(const std::filesystem::path& path)
{
    // RTLD_NOW makes missing symbols fail here and not in a later call; RTLD_LOCAL keeps the
    // plug-in's symbols from libraries loaded afterwards.
    void* const library = dlopen(FindLibraryFile(path).c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library)
        throw std::runtime_error(std::string("The library can't be opened: ") + dlerror() + ".");
    return {library, dlclose};
}

template <typename Function> Function* FindEntry(const std::shared_ptr<void>& library, const char* name)
{
    void* const entry = dlsym(library.get(), name);
    if (!entry)
        throw std::runtime_error(std::string("The library lacks the entry ") + name + ".");
    return reinterpret_cast<Function*>(entry);
}

// Keeps the library open and its module entered.
std::shared_ptr<void> EnterModule(const std::shared_ptr<void>& library)
{
    // Looked up before the module is entered, so a library without it fails while there is nothing
    // to leave.
    auto* const leave = FindEntry<bool()>(library, "ModuleExit");
    if (!FindEntry<bool(void*)>(library, "ModuleEntry")(library.get()))
        throw std::runtime_error("The library refuses to be used.");
    // The deleter holds the library itself: ModuleExit runs first, and only when the deleter is
    // destroyed can dlclose follow.
    return {library.get(), [library, leave](void*) { leave(); }};
}

} // namespace

MidiEvent MidiEvent::MakeNote(int key, int velocity)
{
    // A velocity of 0 gives a note-off: key 60 with 100 starts with 0x90, with 0 it starts with
    // 0x80.
    constexpr uint8_t kNoteOn = 0x90, kNoteOff = 0x80;
    return {
        0, {velocity > 0 ? kNoteOn : kNoteOff, static_cast<uint8_t>(key), static_cast<uint8_t>(velocity)}};
}

std::unique_ptr<HostedPlugin> HostedPlugin::Open(const std::filesystem::path& path, PluginInterface interface)
{
    std::shared_ptr<void> library = OpenLibrary(path);
    std::unique_ptr<HostedPlugin> plugin;
    if (interface == PluginInterface::VST2) {
        plugin = std::make_unique<Vst2Plugin>(FindEntry<Vst2Plugin::Entry>(library, "VSTPluginMain"));
    } else {
        library = EnterModule(library);
        plugin = std::make_unique<Vst3Plugin>(FindEntry<Vst3Plugin::Entry>(library, "GetPluginFactory"));
    }
    // As a member of the base class it is released after the derived destructor, whose code lies
    // next to calls into the library. If a constructor above throws, the local pointer closes the
    // library.
    plugin->library = std::move(library);
    return plugin;
}

void HostedPlugin::RefuseWindowThread()
{
    // Linux thread names have at most 15 characters and a null. prctl reads that of the calling
    // thread, so a call from any other thread just returns.
    char name[16] = {};
    prctl(PR_GET_NAME, name);
    if (std::strcmp(name, Desktop::kThreadName) == 0) {
        std::fputs("The plug-in calls its host from the thread of its windows.\n", stderr);
        std::abort();
    }
}

std::runtime_error HostedPlugin::ChannelsRefused(int channelCount)
{
    return std::runtime_error("The plug-in does not play " + std::to_string(channelCount) + " channels.");
}
