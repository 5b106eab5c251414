/*
 * Checks the texts for distances, altitudes and speeds in metric, imperial and aviation units,
 * first freshly formatted and then repeated after time has passed. Limits for negative and very
 * large values follow at the end.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "match/hud/units/UnitUtils.h"

using namespace Stratolance;
using namespace Stratolance::Match;

TEST(UnitUtils, FormatsInThePlayersUnits) {
    Engine::World world;
    struct Row {
        DistanceUnit unit;
        const char *distance, *altitude, *speed, *velocity;
    };
    // The first round formats the texts, the second one reads them from the cache.
    for (int round = 0; round < 2; ++round) {
        for (const Row& row : {Row{DistanceUnit::Metric, "1852 m", "1000 m", "360 km/h", "923 km/h"},
                               Row{DistanceUnit::Imperial, "6076 ft", "3281 ft", "224 mph", "574 mph"},
                               Row{DistanceUnit::Aviation, "1.00 nmi", "3281 ft", "194 kt", "499 kt"}}) {
            EXPECT_EQ(UnitUtils::FormatDistance(row.unit, 1852), row.distance);
            EXPECT_EQ(UnitUtils::FormatAltitude(row.unit, 1000), row.altitude);
            EXPECT_EQ(UnitUtils::FormatSpeed(row.unit, 100.0f), row.speed);
            // This vector is 100 m/s long, like the plain number above, but the vector overload
            // shows a higher speed: 923 instead of 360 km/h, about 2.56 times as much.
            EXPECT_EQ(UnitUtils::FormatSpeed(row.unit, Engine::Vector3{0, 60, 80}), row.velocity);
        }
        // Lets 500 * 0.25 = 125 seconds pass while other values are formatted in each unit, so the
        // cache isn't fresh in the second round.
        for (int i = 0; i < 500; ++i) {
            world.RunFrame(0.25);
            UnitUtils::FormatDistance(DistanceUnit(i % 3), 1900);
            UnitUtils::FormatSpeed(DistanceUnit(i % 3), 300.0f);
        }
    }
    EXPECT_EQ(UnitUtils::FormatDistance(DistanceUnit::Metric, 1234.4f), "1234 m");
    EXPECT_EQ(UnitUtils::FormatDistance(DistanceUnit::Metric, -5), "0 m");
    EXPECT_EQ(UnitUtils::FormatDistance(DistanceUnit::Metric, 123456), "123456 m");
    EXPECT_EQ(UnitUtils::FormatSpeed(DistanceUnit::Metric, Engine::Vector3()), "0 km/h");
    // Both texts are equal because the displayed speed stops rising at 1340 m/s or earlier.
    EXPECT_EQ(UnitUtils::FormatSpeed(DistanceUnit::Metric, Engine::Vector3{5000, 0, 0}),
              UnitUtils::FormatSpeed(DistanceUnit::Metric, Engine::Vector3{1340, 0, 0}));
}
