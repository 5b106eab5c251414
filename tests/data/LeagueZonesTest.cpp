#include "data/progress/LeagueZones.h"

#include <gtest/gtest.h>

#include "data/progress/LeaguesData.h"

using namespace Stratolance;

namespace {

TEST(LeagueZonesTest, FitTheSizeOfTheLeaderboard) {
    const struct {
        int players, idle, promoted, demoted, expectedPromoted, expectedDemoted;
    } cases[] = {
        {10, 0, 3, 3, 3, 3},    // The zones have their configured sizes.
        {10, 0, 20, 20, 5, 5},  // The configured zones would overlap.
        {4, 0, 0, 5, 0, 1},     // In the top league, at least one player is demoted.
        {15, 0, 10, 0, 5, 0},   // Nobody is demoted from the lowest league.
        {1, 0, 3, 3, 1, 0},     // The player is alone.
        {10, 10, 3, 3, 0, 10},  // Nobody has played yet.
        {10, 8, 3, 3, 2, 8},   {10, 9, 9, 0, 1, 0}, {0, 0, 3, 3, 0, 0},
    };
    for (auto& one : cases) {
        SCOPED_TRACE(testing::Message() << one.players << " players, " << one.idle << " idle, +" << one.promoted << " -"
                                        << one.demoted);
        League league;
        league.promotedCount = one.promoted;
        league.demotedCount = one.demoted;
        const LeagueZones zones(one.players, one.idle, league, 30);
        EXPECT_EQ(zones.promoted, one.expectedPromoted);
        EXPECT_EQ(zones.demoted, one.expectedDemoted);
    }
}

}  // namespace
