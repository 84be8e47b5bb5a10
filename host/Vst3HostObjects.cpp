/*
 * Implements the objects that a plug-in gets from its host. The component handler counts open
 * gestures and passes edits on. The stream carries a state as bytes, with one position shared by
 * reading and writing. Events and parameter changes are filled in by the host before a block, and
 * the plug-in reads them by index.
 */
#include "host/Vst3HostObjects.h"

#include "host/HostedPlugin.h"

#include <algorithm>
#include <iterator>
#include <tuple>
#include <utility>

using namespace Steinberg;
using namespace Steinberg::Vst;

// Keeps references, so the processor, the controller and the counter must outlive it.
HostComponentHandler::HostComponentHandler(
    IAudioProcessor& processor, IEditController& controller, OnEdit onEdit, std::atomic<int>& openGestures)
    : processor(processor)
    , controller(controller)
    , onEdit(std::move(onEdit))
    , openGestures(openGestures)
{
}

Result HostComponentHandler::beginEdit(uint32_t /*id*/)
{
    HostedPlugin::RefuseWindowThread();
    ++openGestures;
    return Result::Success;
}

Result HostComponentHandler::performEdit(uint32_t id, double value)
{
    HostedPlugin::RefuseWindowThread();
    controller.getParamNormalized(id);
    // Called without a check, so onEdit must not be empty.
    onEdit(id, value);
    return Result::Success;
}

Result HostComponentHandler::endEdit(uint32_t /*id*/)
{
    HostedPlugin::RefuseWindowThread();
    --openGestures;
    return Result::Success;
}

Result HostComponentHandler::restartComponent(int32_t flags)
{
    HostedPlugin::RefuseWindowThread();
    if (flags & LatencyChanged)
        processor.getLatencySamples();
    return Result::Success;
}

HostStream::HostStream(std::vector<char> bytes)
    : bytes(std::move(bytes))
{
}

Result HostStream::read(void* buffer, int32_t byteCount, int32_t* bytesRead)
{
    const int64_t left = static_cast<int64_t>(bytes.size()) - position;
    // With 10 bytes and position 8, a request for 4 reads 2. At the end of the stream it reads 0
    // and still succeeds, so only bytesRead shows it.
    const auto count = static_cast<int32_t>(std::clamp<int64_t>(byteCount, 0, left));
    std::copy_n(bytes.begin() + position, count, static_cast<char*>(buffer));
    position += count;
    if (bytesRead)
        *bytesRead = count;
    return Result::Success;
}

Result HostStream::write(void* buffer, int32_t byteCount, int32_t* bytesWritten)
{
    if (byteCount < 0)
        return Result::InvalidArgument;
    // Overwrites in place and grows only past the end: at position 8 of 10 bytes, 4 more make 12,
    // while at position 2 the size stays 10.
    const size_t end = static_cast<size_t>(position) + byteCount;
    bytes.resize(std::max(bytes.size(), end));
    std::copy_n(static_cast<const char*>(buffer), byteCount, bytes.begin() + position);
    position += byteCount;
    if (bytesWritten)
        *bytesWritten = byteCount;
    return Result::Success;
}

Result HostStream::seek(int64_t offset, int32_t mode, int64_t* result)
{
    const auto size = static_cast<int64_t>(bytes.size());
    const int64_t base = mode == FromHere ? position : mode == FromEnd ? size : 0;
    // Keeps position between 0 and the size, on which read and write rely. The offset is compared
    // before it is added, so a huge one can't overflow. From the end of 10 bytes, -10 to 0 pass.
    if (offset < -base || offset > size - base)
        return Result::InvalidArgument;
    position = base + offset;
    return tell(result);
}

Result HostStream::tell(int64_t* result)
{
    if (result)
        *result = position;
    return Result::Success;
}

int32_t HostEventList::getEventCount() { return static_cast<int32_t>(events.size()); }

Result HostEventList::getEvent(int32_t index, Event& event)
{
    if (index < 0 || index >= getEventCount())
        return Result::InvalidArgument;
    event = events[index];
    return Result::Success;
}

Result HostEventList::addEvent(Event& event)
{
    events.push_back(event);
    return Result::Success;
}

HostValueQueue::HostValueQueue(uint32_t id)
    : id(id)
{
}

uint32_t HostValueQueue::getParameterId() { return id; }

int32_t HostValueQueue::getPointCount() { return static_cast<int32_t>(points.size()); }

Result HostValueQueue::getPoint(int32_t index, int32_t& sampleOffset, double& pointValue)
{
    if (index < 0 || index >= getPointCount())
        return Result::InvalidArgument;
    // The map keeps its points sorted by frame, so with points at 0 and 64, index 1 gives 64.
    std::tie(sampleOffset, pointValue) = *std::next(points.begin(), index);
    return Result::Success;
}

Result HostValueQueue::addPoint(int32_t /*sampleOffset*/, double /*value*/, int32_t& /*index*/)
{
    // The queues go one way, from host to plug-in, so a plug-in can add nothing.
    return Result::NotImplemented;
}

void HostParameterChanges::Set(uint32_t id, double value, int32_t frame)
{
    auto found = std::find_if(
        queues.begin(), queues.end(), [&](const HostValueQueue& queue) { return queue.id == id; });
    // A new queue may move the others, so pointers from getParameterData hold only until then.
    if (found == queues.end())
        found = queues.emplace(found, id);
    found->points[frame] = value;
}

int32_t HostParameterChanges::getParameterCount() { return static_cast<int32_t>(queues.size()); }

IParamValueQueue* HostParameterChanges::getParameterData(int32_t index)
{
    return index >= 0 && index < getParameterCount() ? &queues[index] : nullptr;
}

IParamValueQueue* HostParameterChanges::addParameterData(const uint32_t& /*id*/, int32_t& /*index*/)
{
    return nullptr;
}
