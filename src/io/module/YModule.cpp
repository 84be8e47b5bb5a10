/*
 * Gives a loaded library its surroundings: COM and FreeType for as long as the module lives, then
 * its path, name and resources in Initialize. DLLLoaded links it with another library of the
 * framework by handing over the allocators and the event lock and keeping the module it gets back.
 * Through that module, CallService finds handlers by name.
 */
#include "io/module/YModule.h"

#include "core/Globals.h"
#include "core/Memory.h"
#include "core/files/Paths.h"
#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/Translation.h"
#include "core/text/YTranslator.h"
#include "io/module/BuiltInDocumentation.h"
#include "io/module/EmbeddedArchive.h"
#include "io/module/LibraryEntry.h"
#include "io/module/YDynamicLibrary.h"
#include "io/streams/StreamText.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <utility>

FT_LibraryRec_* FontLibrary = nullptr;

YServiceArguments::~YServiceArguments()
{
    // Owned values are deleted from the last entry to the first. Each must have been stored as a
    // YObject pointer, since a cast from void* cannot adjust the address of another base.
    for (int i = 3; i >= 0; --i) {
        if (entries[i].kind == YServiceArgument::Kind::Owned) {
            delete static_cast<YObject*>(entries[i].value);
        }
    }
}

YString YServiceArguments::GetText() const
{
    const auto* text = static_cast<const char*>(entries[0].value);
    return text ? YString::CopyFromChars(text) : YString();
}

YModule::YModule()
{
    CoInitialize(nullptr);
    FT_Init_FreeType(&FontLibrary);
}

YModule::~YModule()
{
    systemFonts.reset();
    if (FontLibrary) {
        FT_Done_FreeType(std::exchange(FontLibrary, nullptr));
    }
    delete std::exchange(InstalledTranslator, nullptr);
    CoUninitialize();
}

void YModule::DLLLoaded(YDynamicLibrary& library)
{
    RunGuarded("YModule::DLLLoaded", [&] {
        library.CheckLoaded();
        void* initialize = GetProcAddress(library.handle, "YLibraryDLLInitialize");
        if (initialize) {
            // The record lives only during the call, so the other side must copy what it wants to
            // keep. A library without this entry point keeps a null module.
            YLibraryInitRecord record = {&AllocatorTable, GlobalEventLock, library.path};
            library.module = reinterpret_cast<decltype(&YLibraryDLLInitialize)>(initialize)(&record);
        }
    });
}

void YModule::Initialize()
{
    char16_t file[kLongestPath];
    const uint32_t length = GetModuleFileNameW(LibraryInstance, file, kLongestPath);
    path = NormalizePath(YString::CopyFromUnits(file, static_cast<int>(length)));
    // A name given by SetName stays; otherwise a file "Sample.dll" gives the name "Sample".
    if (name.IsEmpty()) {
        name = GetFileNameWithoutExtension(path);
    }
    LoadResources();
}

void YModule::LoadResources()
{
    RunGuarded("YLoadGlobalResources", [&] {
        YMemoryStream archive;
        // The stream is local, but the bytes are static, so the resources may go on pointing into
        // them.
        archive.Attach(kEmbeddedArchive, kEmbeddedArchiveSize);
        resources.ReadFromMemory(archive);
    });
    const YXMLItem& index = resources.GetIndex();
    const YString file = ChangeExtension(path, "yrf");
    // An index that is still empty means that the built-in archive gave nothing; then a file
    // beside the library serves, with the same name and the extension "yrf".
    if (index.GetAttributes().IsEmpty() && index.GetSubItems().IsEmpty() && FileExists(file)) {
        YStdFileStream archive(file, YFileMode::Read);
        resources.Read(archive);
    }
}

YString YModule::GetUserDataFolder() const { return GetUserAppDataFolder(name); }

YString YModule::GetDataFolder() const { return GetUserAppDataFolder("Data"); }

YString YModule::LoadDocumentation(const YString& section) const
{
    // The user's file, which no installation makes, replaces the built-in text.
    const auto builtIn = std::ranges::find_if(
        kBuiltInDocumentation, [&](const YDocumentationText& each) { return section == each.section; });
    YString text = builtIn == kBuiltInDocumentation.end() ? "" : builtIn->text;
    RunGuarded("YModule::LoadDocumentation", [&] {
        const YString file = JoinPath(JoinPath(GetDataFolder(), documentationPrefix), section + ".txt");
        if (FileExists(file)) {
            YStdFileStream stream(file, YFileMode::Read);
            // Assigned only once the whole file has been read, so a failure leaves the built-in
            // text in place.
            text = ReadStreamText(stream, true);
        }
    });
    return text;
}

void YModule::AddService(const char* service, YServiceHandler handler)
{
    // The table has a fixed size: the 64th service still fits, and the next one throws.
    if (serviceCount == kMostServices) {
        ThrowIndexOutOfRange();
    }
    services[serviceCount++] = {service, handler};
}

int64_t YModule::CallService(YModule& module, const YString& service, YServiceArguments& arguments)
{
    // Compared before the table, so a handler added under this name is not reached. Among equal
    // names in the table, the one added first answers.
    if (CompareNoCase(service, "YRegisterAllPlugins") == 0) {
        module.RegisterAllPlugins(arguments.GetText());
        return 0;
    }
    for (int32_t i = 0; i < module.serviceCount; ++i) {
        if (CompareNoCase(service, module.services[i].name) == 0) {
            return module.services[i].handler(module, arguments);
        }
    }
    // Tells the caller that no service has this name; a handler that returns -1 itself looks the
    // same.
    return -1;
}
