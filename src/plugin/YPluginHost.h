#pragma once

#include "core/containers/TaggedTable.h"
#include "plugin/YPlugin.h"

// The host's side of the protocol: holds one effect and hears what it tells.
class YPluginHost : public YEventTarget {
public:
    // Finds its owner among the attachments of the host. The value is the first argument. Effects call from
    // any thread, the audio thread too.
    using Callback = void (*)(YPluginHost& host, int32_t value, YPluginCallArgs& arguments);

    explicit YPluginHost(YPluginEntry plugin)
        : entry(plugin)
    {
    }
    ~YPluginHost() override; // destroys the effect

    virtual bool Connect() = 0; // makes the effect
    virtual void OnPluginConnected() { }
    virtual int64_t HostDispatch(uint64_t opcode, YPluginCallArgs& arguments);

    int64_t SendOpcode(uint64_t opcode, YPluginCallArgs& arguments);
    int64_t SendOpcode(uint64_t opcode); // without arguments

    void SetCallback(uint64_t hostOpcode, Callback callback) { callbacks[hostOpcode] = callback; } // 1 to 7
    YPluginInfo* GetInfo() const { return info; }
    const YString& GetName() const { return name; }

    TaggedTable8 attachments;

protected:
    const YPluginEntry entry;
    void* plugin = nullptr; // null before Connect

private:
    friend class YPluginSystem;

    YSharedValue<Callback> callbacks[8];
    YPluginInfo* info = nullptr;
    YString name;
};

class YAudioEffectPluginHost : public YPluginHost {
public:
    using YPluginHost::YPluginHost;

    bool Connect() override;
    int32_t GetTailSize() { return static_cast<int32_t>(SendOpcode(YPluginOpcode::GetTailSize)); }
    void ProcessUpdate() { SendOpcode(YPluginOpcode::ProcessUpdate); }
};

// Makes hosts with their effects.
class YPluginSystem {
public:
    enum class Result : int32_t { Success = 0, NoEntry = 4, NotConnected = 5, NoInfo = 6 };

    static Result CreatePlugin(const YString& name, YPluginEntry entry, std::unique_ptr<YPluginHost>& host);
};
