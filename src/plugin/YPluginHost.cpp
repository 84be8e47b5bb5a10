/*
 * Makes an effect through its entry function and carries calls both ways between it and its host
 * object. CreatePlugin connects, fetches the info and only then sends HostConnected; what the
 * effect tells arrives in CallHost and goes to the callback set for its opcode.
 */
#include "plugin/YPluginHost.h"

YPluginHost::~YPluginHost()
{
    if (plugin) {
        SendOpcode(YPluginOpcode::Destroy);
    }
}

int64_t YPluginHost::HostDispatch(uint64_t opcode, YPluginCallArgs& arguments)
{
    if (opcode < 1 || opcode >= std::size(callbacks)) {
        return -1;
    }
    // Read once, so that the test and the call see the same pointer. A valid opcode without a
    // callback still answers 0.
    if (const Callback callback = callbacks[opcode]) {
        callback(*this, arguments.Get<int32_t>(0), arguments);
    }
    return 0;
}

int64_t YPluginHost::SendOpcode(uint64_t opcode, YPluginCallArgs& arguments)
{
    return plugin ? entry(plugin, opcode, arguments, 0) : -1;
}

int64_t YPluginHost::SendOpcode(uint64_t opcode)
{
    YPluginCallArgs none;
    return SendOpcode(opcode, none);
}

static int64_t CallHost(void* context, uint64_t opcode, YPluginCallArgs& arguments, int64_t)
{
    return static_cast<YPluginHost*>(context)->HostDispatch(opcode, arguments);
}

bool YAudioEffectPluginHost::Connect()
{
    if (!entry) {
        return false;
    }
    // CallHost casts the void* back to YPluginHost*, so exactly that type has to go in.
    YPluginCallArgs arguments(static_cast<YPluginHost*>(this), &CallHost);
    plugin = reinterpret_cast<void*>(entry(nullptr, YPluginOpcode::SetHost, arguments, 0));
    return plugin != nullptr;
}

YPluginSystem::Result YPluginSystem::CreatePlugin(
    const YString& name, YPluginEntry entry, std::unique_ptr<YPluginHost>& host)
{
    if (!entry) {
        return Result::NoEntry;
    }
    auto created = std::make_unique<YAudioEffectPluginHost>(entry);
    if (!created->Connect()) {
        // The caller's host stays as it was on failure; the destructor sends Destroy only if an
        // effect was made.
        return Result::NotConnected;
    }
    created->info = reinterpret_cast<YPluginInfo*>(created->SendOpcode(YPluginOpcode::GetInfo));
    if (!created->info) {
        return Result::NoInfo;
    }
    created->OnPluginConnected();
    created->SendOpcode(YPluginOpcode::HostConnected);
    created->name = name;
    host = std::move(created);
    return Result::Success;
}
