#pragma once

#include "io/module/YWindowsModule.h"

// This product's module.
class Module : public YWindowsModule {
public:
    void Initialize() override;
};

// The one module of the loaded library. The first call makes and starts it; throws when that fails, and the
// next call tries again.
void EnsureModuleInstance();
Module& GetModuleInstance();
void DestroyModuleInstance(); // whoever uses it

// What must end while the module is still whole, and may use it meanwhile: the GUI thread. So the last hold
// must not go on that thread.
extern std::atomic<void (*)()> BeforeLastHoldGoes;

// Keeps the module alive: every instance that a host makes holds one, and the module goes with the last.
class YModuleHold {
public:
    YModuleHold();
    YModuleHold(const YModuleHold&) = delete;
    YModuleHold& operator=(const YModuleHold&) = delete;
    ~YModuleHold();
};
