#pragma once

#include "vst3/IAudioProcessor.h"
#include "vst3/IComponent.h"

#include <atomic>
#include <string_view>
#include <vector>

namespace Steinberg::Vst {

// Base of a processing component: counts the references (from 1; the last release deletes the object) and
// keeps the buses and the processing set-up. Its effect brings the sound, the state and the answers to new
// arrangements.
class AudioEffect : public IComponent, public IAudioProcessor, public IConnectionPoint {
public:
    AudioEffect() = default;
    virtual ~AudioEffect() = default;
    AudioEffect(const AudioEffect&) = delete;
    AudioEffect& operator=(const AudioEffect&) = delete;

    Result queryInterface(const char* interfaceId, void** object) override;
    uint32_t addRef() override;
    uint32_t release() override;

    // Answers False until terminate when the object is initialised already: a host that finds component and
    // controller in one object initialises it once for each.
    Result initialize(FUnknown* context) override;
    Result terminate() override;

    // Answers False, so that hosts look for the controller in this very object.
    Result getControllerClassId(char* classId) override;
    Result setIoMode(int32_t mode) override;
    int32_t getBusCount(MediaType media, BusDirection direction) override;
    Result getBusInfo(MediaType media, BusDirection direction, int32_t index, BusInfo& info) override;
    Result getRoutingInfo(RoutingInfo& input, RoutingInfo& output) override;
    Result activateBus(MediaType media, BusDirection direction, int32_t index, uint8_t state) override;

    Result getBusArrangement(BusDirection direction, int32_t index, SpeakerArrangement& arrangement) override;
    Result canProcessSampleSize(SampleSize size) override;
    Result setupProcessing(ProcessSetup& setup) override;
    Result setProcessing(uint8_t state) override;

    Result connect(IConnectionPoint* other) override;
    Result disconnect(IConnectionPoint* other) override;
    Result notify(FUnknown* message) override;

protected:
    // Each adds a bus behind those of its kind and direction. The flags are those of BusInfo.
    void addAudioBus(BusDirection direction, std::u16string_view name, SpeakerArrangement arrangement,
        BusType type = BusType::Main, uint32_t flags = BusInfo::DefaultActive);
    void addEventBus(BusDirection direction, std::u16string_view name, int32_t channelCount);
    void removeBuses(MediaType media);

    ProcessSetup processSetup{};

private:
    struct Bus {
        BusInfo info;
        SpeakerArrangement arrangement;
    };

    void addBus(const BusInfo& info, std::u16string_view name, SpeakerArrangement arrangement);
    const Bus* findBus(MediaType media, BusDirection direction, int32_t index) const;

    std::vector<Bus> buses;
    IConnectionPoint* peer = nullptr;
    bool isInitialized = false;
    std::atomic<uint32_t> references = 1;
};

} // namespace Steinberg::Vst
