#pragma once

#include "tests/EnvironmentVariable.h"
#include "tests/ScratchFolder.h"

// A home folder without any file, for loaded libraries and other programs: they have their own idea of the
// user's folders.
struct EmptyHome {
    const ScratchFolder folder;
    const EnvironmentVariable home{"HOME", folder.path}, data{"XDG_DATA_HOME", folder.path},
        settings{"XDG_CONFIG_HOME", folder.path}, login{"XDG_RUNTIME_DIR", folder.path};
};
