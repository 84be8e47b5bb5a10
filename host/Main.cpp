/*
 * Turns a command line into one run: the help text, a stress test, or one plug-in played by a
 * Player. Run reads the state files first, since both kinds of run take them, then opens the
 * plug-in, loads the states, plays, and afterwards saves the state and lists the parameters. Sound
 * runs on a second thread while the main thread shows progress or serves the editor. What that
 * thread throws comes back through a future, and main makes it a line on stderr and the exit code
 * 1.
 */
#include "host/EditorWindow.h"
#include "host/Player.h"
#include "host/StressTest.h"

#include <csignal>
#include <cstdio>
#include <fstream>
#include <future>
#include <stdexcept>
#include <thread>

#include <unistd.h>

namespace {

std::vector<char> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::vector<char> bytes{std::istreambuf_iterator<char>(file), {}};
    // Reading through the buffer's iterators leaves the stream's flags alone, so the end of the
    // file is no failure here, while a file that did not open is one. An empty file gives no bytes
    // and no error.
    if (!file)
        throw std::runtime_error("The file " + path.string() + " can't be read.");
    return bytes;
}

void WriteFile(const std::filesystem::path& path, const std::vector<char>& bytes)
{
    std::ofstream file(path, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Bytes may still wait in the buffer after write, and the destructor would swallow a failure
    // to store them.
    if (!file.flush())
        throw std::runtime_error("The file " + path.string() + " can't be written.");
}

void PlayWithProgress(Player& player)
{
    using namespace std::chrono_literals;
    const bool hasTerminal = isatty(STDERR_FILENO);
    std::future<void> playing = std::async(std::launch::async, [&] { player.Play(); });
    while (playing.wait_for(300ms) != std::future_status::ready) {
        if (hasTerminal)
            std::fprintf(stderr, "\rPlaying: %d %%", player.GetPercentPlayed());
    }
    if (hasTerminal)
        std::fprintf(stderr, "\r\33[K");
    // Throws again what Play has thrown. The progress is wiped before, so that the message starts
    // on an empty line.
    playing.get();
}

std::atomic<bool> isInterrupted = false;

void PrintEdits(HostedPlugin& plugin)
{
    plugin.onEdit = [parameters = plugin.GetParameters()](const ParameterChange& edit) {
        std::printf("Edit: %s = %.4f\n", parameters[edit.parameter].name.c_str(), edit.value);
        std::fflush(stdout);
    };
}

// Until the window is closed, or the program is told to end.
void PlayWithEditor(HostedPlugin& plugin, Player& player)
{
    using namespace std::chrono_literals;
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, [](int) { isInterrupted = true; });
    std::signal(SIGPIPE, SIG_IGN); // of a display that has gone

    EditorWindow window(plugin);
    // An exception that left the thread's own function would end the program; the task keeps it
    // for the future instead.
    std::packaged_task<void(std::stop_token)> repeat(
        [&](const std::stop_token& stop) { player.Repeat(stop); });
    std::future<void> playing = repeat.get_future();
    std::jthread audio(std::move(repeat));
    std::printf("The editor is in window %u.\n", window.GetWindow());
    std::fflush(stdout);
    // Repeat returns unasked only by throwing, so a future that is ready here means a failure,
    // which get throws below.
    while (window.Run(20ms) && !isInterrupted && playing.wait_for(0s) != std::future_status::ready) { }
    audio.request_stop();
    playing.get();
}

void ListParameters(HostedPlugin& plugin)
{
    std::printf("%s, latency %d frames\n", plugin.GetName().c_str(), plugin.GetLatency());
    int number = 0;
    // Counted from 0, as FindParameter counts when a setting names a parameter by number.
    for (const HostedParameter& parameter : plugin.GetParameters())
        std::printf("%4d  %-24s  %.4f  %s\n", number++, parameter.name.c_str(), parameter.value,
            parameter.text.c_str());
}

PluginInterface GuessInterface(const std::filesystem::path& library)
{
    return std::filesystem::is_directory(library) ? PluginInterface::VST3 : PluginInterface::VST2;
}

void Run(const HostOptions& options)
{
    if (options.library.empty())
        throw std::runtime_error("No plug-in is named. Ask for --help.");
    std::vector<std::vector<char>> states;
    for (const std::filesystem::path& file : options.loadedStates)
        states.push_back(ReadFile(file));
    if (options.stressRounds > 0 || options.stressSeconds > 0) {
        RunStressTest(options, states);
        return;
    }
    const std::unique_ptr<HostedPlugin> plugin =
        HostedPlugin::Open(options.library, options.interface.value_or(GuessInterface(options.library)));
    for (const std::vector<char>& state : states)
        plugin->LoadState(state);

    if (options.showsEditor)
        PrintEdits(*plugin);
    Player player(*plugin, options);
    options.showsEditor ? PlayWithEditor(*plugin, player) : PlayWithProgress(player);

    if (!options.savedState.empty())
        WriteFile(options.savedState, plugin->SaveState());
    if (options.listsParameters)
        ListParameters(*plugin);
    if (!options.output.empty())
        std::printf("The result is in %s.\n", options.output.c_str());
}

} // namespace

int main(int argc, char** argv)
{
    try {
        const HostOptions options = HostOptions::Read({argv + 1, argv + argc});
        if (options.wantsHelp)
            std::fputs(HostOptions::GetHelp().c_str(), stdout);
        else
            Run(options);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
