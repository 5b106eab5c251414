/*
 * Checks how a split server's creation date and age follow from its Unix timestamp, against a wall
 * clock that stands still.
 */
#include "protocol/account_match/SplitServerExtension.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

namespace {

using Engine::DateTime;
using Engine::TimeSpan;

TEST(SplitServerExtension, CountsWholeSecondsSinceCreation) {
    Engine::World world;
    world.Time().SetWallClock([] { return DateTime(2024, 5, 1, 10, 1, 30, 900); });
    protos::SplitServer server;
    // An unset timestamp reads as 0, the start of Unix time.
    EXPECT_EQ(Protocol::SplitServerExtension::GetCreationDate(server), DateTime(1970, 1, 1));

    server.set_creation_timestamp_unix(DateTime(2024, 5, 1, 10).ToUnixSeconds());
    EXPECT_EQ(Protocol::SplitServerExtension::GetCreationDate(server), DateTime(2024, 5, 1, 10));
    EXPECT_EQ(Protocol::SplitServerExtension::GetAge(server), TimeSpan(0, 0, 1, 30));

    // A creation in the future gives a negative age. The exact difference is -58:29.1, so -58:30
    // shows rounding down, not towards zero.
    server.set_creation_timestamp_unix(DateTime(2024, 5, 1, 11).ToUnixSeconds());
    EXPECT_EQ(Protocol::SplitServerExtension::GetAge(server), TimeSpan(0, 0, -58, -30));
}

}  // namespace
