/*
 * Drives a ScoreComponent directly, without a referee, and checks its counts together with the
 * events it raises. The handlers write what they are told into a string or list, so the tests also
 * fix the order of events and what a listener can read while it is being called.
 */
#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "match/control/score/ScoreComponent.h"
#include "support/LogLines.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct ScoreTest : testing::Test {
    Engine::World world;
    ScoreComponent& score = Engine::Entity::Create("Jet").Add<ScoreComponent>();
};

}  // namespace

TEST_F(ScoreTest, CountsKillsInStreaks) {
    std::vector<std::string> told;
    // Overtime kills are raised after the listeners have been called: the second kill is in
    // overtime, but its listener still reads 0. A death restarts the streak at 1 and leaves the
    // longest one at 3. The firstKill flag is passed on with the first kill only.
    auto subscription = score.OnIncrementedKills.Subscribe([&](int streak, bool revenge, bool first) {
        told.push_back(fmt::format("{} {} {} {}", streak, revenge, first, score.OvertimeKills()));
    });
    score.firstKill = true;
    score.IncrementKills({}, false, false);
    score.IncrementKills({}, true, true);
    score.IncrementKills({}, false, true);
    score.IncrementDeaths();
    score.IncrementKills({}, false, false);
    EXPECT_THAT(told, ElementsAre("1 false true 0", "2 true false 0", "3 false false 1", "1 false false 2"));
    EXPECT_EQ(score.Kills(), 4);
    EXPECT_EQ(score.KillLog().size(), 4u);
    EXPECT_EQ(score.RevengeKills(), 1);
    EXPECT_EQ(score.Deaths(), 1);
    EXPECT_EQ(score.Streak(), 1);
    EXPECT_EQ(score.MaxStreak(), 3);
}

TEST_F(ScoreTest, NotifiesOfObjectivesAndTargets) {
    std::string told;
    Engine::Subscriptions subscriptions;
    subscriptions += score.OnIncrementedObjectives.Subscribe([&] { told += "o"; });
    subscriptions += score.OnIncrementedTargets.Subscribe([&] { told += "t"; });
    subscriptions += score.OnTargetAmountChange.Subscribe([&](int targets) { told += std::to_string(targets) + " "; });
    score.SetTargets(18);
    score.DecrementTargets();
    score.IncrementTargets();
    // Objectives may go below zero: from 0 to -1 and back to 0. Both directions raise the same
    // event.
    score.DecrementObjectives();
    score.IncrementObjectives(true);
    EXPECT_EQ(told, "18 t17 t18 oo");
    EXPECT_EQ(score.Objectives(), 0);
    EXPECT_EQ(score.OvertimeObjectives(), 1);
}

TEST_F(ScoreTest, CountsObjectivesByWave) {
    score.IncrementObjectivesByWave(3);
    score.IncrementObjectivesByWave(1);
    // Waves count from 1 because element 0 holds the total. The list grows as needed, so the
    // skipped wave 2 is 0.
    EXPECT_THAT(score.ObjectivesByWave(), ElementsAre(2, 1, 0, 1));
    auto& log = Support::LogLines::Of(world);
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    score.IncrementObjectivesByWave(0);
    score.IncrementObjectivesByWave(-1);
    EXPECT_THAT(score.ObjectivesByWave(), ElementsAre(2, 1, 0, 1));
    EXPECT_THAT(log.Take(), ElementsAre(StartsWith("error: ScoreComponent :: Invalid waveIndex 0"),
                                        StartsWith("error: ScoreComponent :: Invalid waveIndex -1")));
}
