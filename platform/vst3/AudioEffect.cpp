/*
 * Answers a host's questions about a component's buses and keeps its processing set-up and its
 * connected peer. Audio and event buses of both directions share one list; an index from the host
 * counts only the buses of one media type and direction, and findBus turns it into an entry. A
 * derived class fills the list through addAudioBus and addEventBus.
 */
#include "vst3/AudioEffect.h"

#include <algorithm>
#include <bit>

namespace Steinberg::Vst {

Result AudioEffect::queryInterface(const char* interfaceId, void** object)
{
    // FUnknown is a base three times over, so one path must be picked. With the one through
    // IComponent, each query for FUnknown gives the same address, by which a host can tell that
    // two interfaces belong to one object.
    if (FUnknown::iid == interfaceId || IPluginBase::iid == interfaceId || IComponent::iid == interfaceId) {
        *object = static_cast<IComponent*>(this);
    } else if (IAudioProcessor::iid == interfaceId) {
        *object = static_cast<IAudioProcessor*>(this);
    } else if (IConnectionPoint::iid == interfaceId) {
        *object = static_cast<IConnectionPoint*>(this);
    } else {
        *object = nullptr;
        return Result::NoInterface;
    }
    addRef();
    return Result::Success;
}

uint32_t AudioEffect::addRef() { return ++references; }

uint32_t AudioEffect::release()
{
    // The count is kept in a local, since the object and its member may be gone by the return.
    const uint32_t remaining = --references;
    if (remaining == 0)
        delete this;
    return remaining;
}

Result AudioEffect::initialize(FUnknown* /*context*/)
{
    if (isInitialized)
        return Result::False;
    isInitialized = true;
    return Result::Success;
}

Result AudioEffect::terminate()
{
    isInitialized = false;
    return Result::Success;
}

Result AudioEffect::getControllerClassId(char* /*classId*/) { return Result::False; }

Result AudioEffect::setIoMode(int32_t /*mode*/) { return Result::NotImplemented; }

int32_t AudioEffect::getBusCount(MediaType media, BusDirection direction)
{
    return static_cast<int32_t>(std::count_if(buses.begin(), buses.end(),
        [&](const Bus& bus) { return bus.info.mediaType == media && bus.info.direction == direction; }));
}

Result AudioEffect::getBusInfo(MediaType media, BusDirection direction, int32_t index, BusInfo& info)
{
    const Bus* const bus = findBus(media, direction, index);
    if (!bus)
        return Result::InvalidArgument;
    info = bus->info;
    return Result::Success;
}

Result AudioEffect::getRoutingInfo(RoutingInfo& /*input*/, RoutingInfo& /*output*/)
{
    return Result::NotImplemented;
}

Result AudioEffect::activateBus(MediaType media, BusDirection direction, int32_t index, uint8_t /*state*/)
{
    return findBus(media, direction, index) ? Result::Success : Result::InvalidArgument;
}

Result AudioEffect::getBusArrangement(BusDirection direction, int32_t index, SpeakerArrangement& arrangement)
{
    const Bus* const bus = findBus(MediaType::Audio, direction, index);
    if (!bus)
        return Result::InvalidArgument;
    arrangement = bus->arrangement;
    return Result::Success;
}

Result AudioEffect::canProcessSampleSize(SampleSize size)
{
    return size == SampleSize::Bits32 ? Result::Success : Result::False;
}

Result AudioEffect::setupProcessing(ProcessSetup& setup)
{
    // Goes through the virtual call, so a derived class that accepts more sizes changes this too.
    // A refused set-up leaves the former one in place.
    const Result result = canProcessSampleSize(setup.sampleSize);
    if (result == Result::Success)
        processSetup = setup;
    return result;
}

Result AudioEffect::setProcessing(uint8_t /*state*/) { return Result::NotImplemented; }

Result AudioEffect::connect(IConnectionPoint* other)
{
    if (!other)
        return Result::InvalidArgument;
    if (peer)
        return Result::False;
    // Stored without addRef, so the peer has to disconnect before it goes.
    peer = other;
    return Result::Success;
}

Result AudioEffect::disconnect(IConnectionPoint* other)
{
    // Without the first test, disconnecting null while nothing is connected would count as a
    // match.
    if (!peer || peer != other)
        return Result::False;
    peer = nullptr;
    return Result::Success;
}

Result AudioEffect::notify(FUnknown* /*message*/) { return Result::False; }

void AudioEffect::addAudioBus(BusDirection direction, std::u16string_view name,
    SpeakerArrangement arrangement, BusType type, uint32_t flags)
{
    // The channel count is the number of speaker bits: 0x737 has 3 + 2 + 3 of them, hence 8
    // channels.
    addBus({MediaType::Audio, direction, std::popcount(arrangement), {}, type, flags}, name, arrangement);
}

void AudioEffect::addEventBus(BusDirection direction, std::u16string_view name, int32_t channelCount)
{
    addBus({MediaType::Event, direction, channelCount, {}, BusType::Main, BusInfo::DefaultActive}, name, 0);
}

void AudioEffect::removeBuses(MediaType media)
{
    std::erase_if(buses, [&](const Bus& bus) { return bus.info.mediaType == media; });
}

void AudioEffect::addBus(const BusInfo& info, std::u16string_view name, SpeakerArrangement arrangement)
{
    buses.push_back({info, arrangement});
    CopyText(name, buses.back().info.name);
}

const AudioEffect::Bus* AudioEffect::findBus(MediaType media, BusDirection direction, int32_t index) const
{
    for (const Bus& bus : buses) {
        // The index falls only at buses that match, as && stops before it elsewhere. For audio
        // input 1 in the list audio in, event in, audio in, the first makes it 0, the second
        // leaves it and the third is returned.
        if (bus.info.mediaType == media && bus.info.direction == direction && index-- == 0)
            return &bus;
    }
    return nullptr;
}

} // namespace Steinberg::Vst
