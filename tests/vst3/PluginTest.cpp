/*
 * Checks the plug-in side of VST 3 as a host meets it: a factory creates an object by identifiers,
 * and its interfaces are then reached through queryInterface and counted references. TestEffect
 * joins component, processor and controller in one object with one count. The fixture holds one
 * reference for each of these three interfaces, and its destructor expects exact counts, so a test
 * must release what it queries. Most tests call initialize first, since buses and parameters exist
 * only between it and terminate.
 */
#include "vst3/AudioEffect.h"
#include "vst3/CPluginFactory.h"
#include "vst3/EditControllerEx1.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace {

// Component and controller in one object, as the plug-in is. It plays its input at the volume of parameter 0.
class TestEffect final : public AudioEffect, public EditControllerEx1 {
public:
    // Counts the living objects, so that the tests notice one that is never deleted. Static,
    // because the factory creates the objects out of the fixture's sight.
    static inline int alive = 0;

    TestEffect() { ++alive; }
    ~TestEffect() override { --alive; }

    // Adds the controller to the interfaces that AudioEffect knows. The rest, FUnknown included,
    // is answered by AudioEffect alone, so a host gets the same FUnknown from whichever interface
    // it asks.
    Result queryInterface(const char* interfaceId, void** object) override
    {
        if (IEditController::iid != interfaceId)
            return AudioEffect::queryInterface(interfaceId, object);
        // The pointer handed out is a reference of its own, which the caller has to release.
        addRef();
        *object = static_cast<IEditController*>(this);
        return Result::Success;
    }
    // Both base classes bring these two methods. Sending them to AudioEffect gives the object a
    // single count, whichever interface is used.
    uint32_t addRef() override { return AudioEffect::addRef(); }
    uint32_t release() override { return AudioEffect::release(); }

    Result initialize(FUnknown* context) override
    {
        // Fails when the object is initialised already. Returning at once keeps the buses and
        // parameters from being added a second time.
        const Result result = AudioEffect::initialize(context);
        if (result != Result::Success)
            return result;
        addAudioBus(BusDirection::Input, u"Stereo In", kStereo);
        // The closing 0 replaces the default flags, so this bus, unlike the others, is not marked
        // as active by default.
        addAudioBus(BusDirection::Input, u"Sidechain", kEightChannels, BusType::Auxiliary, 0);
        addAudioBus(BusDirection::Output, u"Stereo Out", kStereo);
        addEventBus(BusDirection::Input, u"Midi In", 16);
        // After the name come the number of steps and the default: Volume is continuous and starts
        // at 1, Bypass has one step and starts off.
        addParameter(0, u"Volume", 0, 1, ParameterInfo::CanAutomate);
        addParameter(0x7FFF, u"Bypass", 1, 0, ParameterInfo::CanAutomate | ParameterInfo::IsBypass);
        return Result::Success;
    }
    Result terminate() override
    {
        // Undoes what initialize added, so that the object can be initialised again without
        // doubled entries.
        removeBuses(MediaType::Audio);
        removeBuses(MediaType::Event);
        removeParameters();
        return AudioEffect::terminate();
    }

    Result setActive(uint8_t) override { return Result::Success; }
    Result setState(IBStream*) override { return Result::Success; }
    Result getState(IBStream*) override { return Result::Success; }

    Result setBusArrangements(uint64_t*, int32_t, uint64_t*, int32_t) override { return Result::False; }
    uint32_t getLatencySamples() override { return 0; }
    Result process(ProcessData& data) override
    {
        // Read once for each block. The controller is the same object, so what it sets takes
        // effect here with no message in between.
        const float volume = static_cast<float>(getParamNormalized(0));
        for (int channel = 0; channel < data.outputs->channelCount; ++channel) {
            for (int i = 0; i < data.sampleCount; ++i)
                data.outputs->channels[channel][i] = data.inputs->channels[channel][i] * volume;
        }
        return Result::Success;
    }
    // An unusual number, so that a call through the wrong slot would not return it by accident.
    uint32_t getTailSamples() override { return 4711; }
};

constexpr Identifier kTestClass = MakeIdentifier(0x54657374, 0x45666665, 0x63740000, 0x00000001);
constexpr Identifier kBrokenClass = MakeIdentifier(0x54657374, 0x45666665, 0x63740000, 0x00000002);

// Asks as a host does: by identifier, for an untyped pointer.
template <class Interface> Interface* Query(FUnknown* object)
{
    // Starts as a pointer that isn't null, so the result code alone decides. A successful query
    // leaves the caller with one more reference to release.
    void* found = object;
    return object->queryInterface(Interface::iid.bytes, &found) == Result::Success
        ? static_cast<Interface*>(found)
        : nullptr;
}

// Holds a factory with a class that works and one whose objects can't be made, and one object of the first.
class PluginTest : public testing::Test {
protected:
    PluginTest()
    {
        PFactoryInfo factoryInfo{};
        std::string("Maker").copy(factoryInfo.vendor, 5);
        // The shared pointer names the one factory of the module. The destructor of the fixture
        // expects it to be null again after the last release.
        CPluginFactory* const made = CPluginFactory::shared = new CPluginFactory(factoryInfo);
        PClassInfo2 info{};
        info.cid = kTestClass;
        std::string("Test effect").copy(info.name, 11);
        std::string("1.0").copy(info.version, 3);
        // The cast picks the base through which the new object is handed over as an FUnknown.
        made->registerClass(
            info, [](void*) -> FUnknown* { return static_cast<IAudioProcessor*>(new TestEffect); }, nullptr);
        // The rest of info stays, so this class has the same name and version as the first; the
        // test of the wide texts relies on that.
        info.cid = kBrokenClass;
        made->registerClass(
            info, [](void*) -> FUnknown* { return nullptr; }, nullptr);
        factory = made;

        void* object = nullptr;
        // Creating the object gives one reference, and the two queries below add one each, which
        // makes three.
        EXPECT_EQ(factory->createInstance(kTestClass.bytes, IComponent::iid.bytes, &object), Result::Success);
        component = static_cast<IComponent*>(object);
        processor = Query<IAudioProcessor>(component);
        controller = Query<IEditController>(component);
    }

    // Gives the three references back, counting 2, 1, 0. The last one must delete the object, and
    // only then is the factory released.
    ~PluginTest() override
    {
        EXPECT_EQ(controller->release(), 2u);
        EXPECT_EQ(processor->release(), 1u);
        EXPECT_EQ(component->release(), 0u);
        EXPECT_EQ(TestEffect::alive, 0);
        EXPECT_EQ(factory->release(), 0u);
        EXPECT_EQ(CPluginFactory::shared, nullptr);
    }

    IPluginFactory3* factory;
    IComponent* component;
    IAudioProcessor* processor;
    IEditController* controller;
};

} // namespace

TEST_F(PluginTest, FactoryDescribesItsClasses)
{
    IPluginFactory3* const newest = Query<IPluginFactory3>(factory);
    ASSERT_EQ(newest, factory);
    // Query added a reference, though the pointer is the same. Kept, it would make the factory
    // outlive the fixture.
    newest->release();

    PFactoryInfo factoryInfo;
    factory->getFactoryInfo(&factoryInfo);
    EXPECT_STREQ(factoryInfo.vendor, "Maker");

    EXPECT_EQ(factory->countClasses(), 2);
    PClassInfo info;
    EXPECT_EQ(factory->getClassInfo(0, &info), Result::Success);
    EXPECT_STREQ(info.name, "Test effect");
    PClassInfoW wide;
    EXPECT_EQ(factory->getClassInfoUnicode(1, &wide), Result::Success);
    EXPECT_TRUE(wide.cid == kBrokenClass.bytes);
    EXPECT_EQ(std::u16string(wide.name), u"Test effect");
    EXPECT_EQ(std::u16string(wide.version), u"1.0");
    // The indices just outside the two classes, one on each side.
    for (const int index : {-1, 2})
        EXPECT_EQ(factory->getClassInfo(index, &info), Result::InvalidArgument);
}

TEST_F(PluginTest, FactoryAnswersNullForWhatItCannotMake)
{
    // Three ways to fail: no class has the identifier, the class makes no object, and the object
    // is made but lacks the interface.
    const struct {
        Identifier classId;
        Identifier interfaceId;
    } cases[] = {
        {IComponent::iid, IComponent::iid},
        {kBrokenClass, IComponent::iid},
        {kTestClass, IPlugView::iid},
    };
    for (const auto& [classId, interfaceId] : cases) {
        // Not null at the start, so that the null below must have been written by the factory.
        void* object = this;
        EXPECT_EQ(factory->createInstance(classId.bytes, interfaceId.bytes, &object), Result::NoInterface);
        EXPECT_EQ(object, nullptr);
    }
    // The one left is the object of the fixture. The third case does create another, which has to
    // be deleted when its query fails.
    EXPECT_EQ(TestEffect::alive, 1) << "an object without the interface must go again";
}

TEST_F(PluginTest, AllInterfacesBelongToOneObject)
{
    FUnknown* const fromComponent = Query<FUnknown>(component);
    FUnknown* const fromController = Query<FUnknown>(controller);
    // Hosts compare FUnknown pointers to find out whether two interfaces belong to the same
    // object, so these must match although the interface pointers may differ.
    EXPECT_EQ(fromComponent, fromController);
    // Three references of the fixture and two from the queries make five, so the releases leave 4
    // and then 3.
    EXPECT_EQ(fromComponent->release(), 4u);
    EXPECT_EQ(fromController->release(), 3u);
}

TEST_F(PluginTest, HostsReachTheLastSlotOfEachInterface)
{
    // Calls as foreign code does, by the number of the slot alone.
    const auto slot = [](void* object, int number) { return (*static_cast<void***>(object))[number]; };

    // Slots are counted from 0 and the first three belong to FUnknown. Slot 13 is getState, the
    // last of IComponent; a method added, removed or moved in the interface would shift it and
    // break hosts.
    EXPECT_EQ(
        reinterpret_cast<Result (*)(void*, void*)>(slot(component, 13))(component, nullptr), Result::Success);
    // The last slot of the processor is getTailSamples, recognised by its number.
    EXPECT_EQ(reinterpret_cast<uint32_t (*)(void*)>(slot(processor, 10))(processor), 4711u);
    // The last slot of the controller creates the view, and this plug-in has none.
    EXPECT_EQ(
        reinterpret_cast<void* (*)(void*, const char*)>(slot(controller, 17))(controller, "editor"), nullptr);
    EXPECT_EQ(reinterpret_cast<Result (*)(void*, void*)>(slot(factory, 9))(factory, nullptr),
        Result::NotImplemented);
}

TEST_F(PluginTest, InitialisesOnceUntilTerminated)
{
    EXPECT_EQ(component->initialize(nullptr), Result::Success);
    // Component and controller are one object, so the second call finds it initialised. Hosts that
    // initialise both get False, not a second set of parameters.
    EXPECT_EQ(controller->initialize(nullptr), Result::False);
    EXPECT_EQ(controller->getParameterCount(), 2);

    EXPECT_EQ(component->terminate(), Result::Success);
    EXPECT_EQ(controller->getParameterCount(), 0);
    EXPECT_EQ(controller->initialize(nullptr), Result::Success);
    // Two and not four: terminate has removed the buses of the first round.
    EXPECT_EQ(component->getBusCount(MediaType::Audio, BusDirection::Input), 2);
}

TEST_F(PluginTest, ListsItsBuses)
{
    component->initialize(nullptr);

    const struct {
        MediaType media;
        BusDirection direction;
        int32_t index;
        const char16_t* name;
        int32_t channelCount;
        BusType type;
        // 1 marks a bus that is active by default. Only the sidechain was added with 0.
        uint32_t flags;
    } buses[] = {
        {MediaType::Audio, BusDirection::Input, 0, u"Stereo In", 2, BusType::Main, 1},
        {MediaType::Audio, BusDirection::Input, 1, u"Sidechain", 8, BusType::Auxiliary, 0},
        {MediaType::Audio, BusDirection::Output, 0, u"Stereo Out", 2, BusType::Main, 1},
        {MediaType::Event, BusDirection::Input, 0, u"Midi In", 16, BusType::Main, 1},
    };
    for (const auto& bus : buses) {
        BusInfo info{};
        EXPECT_EQ(component->getBusInfo(bus.media, bus.direction, bus.index, info), Result::Success);
        EXPECT_EQ(std::u16string(info.name), bus.name);
        // For an audio bus the count follows from its speaker arrangement, for an event bus it is
        // the 16 given directly.
        EXPECT_EQ(info.channelCount, bus.channelCount);
        EXPECT_EQ(info.busType, bus.type);
        EXPECT_EQ(info.flags, bus.flags);
    }

    BusInfo info;
    SpeakerArrangement arrangement = 0;
    EXPECT_EQ(processor->getBusArrangement(BusDirection::Input, 1, arrangement), Result::Success);
    EXPECT_EQ(arrangement, kEightChannels);
    // There are two audio inputs, so -1 and 2 lie just outside on either side. Each method that
    // takes an index has to refuse them.
    for (const int index : {-1, 2}) {
        EXPECT_EQ(component->getBusInfo(MediaType::Audio, BusDirection::Input, index, info),
            Result::InvalidArgument);
        EXPECT_EQ(
            component->activateBus(MediaType::Audio, BusDirection::Input, index, 1), Result::InvalidArgument);
        EXPECT_EQ(
            processor->getBusArrangement(BusDirection::Input, index, arrangement), Result::InvalidArgument);
    }
    // An unknown kind of media has no buses, rather than being taken for one of the two known
    // kinds.
    EXPECT_EQ(component->getBusCount(static_cast<MediaType>(7), BusDirection::Input), 0);
}

TEST_F(PluginTest, ProcessesSinglePrecisionOnly)
{
    component->initialize(nullptr);
    ProcessSetup setup{ProcessMode::Realtime, SampleSize::Bits64, 64, 48000};
    // Refused, as process reads and writes float samples. The host is expected to ask again with
    // 32 bits.
    EXPECT_EQ(processor->setupProcessing(setup), Result::False);
    setup.sampleSize = SampleSize::Bits32;
    EXPECT_EQ(processor->setupProcessing(setup), Result::Success);

    controller->setParamNormalized(0, 0.5);
    float input[] = {1, 2}, output[] = {0, 0};
    float *inputs[] = {input}, *outputs[] = {output};
    // One channel, though the buses were declared as stereo: process goes by the count in the
    // buffers it is given.
    AudioBusBuffers inputBus{1, 0, inputs}, outputBus{1, 0, outputs};
    ProcessData data{};
    data.sampleCount = 2;
    data.inputCount = data.outputCount = 1;
    data.inputs = &inputBus;
    data.outputs = &outputBus;
    EXPECT_EQ(processor->process(data), Result::Success);
    // The second sample: 2 * 0.5 = 1.
    EXPECT_EQ(output[1], 1);
}

TEST_F(PluginTest, ConnectsToOnePeer)
{
    // Serves as its own peer, as the test needs just some valid connection point.
    IConnectionPoint* const point = Query<IConnectionPoint>(component);
    EXPECT_EQ(point->connect(nullptr), Result::InvalidArgument);
    // Nothing is connected yet, so there is nothing to undo.
    EXPECT_EQ(point->disconnect(nullptr), Result::False);
    EXPECT_EQ(point->connect(point), Result::Success);
    // The place is taken until disconnect, even for the same peer.
    EXPECT_EQ(point->connect(point), Result::False);
    EXPECT_EQ(point->disconnect(point), Result::Success);
    // Returns the reference from Query; without this the counts in the destructor of the fixture
    // would be one too high.
    point->release();
}

TEST_F(PluginTest, KeepsParameterValues)
{
    component->initialize(nullptr);

    ParameterInfo info;
    EXPECT_EQ(controller->getParameterInfo(1, info), Result::Success);
    EXPECT_EQ(info.id, 0x7FFFu);
    EXPECT_EQ(std::u16string(info.title), u"Bypass");
    // 65536 for the bypass and 1 for automation.
    EXPECT_EQ(info.flags, 65537);
    EXPECT_EQ(controller->getParameterInfo(2, info), Result::InvalidArgument);

    EXPECT_EQ(controller->getParamNormalized(0), 1) << "the default";
    // Values outside 0 to 1 are not refused but brought to the nearest end, and the call still
    // succeeds.
    for (const auto& [given, kept] : {std::pair{0.3, 0.3}, {-2.0, 0.0}, {7.0, 1.0}}) {
        EXPECT_EQ(controller->setParamNormalized(0, given), Result::Success);
        EXPECT_EQ(controller->getParamNormalized(0), kept);
    }
    // An unknown parameter is refused when written and reads as 0.
    EXPECT_EQ(controller->setParamNormalized(5, 0.5), Result::False);
    EXPECT_EQ(controller->getParamNormalized(5), 0);
}

TEST_F(PluginTest, WritesAndReadsParameterTexts)
{
    component->initialize(nullptr);

    const struct {
        uint32_t id;
        double value;
        // Volume is written as a plain number, while Bypass with its single step has the words On
        // and Off.
        const char16_t* text;
    } cases[] = {{0, 0.25, u"0.25"}, {0, 1, u"1"}, {0x7FFF, 1, u"On"}, {0x7FFF, 0, u"Off"}};
    for (const auto& [id, value, expected] : cases) {
        Text text;
        // Outside the range of a parameter, so a call that reports success without writing would
        // be noticed.
        double read = -1;
        EXPECT_EQ(controller->getParamStringByValue(id, value, text), Result::Success);
        EXPECT_EQ(std::u16string(text), expected);
        EXPECT_EQ(controller->getParamValueByString(id, text, read), Result::Success);
        EXPECT_EQ(read, value);
    }

    double value = 0;
    // Refused are an empty text, a word, a number with something behind it, one above 1, a text
    // that parsers may take for "not a number", and a character whose lower byte is 0x30, the
    // digit 0, which would pass if the text were simply cut to bytes.
    for (std::u16string text : {u"", u"loud", u"0.5 dB", u"2", u"nan", u"\u0130"})
        EXPECT_EQ(controller->getParamValueByString(0, text.data(), value), Result::False);
    Text text;
    EXPECT_EQ(controller->getParamStringByValue(5, 0, text), Result::False);
}

TEST(Text, CutsWhatIsTooLong)
{
    Text text;
    // Filled with another character, so that a missing closing zero would let the x behind the
    // copy show.
    std::fill(std::begin(text), std::end(text), u'x');
    CopyText(std::u16string(500, u'a'), text);
    // The text has room for 127 characters and the closing zero; the other 373 are dropped.
    EXPECT_EQ(std::u16string(text), std::u16string(127, u'a'));
}
