/*
 * Checks the conversion of enum values to names and back, for scoped and plain enums.
 */
#include "engine/base/EnumNames.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
// Negative values, a gap and the largest int8_t must all be found.
enum class Phase : int8_t { Unknown = -8, None = -1, Began, Moved, Canceled = 127 };
enum Old : int { OldFirst = 1, OldLast };
}  // namespace

TEST(EnumNames, ConvertsBetweenValuesAndNames) {
    EXPECT_EQ(EnumName(Phase::Unknown), "Unknown");
    EXPECT_EQ(EnumName(Phase::Began), "Began");
    EXPECT_EQ(EnumName(Phase::Canceled), "Canceled");
    EXPECT_EQ(EnumName(OldLast), "OldLast");
    EXPECT_EQ(EnumName(Phase(40)), "");
    EXPECT_EQ(EnumName(Phase(-100)), "");
    // Case is ignored, but the whole name must match.
    EXPECT_EQ(EnumFromName<Phase>("mOVED"), Phase::Moved);
    EXPECT_FALSE(EnumFromName<Phase>("Move"));
    EXPECT_FALSE(EnumFromName<Phase>(""));
}
