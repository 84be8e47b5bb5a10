/*
 * Drives YAudioPluginVST3Adapter as a VST3 host would, through its interfaces, and looks straight
 * into the wrapped MIDITestPlugin to see what arrived there. The host objects at the top feed it
 * parameter queues and streams that behave awkwardly in chosen ways, and record what it reports.
 * The fixture builds and initialises a new adapter for each test and checks at the end that
 * nothing still holds it. Tests usually hand over a block through Process() or one of its helpers,
 * then compare the plug-in's gain, notes, controllers or time. Parameter values travel between 0
 * and 1, while the gain is twice its value: 0.4 arrives as 0.8.
 */
#include "plugin/vst3/YAudioPluginVST3Adapter.h"

#include "plugin/YHostMessenger.h"
#include "tests/AllocationCounter.h"
#include "tests/SystemExceptions.h"
#include "tests/TextPrinting.h"
#include "tests/plugin/BlockCheck.h"
#include "tests/plugin/midi/MIDITestPlugin.h"

#include "host/Vst3HostObjects.h"

#include <functional>
#include <stdexcept>
#include <thread>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

// The automation of one parameter, which may have no points.
class TestQueue final : public HostObject<IParamValueQueue> {
public:
    // By default the points lie on consecutive samples from 0 on, so three points reach past the
    // end of a block of one sample.
    TestQueue(uint32_t id, std::vector<double> points, int32_t start = 0, int32_t distance = 1)
        : id(id)
        , points(std::move(points))
        , start(start)
        , distance(distance)
    {
    }

    uint32_t getParameterId() override { return id; }
    int32_t getPointCount() override { return static_cast<int32_t>(points.size()); }
    Result getPoint(int32_t index, int32_t& offset, double& value) override
    {
        // With start 0 and distance 128, the point of index 2 lies at sample 256.
        offset = start + index * distance;
        // at() throws for an index outside the points, so reading past getPointCount() can't go
        // unnoticed.
        value = points.at(index);
        return Result::Success;
    }
    Result addPoint(int32_t, double, int32_t&) override { return Result::NotImplemented; }

private:
    uint32_t id;
    std::vector<double> points;
    int32_t start, distance;
};

// Counts one queue more than it has.
class TestChanges final : public HostObject<IParameterChanges> {
public:
    explicit TestChanges(std::vector<TestQueue> queues)
        : queues(std::move(queues))
    {
    }

    // The surplus index gets nullptr from getParameterData(), so the adapter has to check each
    // queue instead of relying on the count: two queues are announced as three.
    int32_t getParameterCount() override { return static_cast<int32_t>(queues.size()) + 1; }
    IParamValueQueue* getParameterData(int32_t index) override
    {
        // The pointers lead into the vector, which doesn't change after construction, so they stay
        // valid as long as this object lives.
        return index < static_cast<int32_t>(queues.size()) ? &queues[index] : nullptr;
    }
    IParamValueQueue* addParameterData(const uint32_t&, int32_t&) override { return nullptr; }

private:
    std::vector<TestQueue> queues;
};

// Fails without telling that it read nothing.
class BrokenStream : public HostObject<IBStream> {
public:
    // Like the other methods here, this leaves its out-parameter untouched, so the caller finds
    // there only what it stored before the call.
    Result read(void*, int32_t, int32_t*) override { return Result::False; }
    Result write(void*, int32_t, int32_t*) override { return Result::False; }
    Result seek(int64_t, int32_t, int64_t*) override { return Result::False; }
    Result tell(int64_t*) override { return Result::False; }
};

// Hands over and takes a few bytes at a time, and fails at its end.
class SlowStream final : public BrokenStream {
public:
    explicit SlowStream(std::vector<char> bytes = {}, size_t room = SIZE_MAX)
        : bytes(std::move(bytes))
        , room(room)
    {
    }

    // 25 bytes come as 10, 10 and 5. The next call reports 0 bytes and False, so the caller must
    // take this failure for the end and keep what it already has.
    Result read(void* buffer, int32_t count, int32_t* readCount) override
    {
        *readCount = static_cast<int32_t>(std::min<size_t>({bytes.size() - position, kMost, size_t(count)}));
        std::copy_n(bytes.begin() + position, *readCount, static_cast<char*>(buffer));
        position += *readCount;
        return *readCount > 0 ? Result::Success : Result::False;
    }
    // When the room is used up this still answers Success, but with 0 bytes written. Only a caller
    // that watches the count notices, and one that merely repeats the rest would never finish.
    Result write(void* buffer, int32_t count, int32_t* written) override
    {
        *written = static_cast<int32_t>(std::min<size_t>({room - bytes.size(), kMost, size_t(count)}));
        bytes.insert(bytes.end(), static_cast<char*>(buffer), static_cast<char*>(buffer) + *written);
        return Result::Success;
    }

    std::vector<char> bytes;

private:
    static constexpr size_t kMost = 10;

    // The bytes given to the constructor must not exceed this, as write() subtracts their number
    // from it without a sign.
    const size_t room;
    // Counts for reading alone. write() appends without moving it, so a stream that was just
    // filled can be read from its first byte without a seek.
    ptrdiff_t position = 0;
};

// Takes all, but doesn't tell how much that was.
class SilentStream final : public BrokenStream {
public:
    // The count pointer is ignored, so a caller has to take Success with an untouched count as
    // everything written.
    Result write(void*, int32_t count, int32_t*) override
    {
        size += count;
        return Result::Success;
    }

    int32_t size = 0;
};

// What the plug-in tells the host of.
class TestHandler final : public HostObject<IComponentHandler> {
public:
    // Only counts. The handler is a member of the fixture, so release() must never delete it.
    uint32_t addRef() override { return ++references; }
    uint32_t release() override { return --references; }
    Result beginEdit(uint32_t) override { return Result::Success; }
    Result performEdit(uint32_t id, double value) override
    {
        // Records the edit before onEdit runs, so it is kept even when onEdit throws.
        edits.emplace_back(id, value);
        onEdit();
        return Result::Success;
    }
    Result endEdit(uint32_t) override { return Result::Success; }
    Result restartComponent(int32_t flags) override
    {
        restarts.push_back(flags);
        return Result::Success;
    }

    // The 1 stands for the fixture's own hold; a reference of the adapter makes it 2.
    uint32_t references = 1;
    std::vector<std::pair<uint32_t, double>> edits;
    std::vector<int32_t> restarts;
    // Runs while the adapter is still inside its call to performEdit(), so a test can play a host
    // that answers at once with a block of its own, or one that throws.
    std::function<void()> onEdit = [] {};
};

// Holds an effect the way a host does: by its interfaces alone.
class YAudioPluginVST3AdapterTest : public testing::Test {
protected:
    YAudioPluginVST3AdapterTest() { Create(); }
    // Runs before the members are destroyed, so the handler still exists when the adapter gives
    // back its reference.
    ~YAudioPluginVST3AdapterTest() override { Release(); }

    // Can be called again within a test to change the plug-in's make-up. The former adapter goes
    // first, and pointers taken from it or its plug-in are then invalid.
    void Create(const TestPlugin::Make& make = {})
    {
        Release();
        auto made = std::make_unique<MIDITestPlugin>(make);
        // Taken before the adapter becomes the owner. The tests only borrow the plug-in, and this
        // pointer must not be used once the adapter is gone.
        plugin = made.get();
        processor = new YAudioPluginVST3Adapter(std::move(made));
        component = Query<IComponent>();
        controller = Query<IEditController>();
        mapping = Query<IMidiMapping>();
        // Both interfaces come from the same object, so it is initialised twice here but
        // terminated only once in Release().
        EXPECT_EQ(component->initialize(nullptr), Result::Success);
        EXPECT_EQ(controller->initialize(nullptr), Result::Success);
        EXPECT_EQ(controller->setComponentHandler(&handler), Result::Success);
    }
    void Release()
    {
        // There is no adapter yet when the constructor calls this by way of Create().
        if (processor) {
            component->terminate();
            mapping->release();
            controller->release();
            component->release();
            // The three queried references are given back first, so this one, which came with new,
            // must be the last. Any other result means that a reference leaked.
            EXPECT_EQ(processor->release(), 0u);
        }
        processor = nullptr;
    }
    template <typename Interface> Interface* Query()
    {
        // A successful query adds a reference, which Release() gives back. The cast is valid only
        // because the pointer was asked for with the iid of the same interface.
        void* found = nullptr;
        EXPECT_EQ(processor->queryInterface(Interface::iid.bytes, &found), Result::Success);
        return static_cast<Interface*>(found);
    }

    // Gives one text per bus, such as "Sidechain, 2, off", where "off" means that the bus has no
    // flags set. The tests can thus compare name, width and state at once.
    std::vector<std::string> ListBuses(MediaType media, BusDirection direction)
    {
        std::vector<std::string> buses;
        for (int32_t i = 0; i < component->getBusCount(media, direction); ++i) {
            BusInfo info{};
            EXPECT_EQ(component->getBusInfo(media, direction, i, info), Result::Success);
            buses.push_back(ToStd(YString(info.name)) + ", " + std::to_string(info.channelCount)
                + (info.flags ? "" : ", off"));
        }
        return buses;
    }

    // Plays a block that has nothing but what the action puts into it.
    template <typename Action> void Process(const Action& fill, int32_t count = 1)
    {
        // The braces clear the structure, so whatever the action doesn't set stays null or zero:
        // no buses, events, parameter changes or time.
        ProcessData data{};
        data.sampleCount = count;
        fill(data);
        EXPECT_EQ(processor->process(data), Result::Success);
    }
    // The queue without points for parameter 1 comes first on purpose, and TestChanges adds a
    // missing one at the end. Each use therefore also checks that neither of them keeps the change
    // between them from arriving.
    void Change(uint32_t id, std::vector<double> points)
    {
        TestChanges changes({TestQueue(1, {}), TestQueue(id, std::move(points))});
        Process([&](ProcessData& data) { data.inputParameterChanges = &changes; });
    }
    // Plays a block of 512 samples.
    void PlayWith(std::vector<TestQueue> queues, IEventList* events = nullptr)
    {
        TestChanges changes(std::move(queues));
        // Both channels share this buffer, as its contents don't matter here.
        std::vector<float> samples(512);
        float* channels[] = {samples.data(), samples.data()};
        AudioBusBuffers bus{2, 0, channels};
        Process(
            [&](ProcessData& data) {
                data.inputParameterChanges = &changes;
                data.inputEvents = events;
                data.outputs = &bus;
                data.outputCount = 1;
            },
            static_cast<int32_t>(samples.size()));
    }
    void Play(float** inputs, float** outputs, int32_t channelCount, int32_t count)
    {
        // The output starts with all its silence flags set. The adapter has to clear them, as
        // checked below, or the host could take the sound for silence.
        AudioBusBuffers input{channelCount, 0, inputs}, output{channelCount, ~0u, outputs};
        Process(
            [&](ProcessData& data) {
                data.inputs = &input;
                data.outputs = &output;
                data.inputCount = data.outputCount = 1;
            },
            count);
        EXPECT_EQ(output.silenceFlags, 0u);
    }

    MIDITestPlugin* plugin = nullptr;
    IAudioProcessor* processor = nullptr;
    IComponent* component = nullptr;
    IEditController* controller = nullptr;
    IMidiMapping* mapping = nullptr;
    TestHandler handler;
};

using Names = std::vector<std::string>;

} // namespace

TEST_F(YAudioPluginVST3AdapterTest, ListsItsBuses)
{
    EXPECT_EQ(ListBuses(MediaType::Audio, BusDirection::Input), Names{"Stereo In, 2"});
    EXPECT_EQ(ListBuses(MediaType::Audio, BusDirection::Output), Names{"Stereo Out, 2"});
    EXPECT_EQ(ListBuses(MediaType::Event, BusDirection::Input), Names{"Midi In, 16"});
    EXPECT_EQ(ListBuses(MediaType::Event, BusDirection::Output), Names{"Midi Out, 16"});

    // Replaces the adapter from the constructor, as the groups are fixed when the plug-in is made.
    Create({.inputGroups = 2, .outputGroups = 2});
    EXPECT_EQ(ListBuses(MediaType::Audio, BusDirection::Input), (Names{"Stereo In, 2", "Sidechain, 2, off"}));
    EXPECT_EQ(
        ListBuses(MediaType::Audio, BusDirection::Output), (Names{"Stereo Out 1, 2", "Stereo Out 2, 2"}));
}

TEST_F(YAudioPluginVST3AdapterTest, CanBeInitialisedAgain)
{
    // Two parameters of the plug-in, one for bypass and 130 for controllers make 133.
    EXPECT_EQ(controller->getParameterCount(), 2 + 1 + 130);
    // One terminate() is enough to empty the lists, though the fixture initialised twice. After
    // the next initialize() the count must be 133 again and not 266.
    EXPECT_EQ(component->terminate(), Result::Success);
    EXPECT_EQ(controller->getParameterCount(), 0);
    EXPECT_EQ(component->getBusCount(MediaType::Event, BusDirection::Input), 0);
    EXPECT_EQ(component->initialize(nullptr), Result::Success);
    EXPECT_EQ(controller->getParameterCount(), 2 + 1 + 130);
}

TEST_F(YAudioPluginVST3AdapterTest, AgreesWithTheHostOnChannels)
{
    // An arrangement has one bit per speaker, so 0x3F stands for six channels.
    constexpr SpeakerArrangement kMono = 1, kSurround51 = 0x3F;
    const struct {
        SpeakerArrangement input;
        SpeakerArrangement output;
        Result answer;
        Names inputBuses;
        int32_t channels; // that the plug-in gets
    } cases[] = {
        {kMono, kMono, Result::Success, {"Stereo In, 1"}, 1},
        {kMono, kStereo, Result::Success, {"Stereo In, 1"}, 2},
        {kSurround51, kMono, Result::False, {"Stereo In, 2"}, 2},
        {kStereo, kSurround51, Result::False, {"Stereo In, 2"}, 2},
        {kStereo, kStereo, Result::Success, {"Stereo In, 2"}, 2},
    };
    // The order matters, as all proposals go to the same adapter. The third follows one with a
    // mono input and must still end in stereo, so a refusal doesn't just leave the former buses in
    // place.
    for (const auto& proposal : cases) {
        SpeakerArrangement input = proposal.input, output = proposal.output;
        EXPECT_EQ(processor->setBusArrangements(&input, 1, &output, 1), proposal.answer);
        EXPECT_EQ(ListBuses(MediaType::Audio, BusDirection::Input), proposal.inputBuses);
        EXPECT_EQ(plugin->GetOutputChannelCount(), proposal.channels);
    }
    // A missing array is borne even when its count says 1, and nothing changes.
    EXPECT_EQ(processor->setBusArrangements(nullptr, 1, nullptr, 0), Result::Success);
    SpeakerArrangement two[] = {kMono, kMono};
    EXPECT_EQ(processor->setBusArrangements(two, 2, two, 1), Result::False) << "there is no such bus";
    EXPECT_EQ(processor->setBusArrangements(two, 1, two, 2), Result::False);
    EXPECT_EQ(ListBuses(MediaType::Audio, BusDirection::Input), Names{"Stereo In, 2"});

    // What the host says nothing about stays.
    SpeakerArrangement input = kMono;
    EXPECT_EQ(processor->setBusArrangements(&input, 1, nullptr, 0), Result::Success);
    // The output bus was not mentioned and stays stereo, but the block brings just one channel for
    // it. The sample must still come through at the gain of 1.
    float sound[] = {0.5f}, output[] = {9};
    float *inputs[] = {sound}, *outputs[] = {output, output};
    Play(inputs, outputs, 1, 1);
    EXPECT_FLOAT_EQ(output[0], 0.5f);
}

TEST_F(YAudioPluginVST3AdapterTest, ShowsParametersWithTheirTexts)
{
    // The index is only a place in the list; the id is what counts elsewhere. The plug-in's own
    // parameters come first, then bypass, then the controllers, whose ids are 10000 plus their
    // number. Index 132 is therefore 10129, while its title counts from one and says 130.
    const struct {
        int32_t index;
        uint32_t id;
        const char* title;
        int32_t stepCount;
        double defaultValue;
        int32_t flags;
        double value;
        const char* text;
    } cases[] = {
        {0, 0, "Gain", 0, 0.5, 1, 0.75, "1.500"},
        {1, 1, "Mute", 1, 0, 1, 1, "On"},
        {2, 32767, "Bypass", 1, 0, 65537, 1, "On"},
        {3, 10000, "Controller 1", 0, 0, 1, 0.25, "0.25"},
        {132, 10129, "Controller 130", 0, 0.5, 1, 0, "0"},
    };
    for (const auto& expected : cases) {
        ParameterInfo info{};
        EXPECT_EQ(controller->getParameterInfo(expected.index, info), Result::Success);
        EXPECT_EQ(info.id, expected.id);
        EXPECT_EQ(YString(info.title), expected.title);
        EXPECT_EQ(info.stepCount, expected.stepCount) << expected.title;
        EXPECT_EQ(info.defaultValue, expected.defaultValue) << expected.title;
        EXPECT_EQ(info.flags, expected.flags) << expected.title;

        // The text goes there and back: 0.75 of the gain reads "1.500", and that text must give
        // 0.75 again.
        Text text;
        double value = -1;
        EXPECT_EQ(controller->getParamStringByValue(info.id, expected.value, text), Result::Success);
        EXPECT_EQ(YString(text), expected.text);
        EXPECT_EQ(controller->getParamValueByString(info.id, text, value), Result::Success);
        EXPECT_EQ(value, expected.value) << expected.title;
    }
}

TEST_F(YAudioPluginVST3AdapterTest, TakesParameterChangesWithTheBlock)
{
    // The value is set outside a block, so the plug-in must not see it before it plays.
    controller->setParamNormalized(TestPlugin::Gain, 0.1);
    EXPECT_EQ(plugin->gain, 1) << "only the next block brings it";
    // The last point wins wherever it lies: these are at samples 0, 1 and 2 of a block of one
    // sample, and 0.4 still makes the gain 0.8.
    Change(TestPlugin::Gain, {0.2, 0.7, 0.4});
    EXPECT_EQ(plugin->gain, 0.8);
    EXPECT_EQ(controller->getParamNormalized(TestPlugin::Gain), 0.4);

    // Bypass is on only above one half: 0.51 reads back as 1, and 0.5 as 0.
    Change(0x7FFF, {0.51});
    EXPECT_EQ(controller->getParamNormalized(0x7FFF), 1);
    Change(0x7FFF, {0.5});
    EXPECT_EQ(controller->getParamNormalized(0x7FFF), 0);

    // The wheel's range of 0 to 1 becomes -1 to 1, so 0.75 gives 2 * 0.75 - 1 = 0.5. It arrives as
    // pitch bend and not in the list of controllers.
    Change(10129, {0.75});
    EXPECT_EQ(plugin->GetPitchBend(), 0.5);
    Change(10007, {0.3});
    Change(10128, {0.4});
    // The last controller has the id 10129, so this one and the next belong to nothing and must be
    // ignored.
    Change(10130, {0.5});
    Change(~0u, {0.5});
    EXPECT_EQ(plugin->controllers, (std::vector<std::pair<int, double>>{{7, 0.3}, {128, 0.4}}));
    // Controllers pass through to the plug-in without being kept as parameter values, so the host
    // reads 0 and not 0.3.
    EXPECT_EQ(controller->getParamNormalized(10007), 0);

    Change(10129, {std::numeric_limits<double>::infinity()});
    EXPECT_EQ(plugin->GetPitchBend(), 1) << "values end at 1";
    // Infinity can be limited to 1, but a value that is no number compares with nothing. It must
    // leave the wheel where it was.
    Change(10129, {std::numeric_limits<double>::quiet_NaN()});
    EXPECT_EQ(plugin->GetPitchBend(), 1);

    uint32_t id = 0;
    // The bus and the channel make no difference to the id: controller 64 has 10064 on each of
    // them.
    EXPECT_EQ(mapping->getMidiControllerAssignment(3, 5, 64, id), Result::Success);
    EXPECT_EQ(id, 10064u);
    for (const int16_t none : {-1, 130}) {
        EXPECT_EQ(mapping->getMidiControllerAssignment(0, 0, none, id), Result::False);
    }
}

// Hosts that load a project send all parameters as they knew them.
TEST_F(YAudioPluginVST3AdapterTest, MovesNoControllerWhenAProjectIsLoaded)
{
    // Puts all 133 parameters into one block. Gain takes its 0.2, but the controllers must not, or
    // a wheel at 0.2 would bend all notes by 2 * 0.2 - 1 = -0.6.
    std::vector<TestQueue> queues;
    for (int32_t i = 0; i < controller->getParameterCount(); ++i) {
        ParameterInfo info{};
        EXPECT_EQ(controller->getParameterInfo(i, info), Result::Success);
        queues.emplace_back(info.id, std::vector<double>{0.2});
    }
    TestChanges changes(std::move(queues));
    Process([&](ProcessData& data) { data.inputParameterChanges = &changes; });
    EXPECT_EQ(plugin->gain, 0.4);
    EXPECT_TRUE(plugin->controllers.empty());
    EXPECT_EQ(plugin->GetPitchBend(), 0);

    // The host sends back what it reads here. If the adapter had kept the 0.2 from above, the
    // wheel would now move; its resting value of 0.5 gives a bend of 0.
    Change(10129, {controller->getParamNormalized(10129)});
    EXPECT_EQ(plugin->GetPitchBend(), 0) << "also when it comes alone";
}

// Hosts that play nothing hand over what the user changed, and the ends of notes, with a block of no length.
TEST_F(YAudioPluginVST3AdapterTest, TakesChangesAndNotesWithoutAnySound)
{
    HostEventList release;
    Event event{};
    event.type = Event::NoteOff;
    event.noteOff = {5, 60, 0, 0, 0};
    release.addEvent(event);
    // The note must sound already, or its end in the block below would have nothing to release.
    plugin->ProcessNotePerform({.channel = 5, .note = 60, .on = true});
    plugin->FinishBlock();
    TestChanges changes({TestQueue(TestPlugin::Gain, {0.1})});
    ProcessContext context{};
    context.state = ProcessContext::TempoValid;
    context.tempo = 90;
    const auto fill = [&](ProcessData& data) {
        data.inputParameterChanges = &changes;
        data.processContext = &context;
        data.inputEvents = &release;
    };
    // A count of 0 must not make the adapter return early, as the change of gain and the end of
    // the note would then be lost.
    Process(fill, 0);
    EXPECT_EQ(plugin->gain, 0.2);
    ASSERT_EQ(plugin->notes.size(), 2u);
    EXPECT_EQ(plugin->notes[1].noteCount, 0);
    EXPECT_EQ(plugin->hostTime.tempo, 120) << "time passes with sound alone";
}

TEST_F(YAudioPluginVST3AdapterTest, KeepsChangesThatMeetABusyPluginForTheNextBlock)
{
    {
        // Holds the plug-in's lock while another thread plays. The join lies within the same
        // scope, so an adapter that waited for the lock would never let this test end.
        const YAudioPlugin::LockAll lock(*plugin);
        std::thread([this] {
            Change(10064, {1});
            Change(0x7FFF, {1});
            Change(TestPlugin::Gain, {0.1});
            // The pedal goes down at sample 0 and up at 300. Since the block can't be played, only
            // the final 0 is worth keeping; the places within the block are gone.
            PlayWith({TestQueue(10064, {1, 0}, 0, 300)});
            Change(TestPlugin::Gain, {0.4});
        }).join();
    }
    EXPECT_EQ(plugin->gain, 1);
    // The first block after the lock brings the latest value of each parameter: gain 0.4 replaces
    // 0.1 and arrives as 0.8.
    Process([](ProcessData&) {});
    EXPECT_TRUE(plugin->settings.bypass);
    EXPECT_EQ(plugin->editorUpdates, 1) << "the button follows";
    EXPECT_EQ(plugin->gain, 0.8);

    // Sets a value that differs from the one just delivered, so that a second delivery would show.
    plugin->gain = 1;
    Process([](ProcessData&) {});
    EXPECT_EQ(plugin->gain, 1) << "each counts once";
    EXPECT_EQ(plugin->controllers, (std::vector<std::pair<int, double>>{{64, 0}}));
}

TEST_F(YAudioPluginVST3AdapterTest, ReportsAutomationWithoutHearingItsEcho)
{
    // Plays a host that answers every edit at once with other values for gain and bypass. Only the
    // answer for the parameter being reported is an echo and has to be ignored.
    handler.onEdit = [this] {
        Change(TestPlugin::Gain, {0.9});
        Change(0x7FFF, {0});
    };
    plugin->OnParameterChange(TestPlugin::Gain, 0.25);
    // The plug-in has only the parameters 0 and 1, so this must not reach the host. The list of
    // edits below has no entry for it.
    plugin->OnParameterChange(2, 0.25);
    EXPECT_EQ(plugin->gain, 1);
    plugin->settings.bypass = true;
    // The answer carries bypass 0 and gain 0.9. Bypass stays on, as that part is the echo, while
    // gain goes to 1.8.
    plugin->GetHostAdapter()->SendBypassAutomation(true);
    EXPECT_TRUE(plugin->settings.bypass);
    EXPECT_EQ(handler.edits, (std::vector<std::pair<uint32_t, double>>{{0, 0.25}, {0x7FFF, 1}}));
    EXPECT_EQ(plugin->gain, 1.8) << "the change of another parameter is no echo";
    plugin->gain = 1;

    // The exception must not leave the adapter, and whatever marks gain as being reported has to
    // be undone on this path too.
    handler.onEdit = [] { throw std::runtime_error("host"); };
    {
        const ExpectSystemExceptions expected;
        plugin->OnParameterChange(TestPlugin::Gain, 0.25);
    }
    Change(TestPlugin::Gain, {0.9});
    EXPECT_EQ(plugin->gain, 1.8) << "a failure of the host must not silence it for ever";

    // Without a handler there is nobody to report to, and the call must simply do nothing.
    controller->setComponentHandler(nullptr);
    plugin->OnParameterChange(TestPlugin::Gain, 0.25);
}

TEST_F(YAudioPluginVST3AdapterTest, KeepsTheHandlerUntilItsEnd)
{
    EXPECT_EQ(handler.references, 2u) << "the host may let go of it at once";
    // Setting the same handler again has to take and give back one reference each, so the count
    // remains 2.
    controller->setComponentHandler(&handler);
    EXPECT_EQ(handler.references, 2u);
    controller->setComponentHandler(nullptr);
    EXPECT_EQ(handler.references, 1u);

    controller->setComponentHandler(&handler);
    // The fixture terminates once more at the end, so a second terminate() has to be harmless too.
    component->terminate();
    EXPECT_EQ(handler.references, 1u);
    plugin->OnParameterChange(TestPlugin::Gain, 0.25);
    EXPECT_TRUE(handler.edits.empty());
}

TEST_F(YAudioPluginVST3AdapterTest, PlaysBlocksOfAnySize)
{
    Create({.latency = 70});
    // The rate is rounded to the nearest whole number: 47999.6 becomes 48000, where cutting off
    // the fraction would give 47999.
    ProcessSetup setup{ProcessMode::Realtime, SampleSize::Bits32, 8192, 47999.6};
    EXPECT_EQ(processor->setupProcessing(setup), Result::Success);
    EXPECT_EQ(plugin->GetHostSampleRate(), 48000);
    EXPECT_EQ(component->setActive(1), Result::Success);
    EXPECT_EQ(processor->getLatencySamples(), 70u);
    EXPECT_EQ(processor->getTailSamples(), kInfiniteTail);
    plugin->gain = 0.5;
    // The last two arguments repeat the latency and the gain set above, which the output has to
    // show.
    ExpectPlays([this](float** inputs, float** outputs, int32_t count) { Play(inputs, outputs, 2, count); },
        70, 0.5f);
}

TEST_F(YAudioPluginVST3AdapterTest, AsksForTheNewLatency)
{
    // A change before activation needs no message. The one below comes while the adapter is
    // active, and must ask for a restart exactly once.
    plugin->latency = 30;
    component->setActive(1);
    EXPECT_TRUE(handler.restarts.empty()) << "the host asks by itself";
    plugin->latency = 40;
    plugin->InitProcessing();
    EXPECT_EQ(handler.restarts, std::vector<int32_t>{8});
}

TEST_F(YAudioPluginVST3AdapterTest, SurvivesWhatTheHostLeavesOut)
{
    Create({.inputGroups = 2, .outputGroups = 2});
    float input[] = {0.5f}, output[] = {9};
    // The two entries of none are null, which stands for channels announced without a buffer. That
    // is a different case from a missing array of channels, which comes further down.
    float *inputs[] = {input, input}, *outputs[] = {output, output}, *none[2] = {};
    Play(inputs, outputs, 2, 1); // one bus of two
    EXPECT_FLOAT_EQ(output[0], 0.5f);
    // An input without buffers counts as silence, so the 0.5 of the call before must not be heard
    // again.
    Play(none, outputs, 2, 1);
    EXPECT_NEAR(output[0], 0, 1e-6);
    Play(inputs, none, 2, 1);
    Play(nullptr, nullptr, 2, 1);
    // A negative count of channels must be treated as none, not turned into a huge unsigned
    // number.
    Play(inputs, outputs, -1, 1);
    // Two buses are announced in each direction, but the pointers to them are null.
    Process([](ProcessData& data) { data.inputCount = data.outputCount = 2; });
}

TEST_F(YAudioPluginVST3AdapterTest, FollowsTheHostsTime)
{
    ProcessContext context{};
    // TempoValid is missing on purpose, so the 90 below must be ignored and 120 be used.
    context.state = ProcessContext::Playing | ProcessContext::CycleActive
        | ProcessContext::ProjectTimeMusicValid | ProcessContext::BarPositionValid
        | ProcessContext::TimeSignatureValid;
    context.projectTimeMusic = 1.5;
    context.tempo = 90;
    // In 7/8 a beat lasts half a quarter note, so 1.4 / 0.5 = 2.8 is rounded to 3 beats, which
    // puts the start of the bar at 1.5.
    context.barPosition = 1.4;
    context.timeSignatureNumerator = 7;
    context.timeSignatureDenominator = 8;
    context.cycleStart = 1;
    context.cycleEnd = 9;
    Process([&](ProcessData& data) { data.processContext = &context; });

    // A reference, so the checks after the second block see the new values.
    const YMIDIState& state = plugin->hostTime;
    EXPECT_EQ(state.position, 1.5);
    EXPECT_EQ(state.tempo, 120) << "the host gave none";
    EXPECT_EQ(state.barStart, 1.5) << "on a beat";
    EXPECT_EQ(state.loopEnd, 9);
    EXPECT_TRUE(plugin->playState.IsPlaying());

    // The cycle's end is still 9 in the structure but no longer marked as active, so the plug-in
    // has to get -1. The missing Playing flag also means that playback has just stopped.
    context.state = ProcessContext::TempoValid;
    Process([&](ProcessData& data) { data.processContext = &context; });
    EXPECT_EQ(state.tempo, 90);
    EXPECT_EQ(state.loopEnd, -1);
    EXPECT_TRUE(plugin->playState.HasChanged());
}

TEST_F(YAudioPluginVST3AdapterTest, KnowsAnExport)
{
    for (const ProcessMode mode : {ProcessMode::Offline, ProcessMode::Realtime}) {
        Process([&](ProcessData& data) { data.processMode = mode; });
        EXPECT_EQ(plugin->rendersOffline, mode == ProcessMode::Offline);
    }
    // An export announced only at setup must hold for the blocks that follow, even if they don't
    // say so themselves.
    ProcessSetup setup{ProcessMode::Offline, SampleSize::Bits32, 64, 48000};
    processor->setupProcessing(setup);
    Process([](ProcessData&) {});
    EXPECT_TRUE(plugin->rendersOffline);
}

TEST_F(YAudioPluginVST3AdapterTest, TakesAndSendsMIDI)
{
    const auto makeEvent = [](Event::Type type, int32_t offset) {
        Event event{};
        event.type = type;
        event.sampleOffset = offset;
        return event;
    };
    // Two notes sound beforehand, so the two ends sent below have something to release.
    for (const uint8_t held : {62, 63}) {
        plugin->ProcessNotePerform({.channel = 5, .note = held, .on = true});
    }
    plugin->FinishBlock();
    // A block without an output list takes away whatever these notes made the plug-in send, so the
    // events counted later belong to one block.
    Process([](ProcessData&) {});
    plugin->notes.clear();

    HostEventList input, output;
    Event event = makeEvent(Event::NoteOn, 22050);
    // Only the first pair is a valid note. The others go past channels 0 to 15 or pitches 0 to
    // 127, on either side.
    for (const auto& [channel, pitch] : {std::pair{5, 60}, {-1, 60}, {17, 60}, {0, -1}, {0, 128}}) {
        event.noteOn = {static_cast<int16_t>(channel), static_cast<int16_t>(pitch), 0, 0.5f, 0, 0};
        input.addEvent(event);
    }
    event = makeEvent(Event::NoteOn, 0);
    // By MIDI's rule a note-on without velocity ends the note, so this one releases 63.
    event.noteOn = {5, 63, 0, 0, 0, 0}; // without velocity
    input.addEvent(event);
    // A place before the block counts as its start. The end of 62 therefore stays behind that of
    // 63, which was added first at sample 0.
    event = makeEvent(Event::NoteOff, -3);
    event.noteOff = {5, 62, 0, 0, 0};
    input.addEvent(event);
    // Starts note 64 on the second channel; the two bytes behind the message are left over and
    // ignored. Data of size 0 or without a pointer is dropped.
    const uint8_t bytes[] = {0x91, 64, 127, 77, 77};
    for (const auto& [size, data] :
        {std::pair<uint32_t, const uint8_t*>{5, bytes}, {0, bytes}, {9, nullptr}}) {
        event = makeEvent(Event::Data, 0);
        event.data = {size, 0, data};
        input.addEvent(event);
    }
    std::vector<float> samples(44100);
    float* channels[] = {samples.data(), samples.data()};
    AudioBusBuffers bus{2, 0, channels};
    Process(
        [&](ProcessData& data) {
            data.inputEvents = &input;
            data.outputEvents = &output;
            data.outputs = &bus;
            data.outputCount = 1;
        },
        44100);

    ASSERT_EQ(plugin->notes.size(), 4u) << "those outside the tables are dropped";
    // The events were added with the latest one first, so this order shows that they are sorted by
    // place, and that those at the same place keep their order.
    for (const int ended : {0, 1}) {
        EXPECT_EQ(plugin->notes[ended].note, 63 - ended);
        EXPECT_FALSE(plugin->notes[ended].on);
    }
    EXPECT_EQ(plugin->notes[2].note, 64);
    // Sample 22050 is half of the 44100 in the block.
    EXPECT_DOUBLE_EQ(plugin->notes[3].time, 1) << "half a second at 120";
    EXPECT_EQ(plugin->notes[3].channel, 5);

    ASSERT_EQ(output.events.size(), 4u);
    EXPECT_EQ(output.events[0].type, Event::NoteOff);
    EXPECT_EQ(output.events[0].noteOff.channel, 5);
    EXPECT_EQ(output.events[3].type, Event::NoteOn);
    EXPECT_EQ(output.events[3].sampleOffset, 22050) << "its place in the whole block";
    // The plug-in answers note 60 with 72. The velocity of 0.5 became 63 on its way through MIDI,
    // as 127 * 0.5 = 63.5 loses its fraction, and comes back as 63 / 127.
    EXPECT_EQ(output.events[3].noteOn.pitch, 72);
    EXPECT_FLOAT_EQ(output.events[3].noteOn.velocity, 63 / 127.0f);
    EXPECT_EQ(output.events[3].noteOn.noteId, -1);

    for (const uint8_t status : {0xB0, 0xC0, 0x40}) {
        plugin->GenerateMIDIEvent(0, {status, 7, 100});
    }
    plugin->GenerateNoteEvent(0, 0, 60, 1, true);
    // This block has no output list, so what was just generated must be dropped with it instead of
    // waiting for the next.
    Process([](ProcessData&) {});
    output.events.clear();
    Process([&](ProcessData& data) { data.outputEvents = &output; });
    EXPECT_TRUE(output.events.empty()) << "they went with a block whose host wanted none";
}

TEST_F(YAudioPluginVST3AdapterTest, PlaysControllersWhereTheyLie)
{
    HostEventList events;
    const auto add = [&](Event::Type type, int32_t offset, int16_t pitch) {
        Event event{};
        event.type = type;
        event.sampleOffset = offset;
        if (type == Event::NoteOn) {
            event.noteOn = {0, pitch, 0, 0.5f, 0, 0};
        } else {
            event.noteOff = {0, pitch, 0, 0, 0};
        }
        events.addEvent(event);
    };
    add(Event::NoteOn, 0, 60);
    add(Event::NoteOff, 64, 60); // but the pedal is down
    add(Event::NoteOn, 300, 61);

    using Part = std::pair<double, int32_t>; // the wheel, and how many notes sound
    std::vector<Part> parts;
    plugin->onBlock = [&] {
        // Notes the state of each part the block is cut into. The last note event gives the number
        // of notes that sound on its channel.
        parts.emplace_back(plugin->GetPitchBend(), plugin->notes.back().channelNoteCount);
    };
    // The block of 512 samples has to be cut where controllers change. Up to 128 the pedal holds
    // note 60 past its end at 64, with the wheel at 0.5. At 128 the pedal rises and the note
    // stops. From 256 the wheel rests and note 61 starts at 300, until controller 123 ends all
    // notes at 384, though the pedal is down again.
    PlayWith({TestQueue(10129, {0.75, 1, 0.5}, 0, 128), TestQueue(10064, {1, 0, 1}, 0, 128),
                 TestQueue(10123, {0}, 384)},
        &events);
    EXPECT_EQ(parts, (std::vector<Part>{{0.5, 1}, {0.5, 1}, {1, 0}, {0, 1}, {0, 0}}));
}

// The host tells of the pedal without its channel.
TEST_F(YAudioPluginVST3AdapterTest, ReleasesThePedalOnEveryChannel)
{
    HostEventList press, release;
    Event event{};
    // Without a type of its own the event is a note-on; only the second one has to name what it
    // is.
    event.noteOn = {5, 60, 0, 0.5f, 0, 0};
    press.addEvent(event);
    event.type = Event::NoteOff;
    event.noteOff = {5, 60, 0, 0, 0};
    release.addEvent(event);

    // The pedal goes down before the note starts, and without a channel, so it must hold on
    // channel 5 as well as on any other.
    Change(10064, {1});
    Process([&](ProcessData& data) { data.inputEvents = &press; });
    plugin->FinishBlock();
    Process([&](ProcessData& data) { data.inputEvents = &release; });
    ASSERT_EQ(plugin->notes.size(), 2u);
    EXPECT_EQ(plugin->notes[1].noteCount, 1) << "held";
    // The release happens in this block, though it contains no note event: the note that was held
    // ends on its own channel.
    Change(10064, {0});
    ASSERT_EQ(plugin->notes.size(), 3u);
    EXPECT_EQ(plugin->notes[2].channel, 5);
    EXPECT_EQ(plugin->notes[2].noteCount, 0);
}

TEST_F(YAudioPluginVST3AdapterTest, AllocatesNothingWhileItPlays)
{
    TestChanges changes({TestQueue(TestPlugin::Gain, {0.2, 0.7}), TestQueue(10001, {0.5})});
    HostEventList output;
    // Room is made in the test's own lists first, as their growth would otherwise be counted.
    // Three rounds of 16 notes need 48 places of the 64.
    output.events.reserve(64);
    plugin->controllers.reserve(8);
    float samples[64] = {};
    float* channels[] = {samples, samples};
    AudioBusBuffers bus{2, 0, channels};
    const auto play = [&] {
        for (int i = 0; i < 16; ++i) {
            plugin->GenerateNoteEvent(i, 0, 60, 1, true);
        }
        Process(
            [&](ProcessData& data) {
                // Input and output are the same buffers, so the plug-in works in place.
                data.inputs = data.outputs = &bus;
                data.inputCount = data.outputCount = 1;
                data.inputParameterChanges = &changes;
                data.outputEvents = &output;
            },
            64);
    };
    play();
    play(); // now both queues of events have their room
    // Counts from here on, so only the third round has to do without allocations.
    const AllocationCounter allocations;
    play();
    EXPECT_EQ(allocations.GetCount(), 0);
    EXPECT_EQ(output.events.size(), 48u);
}

TEST_F(YAudioPluginVST3AdapterTest, KeepsItsState)
{
    plugin->gain = 0.3;
    HostStream saved;
    EXPECT_EQ(controller->getState(&saved), Result::Success);
    EXPECT_EQ(component->getState(nullptr), Result::False);

    const auto load = [this](std::string bytes, Result answer = Result::Success) {
        // A value that none of the states contains, so a state that wasn't applied shows as 1.25.
        plugin->gain = 1.25;
        HostStream stream({bytes.begin(), bytes.end()});
        EXPECT_EQ(component->setState(&stream), answer);
        return static_cast<double>(plugin->gain);
    };
    const std::string state(saved.bytes.begin(), saved.bytes.end());
    EXPECT_EQ(load(state), 0.3);
    // The closing tag comes only after 5000 spaces, so the state has to be read to its end,
    // however long it is.
    EXPECT_EQ(load("<settings Gain=\"0.7\">" + std::string(5000, ' ') + "</settings>"), 0.7);
    // Half a state must be refused as a whole, leaving the gain as it was.
    EXPECT_EQ(load(state.substr(0, state.size() / 2), Result::False), 1.25);
    EXPECT_EQ(load(""), 1) << "nothing stored, so all is as at first";
    EXPECT_EQ(component->setState(nullptr), Result::False);
}

TEST_F(YAudioPluginVST3AdapterTest, BearsStreamsThatFailOrGoOnInParts)
{
    plugin->gain = 0.3;
    HostStream saved;
    EXPECT_EQ(component->getState(&saved), Result::Success);
    SlowStream slow;
    EXPECT_EQ(component->getState(&slow), Result::Success);
    // The state arrived ten bytes at a time, so the adapter has to send the rest after each short
    // write without losing or repeating anything.
    EXPECT_EQ(slow.bytes, saved.bytes);
    SilentStream silent;
    EXPECT_EQ(component->getState(&silent), Result::Success);
    EXPECT_EQ(silent.size, std::ssize(saved.bytes));
    // One byte too little room. The last write reports Success with nothing taken, which the
    // adapter must turn into a failure.
    SlowStream full({}, saved.bytes.size() - 1);
    EXPECT_EQ(component->getState(&full), Result::False);

    plugin->gain = 1.25;
    BrokenStream broken;
    EXPECT_EQ(component->getState(&broken), Result::False);
    // The first read fails without touching the count. That is no empty state, which would reset
    // the gain to 1, so the 1.25 has to stay.
    EXPECT_EQ(component->setState(&broken), Result::False);
    EXPECT_EQ(plugin->gain, 1.25);
    EXPECT_EQ(component->setState(&slow), Result::Success) << "it fails only behind the last byte";
    EXPECT_EQ(plugin->gain, 0.3);
}

TEST_F(YAudioPluginVST3AdapterTest, TakesCallsFromTwoThreads)
{
    // Plays blocks of 1 to 500 samples while the main thread saves, loads, reports and activates.
    // Neither may wait for the other for ever.
    std::thread audio([this] {
        std::vector<float> samples(512);
        float* channels[] = {samples.data(), samples.data()};
        HostEventList events;
        for (int i = 0; i < 500; ++i) {
            Change(TestPlugin::Gain, {0.5});
            Play(channels, channels, 2, i % 512 + 1);
            Process([&](ProcessData& data) { data.outputEvents = &events; });
        }
    });
    for (int i = 0; i < 100; ++i) {
        HostStream stream;
        component->getState(&stream);
        // Goes back to the start, so that setState() reads what getState() has just written.
        stream.seek(0, HostStream::FromStart, nullptr);
        component->setState(&stream);
        controller->getParamNormalized(TestPlugin::Gain);
        // Every source in this test stands for the same gain: the value 0.5 and the saved states
        // all mean 1. The result is therefore certain, whichever thread comes last.
        plugin->OnParameterChange(TestPlugin::Gain, 0.5);
        plugin->GenerateNoteEvent(0, 0, 60, 1, true);
        component->setActive(1);
    }
    // The audio thread uses the fixture and the plug-in, so it has to end before the test does.
    audio.join();
    EXPECT_EQ(plugin->gain, 1);
}
