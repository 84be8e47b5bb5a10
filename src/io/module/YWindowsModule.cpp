/*
 * Keeps the process-wide GUI root and passes it on to each library that loads while there is one.
 * DLLLoaded calls the same service that Initialize registers here, with the root in entry 0, so
 * the receiving module only stores the pointer. Ownership stays with the module whose TakeGUIRoot
 * got the root.
 */
#include "io/module/YWindowsModule.h"

#include "io/module/YDynamicLibrary.h"

#include <utility>

YGUIRoot* GUIRoot = nullptr;

YWindowsModule::~YWindowsModule()
{
    // The global is cleared only while it still names this module's own root; one that a host has
    // handed over stays.
    if (ownGUIRoot && GUIRoot == ownGUIRoot.get()) {
        ownGUIRoot.reset(); // the windows still find their root while they go
        GUIRoot = nullptr;
    }
}

void YWindowsModule::DLLLoaded(YDynamicLibrary& library)
{
    YModule::DLLLoaded(library);
    if (GUIRoot && library.module) {
        YServiceArguments arguments;
        arguments.entries[0].value = GUIRoot;
        library.CallService("YWindowsConfiguration", arguments);
    }
}

void YWindowsModule::Initialize()
{
    YModule::Initialize();
    AddService("YWindowsConfiguration", [](YModule&, YServiceArguments& arguments) -> int64_t {
        GUIRoot = static_cast<YGUIRoot*>(arguments.entries[0].value);
        return 0;
    });
    AddService("YWindowsCreateStyle", [](YModule& module, YServiceArguments& arguments) {
        return reinterpret_cast<int64_t>(
            static_cast<YWindowsModule&>(module).CreateStyle(arguments.GetText()));
    });
    AddService("YWindowsRegisterStyle", [](YModule& module, YServiceArguments& arguments) -> int64_t {
        static_cast<YWindowsModule&>(module).RegisterStyle(arguments.entries[0].value != nullptr);
        return 0;
    });
}

void YWindowsModule::TakeGUIRoot(std::unique_ptr<YGUIRoot> root)
{
    ownGUIRoot = std::move(root);
    GUIRoot = ownGUIRoot.get();
}
