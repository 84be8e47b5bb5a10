/*
 * Checks that scopes of marks nest: None within Store keeps TakePlace from succeeding, its end
 * brings Store back, and once both are gone TakePlace answers false again.
 */
#include "plugin/parameters/YMoveMarks.h"

#include "core/threads/YSharedFlags.h"
#include "io/xml/YStoreContext.h"
#include "plugin/parameters/YParameterDescriptor.h"

#include <gtest/gtest.h>

TEST(YMoveMarks, GoOnAfterThoseWithin)
{
    YSharedFlags flags(YParameterDescriptor::Moved);
    YStoreDocument document(YStoreMode::Store, "Settings");
    const auto takesPlace = [&] { return YMoveMarks::TakePlace(flags, document, "Gain"); };
    {
        const YMoveMarks marks(YMoveMarks::Mode::Store);
        {
            const YMoveMarks without(YMoveMarks::Mode::None);
            EXPECT_FALSE(takesPlace());
        }
        EXPECT_TRUE(takesPlace());
    }
    EXPECT_FALSE(takesPlace());
}
