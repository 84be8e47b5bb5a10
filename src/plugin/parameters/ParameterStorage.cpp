/*
 * StoreParameter moves one value between a descriptor and an attribute of an XML item, in the
 * direction that the context gives. Both directions take the attribute name from MakeKey, so what
 * is saved under a key is found under it again. An enumeration is saved by the name of its choice
 * under a key of its own, and loading falls back to an index under the plain key.
 */
#include "plugin/parameters/ParameterStorage.h"

#include "core/text/NumberText.h"
#include "core/text/TextComparison.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/YMoveMarks.h"
#include "plugin/parameters/YParameterDescriptor.h"

#include <algorithm>

using Kind = YParameterDescriptor::Kind;

static YString MakeKey(const YParameterDescriptor& descriptor, YParameterKeys keys)
{
    const YString key = "parameter" + descriptor.key;
    int length = key.GetLength();
    if (keys == YParameterKeys::OfGroup) {
        const auto isDropped = [](char16_t unit) { return unit <= u' ' || (unit >= u'0' && unit <= u'9'); };
        // For a group, a descriptor key of "Gain 2" gives "parameterGain", without the number and
        // the space before it. The loop cannot eat into the leading "parameter", because letters
        // stop it.
        while (length > 0 && isDropped(key[length - 1])) {
            --length;
        }
    }
    return key.SubString(0, length);
}

static YString GetEnumKey(const YString& key) { return key + "Enum"; }

static void SaveParameter(const YParameterDescriptor& descriptor, YXMLItem& item, const YString& key)
{
    switch (descriptor.kind) {
    case Kind::None:
    case Kind::Action: break;
    case Kind::Float: item.SetDoubleAttribute(key, descriptor.asFloat.value); break;
    case Kind::Integer: item.SetIntAttribute(key, descriptor.asInteger.value); break;
    case Kind::Enumeration:
        // A name stays right when choices are added or change places, which an index would not.
        item.SetAttribute(GetEnumKey(key), descriptor.GetEnumName(descriptor.asEnum.value));
        break;
    case Kind::Switch: item.SetIntAttribute(key, descriptor.asSwitch.value); break;
    case Kind::GroupSwitch:
        // The switch of a group lives outside the descriptor, and without a pointer to it there is
        // nothing to save.
        if (descriptor.asGroup.enabled) {
            item.SetIntAttribute(key, *descriptor.asGroup.enabled);
        }
        break;
    case Kind::Text: item.SetAttribute(key, descriptor.textValue); break;
    }
}

static int64_t ReadInteger(const YXMLItem& item, const YString& key, int64_t defaultValue)
{
    // The default passes through text like a stored value, so a missing attribute needs no branch
    // of its own.
    return StringToInteger(item.GetAttribute(key, IntegerToString(defaultValue)));
}

// States of early versions hold the index.
static void LoadEnumeration(YParameterDescriptor& descriptor, YXMLItem& item, const YString& key)
{
    auto& choice = descriptor.asEnum;
    const YString* const name = item.FindAttribute(GetEnumKey(key));
    choice.loadedByName = name != nullptr;
    if (!name) {
        const int64_t index = ReadInteger(item, key, choice.defaultValue);
        // The clamp works on 64 bits before the value is narrowed. With 4 choices, 4294967297
        // loads as 3, where narrowing first would have made it 1. It needs a count of at least 1.
        choice.value = static_cast<int32_t>(std::clamp<int64_t>(index, 0, choice.count - 1));
        return;
    }
    int32_t index = 0;
    while (index < choice.count && CompareNoCase(descriptor.GetEnumName(index), *name) != 0) {
        ++index;
    }
    // A name that matches no choice, even with case ignored, loads as the default.
    choice.value = index < choice.count ? index : choice.defaultValue;
}

// The audio thread may be reading, so only what is in range is ever written.
static void LoadParameter(YParameterDescriptor& descriptor, YXMLItem& item, const YString& key)
{
    const auto readSwitch = [&](bool defaultValue) {
        // Only the lowest byte decides, so 256 loads as off and -1 as on.
        return static_cast<uint8_t>(ReadInteger(item, key, defaultValue)) != 0;
    };
    switch (descriptor.kind) {
    case Kind::None:
    case Kind::Action: break;
    case Kind::Float: {
        auto& number = descriptor.asFloat;
        const YString defaultText = DoubleToString(number.defaultValue, 6);
        // The limited result is assigned in one step, so a reader never meets the raw number from
        // the file.
        number.value = number.Limit(StringToDouble(item.GetAttribute(key, defaultText)));
        break;
    }
    case Kind::Integer: {
        auto& number = descriptor.asInteger;
        const int64_t value = ReadInteger(item, key, number.defaultValue);
        number.value = static_cast<int32_t>(std::clamp<int64_t>(value, number.min, number.max));
        break;
    }
    case Kind::Enumeration: LoadEnumeration(descriptor, item, key); break;
    case Kind::Switch: descriptor.asSwitch.value = readSwitch(descriptor.asSwitch.defaultValue); break;
    case Kind::GroupSwitch:
        if (descriptor.asGroup.enabled) {
            *descriptor.asGroup.enabled = readSwitch(descriptor.asGroup.initialValue);
        }
        break;
    case Kind::Text: descriptor.textValue = item.GetAttribute(key); break;
    }
}

void StoreParameter(YParameterDescriptor& descriptor, const YStoreContext& context, YParameterKeys keys)
{
    const YString key = MakeKey(descriptor, keys);
    // When this returns true, the value is neither saved nor loaded here. It gets the attribute
    // name that saving would use, which for an enumeration is the one with the choice's name.
    if (YMoveMarks::TakePlace(
            descriptor.flags, context, descriptor.kind == Kind::Enumeration ? GetEnumKey(key) : key)) {
        return;
    }
    if (context.IsStoring()) {
        SaveParameter(descriptor, *context.item, key);
    } else {
        LoadParameter(descriptor, *context.item, key);
    }
}
