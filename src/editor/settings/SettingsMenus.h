#pragma once

#include "io/YEditorMode.h"

#include <memory>

class YMenu;

// The ids of the main menu's rows.
enum class YMainCommand {
    MIDISettings = 0,
    Style = 1,
    Home = 10,
    ContactSupport = 11,
    MailSupport = 12,
    AudioTutorials = 13,
    UpdateCheck = 15,
    Settings = 20,
    SetDefaultEditorSize = 21,
    SetDefaultSettings = 22,
    ResetSizeAndStyle = 23,
    Sliders = 30,
    Knobs = 31,
    Buttons = 32,
};

enum class YEditorSizing { Fixed, Resizable };

std::unique_ptr<YMenu> CreateMainMenu(YEditorMode mode, YEditorSizing sizing);
std::unique_ptr<YMenu> CreateChannelModeMenu(); // its ids are the modes
