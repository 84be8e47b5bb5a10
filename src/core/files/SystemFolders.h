#pragma once

#include "core/text/YString.h"

// The places where the system keeps files. Nothing is created: CreatePath comes before the first write.
enum class YSystemFolder : int32_t {
    CommonData = 0, // the maker's folder for all users
    UserData = 1, // the maker's folder of this user
    UserHome = 2,
    CommonDocuments = 3,
    Documents = 4,
    Programs = 5,
    CommonFiles = 6,
    CommonStartMenu = 7,
    StartMenu = 8,
    CommonProgramsMenu = 9,
    ProgramsMenu = 10,
    CommonDesktop = 11,
    Desktop = 12,
    Windows = 13,
    Fonts = 14,
    Temporary = 15,
};

YString GetSystemFolder(YSystemFolder folder);

// A folder inside the maker's folder of this user, created when it is missing.
YString GetUserAppDataFolder(const YString& name);
