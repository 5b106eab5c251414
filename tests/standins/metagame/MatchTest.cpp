#include <functional>
#include <set>

#include "data/events/EventsData.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/account_match/consume_energy.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/match_ended.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/account_match/match_history.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/quest.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/create_party.pb.h"
#include "protocol/social/join_party.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/set_ready_data.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "protocol/social/update_party.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

constexpr const char* MatchFoundRoute = "client.matchmakingHandler.matchFound";

struct MatchTest : MetagameTest {
    Client client = NewPlayer();

    /// Lets the players look for a match together: as a party, if there are several.
    void LookTogether(std::vector<Client>& players) {
        if (players.size() == 1) {
            protos::FindMatchArgs search;
            search.set_game_mode("payload");
            players[0].Ask<protos::Response>("matchmakingHandler.findMatch", search);
            return;
        }
        protos::CreatePartyArgs create;
        create.set_game_mode("payload");
        protos::JoinPartyArgs join;
        join.set_party_id(players[0].Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
        for (size_t i = 1; i < players.size(); ++i)
            players[i].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
        protos::SetReadyDataArgs ready;
        ready.mutable_ready_data();
        for (Client& one : players) one.Ask<protos::Response>("partyHandler.setReadyData", ready);
    }

    protos::MatchInfo FindMatch(const std::string& mode = "deathmatch") {
        protos::FindMatchArgs args;
        args.set_game_mode(mode);
        args.add_missiles("missile_fast_1");
        args.add_countermeasures("flare_1");
        client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
        auto push = LastPush<protos::MatchLocalPush>(client.playerId, "client.matchmakingHandler.matchLocal");
        return push ? push->match_info() : protos::MatchInfo();
    }
    /// Plays a match of five minutes and reports it.
    protos::EndLocalMatchResponse Fly(int score) {
        const protos::EndLocalMatchArgs report = Report(FindMatch(), score);
        now += 300;
        return client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
    }
    /// Makes a report in which the player's team has won and the player is its best member.
    protos::EndLocalMatchArgs Report(const protos::MatchInfo& match, int score) {
        protos::EndLocalMatchArgs args;
        protos::EndMatchArgs& report = *args.mutable_result();
        report.set_game_mode(match.gamemode_key());
        report.set_map(match.environment_key());
        report.add_winners(0);
        auto& result = *report.add_teams()->add_players();
        result.set_player_id(client.playerId);
        result.set_score(score);
        result.set_kills(8);
        Protocol::Set(*result.mutable_consumables_used(), std::string("missile_fast_1"), 5);
        return args;
    }
};

TEST_F(MatchTest, EveryModeHasTwoFullTeams) {
    for (const char* mode : {"payload", "skirmish", "deathmatch"}) {
        const protos::MatchInfo match = FindMatch(mode);
        ASSERT_EQ(match.players_size(), 6) << mode;
        int teams[3] = {}, people = 0;
        for (auto& pilot : match.players()) {
            ++teams[pilot.team_id()];
            EXPECT_FALSE(pilot.name().empty());
            EXPECT_EQ(pilot.upgrades_size(), 5);
            people += pilot.id() == client.playerId;
        }
        EXPECT_EQ(teams[1], 3);
        EXPECT_EQ(teams[2], 3);
        EXPECT_EQ(people, 1);
        EXPECT_FALSE(match.spawn_points_variant().empty());
    }
    // This mode needs a higher rank.
    client.Ask("matchmakingHandler.cancelMatchmaking");
    pushes.clear();
    EXPECT_EQ(FindMatch("freeForAll").players_size(), 0);
    EXPECT_EQ(LastPush<protos::MatchErrorPush>(client.playerId, "client.matchmakingHandler.matchError")->reason(),
              Codes::NotEnoughRank);
}

TEST_F(MatchTest, AMatchIsRewardedOnce) {
    const protos::MatchInfo match = FindMatch();
    const auto before = client.LogIn();
    const auto args = Report(match, 650);
    now += 300;
    const auto reply = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    ASSERT_GE(reply.rewards().reward_list_size(), 1);
    EXPECT_EQ(reply.rewards().reward_list(0).category(), "soft");
    const auto after = client.LogIn();
    EXPECT_EQ(after.player_xp(), 2 * 650) << "with energy";
    EXPECT_EQ(after.player_soft_currency(),
              before.player_soft_currency() + reply.rewards().reward_list(0).amount() + 250)
        << "with what the next rank brings";
    EXPECT_EQ(after.player_hard_currency(), before.player_hard_currency() + 5) << "for the next rank";
    EXPECT_EQ(after.player_energy().charges(), 10) << "a new rank fills up the energy";
    EXPECT_EQ(after.wins(), 1);
    EXPECT_EQ(after.consumables(0).amount(), before.consumables(0).amount() - 5);

    // The match is over, so a second report brings nothing, even with another key.
    const auto again = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    EXPECT_TRUE(again.has_rewards());
    EXPECT_EQ(again.rewards().reward_list_size(), 0);
    EXPECT_EQ(client.LogIn().player_xp(), 2 * 650);

    protos::GetMatchHistoryArgs who;
    who.set_player_id(client.playerId);
    const auto history = client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
    ASSERT_EQ(history.entries_size(), 1);
    EXPECT_TRUE(history.entries(0).won());
    protos::GetMatchDetailsArgs which;
    which.set_match_id(history.entries(0).match_id());
    EXPECT_EQ(client.Ask<protos::EndMatchArgs>("matchHistory.getMatchDetails", which).teams_size(), 1);
}

TEST_F(MatchTest, HistoriesOfNeighboursAreConsistent) {
    std::vector<std::string> neighbours;
    metagame->Change([&](Request& request) { neighbours = Neighbours::Choose(request, "", 10); });
    for (const std::string& id : neighbours) {
        protos::GetMatchHistoryArgs who;
        who.set_player_id(id);
        const auto history = client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
        ASSERT_EQ(history.entries_size(), 5);
        for (auto& entry : history.entries()) {
            protos::GetMatchDetailsArgs which;
            which.set_match_id(entry.match_id());
            const auto match = client.Ask<protos::EndMatchArgs>("matchHistory.getMatchDetails", which);
            ASSERT_EQ(match.winners_size(), 1);
            const auto &winner = match.teams(match.winners(0)), &loser = match.teams(1 - match.winners(0));
            EXPECT_EQ(entry.won(), match.winners(0) == entry.team());
            EXPECT_EQ(winner.players_size() + loser.players_size(), 6);
            const bool isPayload = match.game_mode() == "payload";
            if (!isPayload) EXPECT_GT(winner.final_match_score(), loser.final_match_score());
            if (isPayload) EXPECT_EQ(match.teams(0).final_match_score() == 3, match.winners(0) == 0);
            std::set<std::string> names;
            int kills = 0, deaths = 0;
            for (auto& pilot : winner.players()) names.emplace(pilot.display_info().name()), kills += pilot.kills();
            for (auto& pilot : loser.players()) names.emplace(pilot.display_info().name()), deaths += pilot.deaths();
            EXPECT_EQ(names.size(), 6u);
            EXPECT_EQ(kills, deaths);
        }
    }
}

/// The items are gone even if the match was too short to count.
TEST_F(MatchTest, LeavingAMatchCostsTheUsedItems) {
    const auto before = client.LogIn();
    const auto missiles = [&] {
        const auto items = client.LogIn().consumables();
        const auto missile = std::ranges::find(items, "missile_fast_1", &protos::Consumable::item_id);
        return missile == items.end() ? 0 : missile->amount();
    };
    const int had = missiles();
    protos::EndLocalMatchArgs args = Report(FindMatch(), 650);
    args.set_left(true);
    for (int i = 0; i < 2; ++i) {
        now += 10;
        const auto reply = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
        EXPECT_TRUE(reply.rewards().reward_list().empty());
    }
    EXPECT_EQ(missiles(), had - 5);
    EXPECT_EQ(client.LogIn().player_xp(), before.player_xp());
    EXPECT_EQ(client.LogIn().losses(), before.losses());
}

TEST_F(MatchTest, FirstMatchesAreEasierAndAlwaysBringALootbox) {
    float before = 0;
    for (int battle = 0; battle < 12; ++battle) {
        const protos::MatchInfo match = FindMatch();
        const int team = PilotOf(match, client.playerId)->team_id();
        for (auto& pilot : match.players()) {
            if (pilot.team_id() == team) continue;
            const float strength = pilot.has_dumb_bot_setup() ? pilot.dumb_bot_setup().damage_percent() : 1;
            EXPECT_GE(strength, before) << battle;
            before = strength;
        }
        protos::EndLocalMatchArgs report = Report(match, 75);
        report.mutable_result()->set_winners(0, 1);
        now += 300;
        const auto reply = client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
        const auto isBox = [](const protos::SimpleReward& reward) { return reward.type() == "lootbox"; };
        // There is room for three more lootboxes.
        EXPECT_EQ(std::ranges::any_of(reply.rewards().reward_list(), isBox), battle < 3) << battle;
    }
    EXPECT_EQ(before, 1);
}

TEST_F(MatchTest, QuestsCountMatchesAndPayOnce) {
    auto quests = client.Ask<protos::GetQuestsResponse>("questsHandler.getQuests");
    ASSERT_EQ(quests.active_quests_size(), 3);
    // Enough matches to complete any quest
    for (int i = 0; i < 40; ++i) {
        const protos::MatchInfo match = FindMatch();
        now += 100;
        auto args = Report(match, 100);
        auto& result = *args.mutable_result()->mutable_teams(0)->mutable_players(0);
        result.set_assists(4);
        result.set_targets(4);
        result.set_evades_with_countermeasure(4);
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    }
    EXPECT_TRUE(
        LastPush<protos::PlayerQuestsProgressPushResponse>(client.playerId, "client.questsHandler.questsProgress"));
    protos::ClaimQuestArgs claim;
    for (auto& quest : quests.active_quests()) {
        claim.set_quest_id(quest.quest_id());
        const int64_t before = client.LogIn().player_soft_currency();
        client.Ask<protos::ClaimQuestResponse>("questsHandler.claimQuest", claim);
        EXPECT_EQ(client.LogIn().player_soft_currency(), before + quest.quest_rewards().rewards().soft());
        EXPECT_EQ(client.ErrorOf("questsHandler.claimQuest", claim), Codes::BadRequest);
    }
    const auto chest = client.Ask<protos::ClaimQuestChestResponse>("questsHandler.claimQuestChest");
    EXPECT_EQ(chest.player_quest_chest().quest_points(), 70 - 50);
    EXPECT_EQ(chest.player_quest_chest().cycle_count(), 1);
}

TEST_F(MatchTest, VictoriesCountForTheArmsRace) {
    const auto fetch = [&] {
        return client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents").outer_events(0);
    };
    now += 3 * 86400;  // skips to a Monday
    std::string race(fetch().outer_event_unique_id());
    int claimed = 0;
    for (int day = 0; day < 7; ++day, now += 86400) {
        for (int i = 0; i < 4; ++i) {
            Fly(100);
        }
        const protos::OuterEventInfo events = fetch();
        const protos::InnerEventInfo& today = *std::ranges::find_if(events.inner_event_infos(), [&](auto& event) {
            return event.inner_event_start_date() <= now && now < event.inner_event_end_date();
        });
        protos::ClaimArmsRaceMilestoneArgs claim;
        claim.set_outer_event_unique_id(race);
        claim.set_inner_event_unique_id(today.inner_event_unique_id());
        for (auto& milestone : today.milestones_claim_status()) {
            claim.set_milestone_score(milestone.key());
            const int64_t before = client.LogIn().player_soft_currency();
            const auto prize =
                client.Ask<protos::ClaimArmsRaceMilestoneResponse>("armsRaceHandler.claimMilestone", claim);
            int64_t won = prize.rewards().soft();
            for (auto& box : prize.lootbox_reward()) won += box.rewards().soft();
            EXPECT_EQ(client.LogIn().player_soft_currency(), before + won);
            EXPECT_EQ(client.ErrorOf("armsRaceHandler.claimMilestone", claim), Codes::BadRequest);
            ++claimed;
        }
    }
    EXPECT_GT(claimed, 0);
    EXPECT_NE(fetch().outer_event_unique_id(), race);
}

TEST_F(MatchTest, ClanWarsFollowTheCalendar) {
    EXPECT_EQ(client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(), "none") << "the player has no clan";
    for (int i = 0; i < 5; ++i) Fly(900);
    protos::CreateClanArgs clan;
    clan.set_name("Aces");
    clan.set_tag("ACE");
    clan.set_auto_join(true);
    const auto founded = client.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan);
    ASSERT_EQ(founded.error_code(), "");
    EXPECT_GE(founded.clan().members_size(), 3) << "neighbours have heard of it";
    auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    if (war.status() == "none") {
        EXPECT_GT(war.start_date(), now);
        now = war.start_date() + 60;
    }
    constexpr int Battles = 40;
    for (int i = 0; i < Battles; ++i) Fly(900);
    war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "ongoing");
    EXPECT_EQ(war.contributions(0).id(), client.playerId);
    EXPECT_EQ(war.contributions(0).score(), Battles * 900);
    EXPECT_GE(war.score(), Battles * 900);
    protos::ClaimRewardsClanWarsArgs claim;
    claim.set_clan_war_id(std::string(war.war_id()));
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);

    now = war.end_date();
    war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "victory");
    EXPECT_EQ(war.reward_count(), 3);
    EXPECT_GT(client.LogIn().clan().score(), 0);
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 3);
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);
}

TEST_F(MatchTest, BonusesAtTheStartOfAMatchCount) {
    const auto pay = [&] {
        protos::EndLocalMatchArgs report = Report(FindMatch(), 500);
        report.mutable_result()->set_duration(280);
        now += 300;
        return client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report)
            .rewards()
            .reward_list(0)
            .amount();
    };
    const auto doubleFor = [&](int64_t seconds) {
        metagame->Change([&](Request& request) {
            auto& multiplier = *request.Find(client.playerId)->player.mutable_rewards_multiplier();
            multiplier.set_multiplier(2);
            multiplier.set_active_until_unix(now + seconds);
        });
    };
    const int64_t usual = pay();
    doubleFor(60);
    EXPECT_EQ(pay(), 2 * usual) << "it ran out during the battle";
    EXPECT_EQ(pay(), usual);

    const auto rush = *metagame->Content().configs.Events().BattleRushConfig()->liveOpsInfo;
    while (!rush.IsActive(Engine::DateTime::FromUnixSeconds(now))) now += 600;
    now = rush.GetEndDate(Engine::DateTime::FromUnixSeconds(now)).ToUnixSeconds() - 60;
    EXPECT_GT(pay(), usual);
    EXPECT_EQ(pay(), usual);
}

TEST_F(MatchTest, UnclaimedCupRewardsAreSentToTheInbox) {
    const auto letters = [&] {
        auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        EraseIf(*inbox.mutable_inboxes(), [](auto& letter) { return letter.title() != "stratoCup"; });
        return inbox.inboxes();
    };
    const auto cup = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
    };
    const auto fightForTheNext = [&] {
        while (Fly(900), cup().score() == 0) now += 6 * 3600;
    };
    metagame->Change([&](Request& request) { request.Find(client.playerId)->player.set_tier(3); });
    fightForTheNext();
    EXPECT_TRUE(letters().empty());
    now += 8 * Day;
    ASSERT_EQ(letters().size(), 1);
    const protos::Rewards prizes = letters()[0].rewards();
    EXPECT_GE(prizes.soft(), 500);
    EXPECT_GE(Protocol::ValueOf(prizes.consumables(), "flare_3"), 5);
    EXPECT_EQ(Protocol::ValueOf(prizes.consumables(), "flare"), 0);

    fightForTheNext();
    EXPECT_EQ(letters().size(), 1);
    while (!client.Ask<protos::ClaimRewardsResponse>("stratoCupHandler.claimRewards").error_code().empty()) now += 3600;
    now += 8 * Day;
    EXPECT_EQ(letters().size(), 1) << "the player has claimed them";
}

TEST_F(MatchTest, TheNewEconomyOpensTheCupToNewPlayers) {
    for (const char* profile : {"", "new-economy"}) {
        metagame.emplace(database, profile);
        client.playerId.clear();
        client.CreateAccount();
        bool isThere = false;
        for (int day = 0; day < 14; ++day, now += Day) {
            const auto cup = client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
            isThere = isThere || !cup.strato_cup_unique_id().empty();
        }
        EXPECT_EQ(isThere, *profile != 0) << profile;
    }
}

TEST_F(MatchTest, TheBestPlayersOfALeagueArePromoted) {
    for (int i = 0; i < 10; ++i) Fly(900);
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
    EXPECT_EQ(board.player().position(), 1);
    EXPECT_EQ(board.leaders_size(), 30);
    EXPECT_FALSE(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").has_result());
    now += 7 * 24 * 3600;
    const auto info = client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo");
    EXPECT_EQ(info.result().current_league_index(), 1);
    EXPECT_EQ(info.result().rewards().soft(), 500);
    EXPECT_FALSE(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").has_result());
}

TEST_F(MatchTest, TheFirstBattlesOfAWeekCountInTheNewLeague) {
    for (int i = 0; i < 10; ++i) Fly(900);
    now += 7 * 24 * 3600;
    Fly(700);
    EXPECT_EQ(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").result().current_league_index(),
              1);
    EXPECT_EQ(client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard").player().score(), 700);
}

TEST_F(MatchTest, StayingInALeagueIsReportedToo) {
    now += 7 * 24 * 3600;
    const auto info = client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo");
    ASSERT_TRUE(info.has_result());
    EXPECT_EQ(info.result().current_league_index(), info.result().previous_league_index());
}

/// A match brings no more than is possible in it, whatever the game reports.
TEST_F(MatchTest, ReportsAreCheckedAgainstTheMatch) {
    const auto before = client.LogIn();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (int i = 0; i < 100; ++i) search.add_missiles("missile_fast_1");
    search.add_missiles("a_default_thing");
    client.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto match =
        LastPush<protos::MatchLocalPush>(client.playerId, "client.matchmakingHandler.matchLocal")->match_info();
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
    Protocol::Set(*result.mutable_consumables_used(), std::string("missile_fast_1"), -1000);
    Protocol::Set(*result.mutable_consumables_used(), std::string("ace_pass_1d"), -100);
    now += 1;
    EXPECT_EQ(client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report)
                  .rewards()
                  .reward_list_size(),
              0)
        << "it has just begun";
    now += 240;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", report);
    const auto after = client.LogIn();
    EXPECT_GT(after.player_xp(), 0);
    EXPECT_LT(after.player_xp(), 20'000);
    EXPECT_TRUE(after.combat_trial_save().empty());
    ASSERT_EQ(after.consumables_size(), before.consumables_size());
    for (int i = 0; i < after.consumables_size(); ++i) {
        EXPECT_EQ(after.consumables(i).amount(), before.consumables(i).amount());
    }
}

TEST_F(MatchTest, TheMatchHistoryIgnoresInventedData) {
    const protos::MatchInfo match = FindMatch();
    protos::EndLocalMatchArgs args = Report(match, 500);
    protos::EndMatchArgs& report = *args.mutable_result();
    report.set_map("no such map");
    report.set_duration(INT32_MIN);
    report.add_winners(-7);
    for (const char* id : {"bot-1", "bot-1", "a stranger"}) {
        protos::PlayerEndMatchResult& other = *report.mutable_teams(0)->add_players();
        other.set_player_id(id);
        other.set_score(INT32_MAX);
        other.set_deaths(INT32_MIN);
        other.mutable_display_info()->set_name(std::string(300, 'W'));
        for (int i = 0; i < 100; ++i) other.add_kill_log()->set_target(std::string(100, 'x'));
    }
    now += 300;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    protos::GetMatchHistoryArgs who;
    who.set_player_id(client.playerId);
    const auto history = client.Ask<protos::MatchHistory>("matchHistory.getMatchHistory", who);
    ASSERT_EQ(history.entries_size(), 1);
    EXPECT_EQ(history.entries(0).map(), match.environment_key());
    EXPECT_EQ(history.entries(0).player_result().load_out().aircraft(), PilotOf(match, client.playerId)->aircraft_id());
    protos::GetMatchDetailsArgs which;
    which.set_match_id(history.entries(0).match_id());
    const auto shown = client.Ask<protos::EndMatchArgs>("matchHistory.getMatchDetails", which);
    const bool isBot = match.players(1).id() != client.playerId;
    ASSERT_EQ(shown.teams(0).players_size(), isBot ? 2 : 1);
    if (isBot) {
        EXPECT_EQ(shown.teams(0).players(1).display_info().name(), match.players(1).name());
        EXPECT_LT(shown.teams(0).players(1).score(), 100'000);
    }
    EXPECT_EQ(shown.duration(), 0);
    EXPECT_EQ(shown.winners_size(), 1);
    EXPECT_LT(shown.ByteSizeLong(), 2000u);
}

TEST_F(MatchTest, MatchesCantBeWonTooEarly) {
    for (const int seconds : {46, 300}) {
        const auto args = Report(FindMatch(), 500);
        now += seconds;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    }
    EXPECT_EQ(client.LogIn().wins(), 1);
    EXPECT_EQ(client.LogIn().losses(), 1);
    // There is also a limit on the experience of all matches together.
    metagame->budget.Share(&ServerLimits::experience, client.playerId, 1e9);
    const int64_t before = client.LogIn().player_xp();
    const auto args = Report(FindMatch(), 500);
    now += 60;
    client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
    EXPECT_LE(client.LogIn().player_xp(), before + 1000);
}

TEST_F(MatchTest, NewPlayersHaveShorterMatchesAgainstBots) {
    EXPECT_EQ(FindMatch().override_gamemode().override().max_score(), 10);
    Fly(1500);
    EXPECT_FALSE(FindMatch().has_override_gamemode());
}

TEST_F(MatchTest, TheCupCountsFirstKillsAndGunKills) {
    Fly(1500);  // reaches the rank for the cup
    const auto score = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance").score();
    };
    const auto points = [&](int firstKillOfAnother, int killsLogged = 3) {
        const int64_t before = score();
        const protos::MatchInfo match = FindMatch();
        protos::EndLocalMatchArgs args = Report(match, 500);
        auto& result = *args.mutable_result()->mutable_teams(0)->mutable_players(0);
        result.set_deaths(1);
        result.clear_consumables_used();
        for (int i = 0; i < killsLogged; ++i) {
            protos::KillLog& kill = *result.add_kill_log();
            kill.set_time(30'000 + i);
            kill.set_damage_source_type(i == 0 ? "Missile" : "MachineGun");
        }
        auto& other = *args.mutable_result()->add_teams()->add_players();
        other.set_player_id(match.players(0).id() == client.playerId ? "bot-1" : "bot-0");
        other.set_kills(1);
        other.add_kill_log()->set_time(firstKillOfAnother);
        now += 300;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
        return score() - before;
    };
    int64_t late = 0;
    for (int day = 0; day < 14 && late == 0; ++day, now += 86400) late = points(20'000);
    EXPECT_EQ(late, 50 + 8 * 15 + 2 * 5);
    now -= 86400;
    EXPECT_EQ(points(40'000), late + 20);
    EXPECT_EQ(points(20'000, 10'000), late + 5 * 5) << "no more than the eight kills";
}

TEST_F(MatchTest, UnlimitedEnergyBringsTheSameRewards) {
    const auto paid = Fly(500).rewards().reward_list(0).amount();
    protos::AuthenticateResponse rich;
    metagame->Change([&](Request& request) {
        request.Find(client.playerId)->player.mutable_player_energy()->set_unlimited_energy_until_unix(now + 3600);
    });
    EXPECT_EQ(Fly(500).rewards().reward_list(0).amount(), paid);
}

TEST_F(MatchTest, TwoPlayersMeetInOneMatch) {
    std::string matchId;
    Lobby::Invitations invitations;
    metagame->lobby.openRoom = [&](const std::string& id, const Lobby::Invitations& invited) {
        matchId = id;
        invitations = invited;
        return 4711;
    };
    Client other = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    EXPECT_TRUE(LastPush<protos::MatchAwaitPush>(client.playerId, "client.matchmakingHandler.matchAwait"));
    other.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    const auto found = LastPush<protos::MatchFoundPush>(client.playerId, "client.matchmakingHandler.matchFound");
    const auto same = LastPush<protos::MatchFoundPush>(other.playerId, "client.matchmakingHandler.matchFound");
    ASSERT_TRUE(found && same);
    for (const std::string& id : {client.playerId, other.playerId}) {
        EXPECT_EQ(
            std::ranges::count_if(
                pushes,
                [&](auto& push) { return push.player == id && push.route == "client.matchmakingHandler.matchAwait"; }),
            1);
    }
    // The match server tells the players apart by their invitations.
    EXPECT_EQ(found->match_id(), invitations.at(client.playerId));
    EXPECT_EQ(same->match_id(), invitations.at(other.playerId));
    EXPECT_NE(found->match_id(), same->match_id());
    EXPECT_EQ(found->port(), 4711);

    // Requests from the match server
    const auto info = Protocol::Decode<protos::GetMatchInfoResponse>(metagame->AnswerRoom(matchId, "getMatchInfo", {}));
    ASSERT_TRUE(info);
    EXPECT_EQ(info->match_info().players_size(), 6);
    const int energy = int(client.LogIn().player_energy().charges());
    protos::ConsumeEnergyArgs spent;
    *spent.add_player_ids() = client.playerId;
    metagame->AnswerRoom(matchId, "consumeEnergy", Protocol::Encode(spent));
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy - 1);
    protos::EndMatchArgs report = Report(found->match_info(), 300).result();
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    const auto end =
        Protocol::Decode<protos::EndMatchResponse>(metagame->AnswerRoom(matchId, "endMatch", Protocol::Encode(report)));
    ASSERT_EQ(end->results_size(), 1);
    EXPECT_GT(end->results(0).value().match_soft_currency_earnings().final_earned_soft_currency(), 0);
    EXPECT_EQ(client.LogIn().player_xp(), 300);
}

TEST_F(MatchTest, ARoomClosesOnceAllItsPlayersLookForAnotherMatch) {
    std::vector<std::string> opened, closed;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return opened.push_back(id), 4711; };
    metagame->lobby.closeRoom = [&](const std::string& id) { closed.push_back(id); };
    std::string left;
    metagame->lobby.leaveRoom = [&](const std::string& id, const std::string& player) { left = id + " " + player; };
    Client other = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", args);
    client.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(closed.empty());
    EXPECT_EQ(left, opened[0] + " " + client.playerId) << "the player may still be in the room";
    other.Ask<protos::Response>("matchmakingHandler.findMatch", args);
    EXPECT_EQ(closed, std::vector(1, opened[0]));
}

TEST_F(MatchTest, PlayersWhoMissMatchesAreNoLongerMatched) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client eve = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    const auto meet = [&] {
        room.clear();
        for (Client* one : {&eve, &client}) one->Ask<protos::Response>("matchmakingHandler.findMatch", args);
        if (!room.empty()) metagame->AnswerRoom(room, "begin", client.playerId);
        return !room.empty();
    };
    EXPECT_TRUE(meet());
    EXPECT_TRUE(meet());
    EXPECT_FALSE(meet()) << "Eve has missed two matches";
    EXPECT_TRUE(LastPush<protos::MatchLocalPush>(eve.playerId, "client.matchmakingHandler.matchLocal"));
    now += 3600;
    EXPECT_TRUE(meet());
}

TEST_F(MatchTest, MissedMatchesCountForTheWholeAddress) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client friendly = NewPlayer();
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    client.address = friendly.address = "10.0.0.1";
    const auto meet = [&](const char* address) {
        Client third = NewPlayer();
        third.address = address;
        third.LogIn();
        for (Client* one : {&third, &client, &friendly}) {
            one->Ask<protos::Response>("matchmakingHandler.findMatch", args);
        }
        now += 8;
        metagame->Update();
        const bool isExpected = metagame->lobby.matches.at(room).invitations.contains(third.playerId);
        metagame->AnswerRoom(room, "begin", client.playerId + " " + friendly.playerId);
        metagame->Leave(third.playerId);
        return isExpected;
    };
    int missed = 0;
    for (int i = 0; i < 10; ++i) missed += meet("10.0.0.1");
    EXPECT_EQ(missed, 4) << "friends at the same address are still matched";
    EXPECT_TRUE(meet("10.0.0.2"));
}

TEST_F(MatchTest, AccountsOfOneAddressCantVouchForEachOther) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    const auto meet = [&](std::vector<Client*> players, const std::string& whoCome) {
        for (Client* one : players) one->Ask<protos::Response>("matchmakingHandler.findMatch", args);
        now += 8;
        metagame->Update();
        const bool isExpected = metagame->lobby.matches.at(room).invitations.contains(players.back()->playerId);
        metagame->AnswerRoom(room, "begin", whoCome);
        return isExpected;
    };
    Client ben = NewPlayer();
    std::vector<Client> crowd;
    for (int i = 0; i < 12; ++i) {
        crowd.push_back(NewPlayer());
        crowd.back().address = "10.0.0.9";
        crowd.back().LogIn();
    }
    for (size_t i = 0; i < crowd.size(); i += 2) {
        meet({&crowd[i], &crowd[i + 1]}, crowd[i].playerId + " " + crowd[i + 1].playerId);
    }
    int missed = 0;
    for (Client& eve : crowd) missed += meet({&client, &ben, &eve}, client.playerId + " " + ben.playerId);
    EXPECT_EQ(missed, 4);
}

TEST_F(MatchTest, PlayersWhoMissMatchesDoNotSeparateTheirNeighbours) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    protos::FindMatchArgs args;
    args.set_game_mode("skirmish");
    NewPlayer();  // somebody is online, but doesn't play
    const auto newNeighbour = [&] {
        Client one = NewPlayer();
        one.address = "10.0.0.1";
        one.LogIn();
        return one;
    };
    /// Returns whether the two players are in the same match.
    const auto meet = [&](Client& one, Client& other, bool bothCome = true) {
        room.clear();
        for (Client* player : {&one, &other}) player->Ask<protos::Response>("matchmakingHandler.findMatch", args);
        now += 8;
        metagame->Update();
        if (room.empty()) return false;
        metagame->AnswerRoom(room, "begin", one.playerId + (bothCome ? " " + other.playerId : ""));
        return true;
    };
    Client ann = newNeighbour(), ben = newNeighbour(), dora = newNeighbour();
    EXPECT_TRUE(meet(ann, client));
    EXPECT_TRUE(meet(ben, dora));
    for (int i = 0; i < 5; ++i) {
        Client eve = newNeighbour(), mallory = newNeighbour();
        EXPECT_TRUE(meet(eve, mallory, false));
    }
    EXPECT_TRUE(meet(ann, client)) << "Ann has played with somebody from elsewhere before";
    EXPECT_TRUE(meet(ben, dora));
    Client eve = newNeighbour();
    EXPECT_FALSE(meet(client, eve));
}

TEST_F(MatchTest, ASearchWithoutOpponentsEndsWithBots) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    NewPlayer();
    EXPECT_EQ(FindMatch().players_size(), 0);
    now += 8;
    metagame->Update();
    EXPECT_TRUE(LastPush<protos::MatchLocalPush>(client.playerId, "client.matchmakingHandler.matchLocal"));
}

TEST_F(MatchTest, CancellingASearchRefundsNoEarlierMatch) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    FindMatch();  // abandoned by the next search
    const auto energy = client.LogIn().player_energy().charges();
    NewPlayer();
    FindMatch();
    client.Ask("matchmakingHandler.cancelMatchmaking");
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy);
}

TEST_F(MatchTest, APartyFliesOnceAllAreReady) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    Client friendly = NewPlayer();
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    protos::JoinPartyArgs join;
    join.set_party_id(client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
    EXPECT_EQ(friendly.Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join).party().members_size(), 2);
    EXPECT_EQ(
        LastPush<protos::UpdatePartyPush>(client.playerId, "client.partyHandler.updateParty")->party().members_size(),
        2);

    protos::SetReadyDataArgs ready;
    ready.mutable_ready_data();
    client.Ask<protos::Response>("partyHandler.setReadyData", ready);
    EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, "client.matchmakingHandler.matchFound"));
    friendly.Ask<protos::Response>("partyHandler.setReadyData", ready);
    const auto found = LastPush<protos::MatchFoundPush>(client.playerId, "client.matchmakingHandler.matchFound");
    ASSERT_TRUE(found);
    EXPECT_EQ(found->match_info().players(0).team_id(), found->match_info().players(1).team_id());
}

TEST_F(MatchTest, FriendsWhoLookAtTheSameTimeMeet) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    NewPlayer();  // without another player online, the search would end at once
    for (const std::vector<int>& parties : std::vector<std::vector<int>>{{1, 1, 1, 1}, {2, 2}, {1, 3}, {1, 1, 2, 2}}) {
        std::vector<std::vector<Client>> groups;
        for (int size : parties) {
            auto& group = groups.emplace_back();
            for (int i = 0; i < size; ++i) group.push_back(NewPlayer());
            LookTogether(group);
        }
        now += 8;
        metagame->Update();
        std::set<std::string> matches;
        int teams[3] = {};
        for (auto& group : groups) {
            std::set<int> teamsOfGroup;
            for (Client& one : group) {
                const auto found = LastPush<protos::MatchFoundPush>(one.playerId, MatchFoundRoute);
                ASSERT_TRUE(found);
                matches.insert(std::string(found->match_id().substr(0, found->match_id().find('/'))));
                const int team = PilotOf(found->match_info(), one.playerId)->team_id();
                teamsOfGroup.insert(team);
                ++teams[team];
            }
            EXPECT_EQ(teamsOfGroup.size(), 1u);
        }
        EXPECT_EQ(matches.size(), 1u);
        EXPECT_LE(std::abs(teams[1] - teams[2]), parties.size() == 2 && parties[1] == 3 ? 2 : 0);
        for (auto& group : groups) {
            for (Client& one : group) metagame->Leave(one.playerId);
        }
    }
}

TEST_F(MatchTest, APartyStopsSearchingIfAMemberIsNotReady) {
    metagame->lobby.openRoom = [](auto&, auto&) { return 4711; };
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    protos::FindMatchArgs alone;
    alone.set_game_mode("skirmish");
    const std::function<void()> ways[] = {
        [&] { party[1].Ask("partyHandler.setReadyData"); },
        [&] { party[1].Ask("matchmakingHandler.cancelMatchmaking"); },
        [&] { party[1].Ask<protos::Response>("matchmakingHandler.findMatch", alone); },
    };
    for (auto& leaveSearch : ways) {
        LookTogether(party);
        leaveSearch();
        const auto told = LastPush<protos::UpdatePartyPush>(client.playerId, "client.partyHandler.updateParty");
        EXPECT_TRUE(told->party().members(0).has_ready_data());
        EXPECT_FALSE(told->party().members(1).has_ready_data());
        now += 8;
        metagame->Update();
        EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute));
    }
}

TEST_F(MatchTest, AShortDisconnectKeepsThePlaceInTheParty) {
    std::vector<Client> party{client, NewPlayer()};
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    const auto created = client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
    protos::JoinPartyArgs join;
    join.set_party_id(created.party_id());
    party[1].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);
    const auto known = [&](const Client& one) {
        return *LastPush<protos::UpdatePartyPush>(one.playerId, "client.partyHandler.updateParty");
    };

    metagame->Leave(client.playerId);
    now += 59;
    metagame->Update();
    metagame->Return(client.playerId);
    EXPECT_EQ(known(client).party_id(), created.party_id());
    now += 60;
    metagame->Update();
    EXPECT_EQ(known(client).party().members_size(), 2);

    metagame->Leave(client.playerId);
    now += 60;
    metagame->Update();
    EXPECT_EQ(known(party[1]).party().leader_id(), party[1].playerId);
    EXPECT_EQ(known(party[1]).party().members_size(), 1);
}

struct PartyTest : MatchTest {
    PartyTest() {
        metagame->lobby.openRoom = [this](const std::string& id, auto&) { return room = id, 4711; };
    }
    protos::PartyMember SeenBy(const Client& one, const Client& member) const {
        const auto push = LastPush<protos::UpdatePartyPush>(one.playerId, "client.partyHandler.updateParty");
        for (auto& known : push->party().members()) {
            if (known.player_id() == member.playerId) return known;
        }
        return {};
    }
    size_t Updates(const Client& one) const {
        return size_t(std::ranges::count_if(pushes, [&](const SentPush& push) {
            return push.player == one.playerId && push.route == "client.partyHandler.updateParty";
        }));
    }
    std::string room;
};

TEST_F(PartyTest, SeesChangedProfilesAtOnce) {
    std::vector<Client> party{client, NewPlayer(), NewPlayer()};
    protos::CreatePartyArgs create;
    create.set_game_mode("payload");
    protos::JoinPartyArgs join;
    join.set_party_id(client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create).party_id());
    for (int i : {1, 2}) party[size_t(i)].Ask<protos::JoinPartyResponse>("partyHandler.joinParty", join);

    Client& ben = party[1];
    protos::ChangeNameArgs name;
    name.set_name("Ben");
    ben.Ask<protos::ChangeNameResponse>("playerHandler.changeName", name);
    protos::ChangeFlagArgs flag;
    flag.set_country_code("de");
    ben.Ask<protos::Response>("playerHandler.changeFlag", flag);
    metagame->Change([&](Request& request) { request.Find(ben.playerId)->AddExperience(5000); });
    protos::CreateClanArgs clan;
    clan.set_name("Late birds");
    clan.set_tag("LTE");
    ben.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan);
    for (int i : {0, 2}) {
        const protos::PartyProfile seen = SeenBy(party[size_t(i)], ben).profile();
        EXPECT_EQ(seen.name(), "Ben");
        EXPECT_EQ(seen.flag(), "de");
        EXPECT_EQ(seen.clan_tag(), "LTE");
        EXPECT_GE(seen.xp(), 5000);
    }
    const size_t before = Updates(client);
    ben.Ask("playerHandler.getNewEconomyConfig");
    EXPECT_EQ(Updates(client), before) << "nothing is new";
}

TEST_F(PartyTest, SeesWhoIsStillInABattle) {
    NewPlayer();  // without another player online, the search would end at once
    std::vector<Client> party{client, NewPlayer()};
    LookTogether(party);
    now += 8;
    metagame->Update();
    EXPECT_TRUE(SeenBy(client, party[1]).in_battle());
    metagame->AnswerRoom(room, "begin", client.playerId + " " + party[1].playerId);
    EXPECT_TRUE(SeenBy(client, party[1]).in_battle());
    metagame->AnswerRoom(room, "pilots", client.playerId);  // the other player has quit
    EXPECT_FALSE(SeenBy(client, party[1]).in_battle());
    EXPECT_TRUE(SeenBy(party[1], client).in_battle());
    metagame->EndRoom(room);
    EXPECT_FALSE(SeenBy(party[1], client).in_battle());
}

TEST_F(PartyTest, InvitesReturningPlayersToTheMatchAgain) {
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    LookTogether(party);
    now += 8;
    metagame->Update();
    const std::string invitation(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute)->match_id());
    const auto comeBack = [&] {
        metagame->Leave(client.playerId);
        pushes.clear();
        metagame->Return(client.playerId);
        const auto call = LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
        return call ? std::string(call->match_id()) : "";
    };
    EXPECT_EQ(comeBack(), invitation);
    metagame->AnswerRoom(room, "begin", party[1].playerId);
    EXPECT_EQ(comeBack(), "") << "the match has begun without the player";
}

TEST_F(PartyTest, AFailedRequestLeavesTheLobbyAsItWas) {
    NewPlayer();
    std::vector<Client> party{client, NewPlayer()};
    LookTogether(party);
    now += 8;
    std::vector<std::string> closed;
    metagame->lobby.closeRoom = [&](const std::string& id) { closed.push_back(id); };
    const auto fail = [&](Request& request) {
        StopWaiting(request);  // starts the match
        LeavePartyAndTell(request, client.playerId);
        EXPECT_TRUE(request.budget.Allows(&ServerLimits::missedMatches, client.playerId, 2));
        throw Refusal(Codes::BadRequest, "");
    };
    EXPECT_THROW(metagame->Change(fail), Refusal);
    EXPECT_EQ(closed, std::vector(1, room));
    EXPECT_FALSE(LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute));
    EXPECT_TRUE(metagame->budget.IsLeft(&ServerLimits::missedMatches, client.playerId));
    EXPECT_EQ(metagame->lobby.PartyOf(client.playerId)->state.members_size(), 2);
    metagame->Update();
    for (const Client& one : party) EXPECT_TRUE(LastPush<protos::MatchFoundPush>(one.playerId, MatchFoundRoute));
}

TEST_F(PartyTest, AMatchThatEndsWhileTheDiskIsFullIsPaidLater) {
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    const auto allowPages = [&](const char* limit) {
        metagame->Change([&](Request& request) { request.database.Run(limit).Next(); });
    };
    const auto say = [&] {
        metagame->Change([](Request& request) {
            request.database.Run("INSERT INTO chat(room, payload) VALUES('', ?)", std::string(500, 'x'));
        });
    };
    allowPages("PRAGMA max_page_count = 1");  // no more than there are now
    EXPECT_THROW(for (;;) say(), DatabaseError);
    protos::EndMatchArgs report = Report(found.match_info(), 300).result();
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    const std::string result = Protocol::Encode(report);
    for (int i = 0; i < 300; ++i) EXPECT_THROW(metagame->AnswerRoom(room, "endMatch", result), DatabaseError);
    allowPages("PRAGMA max_page_count = 1000000");
    metagame->AnswerRoom(room, "endMatch", result);
    EXPECT_EQ(client.LogIn().player_xp(), 300);
}

TEST_F(MatchTest, DisconnectedPlayersGetTheResultLater) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
    metagame->Leave(client.playerId);
    protos::EndMatchArgs report = Report(found.match_info(), 300).result();
    report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
    metagame->AnswerRoom(room, "endMatch", Protocol::Encode(report));

    pushes.clear();
    metagame->Return(client.playerId);
    const auto ended = LastPush<protos::MatchEndedPush>(client.playerId, "client.matchmakingHandler.matchEnded");
    ASSERT_TRUE(ended);
    EXPECT_EQ(ended->match_id(), found.match_id());
    EXPECT_GT(ended->earned().match_soft_currency_earnings().final_earned_soft_currency(), 0);

    client.Ask<protos::Response>("matchmakingHandler.findMatch", search);
    pushes.clear();
    metagame->Return(client.playerId);
    EXPECT_TRUE(pushes.empty());
}

TEST_F(MatchTest, AMatchWithoutAResultCostsNothing) {
    std::string room;
    metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
    Client other = NewPlayer();
    protos::FindMatchArgs search;
    search.set_game_mode("skirmish");
    for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
    const auto energy = client.LogIn().player_energy().charges();
    protos::ConsumeEnergyArgs spent;
    *spent.add_player_ids() = client.playerId;
    metagame->AnswerRoom(room, "consumeEnergy", Protocol::Encode(spent));
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy - 1);
    for (int i = 0; i < 2; ++i) metagame->EndRoom(room);
    EXPECT_EQ(client.LogIn().player_energy().charges(), energy);
}

TEST_F(MatchTest, EnergyAndResultsSurviveACrashOfTheServer) {
    database = world.Options().data / "metagame.db";
    StartMetagame();
    client.playerId.clear();
    client.CreateAccount();
    Client other = NewPlayer();
    const auto energy = client.LogIn().player_energy().charges();
    for (const bool settles : {false, true}) {
        std::string room;
        metagame->lobby.openRoom = [&](const std::string& id, auto&) { return room = id, 4711; };
        protos::FindMatchArgs search;
        search.set_game_mode("skirmish");
        for (Client* one : {&client, &other}) one->LogIn();
        for (Client* one : {&client, &other}) one->Ask<protos::Response>("matchmakingHandler.findMatch", search);
        const auto found = *LastPush<protos::MatchFoundPush>(client.playerId, MatchFoundRoute);
        protos::ConsumeEnergyArgs spent;
        *spent.add_player_ids() = client.playerId;
        metagame->AnswerRoom(room, "consumeEnergy", Protocol::Encode(spent));
        protos::EndMatchArgs report = Report(found.match_info(), 10).result();
        report.mutable_teams(0)->mutable_players(0)->set_valid_match(true);
        if (settles) metagame->AnswerRoom(room, "endMatch", Protocol::Encode(report));

        StartMetagame();
        pushes.clear();
        for (int i = 0; i < 2; ++i) EXPECT_EQ(client.LogIn().player_energy().charges(), energy - settles);
        metagame->Return(client.playerId);
        const auto ended = LastPush<protos::MatchEndedPush>(client.playerId, "client.matchmakingHandler.matchEnded");
        ASSERT_TRUE(ended);
        EXPECT_EQ(ended->has_result(), settles);
        if (settles) continue;
        EXPECT_EQ(ended->earned().energy().charges(), energy);
    }
}

/// Also if the server ends at the same time, as the game's built-in one does.
TEST_F(MatchTest, OnlyMatchesThatTookOffCostEnergy) {
    database = world.Options().data / "metagame.db";
    StartMetagame();
    client.playerId.clear();
    client.CreateAccount();
    const auto fuel = [&] { return int(client.LogIn().player_energy().charges()); };
    const int before = fuel();
    enum class Exit { Killed, KilledWithServer, Restarted, Cancelled, Unready, Left, NextSearch, Reported };
    const struct {
        Exit exit;
        int seconds, paid;
    } cases[] = {{Exit::Killed, 5, 0},      {Exit::KilledWithServer, 5, 0},  {Exit::Restarted, 5, 0},
                 {Exit::Cancelled, 2, 0},   {Exit::Unready, 2, 0},           {Exit::Killed, 60, 1},
                 {Exit::Restarted, 60, 1},  {Exit::KilledWithServer, 60, 1}, {Exit::Left, 60, 1},
                 {Exit::NextSearch, 12, 1}, {Exit::Reported, 300, 1}};
    for (auto& [exit, seconds, paid] : cases) {
        SCOPED_TRACE(testing::Message() << int(exit) << " after " << seconds);
        metagame->Change([&](Request& request) { request.Find(client.playerId)->RefillEnergy(); });
        if (exit == Exit::Unready) {
            protos::CreatePartyArgs create;
            create.set_game_mode("deathmatch");
            client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
            protos::SetReadyDataArgs ready;
            ready.mutable_ready_data();
            client.Ask<protos::Response>("partyHandler.setReadyData", ready);
        }
        const protos::MatchInfo match = exit == Exit::Unready ? protos::MatchInfo() : FindMatch();
        for (int i = 0; i < seconds; ++i) ++now, metagame->Update();
        if (exit == Exit::Killed) metagame->Leave(client.playerId);
        if (exit == Exit::KilledWithServer) StartMetagame();
        if (exit == Exit::Cancelled) client.Ask("matchmakingHandler.cancelMatchmaking");
        if (exit == Exit::Unready)
            client.Ask<protos::Response>("partyHandler.setReadyData", protos::SetReadyDataArgs());
        if (exit == Exit::NextSearch) {
            FindMatch();
            client.Ask("matchmakingHandler.cancelMatchmaking");
        }
        if (exit == Exit::Reported) {
            fuel();  // the player logs in again after a lost connection
            client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", Report(match, 10));
        }
        EXPECT_EQ(fuel(), before - paid);
        for (int i = 0; i < 20; ++i) ++now, metagame->Update();
        EXPECT_EQ(fuel(), before - paid);
    }
}

TEST_F(MatchTest, PartyMembersNeedTheRankForTheMode) {
    protos::CreatePartyArgs create;
    protos::SetReadyDataArgs ready;
    ready.mutable_ready_data();
    create.set_game_mode("hideAndSeek");
    EXPECT_EQ(client.ErrorOf("partyHandler.createParty", create), Codes::BadRequest) << "there is no such mode";
    create.set_game_mode("freeForAll");
    client.Ask<protos::CreatePartyResponse>("partyHandler.createParty", create);
    EXPECT_EQ(client.ErrorOf("partyHandler.setReadyData", ready), Codes::NotEnoughRank);
}

}  // namespace
}  // namespace Stratolance::Local
