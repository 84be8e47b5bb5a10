/*
 * Owns the handle of a loaded library and passes service calls on to its module. The module
 * pointer is only borrowed, and while it is null a service call throws.
 */
#include "io/module/YDynamicLibrary.h"

#include "core/text/Translation.h"
#include "io/module/YModule.h"

YDynamicLibrary::~YDynamicLibrary()
{
    if (handle) {
        FreeLibrary(handle);
    }
}

void YDynamicLibrary::CheckLoaded() const
{
    if (!handle) {
        throw TranslatedError(YErrorKind::General, "Dynamic link library has not been loaded.");
    }
}

int64_t YDynamicLibrary::CallService(const YString& service, YServiceArguments& arguments) const
{
    CheckLoaded();
    if (!module) {
        throw TranslatedError(YErrorKind::General, "The library does not support Corvelle service access.");
    }
    return YModule::CallService(*module, service, arguments);
}
