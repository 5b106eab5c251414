/*
 * Runs the match rules for the battle zone and for overtime on a single jet, tick by tick. Each
 * test fills in a Gamemode, hands it to the jet's system with Setup, and then advances the arena
 * to just before and just after the moment when something should happen.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/match/GamemodesData.h"
#include "match/jets/Arena.h"
#include "match/jets/weapons/MatchRules.h"

namespace Stratolance::Match {

struct MatchRulesTest : testing::Test {
    Arena arena;
    JetSystemsController& jet = arena.AddJet();
    HealthComponent& health = *jet.healthComponent;
    Gamemode mode;

    // Without physics the jet stays where a test puts it, so only the rules can change its state.
    MatchRulesTest() { jet.Get<PhysicsSystem>()->SetEnabled(false); }
};

TEST_F(MatchRulesTest, JetsMayLeaveTheBattleZoneForAWhile) {
    mode.battleZoneEnabled = true;
    mode.battleZoneRadius = 1000;
    mode.toleranceOutsideOfZoneInSeconds = 5;
    auto& system = *jet.Get<JetBattleZoneSystem>();
    auto& zone = *jet.Get<BattleZoneComponent>();
    system.Setup(&mode);
    int changes = 0;
    auto left = zone.OnPlayerLeftTheBattleZone.Subscribe([&] { ++changes; });
    auto returned = zone.OnPlayerReturnedToTheBattleZone.Subscribe([&] { ++changes; });
    auto stand = [&](float x, int ticks) {
        jet.Owner().SetPosition({x, 3000, 0});
        arena.Tick(ticks);
    };
    // A distance equal to the radius still counts as inside, and the height of 3000 doesn't count
    // at all.
    stand(1000, 10);
    EXPECT_FALSE(zone.IsOutOfBattleZone());
    stand(1001, 93);
    EXPECT_EQ(system.GetTimeToAutoDestruct(), Engine::TimeSpan::FromSeconds(3));
    // A short return restarts the countdown. The jet was outside for 93 ticks already, yet it
    // survives another 200 and dies within the next 3.
    stand(0, 5);
    stand(-1500, 200);
    EXPECT_TRUE(health.IsAlive());
    // The jet left, returned and left again.
    EXPECT_EQ(changes, 3);
    arena.Tick(3);
    EXPECT_FALSE(health.IsAlive());
    EXPECT_FALSE(system.Enabled());
    // Death switched the system off, so a revived jet needs it switched on again.
    health.Revive();
    EXPECT_TRUE(system.Enabled());
}

TEST_F(MatchRulesTest, OvertimeDamagesJets) {
    mode.jetOvertimeDamageEnabled = true;
    mode.jetOvertimeDamagePerSecond = 10;
    mode.matchDuration = 5;
    auto& system = *jet.Get<JetOvertimeSystem>();
    system.Setup(&mode);
    // Halves the damage the jet takes. Each of the three hits below then costs 5% of the full
    // health instead of 10%, which leaves 0.85.
    health.ApplyDamageMultiplier(0.5f);
    arena.Tick(199);
    EXPECT_FALSE(system.IsOvertime());
    arena.Tick(84);  // The damage comes in the second tick of overtime, and 41 and 82 ticks later.
    EXPECT_NEAR(health.health / health.maxHealth, 0.85f, 1e-4);
    system.onlyTells = true;
    arena.Tick(100);
    EXPECT_TRUE(system.IsOvertime());
    EXPECT_NEAR(health.health / health.maxHealth, 0.85f, 1e-4) << "with onlyTells, the match server does the damage";
    system.onlyTells = false;
    // Without a game mode the rule ends, even for a jet that was already in overtime.
    system.Setup(nullptr);
    arena.Tick(100);
    EXPECT_NEAR(health.health / health.maxHealth, 0.85f, 1e-4);
}

TEST_F(MatchRulesTest, OvertimeWithoutDamageIsStillOvertime) {
    // The damage per second keeps its default value, and the last check expects no loss of health
    // from it.
    mode.jetOvertimeDamageEnabled = true;
    mode.matchDuration = 1;
    auto& system = *jet.Get<JetOvertimeSystem>();
    system.Setup(&mode);
    arena.Tick(100);
    EXPECT_TRUE(system.IsOvertime());
    EXPECT_EQ(health.health, health.maxHealth);
}

}  // namespace Stratolance::Match
