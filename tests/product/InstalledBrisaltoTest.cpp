#include "gui/graphs/YPiano.h"
#include "tests/EmptyHome.h"
#include "tests/VirtualDisplay.h"
#include "tests/editor/YHostedProduct.h"
#include "tests/product/Amplitude.h"

#include <gtest/gtest.h>

#include <thread>

#include <sndfile.hh>

// The product as users get it: installed, and opened by a host program on an X server for the first time.

namespace {

using namespace std::chrono_literals;

constexpr int kRate = 44100;
constexpr int kChannelCount = 2;
constexpr double kNote = 220;
constexpr double kSixth = 369.99; // no voice of the first chord has a partial there
constexpr int32_t kKeyOfSixth = 2 * 12 + 9; // the keys begin two octaves below the note

// The middle of the key's lower end in the editor, as the same editor has it on the desktop in memory.
YPoint FindKey(int32_t key)
{
    YDesktopDriver desktop{YDesktopDriver::StyleMaker()};
    YHostedProduct host(desktop);
    host.Open();
    const YPiano& piano = desktop.Find<YPiano>("piano");
    return desktop.Run([&] {
        const YRect area = piano.innerRect;
        std::vector<YPoint> points;
        for (int32_t y = area.bottom; y >= area.top && points.empty(); --y) {
            for (int32_t x = area.left; x <= area.right; ++x) {
                if (piano.GetKeyAt({x, y}) == key) {
                    points.push_back({x, y - 5});
                }
            }
        }
        return piano.windowPosition + points.at(points.size() / 2);
    });
}

void WriteNote(const std::string& path)
{
    SndfileHandle file(path, SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, kChannelCount, kRate);
    std::vector<float> samples;
    for (int frame = 0; frame < 2 * kRate; ++frame) {
        samples.insert(samples.end(), kChannelCount,
            static_cast<float>(0.5 * std::fmod(frame * kNote / kRate, 1) - 0.25));
    }
    file.write(samples.data(), std::ssize(samples));
}

std::vector<float> ReadLeftChannel(const std::string& path)
{
    SndfileHandle file(path);
    std::vector<float> left;
    for (float frame[kChannelCount]; file.channels() == kChannelCount && file.readf(frame, 1) == 1;) {
        left.push_back(frame[0]);
    }
    return left;
}

// The median of short pieces: it misses the gap where the host begins the note again.
double GetLevel(std::span<const float> sound, double frequency)
{
    constexpr size_t kPiece = kRate / 10;
    std::vector<double> levels;
    for (size_t start = 0; start + kPiece <= sound.size(); start += kPiece) {
        levels.push_back(GetAmplitude(sound.subspan(start, kPiece), frequency));
    }
    std::ranges::sort(levels);
    return levels.at(levels.size() / 2);
}

// However slowly it comes, unless it stands still.
bool AwaitMoreSound(const std::string& recording, int seconds)
{
    uintmax_t size = std::filesystem::file_size(recording);
    const uintmax_t wanted = size + seconds * kRate * kChannelCount * sizeof(float);
    for (int idleTurns = 0; size < wanted && idleTurns < 6000; ++idleTurns) {
        std::this_thread::sleep_for(10ms);
        if (const uintmax_t now = std::filesystem::file_size(recording); std::exchange(size, now) != now) {
            idleTurns = 0;
        }
    }
    return size >= wanted;
}

struct Copy {
    const char* interface;
    const char* path; // below the prefix
};

void PrintTo(const Copy& copy, std::ostream* out) { *out << copy.interface; }

class InstalledBrisalto : public testing::TestWithParam<Copy> { };

TEST_P(InstalledBrisalto, AClickOnAKeyAddsItsVoiceAndTheStateBringsItBack)
{
    const YPoint key = FindKey(kKeyOfSixth);
    const ScratchFolder work;
    const EmptyHome home;
    const std::string program = BUILD_FOLDER "/brisalto-host",
                      interface = std::string("--") + GetParam().interface,
                      plugin = work.path / GetParam().path, note = work.path / "note.wav",
                      live = work.path / "live.wav", state = work.path / "state",
                      restored = work.path / "restored.wav";
    WriteNote(note);

    // With a component's name, the list of files that a real installation has left in the build stays as it
    // is.
    ASSERT_TRUE(ChildProgram({"env", "-u", "DESTDIR", CMAKE_PROGRAM, "--install", BUILD_FOLDER, "--prefix",
                                 work.path, "--component", "Unspecified"})
                    .End());

    const VirtualDisplay display;
    ChildProgram host({program, interface, "--editor", "--save", state, plugin, note, live});
    const std::string opened = host.ReadLine();
    ASSERT_TRUE(opened.starts_with("The editor is in window ")) << opened;
    const std::string window = std::to_string(std::stoul(opened.substr(opened.rfind(' '))));
    ASSERT_TRUE(AwaitMoreSound(live, 1));

    // The editor may be higher than the screen, so its key is brought to the pointer.
    VirtualDisplay::RunXdotool({"windowmove", "--", window, std::to_string(600 - key.x),
        std::to_string(600 - key.y), "mousemove", "600", "600", "click", "1"});
    // The opposite comes first, for hosts that ignore a value that they know.
    for (const std::string value : {"0.0000", "1.0000"}) {
        ASSERT_EQ(host.ReadLine(), "Edit: Band 1 - Octave 0 - A 0 = " + value);
    }
    ASSERT_TRUE(AwaitMoreSound(live, 2));
    ASSERT_TRUE(host.End(SIGTERM));

    const std::vector<float> recording = ReadLeftChannel(live);
    ASSERT_GE(recording.size(), 3u * kRate);
    const auto before = std::span(recording).first(kRate), after = std::span(recording).last(kRate);
    EXPECT_GT(GetLevel(before, kNote), 0.05);
    EXPECT_LT(GetLevel(before, kSixth), 0.015);
    EXPECT_GT(GetLevel(after, kNote), 0.05);
    EXPECT_GT(GetLevel(after, kSixth), 0.05);

    ASSERT_TRUE(ChildProgram({program, interface, "--load", state, plugin, note, restored}).End());
    const std::vector<float> again = ReadLeftChannel(restored);
    EXPECT_GT(GetLevel(again, kNote), 0.05);
    EXPECT_GT(GetLevel(again, kSixth), 0.05);
}

INSTANTIATE_TEST_SUITE_P(, InstalledBrisalto,
    testing::Values(Copy{"vst2", "lib/vst/Brisalto.so"}, Copy{"vst3", "lib/vst3/Brisalto.vst3"}),
    testing::PrintToStringParamName());

} // namespace
