/*
 * Plays small matches with referees made by MatchRefereeFactory and checks who gets credit, who
 * wins and what is reported at the end. A test first adjusts the shared mode, then calls Start,
 * which creates the jets, the referee and the ships from it. Kill and DestroyShip then change the
 * match, while each jet's ScoreComponent holds the counts that the referee turns into player
 * scores, team scores and winners. Later tests follow these counts into the result objects and
 * their JSON form.
 */
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/match/GamemodesData.h"
#include "engine/world/EntityLoader.h"
#include "libs/logging/EngineLogger.h"
#include "match/control/rules/MatchResultBuilder.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "protocol/Message.h"
#include "protocol/account_match/end_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"
#include "support/LogLines.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Jets that only count points, and three ships with six parts each in a payload match.
struct RefereeTest : testing::Test {
    Engine::World world;
    Clock& clock = Engine::Entity::Create("Clock").Add<Clock>();
    GameplayShipsController* ships = nullptr;
    ShipPathsSystem& paths = Engine::Entity::Create("Paths").Add<ShipPathsSystem>();
    std::vector<JetSystemsController*> jets;
    Gamemode mode;
    Scores scores;
    std::unique_ptr<MatchReferee> referee;
    int killCount = 0, changes = 0;
    // Declared after the referee, so it is destroyed before the event it listens to.
    Engine::Subscription subscription;

    RefereeTest() {
        Engine::Entity::Create("Match").Add<MatchContext>().clock = &clock;
        // The names under payloadShips match those of the children, but the ids are one higher:
        // ship "0" has id 1. All children start inactive.
        Engine::Json scene{{"components", {{{"type", "GameplayShipsController"}, {"payloadShips", {"0", "1", "2"}}}}},
                           {"children", Engine::Json::array()}};
        for (int i = 0; i < 3; ++i) {
            scene["children"].push_back(
                {{"name", std::to_string(i)},
                 {"active", false},
                 {"components",
                  {{{"type", "PayloadShip"}, {"id", i + 1}}, "TeamComponent", "TargetableComponent", "FollowPath"}}});
        }
        ships = Engine::MakeEntity(scene, world.GetScenes().Active(), nullptr, "test").Get<GameplayShipsController>();
        mode.matchDuration = 100;
        mode.numberOfShips = 3;
        mode.shipNumberOfParts = 6;
        mode.shipMaxHealthMultiplier = 1;
        mode.maxScore = 10;
        // The modes share the same values, so a difference between their scores comes from which
        // counts a referee includes, not from the numbers.
        for (GameModeScores* rules : {&scores.deathmatch, &scores.payloadAttacker, &scores.payloadDefender,
                                      &scores.skirmish, &scores.freeForAll}) {
            *rules = {.minKillScore = 20,
                      .scorePerKill = 100,
                      .scorePerAssist = 7,
                      .scorePerStreak = 3,
                      .scorePerTarget = 1000,
                      .revengeKillBonus = 11,
                      .scorePerFirstKill = 50,
                      .scorePerObjective = 10000,
                      .killScoreDeprecation = 30};
        }
    }

    // Jet i plays for teams[i], and its jetIndex equals its place in jets, so Kill can use one
    // index for both. Jets are appended: a second call in the same test needs jets cleared first.
    // Changes to mode must come before the call.
    void Start(const std::string& gamemode, std::vector<Team> teams) {
        for (Team team : teams) {
            Engine::Entity& jet = Engine::Entity::Create("Jet");
            jet.Add<IdComponent>().jetIndex = int(jets.size());
            jet.Add<TeamComponent>().team = team;
            jet.Add<HealthComponent>().Initialize(100, 3, 0);
            jet.Add<ScoreComponent>();
            jets.push_back(&jet.Add<JetSystemsController>());
        }
        protos::MatchInfo match;
        match.set_gamemode_key(gamemode);
        referee = MatchRefereeFactory::CreateMatchReferee(match, mode, scores, jets, *ships);
        if (referee) subscription = referee->ScoresOrderChanged.Subscribe([this] { ++changes; });
        ships->Initialize({.gamemodeKey = gamemode, .gamemode = mode, .paths = paths, .partMaxHealth = 100});
    }
    ScoreComponent& Score(int jet) { return *jets[size_t(jet)]->scoreComponent; }
    // Deals lethal damage, has the referee score it, then revives the target so that it can be
    // killed again. A negative killer or assistant becomes null, but the target must be a valid
    // index because it is dereferenced. The referee raises killCount for credited kills only.
    void Kill(int killer, int target, int time = 0, int assistant = -1) {
        auto jet = [&](int index) { return index < 0 ? nullptr : jets[size_t(index)]; };
        KillLog log;
        log.time = time;
        const DamageSource source{killer};
        jet(target)->healthComponent->Damage(&source, 1000);
        referee->IncrementScoreKill(jet(killer), jet(assistant), *jet(target), false, killCount, log);
        jet(target)->healthComponent->Revive();
    }
    // Destroys parts in index order, without a damage source. After DestroyShip(1, 5) only part 5
    // is left, and another DestroyShip(1) finishes the ship.
    void DestroyShip(int ship, int parts = 6) {
        for (int i = 0; i < parts; ++i) {
            ships->PayloadShips()[size_t(ship)]->ShipParts()[size_t(i)]->healthComponent->Damage(nullptr, 1000);
        }
    }
};

// In payload matches, One attacks the ships and Two defends them.
constexpr Team One = Team::TeamId1, Two = Team::TeamId2;

}  // namespace

// Each further kill is worth 30 less, but at least 20: 100 + 70 + 40 + 20 = 230, where the fourth
// would otherwise bring 10. A negative count gives 0.
TEST_F(RefereeTest, RepeatedKillsScoreLess) {
    const GameModeScores rules{.minKillScore = 20, .scorePerKill = 100, .killScoreDeprecation = 30};
    EXPECT_EQ(ScoreUtils::EvaluateKillsScore(4, rules), 230);
    EXPECT_EQ(ScoreUtils::EvaluateKillsScore(-1, rules), 0);
}

// Killing oneself or a teammate counts as a death but not as a kill, and leaves killCount alone.
// ScoresOrderChanged is still raised, hence the two changes.
TEST_F(RefereeTest, CreditsKillsToEnemiesOnly) {
    Start("deathmatch", {One, Two, One, Two});
    Kill(0, 0);
    Kill(0, 2);
    EXPECT_EQ(Score(0).Kills(), 0);
    EXPECT_EQ(Score(2).Deaths(), 1);
    EXPECT_EQ(killCount, 0);
    EXPECT_EQ(changes, 2);

    Kill(0, 1, 5, 2);
    Kill(0, 1, 6, 0);  // The killer did most of the damage, so there is no assist.
    Kill(0, 1, 7, 3);  // The last player is in the target's team.
    EXPECT_EQ(Score(2).Assists(), 1);
    EXPECT_EQ(Score(0).Assists() + Score(3).Assists(), 0);
    EXPECT_TRUE(Score(0).firstKill);
    EXPECT_EQ(killCount, 3);

    // Jet 0 has killed jet 1 before, so the first kill in return is revenge. That settles it: the
    // next one is an ordinary kill.
    Kill(1, 0, 8);
    Kill(1, 0, 9);
    EXPECT_EQ(Score(1).RevengeKills(), 1);
    EXPECT_FALSE(Score(1).firstKill);
    // A death without a killer counts too. Jet 0 died once by itself, twice through jet 1 and now
    // once more, which makes 4.
    Kill(-1, 0);
    EXPECT_EQ(Score(0).Deaths(), 4);
}

TEST_F(RefereeTest, CalculatesFinalScores) {
    Start("skirmish", {One, Two});
    Kill(0, 1, 5);
    Kill(0, 1, 6);
    Kill(1, 0, 7);  // A revenge kill.
    Score(0).IncrementAssists();
    referee->IncrementScoreTargets(jets[0]);
    referee->IncrementScoreObjectives(jets[0], false);
    // Element 0 is the total, element 1 the first wave.
    EXPECT_THAT(Score(0).ObjectivesByWave(), ElementsAre(1, 1));
    // Two kills bring 100 and 70, the assist 7, the streak 3 for each of its two kills, the target
    // 1000 and the match's first kill 50. The longest streak is used, so it still counts after jet
    // 0 has died.
    const int ofKiller = 100 + 70 + 7 + 2 * 3 + 1000 + 50;
    EXPECT_EQ(referee->EvaluateFinalScore(*jets[0]), ofKiller + 10000);
    EXPECT_EQ(referee->EvaluateFinalScore(*jets[1]), 100 + 11 + 3);
    EXPECT_THAT(referee->GetPlayersSorted(), ElementsAre(jets[0], jets[1]));

    protos::MatchInfo match;
    match.set_gamemode_key("deathmatch");
    // The counts live in the jets, so a second referee sees the same ones. A deathmatch leaves the
    // objective out of the final score, and the 10000 are missing.
    auto other = MatchRefereeFactory::CreateMatchReferee(match, mode, scores, jets, *ships);
    EXPECT_EQ(other->EvaluateFinalScore(*jets[0]), ofKiller);
}

// The argument of GetWinnerTeams is the time left. While there is some, a team has to reach
// maxScore, here 10; at 0, a lead of 1 to 0 is enough.
TEST_F(RefereeTest, DecidesTeamMatches) {
    Start("deathmatch", {One, Two});
    EXPECT_THAT(referee->GetWinnerTeams(0), IsEmpty());  // In a tie, the match continues.
    // Nobody gets this kill, but the death still gives the other team a point.
    Kill(-1, 1);
    EXPECT_THAT(referee->GetWinnerTeams(1), IsEmpty());
    EXPECT_THAT(referee->GetWinnerTeams(0), ElementsAre(One));
    for (int i = 0; i < 10; ++i) Kill(1, 0);
    EXPECT_EQ(referee->EvaluateTeamScore(One), 1);
    EXPECT_EQ(referee->EvaluateTeamScore(Two), 10);
    EXPECT_THAT(referee->GetWinnerTeams(1), ElementsAre(Two));
    // Objectives help a team as well: after nine of them One wins, although the kills alone stand
    // at 1 to 10.
    for (int i = 0; i < 9; ++i) referee->IncrementScoreObjectives(jets[0], false);
    EXPECT_THAT(referee->GetWinnerTeams(1), ElementsAre(One));
}

TEST_F(RefereeTest, AttackersWinWithTheLastShip) {
    mode.numberOfShips = 2;  // The third ship isn't used.
    Start("payload", {One, Two, One});
    EXPECT_EQ(referee->EvaluateTeamScore(One), 0);
    Score(1).SetTargets(18);
    DestroyShip(0);
    DestroyShip(1, 5);
    referee->IncrementScoreTargets(jets[0]);
    // A defender's targets are the parts still to be protected. Both calls take one away, even the
    // one made for the defender, so 18 becomes 16 and only jet 0 gains a target.
    referee->IncrementScoreTargets(jets[1]);
    referee->IncrementScoreObjectives(jets[0], false);
    EXPECT_EQ(Score(0).Targets(), 1);
    EXPECT_EQ(Score(1).Targets(), 16);
    // Defenders store lost ships as a negative number. With two ships in use, 2 - 1 leaves one,
    // and that one is what their final score and result count.
    EXPECT_EQ(Score(1).Objectives(), -1);
    EXPECT_EQ(referee->EvaluateFinalScore(*jets[0]), 11000);
    EXPECT_EQ(referee->EvaluateFinalScore(*jets[1]), 10000 + 16 * 1000);
    EXPECT_EQ(referee->BuildEndMatchResult(*jets[1], {}, false).objectives, 1);  // Counts the ship that is left.
    EXPECT_EQ(referee->EvaluateTeamScore(One), 1);
    EXPECT_EQ(referee->EvaluateTeamScore(Two), 1);

    // Ship 1 still has one part. Nobody has won while time is left, and when it runs out the
    // defenders win.
    EXPECT_THAT(referee->GetWinnerTeams(1), IsEmpty());
    EXPECT_THAT(referee->GetWinnerTeams(0), ElementsAre(Two));
    DestroyShip(1);
    EXPECT_THAT(referee->GetWinnerTeams(0), ElementsAre(One));
    world.RunFor(10);  // The wrecks have disappeared by then.
    EXPECT_THAT(referee->GetWinnerTeams(0), ElementsAre(One));
}

TEST_F(RefereeTest, DefendersWinWithTheLastAttacker) {
    Start("payload", {One, Two, One});
    jets[0]->healthComponent->lives = 0;
    EXPECT_THAT(referee->GetWinnerTeams(50), IsEmpty());
    // The attackers are beaten once both are out of lives, even with time left and the ships
    // intact.
    jets[2]->healthComponent->lives = 0;
    EXPECT_THAT(referee->GetWinnerTeams(50), ElementsAre(Two));
}

// One kill each leaves the deathmatch tied. Such a tie would go on, but without lives nobody can
// break it, so there must be a result with or without time left.
TEST_F(RefereeTest, EndsWhenNoPlayerHasAJetLeft) {
    for (const char* gamemode : {"deathmatch", "freeForAll"}) {
        // Otherwise the indices given to Kill would mean the jets of the previous mode.
        jets.clear();
        Start(gamemode, {One, Two});
        Kill(0, 1);
        Kill(1, 0);
        jets[0]->healthComponent->lives = 0;
        EXPECT_THAT(referee->GetWinnerTeams(50), IsEmpty()) << gamemode;
        jets[1]->healthComponent->lives = 0;
        EXPECT_FALSE(referee->GetWinnerTeams(50).empty()) << gamemode;
        EXPECT_FALSE(referee->GetWinnerTeams(0).empty()) << gamemode;
    }
}

TEST_F(RefereeTest, RanksFreeForAll) {
    // One more than there are players, so the list of winners is filled up with Team::None.
    mode.amountOfWinners = 7;
    Start("freeForAll", {One, Two, Team::TeamId3, Team::TeamId4, Team::TeamId5, Team::TeamId6});
    Kill(2, 0, 9);
    Kill(1, 0, 5);
    Kill(3, 1, 3);
    // Expected order: 3 has no death. 2 killed later than 1, who also died. 4 and 5 are equal.
    EXPECT_THAT(referee->GetWinnerTeams(1), IsEmpty());
    // Players 1, 2 and 3 have one kill each. Deaths weigh more than time: 1 comes last of them
    // because it died, though it killed at 5 and 2 only at 9. Between 2 and 3, who never died, the
    // earlier kill at 3 goes first. Player 0 has two deaths and no kill, so it ranks below 4 and
    // 5, who did nothing.
    EXPECT_THAT(referee->GetWinnerTeams(0),
                ElementsAre(Team::TeamId4, Team::TeamId3, Two, Team::TeamId5, Team::TeamId6, One, Team::None));
    for (int i = 0; i < 10; ++i) Kill(5, 4);
    EXPECT_EQ(referee->GetWinnerTeams(1).front(), Team::TeamId6);
    EXPECT_EQ(referee->EvaluateTeamScore(Team::TeamId6), 10);
}

TEST_F(RefereeTest, ReportsResultsOfEachPlayer) {
    Start("deathmatch", {One, Two});
    auto& countermeasures = jets[0]->Owner().Add<CountermeasureComponent>();
    jets[0]->Owner().Add<MissileReloadComponent>();
    jets[0]->Owner().Add<InputComponent>();
    jets[0]->Owner().Add<JetEnhancementSystem>();
    jets[0]->Owner().Add<ConsumableSystem>();
    countermeasures.countermeasureId = "flare_1";
    countermeasures.Shoot();
    countermeasures.Shoot();
    Kill(0, 1, 5);
    referee->IncrementScorePerMissileType(jets[0], "missile_1");
    referee->IncrementScoreEvadesWithCountermeasure(jets[0]);
    referee->IncrementScoreEvadesWithoutCountermeasure(jets[0]);
    protos::MatchPlayer player;
    player.set_consume_energy(true);
    player.add_decal_ids("d1");
    player.add_decal_ids("d2");
    const auto won = referee->BuildEndMatchResult(*jets[0], player, true);
    // Shots are counted by countermeasure id and each decal once. The missile type appears in
    // playedMatchWithCondition instead.
    EXPECT_EQ(won.wonWithCondition, (Counts{{"flare_1", 2}, {"d1", 1}, {"d2", 1}, {"", 1}}));
    EXPECT_EQ(won.playedMatchWithCondition, (Counts{{"missile_1", 1}, {"d1", 1}, {"d2", 1}, {"", 1}}));
    EXPECT_EQ(won.totalEvades, 2);
    EXPECT_EQ(won.evadesWithCountermeasure, 1);
    EXPECT_EQ(won.killLog.size(), 1u);
    EXPECT_TRUE(won.validMatch && won.consumedEnergy);
    EXPECT_THAT(referee->BuildEndMatchResult(*jets[0], player, false).wonWithCondition, IsEmpty());
}

TEST_F(RefereeTest, WritesTheResultMessage) {
    Start("deathmatch", {Two, One, Two});  // Teams may have different sizes, because players leave.
    protos::MatchInfo match;
    ASSERT_TRUE(Protocol::FromJson(R"({
        "gamemodeKey": "deathmatch", "environmentKey": "desert", "players": [
            {"id": "ann", "name": "Ann", "aircraftId": "dart", "clanTag": "ABC", "xp": "7", "countryCode": "nl",
             "missiles": [{"itemId": "missile_1"}], "enhancements": [{"itemId": "e"}], "decalIds": ["d"],
             "countermeasures": [{"itemId": "flare_1"}], "paintJobId": "red", "hasDivAduzPass": true},
            {"id": "00000000-0000-0000-0000-000000000000", "aircraftId": "unknown"}]})",
                                   match));
    // The kill log turns these seconds into 61900 milliseconds, while the match duration drops the
    // fraction and becomes 61.
    NetTime::Now().time = 61.9f;
    jets[1]->Owner().SetPosition({1, 2, 3});
    DamageSource missile{0, "missile_1", DamageType::Missile};
    const KillLog kill = MatchResultBuilder::CreateKillLog(match, missile, *jets[1]);
    EXPECT_EQ(fmt::format("{} {} {} {} {}", kill.time, kill.target, kill.damageSourceType, kill.damageSourceDetails,
                          fmt::join(kill.position, "/")),
              "61900 bot-1 Missile missile_1 1/2/3");
    // Called directly instead of through Kill, so that the referee stores the log made by
    // CreateKillLog.
    referee->IncrementScoreKill(jets[0], nullptr, *jets[1], false, killCount, kill);

    AircraftData aircrafts;
    aircrafts.Load({{{"dart", {.tier = 4}}}});
    const Engine::DateTime end(2026, 1, 2);
    world.Time().SetWallClock([end] { return end; });
    const MatchResult result = MatchResultBuilder::CreateMatchResult(match, aircrafts, *referee, {Two}, jets);
    EXPECT_EQ(result.duration, 61);
    EXPECT_EQ(result.endedAt, end.ToUnixSeconds());
    EXPECT_EQ(result.map + result.gameMode, "desertdeathmatch");
    // Teams are reported by an index that starts at 0, so Two is 1. It occurs twice in
    // teamResultSorted because two of the three jets belong to it.
    EXPECT_THAT(result.winners, ElementsAre(1));
    EXPECT_THAT(result.teamResultSorted, ElementsAre(1, 0, 1));
    ASSERT_EQ(result.teams.size(), 2u);
    EXPECT_EQ(result.teams[1].finalMatchScore, 1);
    // Jet 2 is included although the match info lists only two players.
    ASSERT_EQ(result.teams[1].players.size(), 2u);

    const PlayerEndMatchResult& ann = result.teams[1].players[0];
    EXPECT_TRUE(ann.playerId == "ann" && !ann.isBot && ann.aircraftTier == 4 && ann.wonWithCondition.contains("d"));
    EXPECT_EQ(Protocol::ToText(ann.loadOut.ToProto()),
              R"({"enhancements":["e"],"countermeasures":["flare_1"],"missiles":["missile_1"],"decals":["d"],)"
              R"("paintJob":"red","aircraft":"dart"})");
    EXPECT_EQ(Protocol::ToText(ann.displayInfo.ToProto()),
              R"({"name":"Ann","clanBadge":"ABC","hasDivAduzPass":true,"flagId":"nl","xp":"7"})");
    const PlayerEndMatchResult& bot = result.teams[0].players.at(0);
    // The bot's aircraft isn't in the loaded data, which gives tier 0, and its team lost, so it
    // has no conditions to win with.
    EXPECT_TRUE(bot.playerId == "bot-1" && bot.isBot && bot.aircraftTier == 0 && bot.wonWithCondition.empty());
}

TEST_F(RefereeTest, SupportsFourGameModes) {
    auto& log = Support::LogLines::Of(world);
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    Start("chess", {});
    // An unknown key gives a null referee and an error in the log, which is why Start checks the
    // pointer before subscribing.
    EXPECT_FALSE(referee);
    EXPECT_THAT(
        log.Take(),
        ElementsAre(testing::StartsWith("error: Attempt to create MatchReferee with invalid gamemodeKey chess")));
}
