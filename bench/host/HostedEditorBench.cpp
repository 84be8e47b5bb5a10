#include "bench/Usage.h"
#include "host/EditorWindow.h"
#include "tests/EmptyHome.h"
#include "tests/VirtualDisplay.h"
#include "windows/user/Desktop.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <thread>

#include <malloc.h>

// The product's library in a host on an X server, whose own time is not counted. The library is unloaded with
// its last instance, so the next editor is a first one again.

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr int kRate = 44100;
constexpr int kBlockSize = 512;

struct Stage {
    explicit Stage(const benchmark::State& state)
        : interface(state.range(0) == 2 ? PluginInterface::VST2 : PluginInterface::VST3)
    {
    }

    // With the six bands that ./run plays.
    std::unique_ptr<HostedPlugin> MakeInstance() const
    {
        std::ifstream chord(CHORD_SETTINGS);
        std::unique_ptr<HostedPlugin> plugin = HostedPlugin::Open(PRODUCT_BUNDLE, interface);
        plugin->LoadState({std::istreambuf_iterator<char>(chord), {}});
        plugin->Start(kRate, kBlockSize, 2);
        return plugin;
    }

    std::unique_ptr<EditorWindow> Show(HostedPlugin& plugin)
    {
        auto window = std::make_unique<EditorWindow>(plugin);
        const Clock::time_point limit = Clock::now() + 30s;
        while (!IsPainted(*window)) {
            if (Clock::now() > limit) {
                throw std::runtime_error("The editor stays black.");
            }
            window->Run(1ms);
        }
        return window;
    }

    // Pictures come from the top down, over the host's black.
    bool IsPainted(const EditorWindow& window)
    {
        X11Connection& x = display.GetConnection();
        const int row = std::min<int>(window.GetSize().height, x.GetScreen().height_in_pixels) - 1;
        const auto image = x.Await(xcb_get_image_reply,
            xcb_get_image(x, XCB_IMAGE_FORMAT_Z_PIXMAP, window.GetWindow(), 100, row, 1, 1, 0xFFFFFF));
        return image && std::ranges::any_of(std::span(xcb_get_image_data(image.get()), 3), std::identity());
    }

    const PluginInterface interface;
    const EmptyHome home;
    VirtualDisplay display;
};

// A note that swells and fades, so that all meters move.
void PlayBlock(HostedPlugin& plugin, int64_t position)
{
    float left[kBlockSize], right[kBlockSize];
    for (int frame = 0; frame < kBlockSize; ++frame) {
        const double time = static_cast<double>(position + frame) / kRate;
        left[frame] = right[frame] =
            static_cast<float>((std::fmod(110 * time, 1) - 0.5) * std::sin(5 * time));
    }
    float* channels[] = {left, right};
    plugin.Process({kBlockSize, channels, channels, position, {}, {}});
}

void ForBothInterfaces(benchmark::internal::Benchmark* benchmark)
{
    benchmark->ArgName("vst")->Arg(2)->Arg(3)->Unit(benchmark::kMillisecond);
}

// From the host's call to the picture. "processor_ms" is what all threads take meanwhile.
void MeasureOpening(benchmark::State& state, Stage& stage)
{
    double used = 0;
    for (auto _ : state) {
        const auto plugin = stage.MakeInstance();
        const Clock::time_point start = Clock::now();
        const double usedBefore = GetProcessSeconds();
        const auto window = stage.Show(*plugin);
        used += GetProcessSeconds() - usedBefore;
        state.SetIterationTime(Seconds(Clock::now() - start).count());
    }
    state.counters["processor_ms"] = benchmark::Counter(1000 * used, benchmark::Counter::kAvgIterations);
}

// At most 200 ms.
void FirstEditor(benchmark::State& state)
{
    Stage stage(state);
    MeasureOpening(state, stage);
}
BENCHMARK(FirstEditor)->Apply(ForBothInterfaces)->UseManualTime()->Iterations(10);

// At most 100 ms.
void FurtherEditor(benchmark::State& state)
{
    Stage stage(state);
    const auto first = stage.MakeInstance();
    const auto window = stage.Show(*first);
    const int aside = 2000; // else its pixels would pass for those of the next one
    xcb_configure_window(stage.display.GetConnection(), window->GetWindow(), XCB_CONFIG_WINDOW_X, &aside);
    stage.display.Synchronize();
    MeasureOpening(state, stage);
}
BENCHMARK(FurtherEditor)->Apply(ForBothInterfaces)->UseManualTime()->Iterations(10);

// "percent" of a core for the plug-in's own threads: at most 5 while it plays, and 1 once the meters have
// come to rest after it. "host_percent" is the host's loop, with its idle calls.
void OpenEditor(benchmark::State& state, bool isPlaying)
{
    Stage stage(state);
    const auto plugin = stage.MakeInstance();
    const auto window = stage.Show(*plugin);
    const auto runFor = [&](Clock::duration length) {
        for (const Clock::time_point end = Clock::now() + length; Clock::now() < end;) {
            window->Run(20ms);
        }
    };
    std::atomic<double> usedForSound = 0;
    std::jthread audio([&](const std::stop_token& stop) {
        const Clock::time_point start = Clock::now();
        for (int64_t position = 0; !stop.stop_requested(); position += kBlockSize) {
            std::this_thread::sleep_until(start + Seconds(static_cast<double>(position) / kRate));
            PlayBlock(*plugin, position);
            usedForSound = GetThreadSeconds();
        }
    });
    runFor(1s);
    if (!isPlaying) {
        audio = {};
        runFor(5s);
    }

    const Clock::time_point start = Clock::now();
    const double usedBefore = GetProcessSeconds() - usedForSound, usedByHostBefore = GetThreadSeconds();
    for (auto _ : state) {
        runFor(1s);
    }
    const double used = GetProcessSeconds() - usedForSound - usedBefore;
    const double usedByHost = GetThreadSeconds() - usedByHostBefore;
    const double seconds = Seconds(Clock::now() - start).count();
    state.counters["percent"] = 100 * (used - usedByHost) / seconds;
    state.counters["host_percent"] = 100 * usedByHost / seconds;
}
BENCHMARK_CAPTURE(OpenEditor, playing, true)->Apply(ForBothInterfaces)->Iterations(5);
BENCHMARK_CAPTURE(OpenEditor, stopped, false)->Apply(ForBothInterfaces)->Iterations(5);

double GetKeptMegabytes()
{
    malloc_trim(0);
    return GetResidentMegabytes();
}

double GetAllocatedKilobytes()
{
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e3;
}

// "MB" of the first instance, which has played and shows its editor, with the library itself: at most 40.
// "growth_kB" of what is allocated over all openings: none. The C library counts the freed blocks that a
// thread keeps for reuse, unless GLIBC_TUNABLES=glibc.malloc.tcache_count=0 is set.
void Memory(benchmark::State& state)
{
    Stage stage(state);
    const double without = GetKeptMegabytes();
    const auto plugin = stage.MakeInstance();
    for (int block = 0; block < 100; ++block) {
        PlayBlock(*plugin, block * kBlockSize);
    }
    {
        const auto window = stage.Show(*plugin);
        state.counters["MB"] = GetKeptMegabytes() - without;
    }
    for (int opening = 0; opening < 20; ++opening) { // the allocator's own caches fill
        stage.Show(*plugin);
    }
    const double before = GetAllocatedKilobytes();
    for (auto _ : state) {
        stage.Show(*plugin);
    }
    state.counters["growth_kB"] = GetAllocatedKilobytes() - before;
}
BENCHMARK(Memory)->Apply(ForBothInterfaces)->Iterations(200);

double CountSockets()
{
    return std::count_if(std::filesystem::directory_iterator("/proc/self/fd"), {},
        [](const auto& descriptor) { return descriptor.is_socket(); });
}

double CountWindowThreads()
{
    return std::count_if(std::filesystem::directory_iterator("/proc/self/task"), {}, [](const auto& thread) {
        std::string name;
        std::getline(std::ifstream(thread.path() / "comm"), name);
        return name == Desktop::kThreadName;
    });
}

// Making and deleting an instance beside one that has played. They have no "connections" and no
// "window_threads".
void InstanceWithoutEditor(benchmark::State& state)
{
    Stage stage(state);
    const double sockets = CountSockets();
    const auto first = stage.MakeInstance();
    PlayBlock(*first, 0);
    for (auto _ : state) {
        stage.MakeInstance();
    }
    state.counters["connections"] = CountSockets() - sockets;
    state.counters["window_threads"] = CountWindowThreads();
}
BENCHMARK(InstanceWithoutEditor)->Apply(ForBothInterfaces);

} // namespace
