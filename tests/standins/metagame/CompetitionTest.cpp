/*
 * Plays the arena, leaderboards, conquests and the cup through clients' requests, and checks the
 * answers against the rules of each mode. Requests go through a Client, while metagame->Change
 * reaches into the stored accounts and boards to set up or inspect what a player couldn't. Time
 * passes only where a test moves the shared clock `now`, and the next request then has to show
 * what happened meanwhile. That makes the order of steps matter: balances, squads and rankings are
 * read before a change and compared afterwards.
 */
#include <climits>
#include <set>

#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "engine/base/Uuid.h"
#include "protocol/account_match/change_flag.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/strato_conquest.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Neighbours.h"
#include "standins/metagame/Support.h"

namespace Stratolance::Local {
namespace {

// Googletest builds a new fixture for each test, so `client` is a new player every time and
// nothing that a test does to it reaches the next one.
struct CompetitionTest : MetagameTest {
    Client client = NewPlayer();

    /// Returns the sum of all rewards in the inbox.
    protos::Rewards Prizes() {
        // The sum covers the whole inbox rather than the newest message, so tests that expect a
        // payment compare it with an earlier sum.
        protos::Rewards sum;
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        for (auto& message : inbox.inboxes()) AddRewards(message.rewards(), sum);
        return sum;
    }
};

TEST_F(CompetitionTest, OnlyOpponentsOfSimilarRankCanBeChallenged) {
    Client elsewhere = NewPlayer();
    const auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    protos::SimulateArenaMatchRequest fight;
    // One opponent has never opened the arena, the other leads the ranking, far above a new
    // player. Both have to be refused.
    for (const std::string& id : {elsewhere.playerId, std::string(arena.arena_ranking_players(0).player_id())}) {
        fight.set_defender_player_id(id);
        EXPECT_EQ(client.ErrorOf("arenaHandler.simulateMatch", fight), Codes::BadRequest) << id;
    }
    // A refused challenge must not use up one of the day's free battles.
    EXPECT_EQ(client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").daily_match_count_data().free_match_count(),
              arena.match_daily_limit());
}

TEST_F(CompetitionTest, TheArenaLimitsBattlesAndRewardsRanks) {
    auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_TRUE(arena.enabled());
    EXPECT_EQ(arena.daily_match_count_data().free_match_count(), arena.match_daily_limit());
    ASSERT_GT(arena.challenge_lineup_size(), 0);
    protos::SimulateArenaMatchRequest fight;
    fight.set_defender_player_id(arena.challenge_lineup(0).player_id());
    // Each battle has to lower the free count by exactly one. With a limit of 5 the loop expects
    // 4, 3, 2, 1 and 0, which makes five battles, and the next one is refused.
    for (int left = arena.match_daily_limit() - 1; left >= 0; --left) {
        const auto battle = client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
        EXPECT_EQ(battle.daily_match_count_data().free_match_count(), left);
        EXPECT_GT(battle.turn_data_size(), 0);
        EXPECT_EQ(battle.arena_squad_info_size(), 2);
    }
    EXPECT_EQ(client.ErrorOf("arenaHandler.simulateMatch", fight), Codes::BadRequest);

    // Logging in again is how the test reads the current balance. The price comes from the answer,
    // so the check holds for any configured price.
    const int64_t before = client.LogIn().player_hard_currency();
    const auto bought = client.Ask<protos::PurchaseArenaAttemptResponse>("arenaHandler.purchaseArenaAttempt");
    EXPECT_EQ(bought.daily_match_count_data().paid_match_count(), 1);
    EXPECT_EQ(client.LogIn().player_hard_currency(), before - bought.daily_match_count_data().paid_attempt_cost());
    // One bought attempt allows exactly one more battle.
    client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    EXPECT_EQ(client.ErrorOf("arenaHandler.simulateMatch", fight), Codes::BadRequest);

    const int64_t hard = Prizes().hard();
    EXPECT_GT(client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").highest_achieved_position(), 0);
    // The season's end itself already belongs to the next season, so no extra second is needed.
    // The request after it has to show the new season.
    now = arena.season_end_date();
    arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_EQ(arena.highest_achieved_position(), 0) << "the milestones of the new season are open";
    EXPECT_EQ(arena.daily_match_count_data().free_match_count(), arena.match_daily_limit());
    // The season's prize comes on top of what was in the inbox before the clock moved.
    EXPECT_GT(Prizes().hard(), hard);
}

TEST_F(CompetitionTest, BoughtArenaAttemptsStayUntilTheyAreUsed) {
    // Asks the server anew on each call and returns the free battles first, then the bought ones.
    const auto attempts = [&] {
        const auto count = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").daily_match_count_data();
        return std::pair(count.free_match_count(), count.paid_match_count());
    };
    const int free = attempts().first;
    for (int i = 0; i < 2; ++i) client.Ask<protos::PurchaseArenaAttemptResponse>("arenaHandler.purchaseArenaAttempt");
    // Free battles are renewed every day but don't add up, and bought ones neither expire nor get
    // renewed. If 5 are free, each of the three days shows 5 and 2.
    for (int day = 0; day < 3; ++day, now += Day) EXPECT_EQ(attempts(), std::pair(free, 2)) << day;
    protos::SimulateArenaMatchRequest fight;
    // The opponent is chosen only now, because rivals may have moved in the ranking during the
    // three days.
    fight.set_defender_player_id(
        client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").challenge_lineup(0).player_id());
    // Runs one time more than there are free battles. Free ones have to be used first, so only the
    // last battle takes a bought attempt and one of the two remains.
    for (int i = 0; i <= free; ++i) client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    EXPECT_EQ(attempts(), std::pair(0, 1));
    now += Day;
    EXPECT_EQ(attempts(), std::pair(free, 1));
}

TEST_F(CompetitionTest, TheArenasSeasonGoesOnIfTheClockWasAhead) {
    const auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    const auto place = [&] {
        return client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").highest_achieved_position();
    };
    protos::SimulateArenaMatchRequest fight;
    fight.set_defender_player_id(arena.challenge_lineup(0).player_id());
    client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    // Both values are taken before the clock moves, as they are what the player must find again
    // after it is set back.
    const int64_t reached = place(), before = Prizes().hard();
    now += 28 * Day;
    // Only the inbox is asked here, so reading it has to be enough to settle a season that has
    // ended.
    EXPECT_GT(Prizes().hard(), before);
    now -= 28 * Day;
    EXPECT_EQ(place(), reached) << "or milestones would be paid again";
    // This score puts the player in first place, so the prize at the real end of the season is
    // known exactly: the first entry of seasonPrizes.
    metagame->Change(
        [&](Request& request) { request.SetScore("arena/" + arena.season_id(), client.playerId, 1'000'000'000); });
    now = arena.season_end_date();
    // Counts from the sum before the clock went ahead. The prize seen during that excursion must
    // not remain beside this one, or the season would be paid twice.
    EXPECT_EQ(Prizes().hard(), before + metagame->Content().arena.seasonPrizes[0].amount);
}

TEST_F(CompetitionTest, TheArenaRewardsOnlyPlayersWhoFought) {
    // Opening the arena enters the player in the ranking, but without a battle the end of the
    // season pays nothing.
    now = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").season_end_date();
    EXPECT_EQ(Prizes().hard(), 0);
}

/// The game computes the squad's power in the same way.
TEST_F(CompetitionTest, PaintJobsAndStarsCountInTheArena) {
    // Replaces the fixture's metagame, so references into its content, such as `patterns` below,
    // may only be taken after this line. The client then continues with a newly created account.
    metagame.emplace(database, "new-economy");
    client.playerId.clear();
    client.CreateAccount();
    const auto power = [&] {
        const auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
        const auto& all = arena.arena_ranking_players();
        return std::ranges::find(all, client.playerId, &protos::ArenaPlayerEntry::player_id)->squad_power();
    };
    const int64_t plain = power();
    const auto& patterns = metagame->Content().configs.PaintJobs().RemoteConfig().patterns;
    // Not every pattern has to modify attributes. One that modifies none would leave the power as
    // it was, and the comparison below would fail.
    const auto strong = std::ranges::find_if(
        patterns, [](auto& one) { return one.second.attributesIncrement.CountAttributesModified() > 0; });
    ASSERT_NE(strong, patterns.end());
    const auto change = [&](const std::function<void(Account&)>& change) {
        metagame->Change([&](Request& request) { change(*request.Find(client.playerId)); });
    };
    change([&](Account& player) { player.AddPaintJob(strong->first, player.SelectedAircraft().aircraft_id(), true); });
    const int64_t painted = power();
    EXPECT_GT(painted, plain);
    // Compared with the painted squad, not the plain one, so the stars have to add power of their
    // own.
    change([](Account& player) { player.SelectedAircraft().set_star_fragments(5); });
    EXPECT_GT(power(), painted);

    protos::SimulateArenaMatchRequest fight;
    fight.set_defender_player_id(
        client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").challenge_lineup(0).player_id());
    const auto battle = client.Ask<protos::ArenaMatchResponse>("arenaHandler.simulateMatch", fight);
    // Adds up the aircraft of the player's own squad, the first of the two in the battle. The sum
    // has to equal the power shown in the ranking, so both must count paint jobs and stars alike.
    int64_t fought = 0;
    for (auto& aircraft : battle.arena_squad_info(0).arena_aircrafts())
        fought += aircraft.value().arena_aircraft_attributes().power();
    EXPECT_EQ(fought, power());
}

TEST_F(CompetitionTest, LeaderboardsChangeWhileAGameStaysOpen) {
    const auto best = [&] {
        return client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getGlobalPlayerLeaderboard").leaders(0);
    };
    const int64_t inTheEvening = best().score();
    now += Day;
    // Nobody plays in between, so the best score has to grow with the clock alone.
    EXPECT_GT(best().score(), inTheEvening);
}

/// Other games write countries in capital letters, and may know more of them.
TEST_F(CompetitionTest, ACountryHasOneLeaderboardInAnyLetterCase) {
    const auto errorOf = [](Client& player, const std::string& country) {
        protos::ChangeFlagArgs args;
        args.set_country_code(country);
        return player.ErrorOf("playerHandler.changeFlag", args);
    };
    Client other = NewPlayer();
    // An empty error means that the request succeeded.
    EXPECT_EQ(errorOf(client, "us"), "");
    // "US" has to come last: it is the flag that `other` keeps, and it puts both players on the
    // same board although they wrote it differently.
    for (const char* country : {"ZZ", "default", "US"}) EXPECT_EQ(errorOf(other, country), "") << country;
    // Å is one letter but takes two bytes in UTF-8, so counting bytes alone wouldn't refuse it.
    // None of these attempts may change the flag, which the next check confirms.
    for (const char* country : {"", "U", "USA", "1A", "Å"}) EXPECT_EQ(errorOf(other, country), Codes::BadRequest);
    EXPECT_EQ(other.LogIn().player_flag_id(), "US");
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getRegionalPlayerLeaderboard");
    const auto again = other.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getRegionalPlayerLeaderboard");
    for (const std::string& id : {client.playerId, other.playerId}) {
        // Exactly one entry means that both players are on the board whoever asks, and that
        // neither is listed twice.
        EXPECT_EQ(std::ranges::count(board.leaders(), id, &protos::PlayerEntry::player_id), 1);
        EXPECT_EQ(std::ranges::count(again.leaders(), id, &protos::PlayerEntry::player_id), 1);
    }
}

TEST_F(CompetitionTest, NoTwoNeighboursHaveTheSameName) {
    std::set<std::string> names;
    metagame->Change([&](Request& request) {
        // The set drops repeated names, so its size reaches Neighbours::Count only if enough
        // neighbours were chosen and no two share a name.
        for (auto& id : Neighbours::Choose(request, "", Neighbours::Count)) {
            names.insert(request.Find(id)->player.player_name());
        }
    });
    EXPECT_EQ(names.size(), size_t(Neighbours::Count));
}

TEST_F(CompetitionTest, StrongSquadsBeginTheArenasSeasonInTheMiddle) {
    // Veteran and equal get the same aircraft with the same upgrades, while client and newcomer
    // keep what a new player has. This gives two pairs of equal strength.
    Client veteran = NewPlayer(), equal = NewPlayer(), newcomer = NewPlayer();
    metagame->Change([&](Request& request) {
        for (const std::string& id : {veteran.playerId, equal.playerId}) {
            for (auto* model : request.content.configs.Aircrafts().GetAllAircrafts()) {
                for (auto& part : *request.Find(id)->AddAircraft(model->id).mutable_upgrades()) part.set_value(5);
            }
        }
    });
    for (int season = 0; season < 2; ++season) {
        // The second visits change nothing.
        std::string board;
        // The order of the first visits decides the places. A player enters on the first request
        // of a season, and among equals whoever came earlier stays ahead.
        for (Client* player : {&client, &veteran, &equal, &newcomer, &client, &veteran}) {
            board = "arena/" + player->Ask<protos::GetArenaAnswer>("arenaHandler.getArena").season_id();
        }
        metagame->Change([&](Request& request) {
            const auto position = [&](Client& player) {
                return Boards::PlaceOf(request, board, player.playerId).position;
            };
            // Places count from 1. With 100 neighbours, client enters first as number 101. Veteran
            // then goes behind the upper 51 of these 101, to place 52, and equal follows at 53.
            // That pushes client down to 103, and newcomer enters at 104.
            EXPECT_EQ(position(veteran), Neighbours::Count / 2 + 2) << "the first newcomer was there before";
            EXPECT_EQ(position(equal), position(veteran) + 1);
            EXPECT_EQ(position(client), Neighbours::Count + 3);
            EXPECT_EQ(position(newcomer), Neighbours::Count + 4);
            std::set<int64_t> scores;
            // INT_MAX asks for the whole board. The set drops equal scores, so the sizes match
            // only if no two players share a score, which would leave their order open.
            for (auto& place : Boards::Top(request, board, INT_MAX)) scores.insert(place.score);
            EXPECT_EQ(int64_t(scores.size()), Boards::Size(request, board));
        });
        // Leads into the next season, where the same order of visits has to give the same places
        // again.
        now += 28 * Day;
    }
}

TEST_F(CompetitionTest, NewSquadsEnterTheArenasLowerHalfByTheirPower) {
    const std::string board = "arena/" + client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").season_id();
    const auto ranking = [&] {
        std::vector<std::string> ids;
        metagame->Change([&](Request& request) {
            for (auto& place : Boards::Top(request, board, INT_MAX)) ids.push_back(place.id);
        });
        return ids;
    };
    // Adds up the power of the aircraft in the arena squad, not of all that the player owns. Empty
    // slots count nothing.
    const auto powerOf = [](Request& request, const std::string& id) {
        const Account& player = *request.Find(id);
        int64_t power = 0;
        for (auto& slot : player.record.arena().squad().slots()) {
            if (!slot.aircraft_id().empty()) power += player.AttributesOf(slot.aircraft_id()).GetAircraftPower();
        }
        return power;
    };
    // Lets a new player enter whose aircraft have parts of this level. Returns how many places too low they begin.
    const auto enter = [&](int level) {
        // The ranking has to be read before the new player asks for the arena, since that request
        // is what enters them.
        const std::vector<std::string> before = ranking();
        Client player = NewPlayer();
        metagame->Change([&](Request& request) {
            for (const char* id : {"titan", "swallow", "dart"}) {
                for (auto& part : *request.Find(player.playerId)->AddAircraft(id).mutable_upgrades()) {
                    part.set_value(level);
                }
            }
        });
        player.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
        std::vector<std::string> after = ranking();
        const auto own = std::ranges::find(after, player.playerId);
        // The place is an index from 0 and has to be computed before the erase, which invalidates
        // the iterator.
        const int64_t place = own - after.begin();
        after.erase(own);
        EXPECT_EQ(after, before) << "the others keep their order";
        // Newcomers start below the upper half and pass only weaker squads. With 101 players
        // before, the expected index starts at 51. If 10 of the players from there on are at least
        // as strong, it becomes 61. Equal power counts as stronger, so the earlier player stays
        // ahead.
        int64_t expected = (std::ssize(before) + 1) / 2;
        metagame->Change([&](Request& request) {
            const int64_t power = powerOf(request, player.playerId);
            expected += std::count_if(before.begin() + expected, before.end(),
                                      [&](auto& id) { return powerOf(request, id) >= power; });
        });
        return place - expected;
    };
    // The levels run 1, 8, 4, 11, 7 and so on. The first eleven rounds use each level from 1 to 11
    // once in mixed order, and the remaining nine repeat levels, so players also meet others of
    // equal strength.
    for (int i = 0; i < 20; ++i) ASSERT_EQ(enter(1 + i * 7 % 11), 0) << i;

    // On a large server, only some of the others are compared.
    metagame->Change([&](Request& request) {
        // The scores count down from -1'000'000'001, so the copies keep the order of their
        // originals, eight in a row for each. Every copy needs an id of its own, or it would stand
        // for the same account.
        int64_t score = -1'000'000'000;
        for (auto& place : Boards::Top(request, board, INT_MAX)) {
            for (int i = 0; i < 8; ++i) {
                localserver::AccountRecord copy = request.Find(place.id)->record;
                copy.mutable_player()->set_player_id(Engine::NewUuid());
                request.SetScore(board, request.Add(std::move(copy)).Id(), --score);
            }
        }
    });
    // The place may now be off by up to 12 in either direction, but the order of the others still
    // has to stay exactly the same.
    for (const int level : {1, 4, 8, 11}) EXPECT_LE(std::abs(enter(level)), 12) << level;
}

TEST_F(CompetitionTest, ArenaRivalsAttackWhileThePlayerIsAway) {
    const std::string board = "arena/" + client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").season_id();
    // At the top of the ranking, the player is a target for the rivals below.
    metagame->Change([&](Request& request) { request.SetScore(board, client.playerId, 1'000'000'000); });
    // The clock counts seconds, so this is two days. No request is made in that time, and the
    // attacks have to show up in the next answer.
    now += 2 * 24 * 3600;
    const auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_GT(arena.battle_history().battles_size(), 0);
    // Being attacked costs the player none of the day's own battles.
    EXPECT_EQ(arena.daily_match_count_data().free_match_count(), arena.match_daily_limit());
}

TEST_F(CompetitionTest, RealPlayersNeverAttackByThemselves) {
    Client friendOfThem = NewPlayer();
    for (Client* player : {&client, &friendOfThem}) player->Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    // The client opens the arena every day but never starts a battle, so it must not appear on
    // either side of a battle in the other player's history.
    for (int day = 0; day < 7; ++day, now += Day) client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    const auto arena = friendOfThem.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    for (auto& battle : arena.battle_history().battles()) {
        EXPECT_NE(battle.winner().player_id(), client.playerId);
        EXPECT_NE(battle.loser().player_id(), client.playerId);
    }
}

TEST_F(CompetitionTest, ArenaSquadsGetTheStrongestAircraftInEachSeason) {
    const auto squadOf = [&](const std::string& id) {
        std::vector<std::string> squad;
        metagame->Change([&](Request& request) {
            for (auto& slot : request.Find(id)->record.arena().squad().slots()) squad.push_back(slot.aircraft_id());
        });
        return squad;
    };
    // Returns what an automatically filled squad should hold, in slot order. The stable sort keeps
    // aircraft of equal power in the order of OwnedAircrafts. The resize cuts the list to five or
    // pads it with empty strings, which is also how squadOf shows an empty slot.
    const auto strongest = [&](const std::string& id) {
        std::vector<std::string> all;
        metagame->Change([&](Request& request) {
            const Account& player = *request.Find(id);
            all = player.OwnedAircrafts();
            std::ranges::stable_sort(all, std::greater<>(),
                                     [&](auto& one) { return player.AttributesOf(one).GetAircraftPower(); });
        });
        all.resize(5);
        return all;
    };
    const auto arena = client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    const std::string rival(arena.arena_ranking_players(0).player_id());
    const auto before = squadOf(rival);
    EXPECT_EQ(before, strongest(rival));
    Client chooser = NewPlayer(), earlier = NewPlayer(), earlierChooser = NewPlayer();
    protos::UpdateAircraftOnSquadRequest choice;
    // The fourth slot is changed by request, which marks the squad as the player's own choice. The
    // same index is checked at the end.
    choice.set_slot_name(
        std::string(chooser.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").squad().slots(3).slot_name()));
    choice.set_aircraft_id("dart");
    chooser.Ask<protos::UpdateSquadAnswer>("arenaHandler.addAircraftToSquad", choice);
    for (Client* player : {&earlier, &earlierChooser}) player->Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    metagame->Change([&](Request& request) {
        // Everyone gets all aircraft, so the strongest five can differ from the present squads.
        // Without this, a squad that was kept would look the same as one chosen again.
        for (const std::string& id :
             {client.playerId, chooser.playerId, rival, earlier.playerId, earlierChooser.playerId}) {
            for (auto* model : request.content.configs.Aircrafts().GetAllAircrafts())
                request.Find(id)->AddAircraft(model->id);
        }
        // Version 1.1 chose the first five aircraft, and stored neither that nor a change by the player.
        for (const std::string& id : {earlier.playerId, earlierChooser.playerId}) {
            Account& player = *request.Find(id);
            player.record.mutable_arena()->clear_is_filled();
            const auto owned = player.OwnedAircrafts();
            for (size_t i = 0; i < 5; ++i)
                player.record.mutable_arena()->mutable_squad()->mutable_slots(int(i))->set_aircraft_id(owned[i]);
        }
        // Gives this player another order than the first five owned: A, B, C, D, E becomes A, E,
        // C, D, B. That difference is the only sign of a choice in such a record, and it has to be
        // enough to keep the squad.
        request.Find(earlierChooser.playerId)
            ->record.mutable_arena()
            ->mutable_squad()
            ->mutable_slots()
            ->SwapElements(1, 4);
    });
    // Remembered before the season ends, as this squad has to outlast the change of season.
    const auto chosen = squadOf(earlierChooser.playerId);
    client.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    EXPECT_EQ(squadOf(rival), before) << "not during a season";
    now = arena.season_end_date();
    for (Client* player : {&client, &chooser, &earlier, &earlierChooser}) {
        player->Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
    }
    // Nobody asks on the rival's behalf, so its squad has to be renewed by the other players'
    // visits.
    EXPECT_EQ(squadOf(rival), strongest(rival));
    EXPECT_EQ(squadOf(client.playerId), strongest(client.playerId));
    EXPECT_EQ(squadOf(chooser.playerId)[3], "dart") << "the player's own choice";
    EXPECT_EQ(squadOf(earlier.playerId), strongest(earlier.playerId));
    EXPECT_EQ(squadOf(earlierChooser.playerId), chosen) << "the player's own choice";
}

TEST_F(CompetitionTest, NewAircraftFlyInTheArenaAtOnce) {
    const auto squad = [](Client& player) {
        const auto arena = player.Ask<protos::GetArenaAnswer>("arenaHandler.getArena");
        // Counts the filled slots, whichever aircraft are in them.
        return std::ranges::count_if(arena.squad().slots(), [](auto& slot) { return !slot.aircraft_id().empty(); });
    };
    Client chooser = NewPlayer();
    const auto before = squad(client);
    protos::UpdateAircraftOnSquadRequest choice;
    choice.set_slot_name(
        std::string(chooser.Ask<protos::GetArenaAnswer>("arenaHandler.getArena").squad().slots(0).slot_name()));
    // Removing an aircraft also counts as arranging the squad, even though it leaves a slot free.
    chooser.Ask<protos::UpdateSquadAnswer>("arenaHandler.removeAircraftFromSquad", choice);
    metagame->Change([&](Request& request) {
        for (const Client* player : {&client, &chooser}) {
            for (const char* id : {"titan", "swallow"}) request.Find(player->playerId)->AddAircraft(id);
        }
    });
    // Both players start alike, so one count serves for both. From 3 filled slots, client gets to
    // 5 because new aircraft fill the free ones, while chooser stays at 2.
    EXPECT_EQ(squad(client), before + 2);
    EXPECT_EQ(squad(chooser), before - 1) << "the player has arranged the squad";
}

TEST_F(CompetitionTest, NobodyHasMorePointsInALeagueThanExperience) {
    metagame->Change([&](Request& request) { request.Find(client.playerId)->player.set_league_index(10); });
    // Gives the others in the league time to collect points, so that the check of the first score
    // has something to measure.
    now += 5 * Day;
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
    EXPECT_GT(board.leaders(0).score(), 1000);
    // Points may run ahead of experience by what a player earns until the next count. With 20'000
    // experience, up to 27'000 points are accepted.
    for (auto& one : board.leaders()) EXPECT_LE(one.score(), one.xp() + 7000) << "experience is counted once a day";
}

TEST_F(CompetitionTest, AConquestPaysTheCollectedRewardsOnce) {
    const auto summary = client.Ask<protos::StratoConquestSummaryResult>("stratoConquestHandler.getSummary");
    ASSERT_FALSE(summary.towers().empty());
    protos::StratoConquestTowerIdParam tower;
    tower.set_tower_id(std::string(summary.towers().begin()->key()));
    const auto ask = [&](const char* method) {
        return client.Ask<protos::Response>(std::string("stratoConquestHandler.") + method, tower);
    };
    // A card can't be drawn before a run has started, and a second run can't start while one is
    // open.
    EXPECT_EQ(client.ErrorOf("stratoConquestHandler.withdrawnCard", tower), Codes::BadRequest);
    const int64_t before = client.LogIn().player_soft_currency();
    ask("startRun");
    EXPECT_EQ(client.ErrorOf("stratoConquestHandler.startRun", tower), Codes::BadRequest);
    metagame->Change([&](Request& request) {
        Account& player = *request.Find(client.playerId);
        // Puts the reward into the open run directly, so the result doesn't depend on which cards
        // are drawn.
        auto& run = *Protocol::At(*player.record.mutable_conquest(), tower.tower_id()).mutable_value();
        Protocol::Set(*run.mutable_rewards()->mutable_consumables(), "missile_cluster", 5);
        // The tier decides which consumable is paid: the run holds "missile_cluster", and at tier
        // 3 the player receives "missile_cluster_3".
        player.player.set_tier(3);
    });
    const auto rewards = client.Ask<protos::Rewards>("stratoConquestHandler.endRun", tower);
    EXPECT_EQ(Protocol::ValueOf(rewards.consumables(), "missile_cluster_3"), 5);
    // The balance was read before the start, so this also requires that the run itself cost no
    // coins.
    EXPECT_EQ(client.LogIn().player_soft_currency(), before + rewards.soft());
    EXPECT_EQ(client.ErrorOf("stratoConquestHandler.endRun", tower), Codes::BadRequest);
}

TEST_F(CompetitionTest, GoldenTerritoriesHaveNoMines) {
    const auto summary = client.Ask<protos::StratoConquestSummaryResult>("stratoConquestHandler.getSummary");
    const auto& tower = *summary.towers().begin();
    const auto& territories = tower.value().configs().territories();
    const auto golden = std::ranges::find(territories, "jackpot", &protos::TerritoryConfig::type);
    protos::StratoConquestTowerIdParam args;
    args.set_tower_id(std::string(tower.key()));
    // A single draw without a loss would prove little, so it is repeated. Each round sets the
    // status and the territory again, because the draw before it may have moved the run on.
    for (int i = 0; i < 40; ++i) {
        metagame->Change([&](Request& request) {
            auto& run = *Protocol::At(*request.Find(client.playerId)->record.mutable_conquest(), args.tower_id())
                             .mutable_value();
            run.set_status("DrawingCard");
            run.set_current_territory(int(golden - territories.begin()));
        });
        const char* draw = "stratoConquestHandler.withdrawnCard";
        ASSERT_FALSE(client.Ask<protos::StratoConquestWithdrawnCardResult>(draw, args).lose());
    }
}

/// Compares diamonds and coins by their prices in the shop. A player who always pays to continue gets the most out of
/// each run.
TEST_F(CompetitionTest, PayingForConquestsBringsNoProfit) {
    const auto amountFor = [&](const char* sku) {
        const auto& products = metagame->Content().store.products();
        const auto pack = std::ranges::find(products, sku, [](auto& product) { return product.price().sku(); });
        return double(pack->content().currencies(0).amount());
    };
    // Works as a rate of exchange as long as both packs cost the same. If one holds 5'000 coins
    // and the other 100 diamonds, a diamond is worth 50 coins.
    const double coinsForADiamond = amountFor("softpack1") / amountFor("hardpack1");
    constexpr int Runs = 500;
    constexpr int64_t Start = 1'000'000;
    for (auto& tower : metagame->Content().conquest.towers()) {
        protos::StratoConquestTowerIdParam args;
        args.set_tower_id(std::string(tower.key()));
        // The second argument only tells the compiler the type of the reply; its value isn't used.
        const auto ask = [&]<class Reply>(const char* method, Reply) {
            return client.Ask<Reply>(std::string("stratoConquestHandler.") + method, args, "");
        };
        const auto run = [&] {
            ask("startRun", protos::StratoConquestStartResult());
            // Only a draw that isn't lost brings the run one territory further. After a loss the
            // player pays and draws again in the same one, so three territories with one loss take
            // four draws.
            for (int left = tower.value().configs().territories_size(); left > 0;) {
                const bool lost = ask("withdrawnCard", protos::StratoConquestWithdrawnCardResult()).lose();
                if (lost) ask("purchaseKeepPlaying", protos::Response());
                left -= !lost;
            }
            ask("endRun", protos::Rewards());
        };
        // Uses up the free runs of the day first. The clock then stands still, so all the measured
        // runs have to be paid for.
        for (int i = 0; i < tower.value().configs().amount_of_free_runs_per_day(); ++i) run();
        // Set only after the free runs, so that their rewards and costs don't count. The large
        // amount of diamonds has to last for all the runs.
        metagame->Change([&](Request& request) {
            protos::AuthenticateResponse& player = request.Find(client.playerId)->player;
            player.set_player_hard_currency(Start);
            player.set_player_soft_currency(0);
        });
        for (int i = 0; i < Runs; ++i) run();
        const auto player = client.LogIn();
        // Expresses the result in diamonds. With 990'000 left and 250'000 coins at 50 each, it is
        // -10'000 + 5'000 = -5'000, or -10 for each of the 500 runs. That lies within the accepted
        // range, between -50 and 0.
        const double gained =
            double(player.player_hard_currency() - Start) + double(player.player_soft_currency()) / coinsForADiamond;
        EXPECT_LT(gained / Runs, 0) << tower.key();
        EXPECT_GT(gained / Runs, -50) << tower.key() << " isn't worth a try";
    }
}

TEST_F(CompetitionTest, TheCupRewardsOnlyPlayersWhoScored) {
    // The refusal is in the error code of a regular reply here, so the test reads it with Ask
    // instead of ErrorOf.
    EXPECT_EQ(client.Ask<protos::ClaimRewardsResponse>("stratoCupHandler.claimRewards").error_code(),
              Codes::BadRequest);
    // Goes through a whole week in seconds, so that the score and rewards of an idle player are
    // checked on each day.
    for (int day = 0; day < 7; ++day, now += 86400) {
        const auto standing = client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
        EXPECT_EQ(standing.score(), 0);
        EXPECT_THAT(standing.achieved_rewards(), testing::Each(false));
    }
}

}  // namespace
}  // namespace Stratolance::Local
