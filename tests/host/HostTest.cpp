/*
 * Writes sounds, options and states into a scratch folder, runs the host program on them through
 * the shell, and compares its exit status, its text and the files it leaves. Run does the middle
 * step and keeps the text in said for the checks after it. MakeSound and AtLevel supply input and
 * expected output that can be compared exactly. The last test leaves the program out and uses
 * HostedPlugin directly.
 */
#include "host/HostedPlugin.h"

#include "tests/ScratchFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <sstream>

#include <sndfile.hh>

// These run the host program as its users do, with the test gain: it plays 16 frames late, and is silent
// while a note is held.

namespace {

constexpr int kRate = 8000;

struct Sound {
    int channelCount;
    std::vector<float> samples;
};

class HostTest : public testing::Test {
protected:
    // Answers the program's exit code and keeps what it said.
    int Run(const std::string& arguments)
    {
        const std::string log = PathOf("log");
        // Plug-ins may keep files of the user.
        const std::string command = "cd '" + folder.path.string()
            + "' && HOME=\"$PWD\" XDG_DATA_HOME=\"$PWD\" '" HOST_PROGRAM "' " + arguments;
        // On POSIX this is a wait status, where an exit code of 1 shows as 256, so callers compare
        // it with 0 alone. Each run replaces the log.
        const int status = std::system((command + " > log 2>&1").c_str());
        std::ostringstream text;
        text << std::ifstream(log).rdbuf();
        said = text.str();
        return status;
    }

    // The temporary stream closes at the end of the statement, so the file is complete before the
    // program reads it.
    void Write(const std::string& name, const std::string& text) { std::ofstream(PathOf(name)) << text; }

    void Write(const std::string& name, const Sound& sound)
    {
        SndfileHandle file(
            PathOf(name), SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, sound.channelCount, kRate);
        // The count is of samples, not frames; the channels are interleaved.
        file.write(sound.samples.data(), static_cast<sf_count_t>(sound.samples.size()));
    }

    Sound Read(const std::string& name)
    {
        SndfileHandle file(PathOf(name));
        Sound sound{file.channels(), std::vector<float>(file.frames() * file.channels())};
        file.read(sound.samples.data(), static_cast<sf_count_t>(sound.samples.size()));
        return sound;
    }

    std::string PathOf(const std::string& name) const { return folder.path / name; }

    ScratchFolder folder;
    std::string said;
};

// Different in every frame and channel, and the same at half the level without rounding.
Sound MakeSound(int channelCount, int frameCount)
{
    Sound sound{channelCount, std::vector<float>(static_cast<size_t>(channelCount) * frameCount)};
    for (size_t i = 0; i < sound.samples.size(); ++i)
        sound.samples[i] = static_cast<float>(i % 4096 + 1) / 8192;
    return sound;
}

std::vector<float> AtLevel(float level, std::vector<float> samples)
{
    for (float& sample : samples)
        sample *= level;
    return samples;
}

// VST2 comes first and VST3 second, so 1 - i picks the other interface. The space at the end lets
// arguments be appended.
const std::string kPlugins[] = {"--vst2 '" TEST_BUNDLE "' ", "--vst3 '" TEST_BUNDLE "' "};

} // namespace

TEST_F(HostTest, PlaysAFileThroughEitherInterface)
{
    for (const std::string& plugin : kPlugins) {
        for (const int channelCount : {1, 2}) {
            const Sound sound = MakeSound(channelCount, 3000);
            Write("in.wav", sound);
            // Even blocks, uneven ones and one longer than the whole sound must give the same
            // result.
            for (const std::string blocks : {"512", "1,700,3,64", "8192"}) {
                ASSERT_EQ(Run(plugin + "in.wav out.wav --set Gain=0.5 --block " + blocks), 0) << said;
                const Sound played = Read("out.wav");
                EXPECT_EQ(played.channelCount, channelCount);
                // The output has the input's length and isn't shifted, so the program has to make
                // up for the 16 frames of latency.
                EXPECT_EQ(played.samples, AtLevel(0.5, sound.samples)) << plugin << blocks;
            }
        }
    }
}

TEST_F(HostTest, GivesBrisaltoAllChannelsOfASurroundFile)
{
    // Run makes the scratch folder the user's home and data folder, so the plug-in finds its
    // configuration here.
    std::filesystem::create_directories(folder.path / "Corvelle");
    Write("Corvelle/YPluginConfiguration.xml", R"(<Configuration Surround="1"/>)");
    for (const std::string plugin : {"--vst2 ", "--vst3 "}) {
        for (const int channelCount : {4, 6}) {
            const Sound sound = MakeSound(channelCount, 3000);
            Write("in.wav", sound);
            ASSERT_EQ(Run(plugin + "'" PRODUCT_BUNDLE "' in.wav out.wav"), 0) << said;
            const std::vector<float> played = Read("out.wav").samples;
            ASSERT_EQ(played.size(), sound.samples.size());
            // Visits the last channel of each frame: samples 3, 7, 11 and so on for four channels.
            for (size_t i = channelCount - 1; i < played.size(); i += channelCount) {
                ASSERT_NEAR(played[i], sound.samples[i], 1e-6) << "the last channel passes";
            }
        }
    }
}

TEST_F(HostTest, PlaysNotesAtTheirFrame)
{
    const Sound sound = MakeSound(1, 3000);
    Write("in.wav", sound);
    // The plug-in hushes what it plays at that moment, which entered it 16 frames earlier.
    std::vector<float> expected = sound.samples;
    // At 8000 frames a second the note at 0.1 s for 0.05 s begins at frame 800 and lasts 400, so
    // frames 784 to 1183 are silent. The second begins at 2400 and lasts 80.
    std::fill_n(expected.begin() + 800 - 16, 400, 0.0f);
    std::fill_n(expected.begin() + 2400 - 16, 80, 0.0f);

    // Also tries a comment, both kinds of line end, leading spaces and an empty line. Options in a
    // file have no dashes.
    Write("options", "# two notes\r\n  note 60,0.1,0.05\n\nnote 60,0.3,0.01,1\nblock 1000,7\n");
    for (const std::string& plugin : kPlugins) {
        ASSERT_EQ(Run(plugin + "in.wav out.wav --options options"), 0) << said;
        EXPECT_EQ(Read("out.wav").samples, expected) << plugin;
    }
}

TEST_F(HostTest, ChangesParametersAndTheRate)
{
    Write("in.wav", MakeSound(1, 3000));
    for (const std::string& plugin : kPlugins) {
        // Names the gain once by index and once by name, with the later change first. At the new
        // rate 0.1 s is frame 1600.
        ASSERT_EQ(Run(plugin + "in.wav out.wav --rate 16000 --block 100 --set 0=0.5@0.1 --set Gain=0@0"), 0)
            << said;
        EXPECT_EQ(SndfileHandle(PathOf("out.wav")).samplerate(), 16000);
        const Sound played = Read("out.wav");
        // The change shows 16 frames early, in what entered before it: sample 1583 is still silent
        // and 1584 sounds.
        EXPECT_EQ(played.samples[1600 - 17], 0);
        EXPECT_GT(played.samples[1600 - 16], 0);
    }
}

TEST_F(HostTest, MovesStateBetweenTheInterfaces)
{
    for (const int saving : {0, 1}) {
        // Each interface saves once and the other one loads, so both must use the same form of
        // state.
        ASSERT_EQ(Run(kPlugins[saving] + "--set Gain=0.25 --save state"), 0) << said;
        ASSERT_EQ(Run(kPlugins[1 - saving] + "--load state --list"), 0) << said;
        EXPECT_EQ(said, "Test gain, latency 16 frames\n   0  Gain                      0.2500  25 %\n");
    }
}

TEST_F(HostTest, TellsWhatWentWrong)
{
    // Its first word also serves below, where the file is read as options and "no" is taken for
    // one.
    Write("text", "no sound, no library, no state");
    Write("in.wav", MakeSound(2, 100));
    Write("eight.wav", MakeSound(8, 100));
    const struct {
        std::string arguments;
        // Only the beginning is compared, as some messages go on with a reason.
        std::string message;
    } cases[] = {
        {"", "No plug-in is named."},
        {"missing.so", "The library can't be opened: "},
        {"./text", "The library can't be opened: "},
        {"--vst2 '" HOST_PROGRAM "'", "The library can't be opened: "},
        {kPlugins[0] + "missing.wav", "The file missing.wav can't be played: "},
        {kPlugins[0] + "text", "The file text can't be played: "},
        {kPlugins[0] + "eight.wav", "The plug-in does not play 8 channels."},
        {kPlugins[1] + "eight.wav", "The plug-in does not play 8 channels."},
        {kPlugins[0] + "in.wav missing/out.wav", "The file missing/out.wav can't be written: "},
        {kPlugins[0] + "in.wav ./in.wav", "The output would overwrite the input."},
        {kPlugins[0] + "--load missing", "The file missing can't be read."},
        {kPlugins[0] + "--load text", "The plug-in can't read the state."},
        {kPlugins[1] + "--load text", "The plug-in can't read the state."},
        {kPlugins[0] + "--save missing/state", "The file missing/state can't be written."},
        {kPlugins[0] + "--set Volume=1", "The plug-in has no parameter \"Volume\"."},
        {"--set Gain=2", "\"2\" is no number from 0 to 1."},
        {"--set Gain", "\"Gain\" names no value."},
        {"--block 64,", "\"\" is no number from 1 to 8192."},
        {"--note 60.5", "\"60.5\" is no whole number."},
        {"--stress 5m", "\"5m\" is no number from "},
        {"--rate", "The option \"rate\" needs a value."},
        {"--loud", "There is no option \"loud\"."},
        {"--options text", "There is no option \"no\"."},
        {"a b c d", "There is one file too many: d."},
    };
    for (const auto& [arguments, message] : cases) {
        EXPECT_NE(Run(arguments), 0) << arguments;
        EXPECT_TRUE(said.starts_with(message)) << arguments << ": " << said;
        // An error is told in exactly one line.
        EXPECT_EQ(std::count(said.begin(), said.end(), '\n'), 1) << said;
    }
    // No failed run may have touched its input, above all the one told to write to ./in.wav.
    EXPECT_EQ(Read("in.wav").samples, MakeSound(2, 100).samples);
}

// The same moment of what the program does for hours when it is asked to.
TEST_F(HostTest, FindsNoFaultInBrisaltoUnderStress)
{
    Write("state", R"(<settings BandCount="3" Limit0="2.4" Limit1="3.3" ChannelMode="Mono + Stereo" AGC="1"
            upsampling="2"><band0/><band1 ADSREnabled="1"/><band2 parameterModeEnum="Granular"/>
        <LFOs><LFO0 Enabled="1" Frequency="5"><Parameter ParameterName="Band limit 1" MaxValue="0.9"/></LFO0>
        </LFOs></settings>)");
    // The fixed seed lets a failure be repeated.
    EXPECT_EQ(Run("--stress 3 --seed 27 --load state '" PRODUCT_BUNDLE "'"), 0) << said;
}

TEST_F(HostTest, NamesTheRoundOfAFault)
{
    const float level = 1e9f;
    // The test gain takes the bytes of one float as its state. That brings in a level that --set
    // would refuse, as it takes 0 to 1 only.
    Write("loud", std::string(reinterpret_cast<const char*>(&level), sizeof level));
    EXPECT_NE(Run(kPlugins[0] + "--stress 50 --seed 1 --load loud"), 0);
    EXPECT_NE(said.find("The plug-in played a sample of "), std::string::npos) << said;
    // The message must offer a seed that repeats the faulty round alone.
    EXPECT_NE(said.find("This repeats the next one: --stress 1 --seed "), std::string::npos) << said;
}

TEST(HostedPlugin, StartsAfreshWithAnotherFormat)
{
    for (const PluginInterface interface : {PluginInterface::VST2, PluginInterface::VST3}) {
        const std::unique_ptr<HostedPlugin> plugin = HostedPlugin::Open(TEST_BUNDLE, interface);
        // The same instance is started again each time, with the rate changing along with the
        // channels: 88200 for two, 44100 for one.
        for (const int channelCount : {2, 1, 2}) {
            plugin->Start(44100.0 * channelCount, 32, channelCount);
            std::vector<float> input(32, 0.5f), left(32), right(32);
            float *inputs[] = {input.data(), input.data()}, *outputs[] = {left.data(), right.data()};
            // A block without frames must be accepted and do no harm to the next one.
            plugin->Process({0, inputs, outputs, 0, {}, {}});
            plugin->Process({32, inputs, outputs, 0, {}, {}});
            // Frame 31 lies beyond the 16 frames of latency, so the input has arrived. With one
            // channel the right buffer keeps its zeros.
            EXPECT_EQ(left[31], 0.5f);
            EXPECT_EQ(right[31], channelCount == 2 ? 0.5f : 0.0f);
        }
        EXPECT_THROW(plugin->Start(44100, 32, 8), std::runtime_error);
    }
}
