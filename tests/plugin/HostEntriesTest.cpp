#include "plugin/HostEntries.h"

#include "tests/TextPrinting.h"
#include "tests/plugin/BlockCheck.h"
#include "tests/plugin/VST3Host.h"

#include "io/Module.h"
#include "vst3/IPluginFactory.h"

#include <dlfcn.h>
#include <filesystem>

using namespace Steinberg;

namespace {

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
    EXPECT_EQ(VSTPluginMain([](Vst2::AEffect*, Vst2::HostOpcode, int32_t, intptr_t, void*,
                                float) -> intptr_t { return 0; }),
        nullptr);
}

TEST(HostEntries, ShareOneFactory)
{
    IPluginFactory* const factory = GetPluginFactory();
    EXPECT_EQ(GetPluginFactory(), factory);
    EXPECT_EQ(factory->release(), 1u);

    void* newest = nullptr;
    ASSERT_EQ(factory->queryInterface(IPluginFactory2::iid.bytes, &newest), Result::Success);
    PClassInfo2 info{};
    EXPECT_EQ(static_cast<IPluginFactory2*>(newest)->getClassInfo2(0, &info), Result::Success);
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
    GetModuleInstance().SetName("marked");

    effect->setParameter(effect, 0, 0.125f);
    void* chunk = nullptr;
    const intptr_t size = Ask(effect, Vst2::EffectOpcode::GetChunk, 0, &chunk);
    HostStream state(chunk, size);
    EXPECT_EQ(component->setState(&state), Result::Success);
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
    EXPECT_NE(GetModuleInstance().GetName(), "marked");
    EXPECT_EQ(factory->release(), 0u);
}

// The library that is built for these tests, loaded as a host does.
TEST(HostEntries, StandInTheLibrary)
{
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    std::filesystem::path file;
    for (const auto& entry :
        std::filesystem::recursive_directory_iterator(program.parent_path() / "TestGain.vst3")) {
        if (entry.is_regular_file()) {
            file = entry.path();
        }
    }
    void* const library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    ASSERT_NE(library, nullptr) << dlerror();
    EXPECT_EQ(dlsym(library, "main"), dlsym(library, "VSTPluginMain"));
    for (const char* entry : {"ModuleExit", "InitDll", "ExitDll"}) {
        EXPECT_TRUE(reinterpret_cast<bool (*)()>(dlsym(library, entry))()) << entry;
    }
    EXPECT_TRUE(reinterpret_cast<decltype(&ModuleEntry)>(dlsym(library, "ModuleEntry"))(library));

    const auto create = reinterpret_cast<decltype(&VSTPluginMain)>(dlsym(library, "VSTPluginMain"));
    Vst2::AEffect* const effect = create(AnswerAsHost);
    ASSERT_NE(effect, nullptr);
    ExpectPlays([effect](float** inputs, float** outputs,
                    int32_t count) { effect->processReplacing(effect, inputs, outputs, count); },
        effect->initialDelay, 1);
    Ask(effect, Vst2::EffectOpcode::Close);

    const auto getFactory = reinterpret_cast<decltype(&GetPluginFactory)>(dlsym(library, "GetPluginFactory"));
    IPluginFactory* const factory = getFactory();
    EXPECT_EQ(CreateComponent(*factory)->release(), 0u);
    EXPECT_EQ(factory->release(), 0u);
    EXPECT_EQ(dlclose(library), 0);
    EXPECT_EQ(dlopen(file.c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr) << "nothing keeps it loaded";
}
