/*
 * Checks the functions through which a host enters the plug-in, for VST2 and VST3 alike. The first
 * tests call them inside the test program and follow reference counts, states and the life of the
 * shared module. The later ones load the built library as a host would, play through it, leave the
 * process with a plug-in still open, and look up its exported symbols. Where objects are counted,
 * the order of the releases is part of the test.
 */
#include "plugin/HostEntries.h"

#include "tests/TextPrinting.h"
#include "tests/plugin/BlockCheck.h"

#include "host/HostedPlugin.h"
#include "host/Vst3HostObjects.h"
#include "io/module/Module.h"
#include "vst3/IPluginFactory.h"

#include <dlfcn.h>
#include <filesystem>

using namespace Steinberg;

namespace {

// Claims version 2.4 of the interface, which the entry asks for before it creates an effect, and
// answers 0 to the rest.
intptr_t AnswerAsHost(Vst2::AEffect*, Vst2::HostOpcode opcode, int32_t, intptr_t, void*, float)
{
    return opcode == Vst2::HostOpcode::GetVersion ? 2400 : 0;
}

intptr_t Ask(Vst2::AEffect* effect, Vst2::EffectOpcode opcode, intptr_t value = 0, void* pointer = nullptr)
{
    return effect->dispatcher(effect, opcode, 0, value, pointer, 0);
}

// The first class of the library, which has one.
Vst::IComponent* CreateComponent(IPluginFactory& factory)
{
    PClassInfo info{};
    EXPECT_EQ(factory.countClasses(), 1);
    EXPECT_EQ(factory.getClassInfo(0, &info), Result::Success);
    void* component = nullptr;
    EXPECT_EQ(
        factory.createInstance(info.cid.bytes, Vst::IComponent::iid.bytes, &component), Result::Success);
    return static_cast<Vst::IComponent*>(component);
}

} // namespace

TEST(HostEntries, RefuseHostsWithoutAVersion)
{
    EXPECT_EQ(VSTPluginMain(nullptr), nullptr);
    // A callback that answers 0 to everything has no version, and is refused like a missing
    // callback.
    EXPECT_EQ(VSTPluginMain([](Vst2::AEffect*, Vst2::HostOpcode, int32_t, intptr_t, void*,
                                float) -> intptr_t { return 0; }),
        nullptr);
}

TEST(HostEntries, ShareOneFactory)
{
    IPluginFactory* const factory = GetPluginFactory();
    EXPECT_EQ(GetPluginFactory(), factory);
    // Both calls returned the same object and each added a reference, so one of two remains.
    EXPECT_EQ(factory->release(), 1u);

    void* newest = nullptr;
    // The newer interface belongs to the same object and adds a reference, so the count goes 1, 2,
    // 1, 0 down to the end of the test.
    ASSERT_EQ(factory->queryInterface(IPluginFactory2::iid.bytes, &newest), Result::Success);
    PClassInfo2 info{};
    EXPECT_EQ(static_cast<IPluginFactory2*>(newest)->getClassInfo2(0, &info), Result::Success);
    // The identifier is 16 bytes without a terminating zero, hence the explicit length.
    EXPECT_EQ(std::string(info.cid.bytes, 16), "tsoVarinBxltBxlt") << "hosts' projects name it";
    EXPECT_STREQ(info.subCategories, "Fx|Pitch Shift");
    EXPECT_EQ(factory->release(), 1u);
    EXPECT_EQ(factory->release(), 0u);
}

TEST(HostEntries, MoveStateAndModuleBetweenTheInterfaces)
{
    Vst2::AEffect* const effect = VSTPluginMain(AnswerAsHost);
    IPluginFactory* const factory = GetPluginFactory();
    Vst::IComponent* const component = CreateComponent(*factory);
    component->initialize(nullptr);
    // The name marks this instance of the module. As long as it can be read back, the instance has
    // not been replaced.
    GetModuleInstance().SetName("marked");

    effect->setParameter(effect, 0, 0.125f);
    void* chunk = nullptr;
    const intptr_t size = Ask(effect, Vst2::EffectOpcode::GetChunk, 0, &chunk);
    // The chunk is reached through a pointer from the effect, so its bytes are put into a stream
    // before the effect changes again.
    HostStream state({static_cast<char*>(chunk), static_cast<char*>(chunk) + size});
    EXPECT_EQ(component->setState(&state), Result::Success);
    // Moves the effect away from the saved value, so that 0.125 can only come back through the
    // component's state.
    effect->setParameter(effect, 0, 0.75f);

    HostStream stored;
    EXPECT_EQ(component->getState(&stored), Result::Success);
    Ask(effect, Vst2::EffectOpcode::SetChunk, static_cast<intptr_t>(stored.bytes.size()),
        stored.bytes.data());
    EXPECT_EQ(effect->getParameter(effect, 0), 0.125f);

    Ask(effect, Vst2::EffectOpcode::Close);
    EXPECT_EQ(GetModuleInstance().GetName(), "marked") << "the other one needs it still";
    component->terminate();
    EXPECT_EQ(component->release(), 0u);
    // The component was the last user of the module. The factory is still held here, so a factory
    // alone does not keep the module alive.
    EXPECT_NE(GetModuleInstance().GetName(), "marked");
    EXPECT_EQ(factory->release(), 0u);
}

// These load the library that is built from the test plug-in.
static const std::filesystem::path kBundle =
    std::filesystem::read_symlink("/proc/self/exe").parent_path() / "TestPlugin.vst3";

TEST(HostEntries, LetAHostPlayThroughEitherInterface)
{
    const std::unique_ptr<HostedPlugin> plugins[] = {HostedPlugin::Open(kBundle, PluginInterface::VST2),
        HostedPlugin::Open(kBundle, PluginInterface::VST3)};
    for (const auto& plugin : plugins) {
        const std::vector<HostedParameter> parameters = plugin->GetParameters();
        ASSERT_GE(parameters.size(), 2u);
        EXPECT_EQ(parameters[0].name, "Gain");
        EXPECT_EQ(parameters[0].text, "1.000");

        // 8192 is the longest block that ExpectPlays sends.
        plugin->Start(48000, 8192, 2);
        const auto process = [&](float** inputs, float** outputs, int32_t count) {
            plugin->Process({count, inputs, outputs, 0, {}, {}});
        };
        ExpectPlays(process, plugin->GetLatency(), 1);
        // The value is normalized: 0.25 is shown as a gain of 0.500.
        const ParameterChange halfGain{0, 0.25};
        float sample = 0;
        float* channels[] = {&sample, &sample};
        // One sample, processed in place, is enough to carry the change to the plug-in.
        plugin->Process({1, channels, channels, 0, {&halfGain, 1}, {}});
    }
    for (const int saving : {0, 1}) {
        // Round 0 moves the state from VST2 to VST3, round 1 moves it back, so both have to write
        // and read the same format.
        plugins[1 - saving]->LoadState(plugins[saving]->SaveState());
        EXPECT_EQ(plugins[1 - saving]->GetParameters()[0].text, "0.500");
    }
}

// Of the leak check, which is there in builds with the sanitizer alone.
extern "C" [[gnu::weak]] void __lsan_disable();

TEST(HostEntries, LetAHostExitThatDeletesItsLastPluginAfterTheLibrary)
{
    // Runs the statement in a newly started copy of the test program instead of a mere fork, which
    // would keep none of the other threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWithPlugin = [](PluginInterface interface) {
        // The weak symbol has a null address when the sanitizer isn't linked in.
        if (__lsan_disable) {
            __lsan_disable(); // what is left of the plug-in ends with the process
        }
        static std::unique_ptr<HostedPlugin> plugin; // older than the library's globals, so it outlives them
        // Assigned in a separate step on purpose. Exit destroys statics in the reverse order of
        // their completion, and with Open as the initializer the library's globals would be
        // complete first and gone before the plug-in.
        plugin = HostedPlugin::Open(kBundle, interface);
        plugin->Start(48000, 512, 2);
        std::exit(0);
    };
    for (const PluginInterface interface : {PluginInterface::VST2, PluginInterface::VST3}) {
        EXPECT_EXIT(exitWithPlugin(interface), testing::ExitedWithCode(0), "");
    }
}

TEST(HostEntries, StandInTheLibrary)
{
    const std::filesystem::path file = kBundle / "Contents" / "x86_64-linux" / "TestPlugin.so";
    void* const library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    ASSERT_NE(library, nullptr) << dlerror();
    // Both names must lead to one function, since hosts look for either.
    EXPECT_EQ(dlsym(library, "main"), dlsym(library, "VSTPluginMain"));
    for (const char* entry : {"ModuleExit", "InitDll", "ExitDll"}) {
        EXPECT_TRUE(reinterpret_cast<bool (*)()>(dlsym(library, entry))()) << entry;
    }
    EXPECT_EQ(dlclose(library), 0);
    // RTLD_NOLOAD gives a handle only if the library is still in memory, so null shows that the
    // close above was the last one.
    EXPECT_EQ(dlopen(file.c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr) << "nothing keeps it loaded";
}
