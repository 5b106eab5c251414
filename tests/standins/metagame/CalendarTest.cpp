/*
 * Plays through days, weeks and months of the game by moving the fixture's clock, and checks what
 * the server makes of each date: seasons, league weeks, arms races, reward calendars, offers,
 * energy and memberships. Many of the tests set the clock wrong, log in and set it right again,
 * because the server must neither take something away nor pay twice for that. State is prepared
 * with Change, which edits the account directly, and read back through the client's requests.
 * Since the server brings an account up to date when it gets a request, the order of clock steps
 * and requests matters: a date at which nobody asks leaves no trace. The last tests let a
 * simulated player play for months and check the economy.
 */
#include <set>

#include <gmock/gmock.h>

#include "data/economy/EnergyData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/game/DivAduzData.h"
#include "data/store/AdsData.h"
#include "engine/base/Json.h"
#include "protocol/account_match/profile.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/quest.pb.h"
#include "protocol/economy/select_decal.pb.h"
#include "protocol/economy/set_league_score.pb.h"
#include "protocol/economy/store_delivery_response.pb.h"
#include "protocol/economy/use_ads_time_skip.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "protocol/platform/store/get_pending_orders_response.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"
#include "protocol/platform/store/subscription_cheats_handler.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "standins/metagame/DailyPlayer.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/SaveMaker.h"
#include "standins/metagame/Support.h"
#include "store/daily-login-rewards/collect_track_reward_args.pb.h"
#include "store/daily-login-rewards/collect_track_reward_response.pb.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"
#include "support/ChangedContent.h"

namespace Stratolance::Local {
namespace {

struct CalendarTest : MetagameTest {
    using MetagameTest::MetagameTest;

    // Created after the base class has set up the metagame, at the clock's first time. Tests that
    // need an account from another moment clear its playerId and call CreateAccount again.
    Client client = NewPlayer();

    // Returns the first active battle pass. Some tests call it just for its effect: after the
    // request the account has a record of the pass, which mutable_battle_passes(0) needs.
    protos::BattlePass Season() {
        return client.Ask<protos::GetActiveBattlePassesResponse>("battlePassHandler.getActiveBattlePasses")
            .battle_passes(0);
    }
    // Looks up the account anew for each call, by the client's current playerId, so it also works
    // after CreateAccount. The account must exist, because the result of Find is used unchecked.
    void Change(const std::function<void(Request&, Account&)>& change) {
        metagame->Change([&](Request& request) { change(request, *request.Find(client.playerId)); });
    }
    // Adds up the rewards of the letters without collecting them, so the sum grows with each new
    // letter and shrinks when one expires. Tests compare it with an earlier sum or with the exact
    // total.
    protos::Rewards Inbox() {
        protos::Rewards sum;
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        for (auto& message : inbox.inboxes()) AddRewards(message.rewards(), sum);
        return sum;
    }
    /// Returns the number of diamonds that the premium calendar brings from firstDay to its end. Days start at 1.
    int64_t DiamondsOfBoughtCalendar(size_t firstDay = 1) const {
        const auto& days =
            metagame->Content().configs.RewardsCalendar().GetPremiumCalendarByID("premium_week")->rewards;
        int64_t sum = 0;
        // The day is one more than its index. With firstDay 2 the sum leaves out days[0], and with
        // a firstDay after the end it is 0.
        for (size_t day = firstDay; day <= days.size(); ++day) sum += days[day - 1].currency.hard;
        return sum;
    }
    // A product may still be listed when it is sold out, so being in the list isn't enough: its
    // supply counts too.
    bool Sells(const std::string& productId) {
        const auto store = client.Ask<protos::v1::GetStoreContentResponse>("storeHandler.getStoreContent");
        return std::ranges::any_of(store.store_content().products(),
                                   [&](auto& product) { return product.id() == productId && product.supply() > 0; });
    }
};

/// Content whose arms race has fixed points and milestones, so that tests can rely on them.
struct KnownArmsRace {
    KnownArmsRace() {
        content.Change("server/arms-race.json", [](Engine::Json& races) {
            Engine::Json& race = races["armsRaceOuterEvents"][0];
            race["outerEventMilestoneRewards"] = Engine::ParseJson(
                R"([{"score": 50, "rewards": [{"id": "soft", "type": "softCurrency", "amount": 1000}]}])");
            // Each inner event gets the same table, so it doesn't matter which one is running when
            // a test starts. A score of 60 reaches two milestones, worth 300 coins and 10 + 20
            // points for the week; a score of 120 reaches all three, worth 70 points.
            for (auto& event : race["armsRaceInnerEvents"]) {
                event["scoreActions"] = {{"equip_decal", 1}};  // per hour that the decal lasts
                event["milestoneRewards"] = Engine::ParseJson(R"([
                    {"score": 20, "rewards": [{"id": "soft", "type": "softCurrency", "amount": 300},
                                              {"id": "milestoneScore", "type": "milestoneScore", "amount": 10}]},
                    {"score": 60, "rewards": [{"id": "milestoneScore", "type": "milestoneScore", "amount": 20}]},
                    {"score": 120, "rewards": [{"id": "milestoneScore", "type": "milestoneScore", "amount": 40}]}])");
            }
        });
    }
    Support::ChangedContent content;
};

// The order of the base classes matters: KnownArmsRace is constructed first, so the changed
// content is complete when CalendarTest gets its folder, and it is destroyed last, so it outlives
// the metagame that uses it.
struct ArmsRaceCalendarTest : KnownArmsRace, CalendarTest {
    ArmsRaceCalendarTest() : CalendarTest(content.folder) {}
};

/// A device with an empty battery may start with a clock that is years ahead or behind.
TEST_F(CalendarTest, AWrongClockCostsNothing) {
    constexpr int64_t Years = 5 * 365 * Day;
    for (const int64_t error : {Years, -Years}) {
        client.playerId.clear();
        client.CreateAccount();
        // Milestones are counted from 0, so the points of milestone 9 are those of level 10, which
        // is checked after the clock is right again. Asking for the season also creates the record
        // that the change below edits.
        const int64_t points = Season().milestones(9).points();
        Change([&](Request& request, Account& player) {
            BuyBattlePassPremium(request, player, "battlepass.premium");
            player.record.mutable_battle_passes(0)->set_experience(points);
        });
        now += error;
        // Touches the parts that depend on the date while the clock is wrong: login, season,
        // quests, calendar and the search for a match. Each of them could store a time that is
        // years off.
        client.LogIn();
        Season();
        client.Ask<protos::GetQuestsResponse>("questsHandler.getQuests");
        client.Ask<protos::v1::daily::GetAllRewardTracksResponse>("dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        protos::FindMatchArgs search;
        search.set_game_mode("deathmatch");
        client.Ask<protos::Response>("matchmakingHandler.findMatch", search);

        now -= error;
        client.LogIn();
        EXPECT_TRUE(Season().paid_for_premium()) << error;
        EXPECT_EQ(Season().level(), 10) << error;
        // A quest that was handed out with the clock ahead would expire in five years. It has to
        // be replaced by one that ends within a day.
        EXPECT_LE(client.Ask<protos::GetQuestsResponse>("questsHandler.getQuests").active_quests(0).expires_at(),
                  now + Day);
        const auto world = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getGlobalPlayerLeaderboard");
        EXPECT_LT(world.leaders(0).score(), 2'000'000) << "neighbours didn't fly for five years";
        // One right day has to be enough to fill the tank. If the recharging still counted from a
        // time five years ahead, it would stay empty for years.
        now += Day;
        EXPECT_EQ(client.LogIn().player_energy().charges(), metagame->Content().configs.Energy().MaxCharges()) << error;
        const auto tracks = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        const auto& days = tracks.reward_tracks(0).daily_rewards();
        EXPECT_GE(std::ranges::count(days, protos::v1::daily::CLAIMED, &protos::v1::daily::DailyReward::status), 2);
    }
}

TEST_F(CalendarTest, AGameThatWasFirstStartedWithTheClockAheadBeginsAnew) {
    const auto bestScore = [&] {
        const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getGlobalPlayerLeaderboard");
        return board.leaders(0).score();
    };
    const int64_t first = now;
    now += 200 * Day;
    metagame.emplace("", "new-economy");
    client.playerId.clear();
    client.CreateAccount();
    // On these seven days the creation date still lies about 200 days in the future. The server
    // leaves it alone for now, because a clock that is behind looks just the same.
    for (now = first; now < first + 7 * Day; now += Day) {
        EXPECT_GT(client.LogIn().created_at_unix(), now) << "the clock may be behind now";
    }
    // It is already the eighth day, but nobody has logged in on it yet, so the scores are still
    // those of a world that hasn't begun. The login below is what starts the game anew.
    EXPECT_LT(bestScore(), 1000);
    for (int day = 0; day < 2; ++day, now += Day) {
        const protos::AuthenticateResponse player = client.LogIn();
        // The new creation date is the first day with the right clock, not the day on which the
        // server decided to begin anew. The scores of the neighbours then count from there as
        // well.
        EXPECT_EQ(player.created_at_unix(), first);
        EXPECT_EQ(player.server_data().liveops_reference_unix(), first);
        EXPECT_GT(bestScore(), 100'000);
    }
}

TEST_F(CalendarTest, AClockThatIsBehindChangesNoCreationDate) {
    const int64_t created = now;
    // The account is used a month after its creation, which the one in the test above was not. So
    // when the clock then shows a time long before the creation, it is the clock that is wrong.
    now += 30 * Day;
    client.LogIn();
    now -= 2000 * Day;
    // These are 40 days with a creation date in the future, far more than the seven after which
    // the game above began anew.
    for (int day = 0; day < 40; ++day, now += Day) client.LogIn();
    now = created + 80 * Day;
    EXPECT_EQ(client.LogIn().created_at_unix(), created);
}

TEST_F(CalendarTest, BattlePassesGoOnAfterTheClockWasAhead) {
    constexpr int64_t Years = 5 * 365 * Day;
    now += Years;
    client.LogIn();
    Season();
    now -= Years;
    // 90 days are more than three seasons of 28 days, so the changes from one season to the next
    // are covered too. A season left over from the years ahead would fail the first check, because
    // it starts after now.
    for (int day = 0; day < 90; ++day, now += Day) {
        client.LogIn();
        const protos::BattlePass season = Season();
        EXPECT_LE(season.start_date(), now);
        EXPECT_LE(season.end_date(), now + 28 * Day);
        EXPECT_GT(season.end_date(), now);
    }
}

TEST_F(CalendarTest, AWrongClockSettlesEachLeagueWeekOnce) {
    constexpr int64_t Years = 5 * 365 * Day, Week = 7 * Day;
    // A new account is used for each error. An error of exactly one week is the hard case: the
    // week that ends too early is the one that the player is still in.
    for (const int64_t error : {Years, Week, -Week, -Years}) {
        metagame->ServeTesters();
        client.playerId.clear();
        client.CreateAccount();
        protos::SetLeagueScore league, best;
        // The same message type serves both cheats, so its score holds the league's index in the
        // first call and the player's score in the second.
        league.set_score(5);
        best.set_score(1'000'000);
        client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueIndex", league);
        client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueScore", best);
        now += error;
        client.LogIn();
        now -= error;
        client.LogIn();
        // The first right week ends with a score of 1'000'000 and leads from league 5 to 6. The
        // week after it has no score and leads back to 5. A week that was settled twice, or not at
        // all, would end in another league.
        now += Week;
        EXPECT_EQ(client.LogIn().league_index(), 6) << error;
        now += Week;
        EXPECT_EQ(client.LogIn().league_index(), 5) << error << ": nobody played in the second week";
    }
}

TEST_F(CalendarTest, ALeagueWeekThatEndedTooEarlyIsSettledAgain) {
    constexpr int64_t Week = 7 * Day;
    metagame->ServeTesters();
    const auto score = [&](const char* what, int64_t value) {
        protos::SetLeagueScore args;
        args.set_score(value);
        client.Ask<protos::Response>(std::string("leaguesCheatsHandler.setLeague") + what, args);
    };
    // Logs in one week ahead and returns the league that this gives. It sets the clock back but
    // doesn't log in again, so the week is only reopened by the caller's next login.
    const auto leagueAhead = [&] {
        now += Week;
        const auto player = client.LogIn();
        now -= Week;
        return player.league_index();
    };
    score("Index", 5);
    EXPECT_EQ(leagueAhead(), 4) << "the player hadn't played yet";
    // The relegation to league 4 is undone, because by the right clock the week is still running.
    EXPECT_EQ(client.LogIn().league_index(), 5);
    score("Score", 1'000'000);
    const int64_t before = client.LogIn().player_hard_currency();
    EXPECT_EQ(leagueAhead(), 6);
    // The week is open again but the diamonds for the promotion stay. They are the reason why the
    // server has to remember that this promotion was paid.
    const int64_t rewarded = client.LogIn().player_hard_currency();
    EXPECT_GT(rewarded, before);
    now += Week;
    const auto player = client.LogIn();
    // The league is 6 and not 7: settling the same week again starts from league 5, not from the
    // result of the early settlement.
    EXPECT_EQ(player.league_index(), 6);
    EXPECT_EQ(player.player_hard_currency(), rewarded) << "each promotion is rewarded once";
}

/// For example, the player has set the clock ahead day by day, to collect rewards.
TEST_F(CalendarTest, SeveralLeagueWeeksThatEndedTooEarlyAreSettledAgain) {
    constexpr int64_t Week = 7 * Day;
    metagame->ServeTesters();
    protos::SetLeagueScore league, best;
    league.set_score(5);
    best.set_score(1'000'000);
    client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueIndex", league);
    // Each login ends one more week without a score. Afterwards league 5 has to come back, so it
    // isn't enough to undo the last of the three weeks.
    for (int week = 0; week < 3; ++week) {
        now += Week;
        client.LogIn();
    }
    now -= 3 * Week;
    EXPECT_EQ(client.LogIn().league_index(), 5);
    client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueScore", best);
    now += Week;
    EXPECT_EQ(client.LogIn().league_index(), 6);
}

TEST_F(ArmsRaceCalendarTest, WhatExpiredWhileTheClockWasAheadIsRestored) {
    const auto race = [&] {
        return client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents").outer_events(0);
    };
    // The first request creates the record of the race, which the change below edits.
    race();
    protos::SelectDecalArgs wear;
    wear.set_decal_id("bullseye");
    // The decal brings the running event one point for each hour that it lasts. That is enough for
    // the milestone at 20, with its 300 coins and 10 points, but not for the one at 60.
    client.Ask<protos::Response>("decalHandler.selectDecal", wear);
    Change([](Request&, Account& player) {
        player.record.mutable_arms_race()->set_score(60);
        protos::Rewards letter;
        letter.set_hard(5);
        SendToInbox(player, "title", "text", letter, 3 * Day);
    });
    for (int i = 0; i < 2; ++i) {
        now += 90 * Day;
        EXPECT_EQ(client.LogIn().decals_size(), 0);
        EXPECT_EQ(race().score(), 0);
        EXPECT_EQ(Inbox().hard(), 0);
        // Goes back one minute less than it went ahead, so the right time moves on a little
        // between the two rounds, as it does for a real player.
        now -= 90 * Day - 60;
        EXPECT_EQ(client.LogIn().decals_size(), 1);
        // The 60 points that were set and the 10 of the reached milestone make 70. In the second
        // round it must still be 70, so the milestone's points are added once.
        EXPECT_EQ(race().score(), 70) << "with 10 points for the decal";
        EXPECT_EQ(Inbox().hard(), 5);
    }
    // While the clock was ahead, the unclaimed milestones were sent as letters: 300 coins from the
    // event and 1000 for the 50 points of the week. The second trip ahead must not send them
    // again.
    EXPECT_EQ(Inbox().soft(), 1300) << "each milestone is paid once";
}

TEST_F(CalendarTest, WhatStartedWhileTheClockWasBehindLastsItsFullTime) {
    const auto wear = [&](const char* decal) {
        protos::SelectDecalArgs args;
        args.set_decal_id(decal);
        client.Ask<protos::Response>("decalHandler.selectDecal", args);
    };
    Change([](Request&, Account& player) { player.AddItems("shark_teeth", 1); });
    wear("bullseye");
    now -= 400 * Day;
    EXPECT_EQ(client.LogIn().decals_size(), 1);
    wear("shark_teeth");
    // The end times of the pass, the multiplier and the letter are computed from a clock that is
    // 400 days behind.
    Change([&](Request&, Account& player) {
        player.AddPassTime(Day);
        player.player.mutable_rewards_multiplier()->set_active_until_unix(now + Day);
        protos::Rewards letter;
        letter.set_hard(5);
        SendToInbox(player, "title", "text", letter, 3 * Day);
    });
    // The clock is right again, ten minutes after the start. By its stored time the pass ended 399
    // days ago, so the server has to move such times along with the clock for the checks below to
    // hold.
    now += 400 * Day + 600;
    const protos::AuthenticateResponse player = client.LogIn();
    EXPECT_EQ(player.decals_size(), 2);
    EXPECT_GT(player.div_aduz_pass_until(), now);
    EXPECT_GT(player.rewards_multiplier().active_until_unix(), now);
    EXPECT_EQ(Inbox().hard(), 5);
    // The moved times must still end: after 30 more days both decals and the letter are gone.
    now += 30 * Day;
    EXPECT_EQ(client.LogIn().decals_size(), 0);
    EXPECT_EQ(Inbox().hard(), 0);
}

TEST_F(CalendarTest, EveryPartOfARewardIsGranted) {
    protos::Rewards all, sum;
    FillUp(all);
    // Adding to an empty sum has to give the same message again. A field that AddRewards left out
    // would be absent from the text of sum, so the comparison also covers fields that are added to
    // the message later.
    AddRewards(all, sum);
    EXPECT_EQ(Protocol::ToText(sum), Protocol::ToText(all));
    protos::Rewards premium;
    // This part is a switch and not an amount, so granting it has to change the season.
    premium.set_battle_pass_premium(true);
    Change([&](Request&, Account& player) { player.Grant(premium); });
    EXPECT_TRUE(Season().paid_for_premium());
}

TEST_F(CalendarTest, UnclaimedRewardsAreSentToTheInbox) {
    const protos::BattlePass season = Season();
    // The division drops the remainder, so the ID stays the same for 28 days. With days of 86'400
    // seconds, the time 1'796'000'000 is in period 742, which gives the ID 7421.
    EXPECT_EQ(season.id(), now / (28 * Day) * 10 + 1) << "as in version 1.1, to which the operator may go back";
    client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
    const auto& race = metagame->Content().armsRace.arms_race_outer_events(0).outer_event_milestone_rewards();
    Change([&](Request&, Account& player) {
        player.record.mutable_battle_passes(0)->set_experience(season.milestones(0).points());
        // The score of the second milestone reaches the first one too, and both are expected in
        // the inbox below.
        player.record.mutable_arms_race()->set_score(race[1].score());
    });
    // The end date itself already belongs to the next season, so the level is 0 again. The
    // requests at this time are what sends the unclaimed rewards.
    now = season.end_date();
    client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
    EXPECT_EQ(Season().level(), 0);
    const protos::Rewards waiting = Inbox();
    EXPECT_EQ(waiting.soft(), metagame->Content().battlePasses[0].free[0].amount + race[0].rewards(0).amount());
    EXPECT_GE(waiting.hard(), race[1].rewards(0).amount());
}

TEST_F(ArmsRaceCalendarTest, UnclaimedArmsRaceMilestonesBringTheirPointsToo) {
    const auto race = [&] {
        return client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents").outer_events(0);
    };
    constexpr int64_t EventLength = Day / 3;
    // An event lasts eight hours, so this is the index of the one that is running: 26 hours after
    // the start of the week it is 3. The two events after it must belong to the same week.
    const int today = int((now - race().outer_event_start_date()) / EventLength);
    Change([&](Request&, Account& player) {
        // A score of 60 reaches the milestones at 20 and 60 of each event, which bring 300 coins
        // and 10 + 20 points.
        for (int i = 0; i < 3; ++i) player.record.mutable_arms_race()->mutable_events(today + i)->set_score(60);
    });
    EXPECT_EQ(Inbox().soft(), 0) << "the player can still claim it";
    now += EventLength;
    EXPECT_EQ(Inbox().soft(), 300);
    EXPECT_EQ(race().score(), 30);
    protos::ClaimArmsRaceMilestoneArgs late;
    late.set_outer_event_unique_id(race().outer_event_unique_id());
    late.set_inner_event_unique_id(race().inner_event_infos(today).inner_event_unique_id());
    late.set_milestone_score(20);
    // The letter has been sent already, so the claim is answered without an error but must not
    // bring the 300 coins a second time.
    EXPECT_EQ(client.ErrorOf("armsRaceHandler.claimMilestone", late), "");
    EXPECT_EQ(Inbox().soft(), 300);
    // All three events are over now: 900 coins, and 3 * 30 = 90 points for the week, which is more
    // than the 50 that its milestone needs.
    now += 2 * EventLength;
    EXPECT_EQ(Inbox().soft(), 3 * 300);
    now = race().outer_event_end_date();
    EXPECT_EQ(client.ErrorOf("armsRaceHandler.claimMilestone", late), "") << "the claim arrived a moment too late";
    EXPECT_EQ(Inbox().soft(), 3 * 300 + 1000) << "90 points reach the week's first milestone";
}

TEST_F(ArmsRaceCalendarTest, UnclaimedPointsCountForTheWeekBeforeTheirLettersAreFetched) {
    const auto events = client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
    const protos::OuterEventInfo& week = events.outer_events(0);
    constexpr int64_t EventLength = Day / 3;
    const int today = int((now - week.outer_event_start_date()) / EventLength);
    Change([&](Request&, Account& player) {
        // 120 reaches all three milestones of an event, so each of the two events is worth 70
        // points.
        for (int i = 0; i < 2; ++i) player.record.mutable_arms_race()->mutable_events(today + i)->set_score(120);
    });
    // The first event is over and its 70 points are enough for the week's milestone at 50. The
    // test doesn't fetch the inbox, so the claim has to count these points itself.
    now += EventLength;
    protos::ClaimArmsRaceMilestoneArgs claim;
    claim.set_outer_event_unique_id(week.outer_event_unique_id());
    claim.set_milestone_score(50);
    const auto won = client.Ask<protos::ClaimArmsRaceMilestoneResponse>("armsRaceHandler.claimMilestone", claim);
    EXPECT_EQ(won.rewards().soft(), 1000);
    now += EventLength;
    // The leaderboard has to do the same for the second event, which gives 140 points.
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getArmsRacePlayerLeaderboard",
                                                             protos::GetArmsRaceLeaderboardArgs());
    EXPECT_EQ(board.player().score(), 2 * (10 + 20 + 40));
}

TEST_F(CalendarTest, AFullTankStaysFullWhenItGrows) {
    const auto charges = [&] { return client.LogIn().player_energy().charges(); };
    const auto full = charges();
    Change([](Request&, Account& player) { player.AddPassTime(Day); });
    // The pass makes the tank larger, and the new charges are there at once instead of having to
    // be recharged.
    EXPECT_EQ(charges(), full + metagame->Content().configs.DivAduz().GetByTier(1).modifiers.extraEnergyCharges);
    // The pass ends after this day, and the extra charges go with it. The last check shows that
    // the tank isn't simply reported as full.
    now += Day;
    EXPECT_EQ(charges(), full);
    Change([](Request&, Account& player) { player.ConsumeEnergy(1); });
    EXPECT_EQ(charges(), full - 1);
}

TEST_F(CalendarTest, ProfilesHideExpiredDecalsOfAbsentPlayers) {
    protos::SelectDecalArgs wear;
    wear.set_decal_id("bullseye");
    client.Ask<protos::Response>("decalHandler.selectDecal", wear);
    Client visitor = NewPlayer();
    protos::GetProfileArgs whom;
    whom.set_player_id(client.playerId);
    // The visitor asks, and the owner doesn't log in again. So nothing has removed the expired
    // decal from the owner's account, and the profile has to compare its end with the clock.
    const auto worn = [&] { return visitor.Ask<protos::Profile>("playerHandler.getProfile", whom).decals_size(); };
    EXPECT_EQ(worn(), 1);
    now += 90 * Day;
    EXPECT_EQ(worn(), 0);
}

TEST_F(CalendarTest, YearlyEventsComeAgainWhileTheServerRuns) {
    now = 1'796'000'000;  // after the first saucer event
    // The server is started once, and in the loop Update alone has to bring the next event. The
    // year may have 366 days, hence the upper bound.
    StartMetagame();
    for (int year = 0; year < 3; ++year, now += 365 * Day) {
        metagame->Update();
        const Engine::Json config = Engine::ParseJson(metagame->Content().documents[0].data);
        const Engine::Json& saucers = config["SeasonalEvents"]["Ufo"]["LiveOpsInfo"];
        const int64_t end = saucers["StartUnix"].get<int64_t>() + saucers["Duration"].get<int64_t>();
        EXPECT_GE(end, now) << year;
        EXPECT_LT(end, now + 366 * Day) << year;
    }
}

TEST_F(CalendarTest, RewardsFitThePlayersTier) {
    const auto askForTracks = [&] {
        return client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
    };
    askForTracks();  // the calendar begins while the player still has the first tier
    Change([](Request&, Account& player) { player.player.set_tier(3); });
    // Collects the names of the items by who gives them, so that one rule can be checked for all
    // givers at the end.
    std::map<std::string, std::set<std::string>> gifts;
    for (int day = 0; day < 7; ++day) {
        now += Day;
        gifts["free item"].insert(client.LogIn().free_item().type());
    }
    const auto tracks = askForTracks();
    for (auto& track : tracks.reward_tracks()) {
        for (auto& day : track.daily_rewards()) {
            for (auto& item : day.rewards().items()) gifts["calendar"].insert(item.id());
        }
    }
    const protos::BattlePass season = Season();
    for (auto& milestone : season.milestones()) {
        for (auto& lane : milestone.achievements()) {
            for (auto& item : lane.rewards().consumables()) gifts["pass"].insert(item.key());
        }
    }
    const auto contracts =
        client.Ask<protos::MilitaryContractsSummaryResponse>("militaryContractsHandler.getSummary").contracts();
    for (auto& contract : contracts) {
        for (auto& item : contract.value().item().consumables()) gifts["contract"].insert(item.key());
    }
    const auto store = client.Ask<protos::v1::GetStoreContentResponse>("storeHandler.getStoreContent").store_content();
    for (auto& product : store.products()) {
        for (auto& item : product.content().items()) {
            if (item.type() == "consumable") gifts["offer"].insert(item.id());
        }
    }
    // The purchase is recorded with the store's name for the product, while the claim uses the
    // product ID without the last part. The transaction ID connects the two.
    metagame->AddPurchase(client.playerId, "offer.starter.2", "paid");
    protos::v1::ClaimOrderArgs claim;
    claim.set_product_id("offer.starter");
    claim.set_transaction_id("paid");
    const auto order = client.Ask<protos::v1::ClaimProductOrderResponse>("storeHandler.claimProductOrder", claim);
    const auto delivery = Protocol::Decode<protos::StoreDeliveryResponse>(order.payload());
    for (auto& result : delivery->deliver_results()) {
        for (auto& item : result.rewards().consumables()) gifts["purchase"].insert(item.key());
    }
    // A giver without items has no entry, and the loop below would pass over it in silence. The
    // six are the free item, the calendar, the pass, the contracts, the offers and the purchase.
    EXPECT_EQ(gifts.size(), 6u);
    for (auto& [giver, items] : gifts) {
        // The last part of an item's name is its tier. Items of tier 3 must occur and those of
        // tier 1 must not, while tier 2 is accepted.
        EXPECT_THAT(items, testing::Contains(testing::EndsWith("_3"))) << giver;
        EXPECT_THAT(items, testing::Not(testing::Contains(testing::EndsWith("_1")))) << giver;
    }
}

/// The game has fetched the calendar before, and adds what it says.
TEST_F(CalendarTest, ARewardThatWaitsStaysTheSameInAHigherTier) {
    const auto day = [&](int number) {
        const auto tracks = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        return tracks.reward_tracks(0).daily_rewards(number - 1);
    };
    day(1);
    now += Day;
    // Day 2 has this status although its reward is only collected further down.
    ASSERT_EQ(day(2).status(), protos::v1::daily::CLAIMED);
    const std::string waiting(day(2).rewards().items(0).id());
    Change([](Request&, Account& player) { player.player.set_tier(3); });
    protos::v1::daily::CollectTrackRewardArgs second;
    second.set_track_id("monthly_pilot");
    second.set_day(2);
    const auto collected = client.Ask<protos::v1::daily::CollectTrackRewardResponse>(
        "dailyLoginRewardsHandler.collectTrackReward", second);
    // The item is the one that was shown before the tier changed. Day 4 hasn't come yet, so it
    // follows the new tier.
    EXPECT_EQ(collected.delivered_rewards().items(0).id(), waiting);
    EXPECT_THAT(std::string(day(4).rewards().items(0).id()), testing::EndsWith("_3"));
}

TEST_F(CalendarTest, TestersCanSkipToTheNextArmsRaceEvent) {
    // Returns the IDs of the week and of the event that is running. The end of an event is
    // excluded, so at the moment of a change just the new one matches.
    const auto running = [&] {
        const auto races = client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents");
        for (auto& event : races.outer_events(0).inner_event_infos()) {
            if (event.inner_event_start_date() <= now && now < event.inner_event_end_date()) {
                return races.outer_events(0).outer_event_unique_id() + " " + event.inner_event_unique_id();
            }
        }
        return std::string("none");
    };
    std::set<std::string> seen{running()};
    for (const ArmsRaceStep step : {ArmsRaceStep::InnerEvent, ArmsRaceStep::OuterEvent}) {
        Change([&](Request&, Account& player) { GoAheadInArmsRace(player, step); });
        // insert reports whether the pair is new, so each step has to lead to an event that wasn't
        // running before.
        EXPECT_TRUE(seen.insert(running()).second);
    }
    // Needed because "none" would also count as new the first time.
    EXPECT_FALSE(seen.contains("none"));
}

TEST_F(CalendarTest, TheShopHidesProductsThatThePlayerOwns) {
    EXPECT_TRUE(Sells("offer.titan"));
    const auto buy = [&](const char* sku, const char* productId) {
        // Each purchase gets its own order ID, so buying three times isn't taken for one purchase
        // that is reported again.
        const std::string order = Engine::NewUuid();
        metagame->AddPurchase(client.playerId, sku, order);
        protos::v1::ClaimOrderArgs claim;
        claim.set_product_id(productId);
        claim.set_transaction_id(order);
        client.Ask<protos::v1::ClaimProductOrderResponse>("storeHandler.claimProductOrder", claim);
    };
    for (int i = 0; i < 3; ++i) buy("offer.supply.5", "offer.supply");
    EXPECT_FALSE(Sells("offer.supply"));
    now += Day;
    EXPECT_TRUE(Sells("offer.supply")) << "daily";
    buy("offer.titan.10", "offer.titan");
    EXPECT_FALSE(Sells("offer.titan"));

    // Buys the calendar again while the first one is still running.
    buy("premiumcalendar.week", "premium_week");
    const int64_t before = Inbox().hard();
    buy("premiumcalendar.week", "premium_week");
    // No day of the calendar has been collected, so the inbox has to gain the diamonds of one
    // whole calendar: the second purchase must neither be lost nor count twice.
    EXPECT_EQ(Inbox().hard(), before + DiamondsOfBoughtCalendar());
}

TEST_F(CalendarTest, ShardsAndSeveralBoxesOfAProductArrive) {
    protos::v1::Product sold;
    sold.set_id("offer");
    auto& shards = *sold.mutable_content()->add_currencies();
    shards.set_name("rare_shard");
    shards.set_amount(20);
    Change([&](Request& request, Account& player) {
        player.player.set_player_has_converted(true);  // so there is no welcome gift
        const auto pay = [&](const char* order) {
            request.database.Run("INSERT INTO purchase(id, player, sku, claimed) VALUES(?, ?, 'offer', 0)", order,
                                 player.Id());
            // Stores the product as it is at this moment. The first order therefore holds just the
            // shards, and the boxes that are added to sold afterwards are part of the second one.
            request.database.Run("INSERT INTO sold(purchase, product) VALUES(?, ?)", order, Protocol::Encode(sold));
        };
        pay("shards");
        auto& boxes = *sold.mutable_content()->add_items();
        boxes.set_type("lootbox");
        boxes.set_id("lootbox.gold");
        boxes.set_metadata(R"({"Amount": 3})");
        pay("shards and boxes");
    });
    const auto claim = [&](const char* order) {
        protos::v1::ClaimOrderArgs args;
        args.set_product_id("offer");
        args.set_transaction_id(order);
        const auto reply = client.Ask<protos::v1::ClaimProductOrderResponse>("storeHandler.claimProductOrder", args);
        return Protocol::Decode<protos::StoreDeliveryResponse>(reply.payload()).value();
    };
    const auto shardsOf = [](const protos::Rewards& rewards) {
        return Protocol::ValueOf(rewards.new_currencies(), std::string("rare_shard"));
    };
    const auto onlyShards = claim("shards");
    ASSERT_EQ(onlyShards.deliver_results_size(), 1);
    EXPECT_EQ(shardsOf(onlyShards.deliver_results(0).rewards()), 20);
    EXPECT_TRUE(client.LogIn().first_soft_currency_pack()) << "the bonus is for coins";

    const auto all = claim("shards and boxes");
    // One result is for the shards and three are for the boxes, because the amount in the metadata
    // is 3. Each box is delivered as a result of its own.
    ASSERT_EQ(all.deliver_results_size(), 4);
    // Starts with the 20 shards of the first order. The boxes may contain rare shards as well, so
    // the loop adds up what each result says instead of expecting a fixed number.
    int64_t sum = 20;
    for (auto& result : all.deliver_results()) sum += shardsOf(result.rewards());
    for (int i = 1; i < 4; ++i) {
        EXPECT_EQ(all.deliver_results(i).deliver_type(), "lootbox");
        EXPECT_GT(all.deliver_results(i).rewards().soft(), 0);
    }
    EXPECT_EQ(Protocol::ValueOf(client.LogIn().player_currencies(), std::string("rare_shard")), sum);
}

TEST_F(CalendarTest, TheWelcomeGiftOfAMembershipWaitsInAnOrder) {
    const auto orders = [](Client& player) {
        return player.Ask<protos::v1::GetPendingOrdersResponse>("storeHandler.getPendingOrders").pending_orders();
    };
    // The first payment is reported twice and a renewal follows, but there must be just one order
    // for the gift.
    for (const char* payment : {"first", "first", "renewal"}) {
        metagame->AddPurchase(client.playerId, "divaduz.weekly", payment);
    }
    now += 365 * Day;  // new players can no longer earn the gift
    ASSERT_EQ(orders(client).size(), 1);
    protos::v1::ClaimOrderArgs claim;
    claim.set_transaction_id(std::string(orders(client)[0].id()));
    claim.set_product_id(std::string(orders(client)[0].product_id()));
    const int64_t before = client.LogIn().player_hard_currency();
    const int64_t gift = metagame->Content().configs.Purchasables().RewardOnFirstPurchase().reward.currency.hard;
    // The second claim of the same order succeeds too, but the diamonds stay at before + gift.
    for (int i = 0; i < 2; ++i) {
        client.Ask<protos::v1::ClaimProductOrderResponse>("storeHandler.claimProductOrder", claim);
        EXPECT_EQ(client.LogIn().player_hard_currency(), before + gift);
    }
    EXPECT_TRUE(orders(client).empty());

    Client payer = NewPlayer(), veteran = NewPlayer();
    // This player counts as someone who has paid before, so the membership isn't a first purchase.
    // The other one buys 30 days after joining, which is too late for the gift.
    metagame->Change([&](Request& request) { request.Find(payer.playerId)->player.set_player_has_converted(true); });
    metagame->AddPurchase(payer.playerId, "divaduz.weekly", "payer's");
    now += 30 * Day;
    metagame->AddPurchase(veteran.playerId, "divaduz.weekly", "veteran's");
    for (Client* player : {&payer, &veteran}) EXPECT_TRUE(orders(*player).empty());
}

TEST_F(CalendarTest, TheShopShowsWhenAnOfferEnds) {
    const auto offer = [&](const char* id) {
        const auto store = client.Ask<protos::v1::GetStoreContentResponse>("storeHandler.getStoreContent");
        const auto& products = store.store_content().products();
        const auto found = std::ranges::find(products, id, &protos::v1::Product::id);
        return found == products.end() ? protos::v1::Product() : *found;
    };
    EXPECT_TRUE(offer("offer.supply").is_time_limited());
    // The supply offer can be bought again each day, so its end is the next midnight.
    EXPECT_EQ(offer("offer.supply").availability_end_time().seconds(), NextMidnight());
    EXPECT_FALSE(offer("offer.titan").is_time_limited());
}

TEST_F(CalendarTest, AnExpiredCalendarSendsItsRewardsToTheInbox) {
    // Returns an empty track if the calendar isn't listed, so an empty track_id means that it has
    // ended.
    const auto bought = [&] {
        const auto tracks = client.Ask<protos::v1::daily::GetAllRewardTracksResponse>(
            "dailyLoginRewardsHandler.getAllPlayerRewardTracks");
        const auto found =
            std::ranges::find(tracks.reward_tracks(), "premium_week", &protos::v1::daily::RewardTrack::track_id);
        return found == tracks.reward_tracks().end() ? protos::v1::daily::RewardTrack() : *found;
    };
    Change([](Request& request, Account& player) { StartRewardTrack(request, player, "premium_week"); });
    EXPECT_EQ(bought().expiration_time().seconds(), now + 14 * Day);
    EXPECT_NE(bought().metadata().find("premiumCalendarTitle"), std::string::npos);
    protos::v1::daily::CollectTrackRewardArgs first;
    first.set_track_id("premium_week");
    first.set_day(1);
    client.Ask<protos::v1::daily::CollectTrackRewardResponse>("dailyLoginRewardsHandler.collectTrackReward", first);
    const int64_t before = Inbox().hard();
    // One day more than the 14 that the calendar runs. Day 1 was collected, so the letter may
    // bring only the diamonds from day 2 on.
    now += 15 * Day;
    EXPECT_TRUE(bought().track_id().empty());
    EXPECT_EQ(Inbox().hard(), before + DiamondsOfBoughtCalendar(2));
}

TEST_F(CalendarTest, AllLootboxesShareTheLimitOfVideos) {
    int left = metagame->Content().configs.AdsData().GetAdsLimitByPlacement("LootboxAdPlacement").watchedAdsLimit;
    Change([&](Request&, Account& player) {
        player.player.clear_lootboxes();
        // Adds one box more than can get three videos each. With a limit of 10 there are 4 boxes,
        // which are offered 3, 3, 3 and 1; with a limit of 9 the fourth is offered none.
        for (int i = 0; i <= left / 3; ++i) player.AddLootbox("Diamond");
    });
    const auto boxes = client.LogIn().lootboxes();
    protos::AdsTimeSkipParams video;
    for (auto& box : boxes) {
        protos::StartLootboxDeliveryArgs start;
        start.set_lootbox_id(box.lootbox_id());
        const int offered =
            client.Ask<protos::StartLootboxDeliveryResponse>("lootboxHandler.startLootboxDelivery", start)
                .amount_of_ads_skip();
        EXPECT_EQ(offered, std::min(3, left));
        left -= offered;
        video.set_item_id(box.lootbox_id());
        for (int i = 0; i < offered; ++i) {
            EXPECT_TRUE(client.Ask<protos::AdsTimeSkipResult>("lootboxHandler.skipTimeWithAds", video).success());
        }
        now += 3600;  // one hour, so this lootbox isn't ready yet
        // Ends the delivery early, so that the next box can start its own.
        Change([&](Request&, Account& player) { player.EndDelivery(std::string(box.lootbox_id())); });
    }
    EXPECT_EQ(left, 0);
    // A delivery that was offered a video before the limit was reached
    Change([&](Request&, Account& player) {
        // Uses the last box again, whose ID is still in video. The offer of one skip is set by
        // hand, so the limit has to be checked when the video is watched and not just when the
        // delivery starts.
        player.StartDelivery(video.item_id(), DeliveryType::Lootbox, 3600).set_amount_of_ads_skip(1);
    });
    EXPECT_EQ(client.Ask<protos::AdsTimeSkipResult>("lootboxHandler.skipTimeWithAds", video).error(),
              "no_skips_available");
}

TEST_F(CalendarTest, TestersCanRenewAndCancelMemberships) {
    metagame->ServeTesters();
    metagame->AddPurchase(client.playerId, "divaduz.weekly", "order");
    protos::v1::RenewSubscriptionCheatArg renew;
    renew.set_transaction_id("order");
    client.Ask<protos::Response>("storeHandler.renewSubscription", renew);
    // The purchase and its renewal are worth seven days each.
    EXPECT_EQ(client.LogIn().div_aduz_pass_until(), now + 14 * Day);
    protos::v1::EndSubscriptionCheatArgs end;
    end.set_transaction_id("order");
    EXPECT_EQ(NewPlayer().ErrorOf("storeHandler.cancelSubscription", end), Codes::BadRequest)
        << "another player's subscription";
    client.Ask<protos::Response>("storeHandler.cancelSubscription", end);
    EXPECT_LE(client.LogIn().div_aduz_pass_until(), now);
}

/// The benchmark can simulate the whole half year.
TEST_F(CalendarTest, CoinsAreStillUsefulAfterThreeMonths) {
    // The player gets the fixture's clock along with the metagame.
    DailyPlayer player(*metagame, now);
    std::set<std::string> possessions;
    constexpr int Weeks = 13;
    for (int week = 1; week <= Weeks; ++week) {
        for (int day = 0; day < 7; ++day) player.PlayDay();
        player.LogIn();
        std::cout << "week " << week << ": " << player.Describe() << "\n";
        // This now is the set of possessions and hides the clock of the fixture inside the loop.
        const auto now = player.Possessions();
        // includes needs sorted ranges, which sets are. What the player had a week ago must still
        // be there.
        EXPECT_TRUE(std::ranges::includes(now, possessions)) << "something is gone";
        possessions = now;
    }
    const auto aims = player.Aims();
    ASSERT_FALSE(aims.empty());
    // After 91 days there is still something that costs more than the player's coins.
    EXPECT_GT(aims.back().price, player.player.player_soft_currency());
    EXPECT_THAT(player.refusals, testing::IsEmpty());
}

TEST_F(CalendarTest, ShardsBuyNewAircraftEveryMonth) {
    // The player uses this metagame and not the one of the fixture.
    Metagame economy("", "new-economy");
    DailyPlayer player(economy, now);
    std::vector<int> owned;
    for (int month = 0; month < 3; ++month) {
        for (int day = 0; day < 30; ++day) player.PlayDay(4);
        player.LogIn();
        std::cout << "month " << month + 1 << ": " << player.Describe() << "\n";
        owned.push_back(player.player.aircrafts_size());
    }
    EXPECT_GT(owned[0], 1);
    EXPECT_GT(owned[1], owned[0]);
    EXPECT_GT(owned[2], owned[1]);
    // If the player had all 12 after the second month, the third couldn't bring a new one.
    EXPECT_LT(owned[1], 12) << "these are all";
    EXPECT_THAT(player.refusals, testing::IsEmpty());
}

}  // namespace
}  // namespace Stratolance::Local
