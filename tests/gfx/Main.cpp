/*
 * Runs the tests, or only writes the sheet when called with `--sheet` and a path.
 */
#include "tests/gfx/Sheet.h"

#include <gtest/gtest.h>

#include <cstring>

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    if (argc == 3 && std::strcmp(argv[1], "--sheet") == 0) {
        WriteSheet(argv[2]);
        return 0;
    }
    return RUN_ALL_TESTS();
}
