/*
 * Checks what MatchAnalytics sends about a skirmish. The fixture starts a real match, connects the
 * reports to it and to Ann's caches, and captures the events that go out. Tests cause damage
 * through the jets' health components or call the reporting methods directly, and then read the
 * parameters of the captured events. One test compares the summary at the end of a match, the
 * other searches everything sent for parts of the invitation.
 */
#include "screens/match/MatchAnalytics.h"

#include <gmock/gmock.h>

#include "core/ticks/TickSystem.h"
#include "libs/analytics/SentEvents.h"
#include "match/control/client/ClientMatch.h"
#include "match/net/Invitation.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;
using testing::IsSupersetOf;
using testing::Pair;

namespace {

// Both parts contain the word "secret", which the last test looks for in each value that is sent.
constexpr const char* AnnsInvitation = "secret key/secret of Ann";
// Only this id, which is derived from the invitation, may appear in events. It must not contain
// the word "secret" itself.
const std::string ReportedMatchId = Match::Invitation(AnnsInvitation).MatchId();

/// Ann's running match, and the analytics events that it sends.
struct MatchAnalyticsTest : testing::Test, Match::ClientMatch {
    // Declared before the reports, so it already captures when they are created and is destroyed
    // after them.
    Support::SentEvents sent;
    std::unique_ptr<MetagameCacheCollection> caches;
    std::unique_ptr<MatchAnalytics> reports;

    // The invitation is stored before the match starts. The caches and the reports are created
    // here rather than in initialisers because the reports need the match, which must be running
    // first, and the caches need a tick system.
    MatchAnalyticsTest() {
        Match::ClientData::Current().matchData.matchId = AnnsInvitation;
        Practise("skirmish");
        Start();
        caches = std::make_unique<MetagameCacheCollection>(configs, collections,
                                                           Engine::Entity::Create("Ticks").Add<TickSystem>());
        protos::AuthenticateResponse player;
        player.set_player_id("Ann");
        caches->HookPlayerData(player);
        reports = std::make_unique<MatchAnalytics>(*match, *caches, nullptr, configs);
        reports->MatchStarted();
    }
    // Ann's jet has index 0. Her hits go to jet 1, and those of any other shooter go to hers.
    void Hit(int shooter, Match::DamageType weapon, float amount) {
        const Match::DamageSource source{.jetIndex = shooter, .damageType = weapon};
        match->GetJet(shooter == 0 ? 1 : 0)->healthComponent->DamageInternal(&source, amount, true);
    }
    /// Returns a result in which Ann is the only player of the second team, which has won.
    static Match::MatchResult Result() {
        Match::PlayerEndMatchResult bot, ann;
        bot.playerId = "bot-1";
        bot.isBot = true;
        bot.killLog.emplace_back().time = 9000;
        ann.playerId = "Ann";
        ann.kills = 5;
        ann.deaths = 2;
        ann.objectives = 3;
        ann.targets = 4;
        ann.score = 1200;
        // Ann's kill at 4000 comes before the bot's at 9000, so the report says ScoredFirstKill:1.
        ann.killLog.emplace_back().time = 4000;
        ann.consumablesUsed = {{"m1", 2}, {"f1", 1}};
        ann.loadOut.missiles = {"m1", "m2"};
        Match::MatchResult result;
        result.gameMode = "skirmish";
        result.map = "desert";
        result.duration = 100000;
        // Teams count from 0 here but from 1 in the report: index 1 becomes TeamId2. As Ann is in
        // that team, its 9 points are reported as the ally's score and the other 7 as the
        // opponent's.
        result.winners = {1};
        result.teams.resize(2);
        result.teams[0].finalMatchScore = 7;
        result.teams[0].players = {bot};
        result.teams[1].finalMatchScore = 9;
        result.teams[1].players = {ann};
        return result;
    }
};

}  // namespace

TEST_F(MatchAnalyticsTest, ReportsTheCourseOfTheMatch) {
    Hit(0, Match::DamageType::MachineGun, 2.5f);
    Hit(0, Match::DamageType::Missile, 4);
    Hit(0, Match::DamageType::Missile, 2);
    // This hit comes from the other jet. If it counted as Ann's, her machine gun damage would be
    // 10.5 instead of 2.5.
    Hit(1, Match::DamageType::MachineGun, 8);
    // Feeds only the accuracy information. The missile damage remains 4 + 2 = 6 from the hits
    // above and doesn't become 12.
    reports->MissileHit("m1", nullptr, {.amount = 6, .killingBlow = true});
    reports->MatchResults(Result(), 12);

    const Support::SentEvents::Event& event = sent.all.back();
    EXPECT_EQ(event.id, "MatchResultsSkirmish");
    EXPECT_THAT(
        event.parameters,
        IsSupersetOf(
            {Pair("MatchId", ReportedMatchId.c_str()), Pair("PlayerTeam", "TeamId2"), Pair("PlayerWon", "True"),
             Pair("MachineGunDamage", "2.5"), Pair("MissileDamage", "6"), Pair("UsedConsumables", "m1:2|f1:1"),
             Pair("Loadouts", "Missiles: m1, m2; Countermeasures: ; Enhancements: "),
             Pair("Statistics",
                  "Deaths:2|KillAssists:0|Kills:5|MaxStreak:0|RevengeKills:0|"
                  "ScoredFirstKill:1|TargetsDestroyed:4"),
             Pair("MatchXpRewards", "1200"), Pair("MatchDogTagRewards", "12"), Pair("BotCountTeam1", "1"),
             Pair("BotCountTeam2", "0"), Pair("MatchScoreTeams", "Ally:9|Opponent:7"), Pair("MatchScorePlayer", "8")}));
    // The elapsed time varies, so a pattern skips it. The missing target is reported as None, and
    // the amount of 6 with two decimals.
    EXPECT_THAT(*event.parameters.Find("MatchAccuracyInfo"),
                testing::ContainsRegex("^TimeElapsed:.*\\|ConsumableId:m1\\|TargetType:None\\|Damage:6.00\\|"
                                       "KillingBlow:True\\|UnlimitedEnergy:False\\|"));
}

/// This value lets Ann into the match.
TEST_F(MatchAnalyticsTest, NeverSendsThePlayersSecret) {
    // The argument contains the word itself, so the report must not pass it on unchanged.
    reports->MatchAbortDueForceTermination("secret of Ann");
    reports->MatchStatusReport(60);
    reports->MatchQuit();
    reports->SoftCurrencyEarned({.base = 100});
    reports->MatchResults(Result(), 0);
    // Shows that the match can still be identified. Otherwise the loop below would also pass if
    // the id were simply left out.
    EXPECT_EQ(*sent.all[sent.all.size() - 2].parameters.Find("matchId"), ReportedMatchId);
    for (const auto& event : sent.all) {
        for (const auto& [name, value] : event.parameters) EXPECT_EQ(value.find("secret"), value.npos) << event.id;
    }
}
