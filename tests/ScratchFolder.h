#pragma once

#include "windows/kernel/Machine.h"

#include <filesystem>
#include <random>
#include <string>

// A folder of the test's own, shown to the system as "C:" and removed at the end with everything inside.
class ScratchFolder {
public:
    ScratchFolder()
        : path(std::filesystem::temp_directory_path()
            / ("brisalto-test-"
                + std::to_string((uint64_t{std::random_device{}()} << 32) | std::random_device{}())))
    {
        std::filesystem::create_directories(path);
        Machine::ShowFolder(path.string());
    }
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;
    ~ScratchFolder()
    {
        Machine::ShowFolder("/");
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }

    const std::filesystem::path path;
};
