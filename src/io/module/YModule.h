#pragma once

#include "io/module/YResourceArchive.h"
#include "io/streams/YConsoleStream.h"

class YDynamicLibrary;
class YModule;
struct FT_LibraryRec_;

// FreeType, from the start of the module to its end; null otherwise.
extern FT_LibraryRec_* FontLibrary;

// What a service is called with. Libraries of the framework pass these to each other, so the layout is fixed.
struct YServiceArgument {
    enum class Kind : int32_t { Borrowed = 1, Owned = 2 }; // an owned value is a YObject

    Kind kind = Kind::Borrowed;
    void* value = nullptr;
};

struct YServiceArguments {
    YServiceArguments() = default;
    YServiceArguments(const YServiceArguments&) = delete;
    YServiceArguments& operator=(const YServiceArguments&) = delete;
    ~YServiceArguments();

    YString GetText() const; // the first entry, where it is an 8-bit text or null

    YServiceArgument entries[4];
};

using YServiceHandler = int64_t (*)(YModule& module, YServiceArguments& arguments);

// The one object of a loaded library that knows its file, its name and the folders that follow from it. It
// holds the library's resources and the services that other libraries of the framework may call.
class YModule : public YObject {
public:
    YModule();
    YModule(const YModule&) = delete;
    YModule& operator=(const YModule&) = delete;
    ~YModule() override;

    virtual void DLLLoaded(YDynamicLibrary& library); // shares what libraries of the framework have in common
    virtual void Initialize();
    virtual void RegisterAllPlugins(const YString&) { }

    const YString& GetPath() const { return path; }
    const YString& GetName() const { return name; }
    void SetName(const YString& newName) { name = newName; } // before Initialize; else the file's name serves
    YResourceArchive& GetResources() { return resources; }
    YConsoleStream& GetConsole() { return console; }

    // The fonts of this machine, once the drawing has listed them. They go before FreeType does.
    std::unique_ptr<YObject> systemFonts;

    // Folders of this user, made when they are missing: the product's, and the maker's for documentation.
    YString GetUserDataFolder() const;
    YString GetDataFolder() const;

    // The text of a help page or a section of the documentation; empty when there is none.
    YString LoadDocumentation(const YString& section) const;

    void AddService(const char* service, YServiceHandler handler); // the name must be a literal
    static int64_t CallService(YModule& module, const YString& service, YServiceArguments& arguments);

protected:
    void SetDocumentationPrefix(const YString& prefix) { documentationPrefix = prefix; }

private:
    struct Service {
        const char* name;
        YServiceHandler handler;
    };
    static constexpr int32_t kMostServices = 64;

    void LoadResources();

    YString path;
    YString name;
    YResourceArchive resources;
    Service services[kMostServices];
    int32_t serviceCount = 0;
    YConsoleStream console;
    YString documentationPrefix = "Doc";
};
