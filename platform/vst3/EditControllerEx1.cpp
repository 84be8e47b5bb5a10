/*
 * Keeps an edit controller's parameters in two stores: a vector in the order of adding, which
 * hosts walk by index, and a map from id to the current normalised value. addParameter and
 * removeParameters change both, so that they agree. The host's handler stands apart from them
 * under its own lock, and setDirty works on a counted copy of it.
 */
#include "vst3/EditControllerEx1.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string>

namespace Steinberg::Vst {

Result EditControllerEx1::setComponentState(IBStream* /*state*/) { return Result::NotImplemented; }

int32_t EditControllerEx1::getParameterCount() { return static_cast<int32_t>(parameters.size()); }

Result EditControllerEx1::getParameterInfo(int32_t index, ParameterInfo& info)
{
    if (index < 0 || index >= getParameterCount())
        return Result::InvalidArgument;
    info = parameters[index];
    return Result::Success;
}

Result EditControllerEx1::getParamStringByValue(uint32_t id, double value, char16_t* text)
{
    const auto found = values.find(id);
    if (found == values.end())
        return Result::False;
    if (found->second.hasTwoStates) {
        // Exactly 0.5 reads as Off.
        CopyText(value > 0.5 ? u"On" : u"Off", text);
        return Result::Success;
    }
    char digits[64];
    // Four significant digits: 0.123456 becomes 0.1235. to_chars writes no terminator, so the end
    // pointer marks the length.
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::general, 4).ptr;
    CopyText(std::u16string(digits, end), text);
    return Result::Success;
}

Result EditControllerEx1::getParamValueByString(uint32_t id, char16_t* text, double& value)
{
    const auto found = values.find(id);
    if (found == values.end())
        return Result::False;
    const std::u16string_view typed = text;
    if (found->second.hasTwoStates && (typed == u"On" || typed == u"Off")) {
        value = typed == u"On";
        return Result::Success;
    }
    std::string digits;
    // A plain cut to 8 bits would turn U+0135 into the digit 5; the question mark makes the parse
    // fail instead.
    for (const char16_t c : typed)
        digits += c < 128 ? static_cast<char>(c) : '?';
    double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The whole text must be a number, so 0.5x is refused. The negated range test also refuses
    // NaN, which from_chars can read from text and which fails both comparisons.
    if (error != std::errc{} || end != digits.data() + digits.size() || !(number >= 0 && number <= 1))
        return Result::False;
    value = number;
    return Result::Success;
}

double EditControllerEx1::normalizedParamToPlain(uint32_t /*id*/, double value) { return value; }

double EditControllerEx1::plainParamToNormalized(uint32_t /*id*/, double value) { return value; }

double EditControllerEx1::getParamNormalized(uint32_t id)
{
    const auto found = values.find(id);
    return found == values.end() ? 0 : found->second.normalized;
}

Result EditControllerEx1::setParamNormalized(uint32_t id, double value)
{
    const auto found = values.find(id);
    if (found == values.end())
        return Result::False;
    // clamp would let NaN through, as its comparisons are false then.
    if (std::isnan(value))
        return Result::InvalidArgument;
    found->second.normalized = std::clamp(value, 0.0, 1.0);
    return Result::Success;
}

Result EditControllerEx1::setComponentHandler(IComponentHandler* handler)
{
    std::shared_ptr<IComponentHandler> next;
    if (handler) {
        handler->addRef();
        next.reset(handler, [](IComponentHandler* held) { held->release(); });
    }
    // Locals go in reverse order, so the guard unlocks before next releases the former handler.
    // That release runs the host's code, which would deadlock if it came back here with the lock
    // held.
    const std::lock_guard guard(handlerLock);
    componentHandler.swap(next); // the former one goes when the lock is free
    return Result::Success;
}

std::shared_ptr<IComponentHandler> EditControllerEx1::getComponentHandler() const
{
    const std::lock_guard guard(handlerLock);
    return componentHandler;
}

Result EditControllerEx1::setDirty(bool state)
{
    const std::shared_ptr<IComponentHandler> handler = getComponentHandler();
    void* found = nullptr;
    if (!handler || handler->queryInterface(IComponentHandler2::iid.bytes, &found) != Result::Success
        || !found)
        return Result::False;
    auto* const later = static_cast<IComponentHandler2*>(found);
    const Result result = later->setDirty(state);
    later->release();
    return result;
}

IPlugView* EditControllerEx1::createView(const char* /*name*/) { return nullptr; }

void EditControllerEx1::addParameter(
    uint32_t id, std::u16string_view title, int32_t stepCount, double defaultValue, int32_t flags)
{
    ParameterInfo& info = parameters.emplace_back();
    info.id = id;
    CopyText(title, info.title);
    info.stepCount = stepCount;
    info.defaultValue = defaultValue;
    info.flags = flags;
    // A step count of 1 means two states. The default isn't clamped here, so it has to lie from 0
    // to 1; an id added twice would have two entries in the list but one value.
    values[id] = {defaultValue, stepCount == 1};
}

void EditControllerEx1::removeParameters()
{
    parameters.clear();
    values.clear();
}

} // namespace Steinberg::Vst
