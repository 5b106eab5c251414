/*
 * Sends arena requests through the requestor, answers them by hand and checks what the answers
 * leave in the arena, player and inbox caches. The tests of battles, purchases, squads and reports
 * load the arena with GetArena() first, because they build on the cached ranking, lineup and
 * attempts. The answer to a battle replaces the ranking and the attempts, while the cache also
 * keeps both opponents as they were before it, and the reports read both states. Two further tests
 * turn single messages into a duration text and a limited history without any request.
 */
#include "data/aircraft/AircraftData.h"
#include "libs/analytics/SentEvents.h"
#include "metagame/Support.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/ArenaReports.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagamePlayerRequestor.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

// The shared state is one answer, which a test may change before it calls GetArena() to play a
// server whose arena has changed.
class MetagameArenaTest : public MetagameTest {
protected:
    // The login makes "me" the local player, whose entry in the ranking gives LocalPosition() its
    // 2. The 120 hard currency pays for one attempt at 50 and leaves 70.
    MetagameArenaTest() {
        protos::AuthenticateResponse login;
        login.set_player_id("me");
        login.set_player_hard_currency(120);
        caches.player->UpdateCache(login);

        arena.set_enabled(true);
        arena.set_season_end_date(Now + 100'000);
        // The cache expires 300 seconds after an answer, long before the season ends at Now +
        // 100'000, so a test can tell the two limits apart.
        arena.set_client_cache_ttl_in_seconds(300);
        arena.set_match_daily_limit(5);
        // There is room for one battle and "old" takes it, so the next battle has to push it out.
        arena.mutable_battle_history()->set_battle_history_max_size(1);
        arena.mutable_battle_history()->add_battles()->set_season_id("old");
        *arena.mutable_daily_match_count_data() = Count(1);
        AddPlayer(*arena.mutable_arena_ranking_players(), "me", 2);
        AddPlayer(*arena.mutable_arena_ranking_players(), "you", 1);
        AddPlayer(*arena.mutable_challenge_lineup(), "you", 1);
    }
    static void AddPlayer(google::protobuf::RepeatedPtrField<protos::ArenaPlayerEntry>& list, const char* id,
                          int position) {
        protos::ArenaPlayerEntry& entry = *list.Add();
        entry.set_player_id(id);
        entry.set_position(position);
    }
    // The free count is what is left, not what was played, so Count(0) allows no free match. The
    // reset is a point in time, from which the daily limit applies instead of the count.
    static protos::DailyMatchCountData Count(int freeMatches) {
        protos::DailyMatchCountData count;
        count.set_free_match_count(freeMatches);
        count.set_time_to_reset(Now + 1000);
        return count;
    }
    // Call this only while the cache is empty or expired: a fresh cache succeeds without sending a
    // request, which leaves nothing to answer.
    void GetArena() {
        requestors.arena->GetArena(success, failure);
        Answer(arena);
    }

    protos::GetArenaAnswer arena;
};

TEST_F(MetagameArenaTest, FetchesTheArenaAgainWhenItIsOutdated) {
    GetArena();
    // Within the 300 seconds the cache answers by itself: success is called a second time, yet no
    // request goes out.
    requestors.arena->GetArena(success, failure);
    EXPECT_EQ(successes, 2);
    EXPECT_THAT(client.Routes(), IsEmpty());
    EXPECT_EQ(caches.arena->LocalPosition(), 2);
    // A new flag makes the cache expire at once, although its 300 seconds have not passed.
    requestors.player->ChangeFlag("de");
    Answer(protos::Response());
    EXPECT_TRUE(caches.arena->IsExpired()) << "the ranking still shows the old flag";
    GetArena();
    // The limit is inclusive: exactly 300 seconds after the answer, the cache already counts as
    // expired.
    SetTime(Now + 300);
    EXPECT_TRUE(caches.arena->IsExpired());
    // The reset time has come, so the cache reports the daily limit of 5 instead of the stored 1,
    // without asking the server.
    SetTime(Now + 1000);
    EXPECT_EQ(caches.arena->ArenaInfo()->GetDailyMatchCountData().AttemptsCount(), 5);

    // A disabled arena does not expire, even at a time past both the 300 seconds and the end of
    // the season. Otherwise it would be requested again and again for nothing.
    arena.set_enabled(false);
    GetArena();
    SetTime(Now + 1'000'000);
    EXPECT_FALSE(caches.arena->IsExpired());
}

TEST_F(MetagameArenaTest, ReportsBattlesAndBuysAttempts) {
    GetArena();
    // Gives the inbox an answer first, so that it is the battle that makes it dirty below.
    caches.inbox->UpdateCache(protos::GetPlayerInboxResponse());
    EXPECT_TRUE(requestors.arena->SimulateMatch("you", success, failure));
    // Refused although 120 would cover 50: one free attempt is on record and the battle is still
    // unanswered. The refusal shows only in the returned false and calls neither callback, which
    // is why the test ends with three successes and no failure.
    EXPECT_FALSE(requestors.arena->PurchaseArenaAttempt(50, success, failure));
    protos::ArenaMatchResponse battle;
    battle.mutable_winner()->set_player_id("me");
    battle.mutable_loser()->set_player_id("you");
    // The two players swap places. The cache must remember the old positions, 2 and 1, before it
    // takes over this ranking.
    AddPlayer(*battle.mutable_arena_ranking_players(), "me", 1);
    AddPlayer(*battle.mutable_arena_ranking_players(), "you", 2);
    battle.mutable_battle_history()->add_battles()->set_season_id("new");
    *battle.mutable_daily_match_count_data() = Count(0);
    Answer(battle);

    const MetagameArenaCache& cache = *caches.arena;
    EXPECT_EQ(cache.LocalPosition(), 1);
    EXPECT_EQ(cache.ArenaInfo()->highestAchievedPosition, 1);
    EXPECT_TRUE(caches.inbox->Dirty()) << "rewards for milestones arrive in the inbox";
    EXPECT_EQ(cache.LocalPlayerBeforeLastMatch()->position, 2);
    EXPECT_EQ(cache.OpponentBeforeLastMatch()->position, 1);
    ASSERT_EQ(cache.ArenaInfo()->battleHistory.battles.size(), 1u);
    EXPECT_EQ(cache.ArenaInfo()->battleHistory.battles[0].seasonId, "new");
    EXPECT_FALSE(cache.ArenaInfo()->GetDailyMatchCountData().CanPlay());

    EXPECT_TRUE(requestors.arena->PurchaseArenaAttempt(50, success, failure));
    protos::PurchaseArenaAttemptResponse bought;
    *bought.mutable_daily_match_count_data() = Count(0);
    // No free attempt but a paid one is enough for CanPlay(). The answer sets no balance, so the
    // 70 is the client's own 120 - 50.
    bought.mutable_daily_match_count_data()->set_paid_match_count(1);
    Answer(bought);
    EXPECT_EQ(caches.player->HardCurrency(), 70);
    EXPECT_TRUE(cache.ArenaInfo()->GetDailyMatchCountData().CanPlay());
    EXPECT_EQ(successes, 3);
    EXPECT_THAT(failures, IsEmpty());
}

TEST_F(MetagameArenaTest, SavesTheSquad) {
    GetArena();
    const std::string jet = configs.Aircrafts().Aircrafts().begin()->first;
    protos::UpdateSquadAnswer reply;
    auto add = [&](const char* slot, const std::string& aircraft) {
        protos::SquadSlot& one = *reply.mutable_squad()->add_slots();
        one.set_slot_name(slot);
        one.set_aircraft_id(aircraft);
    };
    // The three slots differ in what they count for. An empty id leaves front_bottom free, while
    // "retired" fills its slot but adds nothing to the power, since the sum equals the power of
    // the jet alone. Hence two slots are in use.
    add("rear_top", jet);
    add("front_bottom", "");
    add("rear_middle", "retired");
    requestors.arena->AddAircraftToSquad(ArenaSquadSlotName::RearTop, jet, success, failure);
    EXPECT_EQ(client.Argument<protos::UpdateAircraftOnSquadRequest>().slot_name(), "rear_top");
    Answer(reply);
    const SquadInfo& squad = caches.arena->ArenaInfo()->squad;
    EXPECT_EQ(squad.FindEmptySlot(), ArenaSquadSlotName::FrontBottom);
    EXPECT_EQ(squad.AmountOfSlotsInUse(), 2);
    EXPECT_TRUE(caches.arena->IsAircraftOnSquad(jet));
    EXPECT_EQ(squad.CalculateSquadPower(configs, caches), configs.Aircrafts().GetAircraftById(jet)->Power());

    // Differs from the first slot only in its capital letter. The whole answer then counts as a
    // failure, and the squad keeps its three slots instead of taking over a part of the reply.
    add("Rear_top", jet);
    requestors.arena->RemoveAircraftFromSquad(ArenaSquadSlotName::RearTop, success, failure);
    Answer(reply);
    EXPECT_EQ(failures.size(), 1u);
    EXPECT_EQ(caches.arena->ArenaInfo()->squad.slots.size(), 3u);
}

// The whole part of the duration counts as minutes, and its first two decimals are shown as
// seconds: 75.456 becomes 1 hour, 15 minutes and 45. For 3725 minutes, which are 62 hours and 5
// minutes, the text shows 02:05. A negative duration becomes zero.
TEST(ArenaBattleHistory, CalculatesHowLongAgoABattleWas) {
    const std::pair<double, const char*> cases[] = {
        {75.456, "01:15:45"}, {3, "00:03:00"}, {3725, "02:05:00"}, {-4, "00:00:00"}};
    for (auto& [seconds, text] : cases) {
        protos::BattleStatistics message;
        message.set_match_duration(seconds);
        EXPECT_EQ(BattleStatistics(message).matchDurationFormatted, text);
    }
}

TEST_F(MetagameArenaTest, KeepsAsManyBattlesAsTheServerWants) {
    // With a limit of 2, the third battle pushes one out. A limit of 0 means no limit, so all
    // three stay.
    for (const auto& [maxSize, kept] : {std::pair(2, 2u), std::pair(0, 3u)}) {
        protos::BattleHistoryCollection message;
        message.set_battle_history_max_size(maxSize);
        BattleHistoryCollection history(message);
        for (int i = 0; i < 3; ++i) history.AddInFirstPosition(ArenaBattleHistory(protos::ArenaBattleHistory()));
        EXPECT_EQ(history.battles.size(), kept) << maxSize;
    }
}

TEST_F(MetagameArenaTest, ScreensReportWhoFightsWhom) {
    Support::SentEvents events;
    // Needs at least one sent event, because back() must not be called on an empty list.
    const auto last = [&] { return events.all.back().parameters; };
    // Without a loaded arena there is no battle to describe, so no event is sent.
    ArenaReports::ArenaBattleStarted(*caches.arena);
    EXPECT_TRUE(events.all.empty());
    arena.mutable_challenge_lineup(0)->set_squad_power(70);
    GetArena();
    ArenaReports::ArenaOpponentListDisplayed(*caches.arena, 100);
    EXPECT_EQ(last().at("Opponents"), R"([{"PlayerId":"you","PlayerRank":1,"SquadPower":70,"Trophies":0}])");
    // The differences are 2 - 1 = 1 in rank and 100 - 70 = 30 in power. The list position counts
    // from 0.
    ArenaReports::ArenaOpponentSelected(*caches.arena, 100, caches.arena->ArenaInfo()->challengeLineup[0]);
    EXPECT_EQ(last().at("RankDifference"), "1");
    EXPECT_EQ(last().at("PowerDifference"), "30");
    EXPECT_EQ(last().at("ListPosition"), "0");

    requestors.arena->SimulateMatch("you");
    protos::ArenaMatchResponse battle;
    battle.mutable_winner()->set_player_id("me");
    battle.mutable_loser()->set_player_id("you");
    // The new ranking leaves this player out, so the rank 2 in "OpponentAfter" has to come from
    // here. The winner has no position set, so the 1 in "PlayerAfter" comes from the ranking.
    battle.mutable_loser()->set_position(2);
    AddPlayer(*battle.mutable_arena_ranking_players(), "me", 1);
    // The opponent's squad comes first, so the report has to pick squads by player id and not by
    // their order.
    for (const char* id : {"you", "me"}) battle.add_arena_squad_info()->set_player_id(id);
    protos::ArenaAircraft aircraft;
    // The report must print the float in its short form. Widened to a double it would read
    // 2.6500000…
    aircraft.mutable_arena_aircraft_attributes()->set_fire_rate(2.65f);
    Protocol::Set(*battle.mutable_arena_squad_info(1)->mutable_arena_aircrafts(), "dart", aircraft);
    *battle.mutable_daily_match_count_data() = Count(0);  // This was the last attempt of the day.
    Answer(battle);
    ArenaReports::ArenaBattleStarted(*caches.arena);
    // The attempt is judged by the count before the battle, when one free match was left. The
    // answer has already set it to 0.
    EXPECT_EQ(last().at("AttemptType"), "Free");
    EXPECT_EQ(last().at("PlayerWon"), "True");
    EXPECT_EQ(last().at("Player"), R"({"PlayerId":"me","PlayerRank":2,"SquadPower":0,"Trophies":0})");
    EXPECT_EQ(last().at("PlayerAfter"), R"({"PlayerId":"me","PlayerRank":1,"SquadPower":0,"Trophies":0})");
    EXPECT_EQ(last().at("OpponentAfter"), R"({"PlayerId":"you","PlayerRank":2,"SquadPower":0,"Trophies":0})");
    EXPECT_THAT(last().at("PlayerSquad"), testing::HasSubstr(R"("FireRate":2.65,)"));
    EXPECT_EQ(last().at("TargetSquad"), R"({"PlayerId":"you","ArenaAircrafts":{}})");
}
