/*
 * Plays the host's side of VST 3 with plain vectors that a test fills beforehand or reads
 * afterwards: a byte stream, queues of parameter changes and a list of events. HostChanges keeps
 * its queues by value and lends out pointers to them. The test owns these objects, so they must
 * outlast whatever holds a pointer to them.
 */
#pragma once

#include "vst3/IAudioProcessor.h"
#include "vst3/IEditController.h"

#include <algorithm>
#include <vector>

// What a VST 3 host brings along. Nobody counts the references to these.
template <typename Interface> class HostObject : public Interface {
public:
    Steinberg::Result queryInterface(const char*, void** object) override
    {
        *object = nullptr;
        // The pointer has been cleared by now, as COM asks of a refusal, so the caller is not left
        // with a stale one.
        return Steinberg::Result::NoInterface;
    }
    // Both counts are constant and a release deletes nothing, which lets these objects live on the
    // stack or inside a vector.
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }
};

class HostStream final : public HostObject<Steinberg::IBStream> {
public:
    using Result = Steinberg::Result;

    HostStream() = default;
    HostStream(const void* data, size_t size)
        : bytes(static_cast<const char*>(data), static_cast<const char*>(data) + size)
    {
    }

    Result read(void* target, int32_t count, int32_t* done) override
    {
        if (position == bytes.size()) {
            return Result::False; // leaves the count alone, as some hosts do
        }
        *done = static_cast<int32_t>(std::min<size_t>(count, bytes.size() - position));
        // A read near the end gives what is left: with 10 bytes and the position at 8, a count of
        // 4 copies 2.
        std::copy_n(&bytes[position], *done, static_cast<char*>(target));
        position += *done;
        return Result::Success;
    }
    // Appends whatever the reading position is, so what a plug-in wrote can then be read from the
    // start of the same stream.
    Result write(void* source, int32_t count, int32_t*) override
    {
        bytes.insert(bytes.end(), static_cast<char*>(source), static_cast<char*>(source) + count);
        return Result::Success;
    }
    Result seek(int64_t, int32_t, int64_t*) override { return Result::NotImplemented; }
    Result tell(int64_t*) override { return Result::NotImplemented; }

    std::vector<char> bytes;
    size_t position = 0;
};

class HostQueue final : public HostObject<Steinberg::Vst::IParamValueQueue> {
public:
    HostQueue(uint32_t id, std::vector<double> points)
        : id(id)
        , points(std::move(points))
    {
    }

    uint32_t getParameterId() override { return id; }
    int32_t getPointCount() override { return static_cast<int32_t>(points.size()); }
    Steinberg::Result getPoint(int32_t index, int32_t& offset, double& value) override
    {
        // The index doubles as the sample offset: points {0.1, 0.2} mean 0.1 at sample 0 and 0.2
        // at sample 1.
        offset = index;
        value = points.at(index);
        return Steinberg::Result::Success;
    }
    Steinberg::Result addPoint(int32_t, double, int32_t&) override
    {
        return Steinberg::Result::NotImplemented;
    }

    uint32_t id;
    std::vector<double> points;
};

class HostChanges final : public HostObject<Steinberg::Vst::IParameterChanges> {
public:
    HostChanges(std::vector<HostQueue> queues)
        : queues(std::move(queues))
    {
    }

    // Claims one queue more than there is, and getParameterData answers null for that one. With
    // two queues the count is 3 and index 2 gives null, so a reader has to check the pointer.
    int32_t getParameterCount() override { return static_cast<int32_t>(queues.size()) + 1; }
    Steinberg::Vst::IParamValueQueue* getParameterData(int32_t index) override
    {
        // Points into the vector, so queues must not grow or shrink while a reader holds it.
        return index < static_cast<int32_t>(queues.size()) ? &queues[index] : nullptr;
    }
    Steinberg::Vst::IParamValueQueue* addParameterData(const uint32_t&, int32_t&) override { return nullptr; }

    std::vector<HostQueue> queues;
};

class HostEvents final : public HostObject<Steinberg::Vst::IEventList> {
public:
    int32_t getEventCount() override { return static_cast<int32_t>(events.size()); }
    Steinberg::Result getEvent(int32_t index, Steinberg::Vst::Event& event) override
    {
        event = events.at(index);
        return Steinberg::Result::Success;
    }
    Steinberg::Result addEvent(Steinberg::Vst::Event& event) override
    {
        events.push_back(event);
        return Steinberg::Result::Success;
    }

    std::vector<Steinberg::Vst::Event> events;
};
