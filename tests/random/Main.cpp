// Uses the product at random on the desktop in memory. A user clicks, drags, types and resizes in the editors
// of two instances, while one thread plays them with MIDI and automation and another saves, loads, opens,
// closes and deletes them.
//
//     random-use [--seed N] [--actions N | --minutes N] [--trace]
//
// A run by minutes fails unless it reaches every kind of window. The seed fixes what each thread does, but
// not how they interleave: a failure may need several tries to come again.

#include "core/YException.h"
#include "tests/editor/YHostedProduct.h"
#include "tests/gui/YRandomUser.h"
#include "tests/io/network/TestServer.h"
#include "tests/presets/LibraryFolder.h"
#include "tests/random/WindowKinds.h"

#include <iostream>
#include <thread>

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kHangLimit = 120s;
// When the user's action takes longer than this, Play stops sending blocks until the action has
// ended.
constexpr auto kSlowAction = 1s;
// In actions of the user: the host's thread takes its steps at counts of 25, 50, 75 and so on.
constexpr int kActionsBetweenHostSteps = 25;
constexpr int kMonitorSide = 1600; // room for an editor at 200 %

[[noreturn]] void Fail(const std::string& reason)
{
    std::cerr << reason << std::endl;
    std::abort(); // the other threads may hang
}

// A place in the host's project. Its instance is not replaced during a block.
struct Track {
    Track(YDesktopDriver& desktop, YPoint corner)
        : corner(corner)
        , instance(std::make_unique<YHostedProduct>(desktop, corner))
    {
        SavePreset();
        instance->Open();
    }

    // Some windows open only when there is one.
    void SavePreset()
    {
        YXMLItem preset("preset");
        preset.SetAttribute("name", "First");
        instance->plugin.StoreSettings({YStoreMode::Store, preset});
        instance->plugin.settingsPresets->GetLibrary().AddPreset(preset);
    }

    // As a host does when the user resizes or zooms.
    void FollowEditor(MemoryDesktop& desktop) const
    {
        if (const std::optional<YEditorSize> size = instance->plugin.GetEditor()->GetSize()) {
            // The corner stays and only the size follows: an editor of 800 by 600 at {20, 20}
            // gives {20, 20, 820, 620}.
            desktop.MoveForeignWindow(
                instance->hostWindow, {corner.x, corner.y, corner.x + size->width, corner.y + size->height});
        }
    }

    const YPoint corner;
    // Guards the replacement of `instance`. Manage holds it while it swaps the instance, and Play
    // holds it during a block. Manage needs no lock for its other uses, since it is the only one
    // that replaces the instance.
    std::mutex life;
    std::unique_ptr<YHostedProduct> instance;
};

class Project {
public:
    // The second track stands at x = 1620, on the right one of the two monitors that Use sets up.
    // Each thread has a generator of its own, so the draws of one do not depend on the timing of
    // the other.
    Project(YDesktopDriver& desktop, uint32_t seed)
        : desktop(desktop)
        , tracks{{desktop, {20, 20}}, {desktop, {kMonitorSide + 20, 20}}}
        , player([this, seed](std::stop_token stop) { Play(stop, std::mt19937(seed + 1)); })
        , host([this, seed](std::stop_token stop) { Manage(stop, std::mt19937(seed + 2)); })
    {
    }

    // After each action of the user.
    void GoOn()
    {
        ++actionCount;
        lastAction = Clock::now();
        // Both threads stamp their time on each turn, even when they have nothing to do. An old
        // time therefore means that a turn does not end.
        if (Clock::now() - lastBlock.load() > kHangLimit) {
            Fail("The audio thread hangs.");
        }
        if (Clock::now() - lastHostTurn.load() > kHangLimit) {
            Fail("The host's thread hangs.");
        }
    }

private:
    void Play(std::stop_token stop, std::mt19937 random)
    {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(10ms)) {
            // On a slow machine large windows repaint for as long as automation comes, and never rest.
            const bool pauses = Clock::now() - lastAction.load() > kSlowAction;
            for (Track& track : tracks) {
                // Only tries the lock: a track that is just being replaced is left out of this
                // round instead of holding up the player. The guard belongs to the if statement
                // and so lasts until the block has been played.
                if (const std::unique_lock guard(track.life, std::try_to_lock); guard && !pauses) {
                    PlayBlock(*track.instance, random);
                }
            }
            lastBlock = Clock::now();
        }
    }

    static void PlayBlock(YHostedProduct& instance, std::mt19937& random)
    {
        // Repeats set the odds: 0x80, 0x90 and 0xB0 come in two of eight draws each, 0xD0 and 0xE0
        // in one.
        constexpr uint8_t kStatuses[] = {0x80, 0x80, 0x90, 0x90, 0xB0, 0xB0, 0xD0, 0xE0};
        constexpr uint8_t kProgramChange = 0xC0;
        // MIDI data bytes have seven bits, so 0 to 127.
        const auto drawData = [&] { return static_cast<uint8_t>(random() % 128); };

        YAudioPlugin& plugin = instance.plugin;
        if (random() % 20 == 0) {
            const auto index = static_cast<int32_t>(random() % plugin.GetParameterCount());
            // The remainder runs from 0 to 100, which gives 0.00 to 1.00 with both ends included.
            plugin.SetParameter(index, random() % 101 / 100.0, YParameterChange::Notify);
        }
        // Only a YException counts as a dropped block. Another exception would leave the thread's
        // function and end the process.
        try {
            if (random() % 10 == 0) {
                // An event comes in one block of ten, and one event of 200 is a program change:
                // about one block in 2000.
                const uint8_t status = random() % 200 == 0 ? kProgramChange : kStatuses[random() % 8];
                instance.plugin.ProcessMIDIEvent(0, {status, drawData(), drawData()});
            }
            if (!std::ranges::all_of(instance.Play(1), [](float sample) { return std::isfinite(sample); })) {
                Fail("The sound is no number.");
            }
        } catch (const YException&) { // the block was dropped while the plug-in changed
        }
    }

    void Manage(std::stop_token stop, std::mt19937 random)
    {
        // The first state is kept for the whole run, so the list is never empty and the remainder
        // that picks a state to load never divides by zero.
        std::vector<YXMLItem> states{tracks[0].instance->SaveState()};
        // The sleep is the loop's step, so `continue` passes through it too and waiting for `due`
        // does not spin.
        for (int due = kActionsBetweenHostSteps; !stop.stop_requested(); std::this_thread::sleep_for(5ms)) {
            lastHostTurn = Clock::now();
            if (actionCount < due) {
                continue;
            }
            // Grows from its own value and not from actionCount, so a late thread catches up: at
            // 80 actions the steps due at 25, 50 and 75 follow in three turns.
            due += kActionsBetweenHostSteps;
            for (const Track& each : tracks) {
                each.FollowEditor(desktop.GetMemory());
            }
            Track& track = tracks[random() % 2];
            track.instance->TakeAutomation();
            // Of 20 draws, 0 to 9 save, 10 to 15 load, and 16 to 19 open the editor anew. Of the
            // last four, 16 and 17 keep the instance, 18 closes the editor and replaces the
            // instance, and 19 replaces it without closing.
            const uint32_t step = random() % 20;
            if (step < 10) {
                // Keeps the first four, then puts the new state second, so there are at most five
                // and the oldest after the first drops out. The size never grows here, so the
                // second argument is not used to fill.
                states.resize(std::min<size_t>(states.size(), 4), states[0]);
                states.insert(states.begin() + 1, track.instance->SaveState());
            } else if (step < 16) {
                track.instance->LoadState(states[random() % states.size()]);
            } else {
                if (step != 19) { // some hosts delete without closing
                    track.instance->plugin.GetEditor()->Close();
                }
                if (step >= 18) {
                    const std::lock_guard guard(track.life);
                    // The lock spans both lines, so the player does not meet an empty pointer.
                    // Assigning alone would make the new instance while the old one still exists.
                    track.instance.reset();
                    track.instance = std::make_unique<YHostedProduct>(desktop, track.corner);
                }
                if (!track.instance->plugin.GetEditor()->Open(track.instance->hostWindow)) {
                    Fail("An editor does not open.");
                }
            }
        }
    }

    YDesktopDriver& desktop;
    Track tracks[2];
    std::atomic<int> actionCount = 0;
    std::atomic<Clock::time_point> lastAction = Clock::now(), lastBlock = Clock::now(),
                                   lastHostTurn = Clock::now();
    // Declared last because the threads start during construction and use the members above. On
    // destruction they are stopped and joined first, before those members go.
    std::jthread player, host;
};

struct Options {
    uint32_t seed = 1;
    int actions = 300;
    // Above 0 it alone decides when the run ends, and `actions` is not looked at.
    int minutes = 0;
    bool trace = false;
};

// Gives nothing for an unknown word and for a number that is missing or not positive; std::atoi
// turns a text without a number into 0, which is refused as well.
std::optional<Options> ReadOptions(std::span<char*> words)
{
    Options options;
    for (size_t i = 1; i < words.size(); ++i) {
        const std::string_view word = words[i];
        const int number = i + 1 < words.size() ? std::atoi(words[i + 1]) : 0;
        if (word == "--trace") {
            options.trace = true;
            continue;
        }
        if (number <= 0) {
            return {};
        }
        if (word == "--seed") {
            options.seed = number;
        } else if (word == "--actions") {
            options.actions = number;
        } else if (word == "--minutes") {
            options.minutes = number;
        } else {
            return {};
        }
        // Steps over the number: in "--seed 7 --trace" the next word read is "--trace".
        ++i;
    }
    return options;
}

WindowKinds Use(const Options& options)
{
    const LibraryFolder folder;
    TestServer silentService;
    silentService.Serve([](const std::string&) { return std::string(); }, TestServer::After::StaySilent);
    folder.Write("YPluginConfiguration.xml",
        "<Configuration Surround=\"1\" WebServiceHost=\"127.0.0.1:" + std::to_string(silentService.port)
            + "\"/>");
    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    desktop.AcceptPumping(true);
    const RECT left{0, 0, kMonitorSide, kMonitorSide}, right{kMonitorSide, 0, 2 * kMonitorSide, kMonitorSide};
    desktop.GetMemory().SetMonitors({{sizeof(MONITORINFO), left, left}, {sizeof(MONITORINFO), right, right}});
    YRandomUser user(desktop, options.seed);
    // Declared after the desktop, the service and the folder, so on return the threads are joined
    // and the instances gone while those still exist.
    Project project(desktop, options.seed);

    WindowKinds reached;
    const auto end = Clock::now() + std::chrono::minutes(options.minutes);
    int count = 0;
    for (; options.minutes > 0 ? Clock::now() < end : count < options.actions; ++count) {
        try {
            user.Act();
            desktop.Run([&] { reached.Note(desktop.GetShownWindows()); });
            // Comes after Note, so a kind that has just been reached is no longer sought.
            user.Seek(reached.FindWayToMissing());
        } catch (const std::exception& failure) {
            Fail("At " + user.GetLastAction() + ": " + failure.what());
        }
        if (options.trace) {
            std::cout << count << ' ' << user.GetLastAction() << std::endl;
        }
        project.GoOn();
    }
    std::cout << count << " actions.\n";
    return reached;
}

} // namespace

int main(int count, char** words)
{
    const std::optional<Options> options = ReadOptions({words, words + count});
    if (!options) {
        std::cerr << "Usage: random-use [--seed N] [--actions N | --minutes N] [--trace]\n";
        return 2;
    }
    // Flushed before the run starts, since a failure ends in std::abort, which need not flush it.
    std::cout << "To repeat it: random-use --trace --seed " << options->seed
              << (options->minutes > 0 ? " --minutes " : " --actions ")
              << (options->minutes > 0 ? options->minutes : options->actions) << std::endl;

    ListenToSystemExceptions([](const char* entry) { Fail(std::string(entry) + " swallows an exception."); });
    const bool hasReachedAll = Use(*options).Report(std::cout);
    // The exit status is 1 only when a run by minutes missed a kind. A run by actions gives 0 even
    // then, though the report lists what is missing.
    return options->minutes > 0 && !hasReachedAll;
}
