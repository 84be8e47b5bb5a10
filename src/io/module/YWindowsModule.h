#pragma once

#include "io/module/YModule.h"

#include <memory>

// The process-wide root of the GUI, as far as code below the GUI needs it.
class YGUIRoot : public YObject {
public:
    virtual int32_t GetWorkAreaWidth() = 0; // of the screen without the system's own bars
};

// Null until a window is needed or a host of the framework hands its own over.
extern YGUIRoot* GUIRoot;

// The module of a library with windows, which share one GUI root.
class YWindowsModule : public YModule {
public:
    ~YWindowsModule() override;

    void DLLLoaded(YDynamicLibrary& library) override;
    void Initialize() override;

    virtual YObject* CreateStyle(const YString&) { return nullptr; }
    virtual void RegisterStyle(bool) { }

    // Makes a new root the process's; it goes with this module.
    void TakeGUIRoot(std::unique_ptr<YGUIRoot> root);

private:
    std::unique_ptr<YGUIRoot> ownGUIRoot;
};
