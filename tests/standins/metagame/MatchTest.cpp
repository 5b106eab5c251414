/*
 * Finds matches, reports them and checks what the server makes of it: teams, bots, pay, ranks,
 * history, and limits for what a game may claim. The usual path is FindMatch, which returns the
 * description pushed to the client, then Report, which claims a victory, then a step of the clock
 * `now`, then the route localMatchHandler.endLocalMatch, whose answer contains the pay. The step
 * is needed, as a report right after the start brings nothing. Tests of a single rule call
 * DescribeMatch, SuitOpponents, RememberResult, CheckReport or PlayedMatches::Describe directly.
 */
#include <set>

#include "data/economy/EnergyData.h"
#include "data/events/EventsData.h"
#include "data/match/BotPowerCalculationData.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MatchmakingData.h"
#include "data/progress/RankData.h"
#include "match/control/records/GamemodeOverride.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "standins/metagame/MatchSettlement.h"
#include "standins/metagame/MatchSupport.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/PlayedMatches.h"

namespace Stratolance::Local {
namespace {

struct MatchTest : MatchTestBase {
    // The bonus lasts for a day from the present `now`. This leaves room for many battles of 300
    // seconds, but a test that moves the clock further has to call it again.
    void MultiplyRewardsBy(int factor) {
        metagame->Change([&](Request& request) {
            auto& multiplier = *request.Find(client.playerId)->player.mutable_rewards_multiplier();
            multiplier.set_multiplier(factor);
            multiplier.set_active_until_unix(now + Day);
        });
    }
};

TEST_F(MatchTest, EveryModeHasTwoFullTeams) {
    for (const char* mode : {"payload", "skirmish", "deathmatch"}) {
        const protos::MatchInfo match = FindMatch(mode);
        ASSERT_EQ(match.players_size(), 6) << mode;
        // Teams are numbered 1 and 2. Slot 0 would collect pilots without a team, and as six
        // pilots make three in each of the others, it stays empty.
        int teams[3] = {}, people = 0;
        for (auto& pilot : match.players()) {
            ++teams[pilot.team_id()];
            EXPECT_FALSE(pilot.name().empty());
            EXPECT_EQ(pilot.upgrades_size(), 5);
            // The comparison adds 1 for the client's own pilot, so a sum of 1 means that the
            // player is there exactly once.
            people += pilot.id() == client.playerId;
        }
        EXPECT_EQ(teams[1], 3);
        EXPECT_EQ(teams[2], 3);
        EXPECT_EQ(people, 1);
        EXPECT_FALSE(match.spawn_points_variant().empty());
    }
    // This mode needs a higher rank.
    client.Ask("matchmakingHandler.cancelMatchmaking");
    // Without this, FindMatch would return the match of the last mode, which is still among the
    // pushes.
    pushes.clear();
    EXPECT_EQ(FindMatch("freeForAll").players_size(), 0);
    EXPECT_EQ(LastPush<protos::MatchErrorPush>(client.playerId, "client.matchmakingHandler.matchError")->reason(),
              Codes::NotEnoughRank);
}

TEST_F(MatchTest, AMatchIsRewardedOnce) {
    const RemoteConfigCollection& configs = metagame->Content().configs;
    const RankData& ranks = configs.Ranks();
    // Leaves the new player one point short of the next rank, so that the match below is sure to
    // reach it and the reward for a rank shows.
    metagame->Change(
        [&](Request& request) { request.Find(client.playerId)->AddExperience(ranks.GetByIndex(1)->xpNeeded - 1); });
    const protos::MatchInfo match = FindMatch();
    const auto before = client.LogIn();
    // The conversion cuts off the fraction of the product, as the expected value is a whole number
    // of points. It is added to the total at the login before the report.
    const auto experience = before.player_xp() + int64_t(650 * configs.Matchmaking().ConsumedEnergyXPMultiplier());
    const auto args = Report(match, 650);
    now += 300;
    const auto reply = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    ASSERT_GE(reply.rewards().reward_list_size(), 1);
    EXPECT_EQ(reply.rewards().reward_list(0).category(), "soft");
    const auto after = client.LogIn();
    EXPECT_EQ(after.player_xp(), experience) << "with energy";
    EXPECT_EQ(after.player_soft_currency(), before.player_soft_currency() + reply.rewards().reward_list(0).amount());
    EXPECT_EQ(after.player_hard_currency(),
              before.player_hard_currency() + ranks.GetByIndex(ranks.GetIndexByXP(experience))->hardCurrencyReward)
        << "for the next rank";
    EXPECT_EQ(after.player_energy().charges(), configs.Energy().MaxCharges()) << "a new rank fills up the energy";
    EXPECT_EQ(after.wins(), 1);
    // Report claims that five missiles were used, and they are taken from the stock.
    EXPECT_EQ(after.consumables(0).amount(), before.consumables(0).amount() - 5);

    // The match is over, so a second report brings nothing, even with another key.
    const auto again = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    // The second answer does contain rewards, but their list is empty, so the game can show them
    // as usual.
    EXPECT_TRUE(again.has_rewards());
    EXPECT_EQ(again.rewards().reward_list_size(), 0);
    EXPECT_EQ(client.LogIn().player_xp(), experience);

    protos::GetMatchHistoryArgs who;
    who.set_player_id(client.playerId);
    const auto history = client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
    ASSERT_EQ(history.entries_size(), 1);
    EXPECT_TRUE(history.entries(0).won());
    protos::GetMatchDetailsArgs which;
    which.set_match_id(history.entries(0).match_id());
    EXPECT_EQ(client.Ask<protos::EndMatchArgs>("matchHistory.getMatchDetails", which).teams_size(), 1);
}

TEST_F(MatchTest, OnlyTheLastRankThatABattleBringsIsRewarded) {
    const RankData& ranks = metagame->Content().configs.Ranks();
    MultiplyRewardsBy(12);
    const auto before = client.LogIn();
    // Twelve times the points for a score of 3000 carries a new player over several ranks in one
    // battle.
    const int64_t pay = Fly(3000).rewards().reward_list(0).amount();
    const auto after = client.LogIn();
    // `first` is the rank after the old one and `last` the one reached. From index 0 to 3, for
    // example, they are 1 and 3, and only the reward of rank 3 is expected.
    const int first = ranks.GetIndexByXP(before.player_xp()) + 1, last = ranks.GetIndexByXP(after.player_xp());
    ASSERT_GT(last, first) << "otherwise, the battle has brought only one rank";
    EXPECT_EQ(after.player_soft_currency() - before.player_soft_currency(), pay);
    EXPECT_EQ(after.player_hard_currency() - before.player_hard_currency(), ranks.GetByIndex(last)->hardCurrencyReward);
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
    // The ranks that were passed over don't send their rewards by way of the inbox either.
    EXPECT_EQ(std::ranges::count(inbox.inboxes(), "promoted", &protos::InboxMessage::title), 0);
}

TEST_F(MatchTest, NeighboursHaveFoughtTheirBattlesWithTheirAircraft) {
    std::vector<std::string> neighbours;
    metagame->Change([&](Request& request) { neighbours = Neighbours::Choose(request, "", 10); });
    for (const std::string& id : neighbours) {
        protos::GetProfileArgs whose;
        whose.set_player_id(id);
        const auto profile = client.Ask<protos::Profile>("playerHandler.getProfile", whose);
        int battles = 0;
        for (auto& aircraft : profile.aircrafts()) battles += aircraft.wins() + aircraft.losses();
        // The totals of a simulated player have to agree with the sum over their aircraft, since a
        // profile shows both.
        EXPECT_EQ(battles, profile.wins() + profile.losses());
    }
}

TEST_F(MatchTest, BonusesCountIfTheyAreActiveAtTheEndOfTheMatch) {
    const auto pay = [&] {
        protos::EndLocalMatchArgs report = Report(FindMatch(), 500);
        // The game reports a little less than the 300 seconds that pass on the server's clock.
        report.mutable_result()->set_duration(280);
        now += 300;
        return client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report)
            .rewards()
            .reward_list(0)
            .amount();
    };
    // Starts a double bonus that ends the given number of seconds from now. The match in `pay`
    // ends after 300, so 60 is too short and 400 is enough.
    const auto doubleFor = [&](int64_t seconds) {
        metagame->Change([&](Request& request) {
            auto& multiplier = *request.Find(client.playerId)->player.mutable_rewards_multiplier();
            multiplier.set_multiplier(2);
            multiplier.set_active_until_unix(now + seconds);
        });
    };
    const int64_t usual = pay();
    doubleFor(60);
    EXPECT_EQ(pay(), usual) << "it ran out during the battle";
    // Of this bonus, 100 seconds are left after the match. They run out during the next one, so it
    // can't be mistaken for the event below.
    doubleFor(400);
    EXPECT_EQ(pay(), 2 * usual);

    const auto rush = *metagame->Content().configs.Events().BattleRushConfig()->liveOpsInfo;
    while (!rush.IsActive(Engine::DateTime::FromUnixSeconds(now))) now += 600;
    EXPECT_GT(pay(), usual);
    // Starts a match one minute before the event ends. The match is over four minutes after the
    // event, so it gets the usual pay although it began in time.
    now = rush.GetEndDate(Engine::DateTime::FromUnixSeconds(now)).ToUnixSeconds() - 60;
    EXPECT_EQ(pay(), usual);
}

/// A match brings no more than is possible in it, whatever the game reports.
TEST_F(MatchTest, ReportsAreCheckedAgainstTheMatch) {
    const auto before = client.LogIn();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    // Asks for a hundred missiles of one kind and for a thing that the player doesn't have. The
    // pilot gets one kind, and no more than 12 of it.
    for (int i = 0; i < 100; ++i) search.add_missiles("missile_fast_1");
    search.add_missiles("a_default_thing");
    client.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto match = LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute)->match_info();
    for (auto& pilot : match.players()) {
        if (pilot.id() != client.playerId) continue;
        ASSERT_EQ(pilot.missiles_size(), 1);
        EXPECT_LE(pilot.missiles(0).amount(), 12);
    }

    protos::EndLocalMatchArgs report = Report(match, 100'000'000);
    auto& result = *report.mutable_result()->mutable_teams(0)->mutable_players(0);
    result.set_kills(1'000'000);
    result.set_is_trial(true);
    result.set_trial_index(2);
    // A negative use would add items to the stock if it were simply subtracted. The comparison at
    // the end shows that the amounts stay as they were.
    Protocol::Set(*result.mutable_consumables_used(), std::string("missile_fast_1"), -1000);
    Protocol::Set(*result.mutable_consumables_used(), std::string("ace_pass_1d"), -100);
    // After one second the report brings nothing, but it doesn't close the match either: the same
    // report is accepted 240 seconds later.
    now += 1;
    EXPECT_EQ(client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report)
                  .rewards()
                  .reward_list_size(),
              0)
        << "it has just begun";
    now += 240;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
    const auto after = client.LogIn();
    // The match does bring experience, but far less than the hundred million points claimed.
    EXPECT_GT(after.player_xp(), 0);
    EXPECT_LT(after.player_xp(), 20'000);
    // The match wasn't a combat trial, so the claim to have flown one leaves no trace.
    EXPECT_TRUE(after.combat_trial_save().empty());
    ASSERT_EQ(after.consumables_size(), before.consumables_size());
    for (int i = 0; i < after.consumables_size(); ++i) {
        EXPECT_EQ(after.consumables(i).amount(), before.consumables(i).amount());
    }
}

/// The game assigns its keys in the order in which the match lists the enhancements.
TEST_F(MatchTest, UsedUpEnhancementsKeepTheirPlace) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Adding the negative of the present amount brings the stock to exactly 0, however many a
        // new player gets.
        player.AddItems("attack_double_damage_1", -player.AmountOf("attack_double_damage_1"));
        for (const char* id : {"defense_half_damage_1", "heal_big_1"}) player.AddItems(id, 5);
    });
    protos::FindMatchArgs args;
    args.set_game_mode("deathmatch");
    args.add_missiles("missile_cluster_1");
    for (const char* id : {"attack_double_damage_1", "defense_half_damage_1", "heal_big_1"}) args.add_enhancements(id);
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    const auto match = LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute)->match_info();
    const protos::MatchPlayer& pilot = *PilotOf(match, client.playerId);
    std::string carried;
    for (auto& item : pilot.enhancements()) carried += item.item_id() + " " + std::to_string(item.amount()) + "; ";
    // The enhancement that is used up stays in the list with an amount of 0. The others are cut
    // from the 5 in stock to what one match allows. Without the first entry, they would move to
    // other keys.
    EXPECT_EQ(carried, "attack_double_damage_1 0; defense_half_damage_1 3; heal_big_1 2; ");
    EXPECT_EQ(pilot.missiles_size(), 0) << "the key that changes missiles would stop at one that the player lacks";

    protos::EndLocalMatchArgs report = Report(match, 100);
    auto& used = *report.mutable_result()->mutable_teams(0)->mutable_players(0)->mutable_consumables_used();
    for (auto& item : pilot.enhancements()) Protocol::Set(used, item.item_id(), 1);
    now += 300;
    metagame->Change([&](Request& request) {
        const auto checked = CheckReport(request.content, request.Find(client.playerId)->record, report.result());
        const auto& counted = checked.value().teams(0).players(0).consumables_used();
        // The report claims one use of each, but a pilot who carried 0 can't have used any, so
        // this entry is dropped and the other one remains.
        EXPECT_FALSE(Protocol::Find(counted, "attack_double_damage_1"));
        EXPECT_TRUE(Protocol::Find(counted, "heal_big_1"));
    });
}

TEST_F(MatchTest, TheMatchHistoryIgnoresInventedData) {
    const protos::MatchInfo match = FindMatch();
    protos::EndLocalMatchArgs args = Report(match, 500);
    protos::EndMatchArgs& report = *args.mutable_result();
    report.set_map("no such map");
    report.set_duration(INT32_MIN);
    report.add_winners(-7);
    // The first id fits a bot of the match, the second repeats it, and the third fits nobody. At
    // most one of the three may get into the history.
    for (const char* id : {"bot-1", "bot-1", "a stranger"}) {
        protos::PlayerEndMatchResult& other = *report.mutable_teams(0)->add_players();
        other.set_player_id(id);
        other.set_score(INT32_MAX);
        other.set_deaths(INT32_MIN);
        other.mutable_display_info()->set_name(std::string(300, 'W'));
        // Each invented pilot brings 100 entries of 100 characters, so the report has more than
        // 30,000 bytes. What is stored has to stay below 2000.
        for (int i = 0; i < 100; ++i) other.add_kill_log()->set_target(std::string(100, 'x'));
    }
    now += 300;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    protos::GetMatchHistoryArgs who;
    who.set_player_id(client.playerId);
    const auto history = client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
    ASSERT_EQ(history.entries_size(), 1);
    // Map and aircraft come from the match that the server itself described, not from the report.
    EXPECT_EQ(history.entries(0).map(), match.environment_key());
    EXPECT_EQ(history.entries(0).player_result().load_out().aircraft(), PilotOf(match, client.playerId)->aircraft_id());
    protos::GetMatchDetailsArgs which;
    which.set_match_id(history.entries(0).match_id());
    const auto shown = client.Ask<protos::EndMatchArgs>("matchHistory.getMatchDetails", which);
    // The id "bot-1" means the pilot at index 1. Places are drawn by chance, so the player may sit
    // there; then there is no such bot, and the player alone remains in the team.
    const bool isBot = match.players(1).id() != client.playerId;
    ASSERT_EQ(shown.teams(0).players_size(), isBot ? 2 : 1);
    if (isBot) {
        EXPECT_EQ(shown.teams(0).players(1).display_info().name(), match.players(1).name());
        EXPECT_LT(shown.teams(0).players(1).score(), 100'000);
    }
    // The negative duration becomes 0, and the winner -7 is dropped, which leaves the one that
    // Report had named.
    EXPECT_EQ(shown.duration(), 0);
    EXPECT_EQ(shown.winners_size(), 1);
    EXPECT_LT(shown.ByteSizeLong(), 2000u);
}

TEST_F(MatchTest, MatchesCantBeWonTooEarly) {
    // All three reports claim a victory, but one comes too early for its mode. It is entered as a
    // defeat rather than left out, so that wins and losses still add up to three.
    for (const auto& [mode, seconds] : {std::pair("skirmish", 46), {"skirmish", 300}, {"payload", 60}}) {
        const auto args = Report(FindMatch(mode), 500);
        now += seconds;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    }
    EXPECT_EQ(client.LogIn().wins(), 2);
    EXPECT_EQ(client.LogIn().losses(), 1);
    // There is also a limit on the experience of all matches together.
    metagame->budget.Share(&ServerLimits::experience, client.playerId, 1e9);
    // The call above takes a billion points out of the player's budget. The experience is read
    // after it, so that the difference below belongs to the next match.
    const int64_t before = client.LogIn().player_xp();
    const auto args = Report(FindMatch(), 500);
    now += 60;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    const float factor = metagame->Content().configs.Matchmaking().ConsumedEnergyXPMultiplier();
    // This is an upper bound: the score times the factor for energy, with the fraction cut off.
    EXPECT_LE(client.LogIn().player_xp(), before + int64_t(500 * factor));
}

TEST_F(MatchTest, LargeBonusesCountInFull) {
    MultiplyRewardsBy(12);
    constexpr int Points = 1100;
    int64_t experience = client.LogIn().player_xp();
    for (int battle = 0; battle < 30; ++battle) {
        Fly(Points);
        // exchange stores the new total and returns the old one, so each pass compares one battle
        // with the next without a second login.
        const int64_t before = std::exchange(experience, client.LogIn().player_xp());
        // A battle has to bring at least 12 * 1100 = 13,200 points, and energy may add to this.
        // The 30 battles take 9000 seconds, so the bonus lasts to the end.
        EXPECT_GE(experience - before, 12 * Points) << battle;
    }
}

TEST_F(MatchTest, CargoPlanesGetStrongerWithExperience) {
    // Describes a match for a single pilot with the given experience and returns how much the
    // cargo plane's health is multiplied.
    const auto health = [&](int64_t xp) {
        protos::MatchPlayer pilot;
        pilot.set_xp(xp);
        const protos::MatchInfo match = DescribeMatch(metagame->Content(), "payload", {pilot});
        return match.override_gamemode().override().ship_max_health_multiplier();
    };
    EXPECT_LT(health(0), health(10'000));
    EXPECT_LT(health(10'000), health(120'000));
}

/// Returns how much damage a team's bots can deal, compared with other bots. In free for all, it is less than they can
/// take. Returns 0 if the team has no bots.
float StrengthOfBots(const protos::MatchInfo& match, int team) {
    for (auto& pilot : match.players()) {
        if (pilot.id() != BotPowerCalculationData::MatchBotPlayerId || pilot.team_id() != team) continue;
        // The first bot found speaks for its whole team. One without a setup of its own has its
        // full strength, which is 1.
        return pilot.has_dumb_bot_setup() ? pilot.dumb_bot_setup().damage_percent() : 1;
    }
    return 0;
}

TEST_F(MatchTest, FirstOpponentsDependOnTheNumberOfPlayers) {
    // The teams in a case are assigned to these people in order, so a case can have up to three
    // players.
    const std::vector<Client> people{client, NewPlayer(), NewPlayer()};
    // `attackers` and `defenders` are the expected strengths of the bots in teams 1 and 2, and
    // `cargoPlanes` is the factor on the usual health. With players {1, 1}, bots of team 2 have
    // 0.35. With {1, 1, 1}, team 1 has no room for bots, hence 0. With {1, 2}, people meet people,
    // and no bot is weakened.
    const struct {
        const char* mode;
        std::vector<int> teams;  // of the players
        float attackers, defenders, cargoPlanes;
    } cases[] = {
        {"deathmatch", {1}, 1, 0.5, 0},  {"deathmatch", {1, 1}, 1, 0.35, 0},  {"deathmatch", {1, 1, 1}, 0, 0.2, 0},
        {"deathmatch", {1, 2}, 1, 1, 0}, {"freeForAll", {1}, 0.25, 0.25, 0},  {"freeForAll", {1, 1}, 0.25, 0.25, 0},
        {"payload", {1}, 1, 0.5, 0.5},   {"payload", {2}, 0.5, 1, 1},         {"payload", {1, 1}, 1, 0.35, 0.35},
        {"payload", {1, 2}, 1, 1, 1},    {"payload", {1, 1, 2}, 1, 1, 0.825},
    };
    for (auto& [mode, teams, attackers, defenders, cargoPlanes] : cases) {
        SCOPED_TRACE(mode + testing::PrintToString(teams));
        std::vector<protos::MatchPlayer> pilots;
        for (size_t i = 0; i < teams.size(); ++i) {
            pilots.emplace_back().set_id(people[i].playerId);
            pilots.back().set_team_id(teams[i]);
        }
        protos::MatchInfo match;
        // DescribeMatch may put the players on the other side than the case asks for, so it is
        // repeated until the first one is where the expected values need them.
        do match = DescribeMatch(metagame->Content(), mode, pilots);
        while (PilotOf(match, client.playerId)->team_id() != teams[0]);
        // Has to be read before SuitOpponents, which changes the match in place.
        const float usual = match.override_gamemode().override().ship_max_health_multiplier();
        metagame->Change([&](Request& request) { SuitOpponents(request, match); });
        EXPECT_FLOAT_EQ(StrengthOfBots(match, 1), attackers);
        EXPECT_FLOAT_EQ(StrengthOfBots(match, 2), defenders);
        EXPECT_FLOAT_EQ(match.override_gamemode().override().ship_max_health_multiplier(), usual * cargoPlanes);
    }
}

TEST_F(MatchTest, OpponentsFollowTheResults) {
    const auto opponents = [&](const char* mode = "deathmatch") {
        const protos::MatchInfo match = FindMatch(mode);
        // The other team's number is 3 minus one's own: 1 becomes 2, and 2 becomes 1.
        return StrengthOfBots(match, 3 - PilotOf(match, client.playerId)->team_id());
    };
    const auto fly = [&](bool wins) {
        protos::EndLocalMatchArgs report = Report(FindMatch(), 75);
        // Winners are indexes into the report's teams. The player's team is the first, so 0 is a
        // victory and 1 a defeat.
        report.mutable_result()->set_winners(0, wins ? 0 : 1);
        now += 300;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
    };
    fly(true);
    // A new player meets opponents of 0.5. A victory multiplies this by 1.25, which gives 0.625,
    // and a defeat by 0.8, which leads from 0.625 back to 0.5 and from there to 0.4.
    EXPECT_FLOAT_EQ(opponents(), 0.625);
    EXPECT_FLOAT_EQ(opponents(), 0.625) << "a battle that was left at once changes nothing";
    EXPECT_FLOAT_EQ(opponents("skirmish"), 0.5) << "each kind of battle counts for itself";
    FindMatch();
    // After 45 seconds the battle counts as fought, unlike the one below that is left after 5.
    now += 45;
    metagame->Update();
    EXPECT_FLOAT_EQ(opponents(), 0.5) << "a battle that was given up counts as a defeat";
    EXPECT_EQ(client.LogIn().losses(), 0) << "but only for the opponents";
    // This is about the match that the check above has found. The player leaves it after five
    // seconds, and the day that follows mustn't turn it into a battle that was given up.
    now += 5;
    metagame->Leave(client.playerId);
    now += Day;
    EXPECT_FLOAT_EQ(opponents(), 0.5) << "the game was closed before the battle began";
    fly(false);
    EXPECT_FLOAT_EQ(opponents(), 0.4);
    // Eight more defeats would lead to 0.4 * 0.8^8, about 0.07, but opponents don't get weaker
    // than 0.1.
    for (int i = 0; i < 8; ++i) fly(false);
    EXPECT_FLOAT_EQ(opponents(), 0.1);
    // Fifteen victories would lead from 0.1 to about 2.8, but opponents don't get stronger than
    // 1.5.
    for (int i = 0; i < 15; ++i) fly(true);
    EXPECT_FLOAT_EQ(opponents(), 1.5);
}

TEST_F(MatchTest, OpponentsSuitAllMembersOfAParty) {
    const Client newcomer = NewPlayer();
    metagame->Change([&](Request& request) {
        std::vector<protos::MatchPlayer> pilots(2);
        pilots[0].set_id(client.playerId);
        pilots[1].set_id(newcomer.playerId);
        for (auto& pilot : pilots) pilot.set_team_id(1);
        // In free for all, bots suit the weakest player.
        for (const auto& [mode, strength] : {std::pair("deathmatch", (1.5f + 0.35f) / 2), {"freeForAll", 0.25f}}) {
            protos::MatchInfo match = DescribeMatch(request.content, mode, pilots);
            const int others = 3 - PilotOf(match, client.playerId)->team_id();
            // First the one player wins ten times, then the other. Ten victories are worth a
            // factor of about 9, enough to reach the limit of 1.5 from 0.35 or 0.25. In a
            // deathmatch, the bots get the mean, at first (1.5 + 0.35) / 2 = 0.925. When both
            // players are at 1.5, the mean and the minimum are the same.
            for (const auto& [winner, expected] : {std::pair(client, strength), {newcomer, 1.5f}}) {
                for (int i = 0; i < 10; ++i) RememberResult(match, *request.Find(winner.playerId), true);
                SuitOpponents(request, match);
                EXPECT_FLOAT_EQ(StrengthOfBots(match, others), expected) << mode;
            }
        }
    });
}

TEST_F(MatchTest, CombatTrialsGetHarderWithEachLevel) {
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        protos::MatchPlayer pilot;
        pilot.set_id(client.playerId);
        pilot.set_is_trial(true);
        // The levels multiply the strength by 1, 1.15 and 1.3: from 0.5 they make 0.575 and 0.65
        // for a beginner, and from 1.15 they make 1.3225 and 1.495 after ten victories.
        for (const auto& [level, first, last] :
             {std::tuple(0, 0.5f, 1.15f), {1, 0.575f, 1.3225f}, {2, 0.65f, 1.495f}}) {
            pilot.set_trial_index(level);
            // Forgets the victories of the level before, or the first check of the next one
            // wouldn't see a beginner.
            player.record.clear_opponents();
            for (const float strength : {first, last}) {
                protos::MatchInfo match = DescribeMatch(request.content, "skirmish", {pilot});
                SuitOpponents(request, match);
                EXPECT_FLOAT_EQ(StrengthOfBots(match, 3 - PilotOf(match, client.playerId)->team_id()), strength);
                for (int i = 0; i < 10; ++i) RememberResult(match, player, true);
            }
        }
        // A victory doesn't weaken the opponents of players who have won other battles against stronger ones.
        player.record.mutable_opponents()->begin()->set_value(1.5f);
        // The loop has left the pilot at the last level, where ten victories led to 1.495. The
        // value set above is higher and has to stay exactly as it is.
        RememberResult(DescribeMatch(request.content, "skirmish", {pilot}), player, true);
        EXPECT_EQ(player.record.opponents().begin()->value(), 1.5f);
    });
}

TEST_F(MatchTest, OnlyTheFirstVictoryInACombatTrialBringsItsMainPrize) {
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    search.set_has_trial_index(true);
    const Gamemode& mode = metagame->Content().configs.GamemodesData().GetGamemode("skirmish");
    const Trial& trial = mode.combatTrial->trials.at(0);
    // The loop flies the same trial twice. The first victory brings the main prize and no extra
    // coins, the second one brings the guaranteed coins instead.
    for (const auto& [diamonds, coins] :
         {std::pair(trial.firstWinRewards.at(0).amount, 0), {0, trial.guaranteedRewards.at(0).amount}}) {
        client.Ask<protos::Response>("matchmakingHandler.findMatch", search);
        const auto found = LastPush<protos::MatchLocalPush>(client.playerId, MatchLocalRoute);
        const auto before = client.LogIn();
        now += 300;
        const auto reply = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch",
                                                                     Report(found->match_info(), 100));
        const auto after = client.LogIn();
        EXPECT_EQ(after.player_hard_currency() - before.player_hard_currency(), diamonds);
        // The battle itself is paid as well, so its coins are subtracted before the rest is
        // compared with the trial's.
        const int64_t usualPay = reply.rewards().reward_list(0).amount();
        EXPECT_EQ(after.player_soft_currency() - before.player_soft_currency() - usualPay, coins);
    }
}

TEST_F(MatchTest, SpecialRulesCanChangeWhereJetsStart) {
    // A separate copy of the content, so that the changed rules don't reach the server of the
    // fixture.
    ServerContent content("");
    protos::BotOverrideGamemode rules;
    rules.mutable_override()->set_override_spawn_points_variants_weights(true);
    for (auto& [map, config] : content.configs.EnvironmentData().RemoteConfig().maps) {
        protos::VariantWeights weights;
        // Each map gets a single variant with a weight, so the outcome is certain whichever map is
        // drawn.
        Protocol::Set(*weights.mutable_weights(), std::string("free for all"), 1);
        Protocol::Set(*rules.mutable_override()->mutable_spawn_points_variants_weights(), map, weights);
    }
    Protocol::Set(*content.botGamemodes.mutable_params(0)->mutable_override_gamemodes(), std::string("deathmatch"),
                  rules);
    protos::MatchPlayer pilot;
    pilot.set_aircraft_id("dart");
    EXPECT_EQ(DescribeMatch(content, "deathmatch", {pilot}).spawn_points_variant(), "free for all");
}

TEST_F(MatchTest, PlayersDoNotAlwaysStartAtTheSamePlace) {
    std::set<std::ptrdiff_t> places;
    // Places are drawn by chance, so a single match would prove nothing.
    for (int i = 0; i < 50; ++i) {
        protos::MatchPlayer pilot;
        pilot.set_id("a player");
        const auto match = DescribeMatch(metagame->Content(), "deathmatch", {pilot});
        places.insert(PilotOf(match, "a player") - &match.players(0));
    }
    EXPECT_GT(places.size(), 3u);
}

TEST_F(MatchTest, TheWinnerOfAFreeForAllIsItsBestPlayer) {
    // Without this experience the mode refuses a new player, and FindMatch would return an empty
    // match.
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(100'000); });
    protos::EndLocalMatchArgs args = Report(FindMatch("freeForAll"), 100);
    protos::EndMatchArgs& report = *args.mutable_result();
    auto& other = *report.add_teams()->add_players();
    other.set_player_id("bot-1");
    // The bot has more points, 900 against 100, but fewer kills, 7 against the 8 that Report sets,
    // and its team is second in the sorted result. Points alone therefore don't make the best
    // player here.
    other.set_kills(7);
    other.set_score(900);
    report.add_team_result_sorted(0);
    report.add_team_result_sorted(1);
    now += 300;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    protos::GetMatchHistoryArgs who;
    who.set_player_id(client.playerId);
    EXPECT_TRUE(client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who).entries(0).is_mvp());
}

TEST_F(MatchTest, EvadedMissilesCountEvenIfThereAreMoreThanPossibleKills) {
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(100'000); });
    protos::EndLocalMatchArgs args = Report(FindMatch("freeForAll"), 100);
    auto& result = *args.mutable_result()->mutable_teams(0)->mutable_players(0);
    result.set_evades_with_countermeasure(12);
    now += 100;
    // 13 is more than a free for all has opponents to shoot down, but it is plausible and stays. A
    // million is cut to 50.
    for (const auto& [told, counted] : {std::pair(13, 13), std::pair(1'000'000, 50)}) {
        result.set_total_evades(told);
        // Checks the report without settling the match, so that the second value can be tried on
        // the same match.
        metagame->Change([&](Request& request) {
            const auto report = CheckReport(request.content, request.Find(client.playerId)->record, args.result());
            EXPECT_EQ(report.value().teams(0).players(0).total_evades(), counted);
            EXPECT_EQ(report.value().teams(0).players(0).evades_with_countermeasure(), 12);
        });
    }
}

TEST_F(MatchTest, OnlyAWinnerIsTheBestPlayerOfATeamMatch) {
    protos::EndLocalMatchArgs args = Report(FindMatch("payload"), 100);
    protos::EndMatchArgs& report = *args.mutable_result();
    auto& other = *report.add_teams()->add_players();
    other.set_player_id("bot-1");
    other.set_score(900);
    // Reads `report` by reference, so the member added further below counts in the last call.
    const auto describe = [&](const std::string& playerId) {
        return PlayedMatches::Describe("match", report, playerId).entry();
    };
    EXPECT_TRUE(describe(client.playerId).is_mvp());
    // The bot has more points than the player but belongs to the losing team. It can still be the
    // best of its own team, which the next line asks for.
    EXPECT_FALSE(describe("bot-1").is_mvp());
    EXPECT_TRUE(describe("bot-1").is_tmvp());
    auto& friendly = *report.mutable_teams(0)->add_players();
    friendly.set_player_id("friend");
    friendly.set_score(100);
    EXPECT_FALSE(describe("friend").is_tmvp()) << "only the first of several players with the same score";
}

TEST_F(MatchTest, UnlimitedEnergyBringsTheSameRewards) {
    const auto paid = Fly(500).rewards().reward_list(0).amount();
    metagame->Change([&](Request& request) {
        // The hour outlasts the 300 seconds of the next battle, so energy is still unlimited when
        // it is reported.
        request.Find(client.playerId)->player.mutable_player_energy()->set_unlimited_energy_until_unix(now + 3600);
    });
    EXPECT_EQ(Fly(500).rewards().reward_list(0).amount(), paid);
}

}  // namespace
}  // namespace Stratolance::Local
