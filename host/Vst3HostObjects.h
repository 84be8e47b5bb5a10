#pragma once

#include "vst3/IAudioProcessor.h"
#include "vst3/IEditController.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

// What a VST 3 host passes to a plug-in: streams, events and parameter changes.

struct ReleaseReference {
    void operator()(Steinberg::FUnknown* object) const { object->release(); }
};

// A counted reference to an object of the plug-in.
template <typename Interface> using Reference = std::unique_ptr<Interface, ReleaseReference>;

// The host owns its objects, so their references need no count.
template <typename Interface> class HostObject : public Interface {
public:
    Steinberg::Result queryInterface(const char* interfaceId, void** object) override
    {
        const bool isOffered = Interface::iid == interfaceId || Steinberg::FUnknown::iid == interfaceId;
        *object = isOffered ? this : nullptr;
        return isOffered ? Steinberg::Result::Success : Steinberg::Result::NoInterface;
    }
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }
};

// Hears what the plug-in changes itself, and looks at it at once, as many hosts do.
class HostComponentHandler final : public HostObject<Steinberg::Vst::IComponentHandler> {
public:
    using OnEdit = std::function<void(uint32_t id, double value)>;

    HostComponentHandler(Steinberg::Vst::IAudioProcessor& processor,
        Steinberg::Vst::IEditController& controller, OnEdit onEdit, std::atomic<int>& openGestures);

    Steinberg::Result beginEdit(uint32_t id) override;
    Steinberg::Result performEdit(uint32_t id, double value) override;
    Steinberg::Result endEdit(uint32_t id) override;
    Steinberg::Result restartComponent(int32_t flags) override;

private:
    Steinberg::Vst::IAudioProcessor& processor;
    Steinberg::Vst::IEditController& controller;
    const OnEdit onEdit;
    std::atomic<int>& openGestures;
};

class HostStream final : public HostObject<Steinberg::IBStream> {
public:
    enum SeekMode : int32_t { FromStart, FromHere, FromEnd };

    explicit HostStream(std::vector<char> bytes = {});

    Steinberg::Result read(void* buffer, int32_t byteCount, int32_t* bytesRead) override;
    Steinberg::Result write(void* buffer, int32_t byteCount, int32_t* bytesWritten) override;
    Steinberg::Result seek(int64_t newPosition, int32_t mode, int64_t* result) override;
    Steinberg::Result tell(int64_t* result) override;

    std::vector<char> bytes;

private:
    int64_t position = 0;
};

class HostEventList final : public HostObject<Steinberg::Vst::IEventList> {
public:
    int32_t getEventCount() override;
    Steinberg::Result getEvent(int32_t index, Steinberg::Vst::Event& event) override;
    Steinberg::Result addEvent(Steinberg::Vst::Event& event) override;

    std::vector<Steinberg::Vst::Event> events;
};

// The values that a parameter takes in a block.
class HostValueQueue final : public HostObject<Steinberg::Vst::IParamValueQueue> {
public:
    explicit HostValueQueue(uint32_t id);

    uint32_t getParameterId() override;
    int32_t getPointCount() override;
    Steinberg::Result getPoint(int32_t index, int32_t& sampleOffset, double& value) override;
    Steinberg::Result addPoint(int32_t sampleOffset, double value, int32_t& index) override;

    uint32_t id;
    std::map<int32_t, double> points; // by their frames
};

class HostParameterChanges final : public HostObject<Steinberg::Vst::IParameterChanges> {
public:
    // A later value replaces an earlier one of the same frame.
    void Set(uint32_t id, double value, int32_t frame = 0);

    int32_t getParameterCount() override;
    Steinberg::Vst::IParamValueQueue* getParameterData(int32_t index) override;
    Steinberg::Vst::IParamValueQueue* addParameterData(const uint32_t& id, int32_t& index) override;

    std::vector<HostValueQueue> queues;
};
