/*
 * Checks that unsaved edits are noticed without waiting for the audio side, and that the report of
 * them arrives at the host. Small fake hosts for VST3 and VST2 record what the adapter calls. The
 * VST2 test also plays the reported parameter back and compares the stored state with the one
 * saved before.
 */
#include "tests/product/ProductTest.h"

#include "core/Globals.h"
#include "plugin/YEditWatch.h"
#include "plugin/YHostMessenger.h"
#include "plugin/vst2/YAudioPluginVSTAdapter.h"
#include "tests/product/HostedInstance.h"

#include <future>

class UnsavedEdits : public ProductTest {
protected:
    static YXMLItem Save(YCorvelleAudioEffectPlugin& plugin)
    {
        YXMLItem state("settings");
        EXPECT_TRUE(plugin.Store({YStoreMode::Store, state}));
        return state;
    }
};

// Each click looks, and no sound may have to wait for that.
TEST_F(UnsavedEdits, AreFoundWhileABlockHoldsAllItsLocks)
{
    HostedInstance instance(MakePlugin());
    instance.plugin.modulators[0].AddTarget(0, 0);
    YEditWatch watch(instance.plugin);
    // Declared outside the locked scope because a future from std::async waits in its destructor.
    // If the look is stuck on a lock, the wait below times out, the locks are released, and the
    // test fails instead of hanging.
    std::future<void> look;
    {
        const YAudioPlugin::LockForBlock block(instance.plugin);
        const YLockGuard modulators(ModulatorsLock);
        const YLockGuard multiParameters(MultiParametersLock);
        look = std::async(std::launch::async, [&] {
            watch.OnInput();
            watch.Finish();
        });
        EXPECT_EQ(look.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    }
}

TEST_F(UnsavedEdits, AreToldToHostsOfVST3)
{
    using namespace Steinberg;

    struct LaterHandler : HostObject<Vst::IComponentHandler2> {
        Result setDirty(int8_t state) override
        {
            isDirty = state != 0;
            return Result::Success;
        }
        Result requestOpenEditor(const char*) override { return Result::NotImplemented; }
        Result startGroupEdit() override { return Result::NotImplemented; }
        Result finishGroupEdit() override { return Result::NotImplemented; }

        bool isDirty = false;
    };
    struct Handler : HostObject<Vst::IComponentHandler> {
        Result queryInterface(const char* interfaceId, void** object) override
        {
            // Without `later` this handler answers as a plain HostObject. With it, queries go to
            // the other object, which is how the adapter gets from the handler it was given to
            // IComponentHandler2.
            return later ? later->queryInterface(interfaceId, object)
                         : HostObject::queryInterface(interfaceId, object);
        }
        Result beginEdit(uint32_t) override { return Result::Success; }
        Result performEdit(uint32_t, double) override { return Result::Success; }
        Result endEdit(uint32_t) override { return Result::Success; }
        Result restartComponent(int32_t) override { return Result::Success; }

        LaterHandler* later = nullptr;
    };

    // Both handlers are declared before the instance, so they outlive it.
    Handler handler;
    LaterHandler later;
    HostedInstance instance(MakePlugin());
    instance.adapter.setComponentHandler(&handler);
    instance.plugin.GetHostAdapter()->ReportUnsavedEdit(); // an older host has no ear for it
    // setComponentHandler is not called again, so the second interface has to be found even though
    // it was absent when the handler was set.
    handler.later = &later;
    EXPECT_FALSE(later.isDirty);
    instance.plugin.GetHostAdapter()->ReportUnsavedEdit();
    EXPECT_TRUE(later.isDirty);
    instance.adapter.setComponentHandler(nullptr);
}

// Some heed the first, some only the second.
TEST_F(UnsavedEdits, AreToldToHostsOfVST2ByACallAndAParameterThatDoesNothing)
{
    using namespace Vst2;

    // The callback captures nothing, so what it notes has to live in statics.
    static std::vector<std::pair<HostOpcode, int32_t>> calls;
    static float toldValue;
    const HostCallback note = [](AEffect*, HostOpcode opcode, int32_t index, intptr_t, void*, float value) {
        calls.emplace_back(opcode, index);
        toldValue = value;
        return intptr_t{0};
    };
    auto made = MakePlugin();
    // Ownership moves into the adapter on the next line; this reference stays usable until Close.
    YCorvelleAudioEffectPlugin& plugin = *made;
    AEffect* const effect = (new YAudioPluginVSTAdapter(note, std::move(made)))->getRecord();
    const YXMLItem before = Save(plugin);
    int32_t index = -1;
    const auto expectCalls = [&](const auto& tell) {
        calls.clear();
        tell(*plugin.GetHostAdapter());
        // Requests for the time are no part of the report. Without them the two calls have fixed
        // places.
        std::erase_if(calls, [](const auto& call) { return call.first == HostOpcode::GetTime; });
        // ASSERT_EQ leaves only this lambda, and `index` then keeps its earlier value.
        ASSERT_EQ(calls.size(), 2u);
        EXPECT_EQ(calls[0].first, HostOpcode::UpdateDisplay);
        EXPECT_EQ(calls[1].first, HostOpcode::Automated);
        index = calls[1].second;
        // The host is told the value that the parameter already has.
        EXPECT_EQ(toldValue, effect->getParameter(effect, index));
    };
    expectCalls([](YHostMessenger& host) { host.ReportUnsavedEdit(); });
    expectCalls([](YHostMessenger& host) { host.SendBypassAutomation(true); }); // has no parameter there

    effect->setParameter(effect, index, 1); // as the host will if it recorded the call
    EXPECT_TRUE(Save(plugin).HasSameContents(before));
    // Has to come last: in VST2 this call ends the effect, and the plug-in that the adapter owns
    // goes with it.
    effect->dispatcher(effect, EffectOpcode::Close, 0, 0, nullptr, 0);
}
