#pragma once

#include "core/YException.h"
#include "core/threads/YEvent.h"
#include "core/threads/YSynchronizer.h"
#include "plugin/YPluginCallArgs.h"
#include "plugin/YPluginInfo.h"

#include <span>

class YXMLItem;
struct YPluginEditorAreas;
struct YStoreContext;

// Each side of the protocol between an effect and its host is reached through one function. The context is
// the object that is called; an effect's function makes a new one for null. -1 answers an opcode that means
// nothing.
using YPluginEntry = int64_t (*)(
    void* context, uint64_t opcode, YPluginCallArgs& arguments, int64_t reserved);

// What a host asks of an effect, with the arguments.
struct YPluginOpcode {
    enum : uint64_t {
        SetHost = 0, // context and entry function of the host; answers the effect's address
        Destroy = 1,
        GetInfo = 2, // answers the address of the YPluginInfo
        HostConnected = 3,
        ParameterChanged = 4, // index, or -1 for all
        CreateEditorContents = 5, // YPluginEditorAreas*
        DestroyEditorContents = 6, // the same
        GetPlugin = 7, // answers the address of the YPlugin; the entry function does it
        SaveSettings = 11, // YXMLItem*
        LoadSettings = 12, // YXMLItem*
        Unused13 = 13, // does nothing, like the other ones of this name, but is no error
        Randomize = 15, // address of the amount, a double

        // Effects that process sound
        InitProcessing = 100, // channel count, address of the sample rate, a double
        Process = 101, // YPluginTimeInfo*, inputs, outputs, sample count
        Unused102 = 102,
        GetLatency = 103,
        Unused104 = 104,
        GetTailSize = 105,
        ProcessUpdate = 106,
        InitProcessingGUI = 107,
    };
};

// What an effect tells its host.
struct YHostOpcode {
    enum : uint64_t {
        ParametersChanged = 2, // many values, or which parameters can be used
        ParameterChanged = 3, // index, or -1 for all
        RemoveExtraParameters = 4,
        ParametersReplaced = 5,
        MaxBlockSizeChanged = 7,
    };
};

// The base of every effect: its parameters, their storing and loading, and the effect's side of the protocol.
class YPlugin : public YEventTarget {
public:
    virtual int64_t Dispatch(uint64_t opcode, YPluginCallArgs& arguments);
    virtual void SetHost(void* context, YPluginEntry entry);
    virtual void OnHostConnected() { }

    // ---- Parameters

    virtual void OnParameterChange(int32_t) { }
    virtual void OnParametersChanged() { } // computes anew what the effect derives from its parameters

    // Whoever changes a parameter that concerns others marks the effect, which catches up before its next
    // block.
    void MarkParametersChanged() { info.flags.Set(YPluginInfo::ParametersChanged); }
    void UpdateIfParametersChanged();

    // Lets the next block start with the values as they are, without a ramp.
    virtual void CommitBlockStartValues();

    virtual void Randomize(double amount); // YParameterDescriptor::Randomize
    virtual void RandomizeSpecialParameters();
    void RandomizeParameterGroups(); // those that have presets

    // ---- Settings. The answers of these two mean nothing here.

    virtual bool SaveSettings(YXMLItem& item);
    virtual bool LoadSettings(YXMLItem& item);
    virtual void Store(const YStoreContext&) { } // what an effect keeps beside its parameters
    virtual void OnSettingsLoaded() { }

    // The parameters from `first` to the next group. What one group saved loads into any other whose keys
    // differ in their last number alone.
    virtual void SaveParameterGroup(int32_t first, YXMLItem& item);
    virtual void LoadParameterGroup(int32_t first, YXMLItem& item);

    // ---- Editor

    virtual void CreateEditorContents(YPluginEditorAreas*) { }
    virtual void DestroyEditorContents(YPluginEditorAreas*) { }

    // ---- To the host, from any thread

    int64_t SendToHost(uint64_t opcode, YPluginCallArgs& arguments); // -1 without one
    void NotifyParametersChanged();
    void NotifyPresetChange(int32_t index); // -1: all parameters

    // Guards the effect's state. The plug-in around it puts its own lock here, so that all share one.
    YSynchronizer* lock = &ownLock;

    YPluginInfo info;

private:
    std::span<YParameterDescriptor> GetDescriptors() const;
    std::span<YParameterDescriptor> GetGroup(int32_t first) const;
    void WaitForLock() const; // so that those who hold it finish first
    void FinishLoading();

    YLock ownLock;
    YPluginEntry hostEntry = nullptr;
    void* hostContext = nullptr;
};

// The entry function of an effect. Without memory for a new one it answers 0, as to a host that has none.
template <typename Effect>
int64_t EnterPlugin(void* context, uint64_t opcode, YPluginCallArgs& arguments, int64_t)
{
    YPlugin* plugin = static_cast<YPlugin*>(context);
    if (!plugin) {
        RunGuarded("EnterPlugin", [&] { plugin = new Effect; });
        if (!plugin) {
            return 0;
        }
    }
    return opcode == YPluginOpcode::GetPlugin ? reinterpret_cast<int64_t>(plugin)
                                              : plugin->Dispatch(opcode, arguments);
}
