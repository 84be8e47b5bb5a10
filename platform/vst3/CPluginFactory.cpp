/*
 * Lists the classes of a plug-in library for hosts and creates their objects. registerClass fills
 * the list, whose order gives the indices that the class info calls take, while createInstance
 * searches it by class id and calls the creator stored there with its context.
 */
#include "vst3/CPluginFactory.h"

#include <algorithm>

namespace Steinberg {
namespace {

template <size_t Length> void Widen(const char (&source)[Length], char16_t (&target)[Length])
{
    // Goes through unsigned char because a signed char would spread its sign: 0xE9 has to become
    // 0x00E9, not 0xFFE9. The whole array is copied, terminator included.
    std::transform(source, source + Length, target, [](char c) { return static_cast<unsigned char>(c); });
}

} // namespace

CPluginFactory::~CPluginFactory()
{
    // Another factory may have been made the shared one since, and its pointer must stay.
    if (shared == this)
        shared = nullptr;
}

void CPluginFactory::registerClass(const PClassInfo2& info, CreateFunction create, void* context)
{
    classes.push_back({info, create, context});
}

Result CPluginFactory::queryInterface(const char* interfaceId, void** object)
{
    const bool isOffered = FUnknown::iid == interfaceId || IPluginFactory::iid == interfaceId
        || IPluginFactory2::iid == interfaceId || IPluginFactory3::iid == interfaceId;
    *object = isOffered ? static_cast<IPluginFactory3*>(this) : nullptr;
    if (!isOffered)
        return Result::NoInterface;
    addRef();
    return Result::Success;
}

uint32_t CPluginFactory::addRef() { return ++references; }

uint32_t CPluginFactory::release()
{
    const uint32_t remaining = --references;
    if (remaining == 0)
        delete this;
    return remaining;
}

Result CPluginFactory::getFactoryInfo(PFactoryInfo* info)
{
    *info = factoryInfo;
    return Result::Success;
}

int32_t CPluginFactory::countClasses() { return static_cast<int32_t>(classes.size()); }

Result CPluginFactory::getClassInfo(int32_t index, PClassInfo* info)
{
    const PClassInfo2* const source = classInfoAt(index);
    if (!source)
        return Result::InvalidArgument;
    *info = *source;
    return Result::Success;
}

Result CPluginFactory::createInstance(const char* classId, const char* interfaceId, void** object)
{
    *object = nullptr;
    // With an id registered twice, the first entry wins.
    const auto found = std::find_if(classes.begin(), classes.end(),
        [&](const Class& registered) { return registered.info.cid == classId; });
    FUnknown* const created = found == classes.end() ? nullptr : found->create(found->context);
    if (!created)
        return Result::NoInterface;
    // The new object comes with one reference. A successful query makes it 2 and the release below
    // leaves 1 for the caller; after a failed query the release brings it to 0 and the object
    // goes. Releasing first would destroy it before the query.
    const Result result = created->queryInterface(interfaceId, object);
    created->release();
    return result;
}

Result CPluginFactory::getClassInfo2(int32_t index, PClassInfo2* info)
{
    const PClassInfo2* const source = classInfoAt(index);
    if (!source)
        return Result::InvalidArgument;
    *info = *source;
    return Result::Success;
}

Result CPluginFactory::getClassInfoUnicode(int32_t index, PClassInfoW* info)
{
    const PClassInfo2* const source = classInfoAt(index);
    if (!source)
        return Result::InvalidArgument;
    info->cid = source->cid;
    info->cardinality = source->cardinality;
    std::memcpy(info->category, source->category, sizeof info->category);
    Widen(source->name, info->name);
    info->classFlags = source->classFlags;
    std::memcpy(info->subCategories, source->subCategories, sizeof info->subCategories);
    Widen(source->vendor, info->vendor);
    Widen(source->version, info->version);
    Widen(source->sdkVersion, info->sdkVersion);
    return Result::Success;
}

Result CPluginFactory::setHostContext(FUnknown* /*context*/) { return Result::NotImplemented; }

const PClassInfo2* CPluginFactory::classInfoAt(int32_t index) const
{
    // The pointer leads into the vector, so it holds only until the next registerClass.
    return index >= 0 && index < static_cast<int32_t>(classes.size()) ? &classes[index].info : nullptr;
}

} // namespace Steinberg
