/*
 * Gives a test a preset library folder of its own and reads and writes files in it byte for byte.
 */
#pragma once

#include "tests/ScratchFolder.h"

#include "core/files/SystemFolders.h"
#include "core/files/YFile.h"
#include "core/text/YCharBuffer.h"

#include <fstream>

// The folder of all preset libraries, empty at first.
class LibraryFolder {
public:
    LibraryFolder() { CreatePath(GetSystemFolder(YSystemFolder::UserData)); }

    std::filesystem::path GetPath(const std::string& name) const
    {
        return std::filesystem::path(
                   Machine::NativePath(GetSystemFolder(YSystemFolder::UserData).ToWideChars().GetWideChars()))
            / name;
    }
    void Write(const std::string& name, const std::string& text) const
    {
        std::ofstream(GetPath(name), std::ios::binary) << text;
    }
    std::string Read(const std::string& name) const
    {
        // A file that does not exist reads as empty text, so tests that must tell the two apart
        // ask the file system.
        std::ifstream file(GetPath(name), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

private:
    // Members are built before the constructor's body runs, so this exists before the library
    // folder is created.
    const ScratchFolder scratch;
};
