/*
 * Runs the rounds in a forked child, so that a crash of the plug-in ends the child and not the
 * test. Both processes share one Progress: PlayRounds writes the round and the memory in use, and
 * Watch reads them to show them and to notice a round that hangs. RunStressTest judges by the
 * child's exit status and makes from the round number the seed that repeats a failure.
 */
#include "host/StressTest.h"

#include "host/HostOptions.h"
#include "host/StressedPlugin.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <new>
#include <random>
#include <thread>

#include <malloc.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {

constexpr auto kLongestRound = 10min; // on a busy machine, under tools that slow it down
constexpr size_t kMostKeptBytes = 10'000'000;

// What the process of the rounds tells the one that watches it.
struct Progress {
    // Counts from 0 and is set before the round starts, so after a failure it is also the number
    // of rounds that went well.
    std::atomic<uint32_t> round = 0;
    std::atomic<size_t> bytesInUse = 0; // after the round before
};

Progress& ShareProgress()
{
    // Shared memory, mapped before the fork: on ordinary memory the child would write to a copy
    // that the parent does not see.
    void* const memory =
        mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED)
        throw std::runtime_error("There is no memory for the stress test.");
    return *new (memory) Progress;
}

// Its states wander between the instances.
void PlayRound(const HostOptions& options, std::vector<std::vector<char>> states, uint32_t seed)
{
    // The dice and the copy of the states belong to this round alone. Nothing drawn or saved in an
    // earlier round comes in, so the seed is enough to repeat it.
    Dice dice(seed);
    std::vector<std::unique_ptr<StressedPlugin>> plugins;
    const auto open = [&] {
        // Rolled even when the options name the interface.
        const PluginInterface interface = dice.Pick({PluginInterface::VST2, PluginInterface::VST3});
        plugins.push_back(
            std::make_unique<StressedPlugin>(options.library, options.interface.value_or(interface)));
        plugins.back()->Play(dice);
    };

    open();
    for (int step = dice.Roll(0, 60); step > 0; --step) {
        const int place = dice.Roll(0, static_cast<int>(plugins.size()) - 1);
        // Keeps from one to three instances open: a new one comes only below three, and one goes
        // only while another remains.
        if (plugins.size() < 3 && dice.HasLuck(0.05)) {
            open();
        } else if (plugins.size() > 1 && dice.HasLuck(0.03)) {
            // Destroying the future would wait for the sound too, but drop what it has thrown.
            // Finish brings that failure out.
            plugins[place]->Finish();
            plugins.erase(plugins.begin() + place);
        } else if (options.showsEditor && dice.HasLuck(0.4)) {
            plugins[place]->UseEditor(dice);
        } else {
            plugins[place]->Change(dice, states);
        }
    }
    for (const auto& plugin : plugins)
        plugin->Finish();
}

size_t CountBytesInUse()
{
    // Large blocks are mapped on their own and counted apart from the rest of the heap, hence the
    // sum.
    const struct mallinfo2 memory = mallinfo2();
    return memory.uordblks + memory.hblkhd;
}

void PlayRounds(const HostOptions& options, const std::vector<std::vector<char>>& states, uint32_t seed,
    Progress& progress)
{
    // New memory is filled with bytes of 0xFF, which are no numbers: whoever reads before writing is heard.
    mallopt(M_PERTURB, 0x100);

    const auto end = Clock::now() + std::chrono::duration<double>(options.stressSeconds);
    const auto isOver = [&](uint32_t round) {
        // A number of rounds goes before the time. When time decides, the round under way is still
        // finished.
        return options.stressRounds > 0 ? round >= static_cast<uint32_t>(options.stressRounds)
                                        : Clock::now() >= end;
    };
    size_t firstBytesInUse = 0;
    for (uint32_t round = 0; !isOver(round); ++round) {
        progress.round = round;
        PlayRound(options, states, seed + round);
        const size_t bytesInUse = CountBytesInUse();
        progress.bytesInUse = bytesInUse;
        if (round == 0)
            firstBytesInUse = bytesInUse;
        // Measured against the first round, since a library may rightly keep something once it was
        // loaded. After a first round with 30 MB, more than 40 MB fails.
        if (bytesInUse > firstBytesInUse + kMostKeptBytes)
            throw std::runtime_error("The plug-in keeps memory after it is closed.");
    }
    // From the last round's number to the count of rounds: after three rounds it goes from 2 to 3.
    ++progress.round;
}

// Answers the child's status as wait does.
int Watch(pid_t child, const Progress& progress)
{
    const bool hasTerminal = isatty(STDERR_FILENO);
    auto roundStart = Clock::now();
    for (uint32_t round = 0;;) {
        int status = 0;
        if (waitpid(child, &status, WNOHANG) == child) {
            if (hasTerminal)
                std::fprintf(stderr, "\r\33[K");
            return status;
        }
        if (round != progress.round) {
            round = progress.round;
            roundStart = Clock::now();
        } else if (Clock::now() > roundStart + kLongestRound) {
            std::fputs("The plug-in hangs.\n", stderr);
            // The loop goes on, and a later waitpid fetches the status of the abort.
            kill(child, SIGABRT);
            roundStart = Clock::now(); // it may take a while to report
        }
        if (hasTerminal)
            std::fprintf(stderr, "\rRound %u, %zu kB in use ", round + 1, progress.bytesInUse / 1024);
        std::this_thread::sleep_for(100ms);
    }
}

} // namespace

void RunStressTest(const HostOptions& options, const std::vector<std::vector<char>>& states)
{
    const uint32_t seed = options.seed.value_or(std::random_device{}());
    std::printf("The seed is %u.\n", seed);
    std::fflush(nullptr); // or the child would print it too
    Progress& progress = ShareProgress();

    // The plug-in lives in a process of its own, whose end is seen whatever causes it.
    const pid_t child = fork();
    if (child < 0)
        throw std::runtime_error("There is no process for the stress test.");
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        PlayRounds(options, states, seed, progress);
        // The child goes back through the caller like any run, and main gives 0. What PlayRounds
        // throws becomes its exit code 1, so both processes rely on main here.
        return;
    }
    const int status = Watch(child, progress);
    const uint32_t rounds = progress.round;
    if (status != 0) {
        // Round n is seeded with the seed plus n. If seed 7 fails after 3 rounds, the next one had
        // seed 10, and a single round with seed 10 plays the same.
        throw std::runtime_error((WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "Failure")
            + (" after " + std::to_string(rounds)) + " rounds. This repeats the next one: --stress 1 --seed "
            + std::to_string(seed + rounds));
    }
    std::printf("All %u rounds went well. They left %zu kB in use.\n", rounds, progress.bytesInUse / 1024);
}
