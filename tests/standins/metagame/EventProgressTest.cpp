/*
 * Plays through a player's progress in quests, battle pass, arms race, clan wars, cup and leagues
 * against a local metagame, asking it through the same handler names that a client uses. The tests
 * share three pieces of state: client sends the requests, metagame holds the records, and now is
 * the clock that the tests move by hand. Time passes only where a test changes now, so a day or
 * week ends between two requests, and its results show up in a later reply. Where playing would
 * take too long, a test writes scores or records directly through metagame->Change and then checks
 * what the handlers make of them.
 */
#include "data/events/StratoCupData.h"
#include "data/progress/LeagueZones.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/QuestData.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/economy/get_league_info.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/quest.pb.h"
#include "protocol/economy/set_league_score.pb.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/MatchSupport.h"

namespace Stratolance::Local {
namespace {

struct EventProgressTest : MatchTestBase {};

TEST_F(EventProgressTest, QuestsCountMatchesAndPayOnce) {
    auto quests = client.Ask<protos::GetQuestsResponse>("questsHandler.getQuests");
    ASSERT_EQ(quests.active_quests_size(), 3);
    // Enough matches to complete any quest
    for (int i = 0; i < 40; ++i) {
        const protos::MatchInfo match = FindMatch();
        now += 100;
        auto args = Report(match, 100);
        auto& result = *args.mutable_result()->mutable_teams(0)->mutable_players(0);
        // Over the 40 matches this makes 160 assists, 160 targets and 160 evades, so that quests
        // which count such deeds are complete as well as those about plain matches.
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
        // Logging in again is how the balance is read. The difference around the claim must be
        // exactly the quest's own reward, and the repeated claim below must be refused instead of
        // paying again.
        const int64_t before = client.LogIn().player_soft_currency();
        client.Ask<protos::ClaimQuestResponse>("questsHandler.claimQuest", claim);
        EXPECT_EQ(client.LogIn().player_soft_currency(), before + quest.quest_rewards().rewards().soft());
        EXPECT_EQ(client.ErrorOf("questsHandler.claimQuest", claim), Codes::BadRequest);
    }
    const auto chest = client.Ask<protos::ClaimQuestChestResponse>("questsHandler.claimQuestChest");
    const QuestData& chests = metagame->Content().configs.Quests();
    // Opening the chest costs the points set for cycle 0, and the surplus stays for the next
    // cycle. The sum therefore starts below zero: with a price of 5 and quests worth 1, 2 and 3,
    // one point would remain.
    int points = -chests.GetPointsToOpenByCycleCount(0);
    // This relies on the three active quests being one of each difficulty, since each of the three
    // values is added once.
    for (const char* difficulty : {"easy", "medium", "hard"}) {
        points += chests.GetQuestChestPointsByDifficulty(difficulty);
    }
    EXPECT_EQ(chest.player_quest_chest().quest_points(), points);
    EXPECT_EQ(chest.player_quest_chest().cycle_count(), 1);
}

TEST_F(EventProgressTest, ABattleOverMidnightCountsForTheDayOnWhichItBegan) {
    const int64_t midnight = NextMidnight();
    // The first battle is found 200 seconds before midnight and reported 300 seconds later, at 100
    // past midnight. Less its duration of 280 seconds, it began 180 seconds before midnight, so it
    // belongs to the old day although the report arrives on the new one.
    now = midnight - 200;
    client.VisitTheHangar();
    const auto fly = [&] {
        protos::EndLocalMatchArgs args = Report(FindMatch(), 500);
        args.mutable_result()->set_duration(280);
        auto& result = *args.mutable_result()->mutable_teams(0)->mutable_players(0);
        result.set_assists(4);
        result.set_targets(4);
        result.set_evades_with_countermeasure(4);
        now += 300;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
        const auto push =
            LastPush<protos::PlayerQuestsProgressPushResponse>(client.playerId, "client.questsHandler.questsProgress");
        // Without a push the result is 0, which can't match the expected midnight, so a missing
        // push fails the test instead of being dereferenced.
        return push ? push->updated_quests(0).expires_at() : 0;
    };
    // Reads the stored pass, as the day of its missions isn't taken from a reply. The score is
    // checked too, because the right day alone wouldn't show that the battle was counted for it.
    const auto missionDay = [&] {
        int64_t day = 0;
        metagame->Change([&](Request& request) {
            const auto& pass = request.Find(client.playerId)->record.battle_passes(0);
            EXPECT_GT(std::ranges::max(pass.mission_scores()), 0);
            day = pass.mission_day();
        });
        return day;
    };
    // Quests expire at the end of their day, so the first battle must update quests that end at
    // this very midnight. The second begins 100 seconds after it and must update those that end a
    // day later.
    EXPECT_EQ(fly(), midnight);
    // Dividing by the length of a day numbers the days. The day that starts at midnight has the
    // number midnight / Day, and the one before it, in which the first battle began, has one less.
    EXPECT_EQ(missionDay(), midnight / Day - 1);
    EXPECT_EQ(fly(), midnight + Day);
    EXPECT_EQ(missionDay(), midnight / Day);
}

TEST_F(EventProgressTest, ManyUnclaimedQuestsAreSentToTheInbox) {
    constexpr int Waiting = 31;
    int64_t coins = 0;
    metagame->Change([&](Request& request) {
        auto& quests = *request.Find(client.playerId)->record.mutable_quests();
        for (int i = 0; i < Waiting; ++i) {
            protos::Quest& quest = *quests.add_unclaimed_expired_quests();
            quest.set_difficulty("easy");
            // The rewards differ, from 100 to 130 coins, and add up to 31 * 100 + 465 = 3565. A
            // quest that is lost or paid twice changes this sum.
            quest.mutable_quest_rewards()->mutable_rewards()->set_soft(100 + i);
            coins += 100 + i;
        }
    });
    // Asking for the quests is what clears the waiting ones. Their points go to the chest and
    // their coins into a letter, so the reply must already show an empty list and the new points.
    const auto quests = client.Ask<protos::GetQuestsResponse>("questsHandler.getQuests");
    EXPECT_TRUE(quests.unclaimed_expired_quests().empty());
    EXPECT_EQ(quests.player_quest_chest().quest_points(),
              Waiting * metagame->Content().configs.Quests().GetQuestChestPointsByDifficulty("easy"));
    const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
    const auto letter = std::ranges::find(inbox.inboxes(), "quests", &protos::InboxMessage::title);
    // Has to stop the test here, because the next line dereferences the iterator.
    ASSERT_NE(letter, inbox.inboxes().end());
    EXPECT_EQ(letter->rewards().soft(), coins);
}

TEST_F(EventProgressTest, ABattlePassIsFullAtItsLastMilestone) {
    // Asks anew on each call and returns a copy of the pass, since the reply it comes from is gone
    // when the lambda returns.
    const auto pass = [&] {
        return client.Ask<protos::GetActiveBattlePassesResponse>("battlePassHandler.getActiveBattlePasses")
            .battle_passes(0);
    };
    const int64_t last = pass().milestones().rbegin()->points();
    const auto setPoints = [&](int64_t points) {
        metagame->Change([&](Request& request) {
            request.Find(client.playerId)->record.mutable_battle_passes(0)->set_experience(points);
        });
    };
    // Ten points are missing, fewer than the battle brings, so the total would pass the last
    // milestone if it weren't cut off there. With a last milestone at 1000, 990 becomes 1000.
    setPoints(last - 10);
    Fly(900);
    EXPECT_EQ(pass().current_experience(), last);
    // A stored total above the last milestone is shown as the last milestone but kept as it is.
    // With 1000 as the last, a stored 1500 is shown as 1000, and another battle neither adds to it
    // nor takes the surplus away.
    setPoints(last + 500);
    EXPECT_EQ(pass().current_experience(), last) << "earlier versions counted on";
    Fly(900);
    metagame->Change([&](Request& request) {
        EXPECT_EQ(request.Find(client.playerId)->record.battle_passes(0).experience(), last + 500);
    });
}

TEST_F(EventProgressTest, VictoriesCountForTheArmsRace) {
    const auto fetch = [&] {
        return client.Ask<protos::GetArmsRaceEventsResponse>("armsRaceHandler.getArmsRaceEvents").outer_events(0);
    };
    now += 3 * 86400;  // skips to a Monday
    // A copy of the ID, taken before the week is played, so that it can be compared with the ID of
    // the race that follows.
    std::string race(fetch().outer_event_unique_id());
    int claimed = 0;
    // The clock moves on after each day's claims, so at the end of the loop it stands seven days
    // later, when the next race has begun.
    for (int day = 0; day < 7; ++day, now += 86400) {
        for (int i = 0; i < 4; ++i) {
            Fly(100);
        }
        // Has to stay alive in a variable, because today refers to an element inside it.
        const protos::OuterEventInfo events = fetch();
        const protos::InnerEventInfo& today = *std::ranges::find_if(events.inner_event_infos(), [&](auto& event) {
            // The start belongs to the event and the end doesn't, so at the moment when one event
            // hands over to the next, only the later one matches.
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
            // A milestone can pay coins directly and through lootboxes, and both reach the balance
            // at once. With 100 coins and two boxes of 50, it must grow by 200.
            int64_t won = prize.rewards().soft();
            for (auto& box : prize.lootbox_reward()) won += box.rewards().soft();
            EXPECT_EQ(client.LogIn().player_soft_currency(), before + won);
            EXPECT_EQ(client.ErrorOf("armsRaceHandler.claimMilestone", claim), Codes::BadRequest);
            ++claimed;
        }
    }
    // Without this, a race that listed no milestones would skip the checks in the loop and pass.
    EXPECT_GT(claimed, 0);
    EXPECT_NE(fetch().outer_event_unique_id(), race);
}

TEST_F(EventProgressTest, ClanWarsFollowTheCalendar) {
    EXPECT_EQ(client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo").status(), "none") << "the player has no clan";
    PrepareFounder(client);
    protos::CreateClanArgs clan;
    clan.set_name("Aces");
    clan.set_tag("ACE");
    clan.set_auto_join(true);
    const auto founded = client.Ask<protos::CreateClanResponse>("clanHandler.createClan", clan);
    ASSERT_EQ(founded.error_code(), "");
    EXPECT_GE(founded.clan().members_size(), 3) << "neighbours have heard of it";
    auto war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    // Depending on the calendar, the clan may be founded between two wars. The reply then names
    // the start of the next one, and the clock jumps to a minute after it, so that the battles
    // fall within a war.
    if (war.status() == "none") {
        EXPECT_GT(war.start_date(), now);
        now = war.start_date() + 60;
    }
    constexpr int Battles = 40;
    for (int i = 0; i < Battles; ++i) Fly(900);
    war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "ongoing");
    EXPECT_EQ(war.contributions(0).id(), client.playerId);
    // The player's own share is exact, 40 * 900 = 36000. The clan's score can be higher, as other
    // members may contribute, so it only has a lower bound.
    EXPECT_EQ(war.contributions(0).score(), Battles * 900);
    EXPECT_GE(war.score(), Battles * 900);
    protos::ClaimRewardsClanWarsArgs claim;
    claim.set_clan_war_id(std::string(war.war_id()));
    // Claiming during the war is answered with an empty list of boxes, and it must not use up the
    // claim that is made after the end.
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);

    // The end date itself already counts as after the war, so not a second needs to be added.
    now = war.end_date();
    war = client.Ask<protos::ClanWarInfo>("clanWarsHandler.getInfo");
    EXPECT_EQ(war.status(), "victory");
    EXPECT_EQ(war.reward_count(), 3);
    EXPECT_GT(client.LogIn().clan().score(), 0);
    // The number of boxes matches the reward count above. A second claim for the same war gives an
    // empty reply.
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 3);
    EXPECT_EQ(client.Ask<protos::ClanWarRewards>("clanWarsHandler.claimRewards", claim).lootboxes_size(), 0);
}

TEST_F(EventProgressTest, UnclaimedCupRewardsAreSentToTheInbox) {
    const auto letters = [&] {
        auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        EraseIf(*inbox.mutable_inboxes(), [](auto& letter) { return letter.title() != "stratoCup"; });
        return inbox.inboxes();
    };
    const auto cup = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
    };
    // Flies first and then looks at the score, because of the comma. As long as the battle has
    // brought no points for a cup, the clock moves six hours and another is flown. It stops
    // without a further step, so now is still within the cup that was scored in.
    const auto fightForTheNext = [&] {
        while (Fly(900), cup().score() == 0) now += 6 * 3600;
    };
    // The kind of flare in the prizes depends on the tier, and the checks of "flare_3" and "flare"
    // below rely on this value.
    metagame->Change([&](Request& request) { request.Find(client.playerId)->player.set_tier(3); });
    fightForTheNext();
    EXPECT_TRUE(letters().empty());
    constexpr int64_t Years = 5 * 365 * Day;
    now -= Years;  // a device with an empty battery
    // This login sees a clock five years before the cup. It must neither settle the cup nor drop
    // it, so that the cup is still open and unclaimed once the clock is right again.
    client.LogIn();
    EXPECT_TRUE(letters().empty());
    now += Years;
    EXPECT_FALSE(cup().claimed());
    // Eight days are enough for the cup to end. The unclaimed rewards then arrive as a single
    // letter when the inbox is read.
    now += 8 * Day;
    ASSERT_EQ(letters().size(), 1);
    const protos::Rewards prizes = letters()[0].rewards();
    EXPECT_GT(prizes.soft(), 0);
    EXPECT_GT(Protocol::ValueOf(prizes.consumables(), "flare_3"), 0);
    EXPECT_EQ(Protocol::ValueOf(prizes.consumables(), "flare"), 0);

    fightForTheNext();
    // Scoring in the next cup must not send the letter for the first one again. The loop below
    // then tries hourly until the second cup can be claimed by hand, after which no letter for it
    // may follow.
    EXPECT_EQ(letters().size(), 1);
    while (!client.Ask<protos::ClaimRewardsResponse>("stratoCupHandler.claimRewards").error_code().empty()) now += 3600;
    now += 8 * Day;
    EXPECT_EQ(letters().size(), 1) << "the player has claimed them";
}

TEST_F(EventProgressTest, TheFinalRankInACupCountsIfTheClockWasAhead) {
    const auto letters = [&] {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), "stratoCup", &protos::InboxMessage::title);
    };
    const auto cup = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
    };
    while (Fly(900), cup().score() == 0) now += 6 * 3600;
    now += 8 * Day;
    EXPECT_EQ(letters(), 1);
    // Returns to the cup that was already settled with a letter. The score of a million then lifts
    // the player's rank, so the cup is worth more than what was paid.
    now -= 8 * Day;
    Fly(900);
    metagame->Change([&](Request& request) {
        request.SetScore(request.Find(client.playerId)->record.cup().board(), client.playerId, 1'000'000);
    });
    const protos::EventRewards best = cup().rewards();
    // The better rank alone sends nothing. The second letter comes only after the cup has ended
    // again.
    EXPECT_EQ(letters(), 1);
    now += 8 * Day;
    EXPECT_EQ(letters(), 2);
    metagame->Change([&](Request& request) {
        // The settled record holds what the cup has paid in total. It must equal the rewards for
        // the best rank, so the second letter may only bring what the first one lacked: if 100
        // coins were paid and the rank is worth 300, that is 200.
        const protos::EventRewards& paid = request.Find(client.playerId)->record.settled_cups(0).rewards();
        EXPECT_EQ(Protocol::ToText(paid), Protocol::ToText(best)) << "with both letters";
    });
}

/// For example, the player has set the clock ahead week by week, to collect rewards.
TEST_F(EventProgressTest, TwoCupsThatEndedTooEarlyArePaidOnce) {
    const auto letters = [&] {
        const auto inbox = client.Ask<protos::GetPlayerInboxResponse>("inboxHandler.getAll");
        return std::ranges::count(inbox.inboxes(), "stratoCup", &protos::InboxMessage::title);
    };
    const auto win = [&] {
        // The step of six hours is left out once a cup has been scored in, so now stays at the
        // moment of the score. The test needs this to return to the first cup later.
        for (bool hasScored = false; !hasScored; now += hasScored ? 0 : 6 * 3600) {
            Fly(900);
            metagame->Change([&](Request& request) {
                const localserver::AccountRecord& record = request.Find(client.playerId)->record;
                hasScored = record.has_cup();
                if (hasScored) request.SetScore(std::string(record.cup().board()), client.playerId, 1'000'000);
            });
        }
    };
    win();
    const int64_t first = now;
    for (int paid = 1; paid <= 2; ++paid) {
        now += 8 * Day;
        EXPECT_EQ(letters(), paid);
        if (paid == 1) win();
    }
    // Goes back to the first cup after both have been paid. It was won with the same score of a
    // million, so nothing is left to pay and the count stays at two.
    now = first;
    win();
    now += 8 * Day;
    EXPECT_EQ(letters(), 2);
}

TEST_F(EventProgressTest, TheNewEconomyOpensTheCupToNewPlayers) {
    for (const char* profile : {"", "new-economy"}) {
        // Builds the metagame anew with the profile. The player ID is cleared before the account
        // is created, so that the client starts as a new player instead of the one from the round
        // before.
        metagame.emplace(database, profile);
        client.playerId.clear();
        client.CreateAccount();
        bool isThere = false;
        // A cup isn't open on every day, so two weeks are searched and one sighting is enough.
        // With "new-economy" the cup has to appear.
        for (int day = 0; day < 14; ++day, now += Day) {
            const auto cup = client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
            isThere = isThere || !cup.strato_cup_unique_id().empty();
        }
        EXPECT_EQ(isThere, *profile != 0) << profile;
    }
}

TEST_F(EventProgressTest, PlayersWithoutPointsComeLastOnTheCupsLeaderboard) {
    // Gives the player enough experience for the cup without a battle, which would bring points
    // and spoil the test.
    metagame->Change([&](Request& request) { request.Find(client.playerId)->AddExperience(100'000); });
    const auto cup = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance");
    };
    while (cup().strato_cup_unique_id().empty()) now += 6 * 3600;
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getStratoCupPlayerLeaderboard");
    ASSERT_GT(board.leaders_size(), 0);
    // With 30 leaders listed, a player without points is put at position 31, behind them and not
    // among them.
    EXPECT_EQ(board.player().position(), board.leaders_size() + 1);
    EXPECT_EQ(cup().absolute_position(), -1) << "the cup's page shows no rank yet";
}

TEST_F(EventProgressTest, TheCupCountsFirstKillsAndGunKills) {
    Fly(1500);  // reaches the rank for the cup
    const auto score = [&] {
        return client.Ask<protos::GetPlayerPerfomanceResponse>("stratoCupHandler.getPlayerPerformance").score();
    };
    // Reports a battle with a given kill log and returns what it added to the cup's score. The
    // times decide who was first: the player's own first kill is at 30'000, so another's at 20'000
    // is earlier and one at 40'000 is later.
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
            // The first logged kill is by missile and the rest by gun, so three entries make two
            // gun kills.
            kill.set_damage_source_type(i == 0 ? "Missile" : "MachineGun");
        }
        auto& other = *args.mutable_result()->add_teams()->add_players();
        // The other player must not be the client. If the client has the first place in the match,
        // the opponent is taken as bot-1, otherwise as bot-0.
        other.set_player_id(match.players(0).id() == client.playerId ? "bot-1" : "bot-0");
        other.set_kills(1);
        other.add_kill_log()->set_time(firstKillOfAnother);
        now += 300;
        client.Ask<protos::EndLocalMatchResponse>("localMatchHandler.endLocalMatch", args);
        return score() - before;
    };
    int64_t late = 0;
    for (int day = 0; day < 14 && late == 0; ++day, now += 86400) late = points(20'000);
    const Cup& cup = metagame->Content().configs.StratoCup().StratoCupConfig().cups.at("autumn");
    const Cup::Points& worth = cup.scores.at("deathmatch").generic;
    const int64_t byGun = worth.at("KillsWithMachineGun");
    // The report has eight kills, which count in full although only three are logged. The log only
    // decides the extra points, here for two gun kills, and none for the first kill because
    // another player was earlier.
    EXPECT_EQ(late, worth.at("Victories") + 8 * worth.at("Kills") + 2 * byGun);
    // The loop moves the clock on once more after the day that brought points. This takes it back
    // to that day, where the cup is surely open.
    now -= 86400;
    EXPECT_EQ(points(40'000), late + worth.at("FirstDowns"));
    // Of 10'000 logged kills only as many count as the report has, eight. One of them is the
    // missile, which leaves seven by gun, five more than the two already in late.
    EXPECT_EQ(points(20'000, 10'000), late + 5 * byGun) << "no more than the eight kills";
}

TEST_F(EventProgressTest, TheBestPlayersOfALeagueArePromoted) {
    for (int i = 0; i < 10; ++i) Fly(900);
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
    EXPECT_EQ(board.player().position(), 1);
    EXPECT_EQ(board.leaders_size(), 30);
    EXPECT_FALSE(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").has_result());
    // The result of a league appears once its week is over, and it is handed out only once: the
    // second request below has none.
    now += 7 * 24 * 3600;
    const auto info = client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo");
    EXPECT_EQ(info.result().current_league_index(), 1);
    // The reward is that of the league the player leaves, index 0, and not that of the one just
    // reached.
    EXPECT_EQ(info.result().rewards().soft(),
              metagame->Content().configs.Leagues().GetByIndex(0).promotionReward.currency.soft);
    EXPECT_FALSE(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").has_result());
}

/// The game computes the zones from the board, as LeagueZones does.
TEST_F(EventProgressTest, ManyFriendsInOneLeagueArePromotedAsShown) {
    // Comes before the calls to leaguesCheatsHandler, as in the other tests that use it.
    metagame->ServeTesters();
    std::vector<Client> friends;
    for (int i = 0; i < 12; ++i) {
        friends.push_back(NewPlayer());
        protos::SetLeagueScore score;
        // The scores fall by one from friend to friend, so the board's order is known: friends[11]
        // must be twelfth.
        score.set_score(100'000 - i);
        friends.back().Ask<protos::Response>("leaguesCheatsHandler.setLeagueScore", score);
    }
    const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
    EXPECT_EQ(board.leaders_size(), 30);
    EXPECT_EQ(board.leaders(11).player_id(), friends[11].playerId);
    now += 7 * Day;
    int64_t promoted = 0;
    // The friends start in league 0 and rise by one at most, so the sum of their indices is the
    // number promoted. Ten of the twelve rise, however close their scores are.
    for (Client& one : friends) promoted += one.LogIn().league_index();
    EXPECT_EQ(promoted, 10);
}

TEST_F(EventProgressTest, ALeagueWithManyPlayersPromotesSomeOfEachThirty) {
    metagame->ServeTesters();
    const LeaguesData& leagues = metagame->Content().configs.Leagues();
    const int most = leagues.MaxBracketSize(), promoted = leagues.GetByIndex(1).promotedCount;
    const auto board = [](Client& player) {
        return player.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
    };
    const auto set = [](Client& player, const char* what, int64_t value) {
        protos::SetLeagueScore args;
        args.set_score(value);
        player.Ask<protos::Response>(std::string("leaguesCheatsHandler.") + what, args);
    };
    std::vector<Client> players;
    // Fills one bracket and puts promoted + 1 players into a second, one more than can rise from
    // it. With brackets of 30 and 10 promotions, that is 41 players, 30 and 11.
    for (int i = 0; i < most + promoted + 1; ++i) {
        players.push_back(NewPlayer());
        set(players.back(), "setLeagueIndex", 1);
        set(players.back(), "setLeagueScore", 100'000 + i);
    }
    EXPECT_EQ(board(players.front()).leaders_size(), most);
    // The second bracket has fewer players of its own, but its board is filled up to the full
    // size.
    EXPECT_EQ(board(players.back()).leaders_size(), most);
    EXPECT_EQ(board(players.back()).player().position(), 1);
    // The first player has the lowest score of all those created here, yet is last among one
    // bracket only and not behind the players of the second.
    EXPECT_EQ(board(players.front()).player().position(), most) << "players stay on their leaderboard";

    // In earlier versions, a league had a single leaderboard for all.
    Client early = NewPlayer();
    set(early, "setLeagueIndex", 1);
    // The name of a single board consists of the start of the week in seconds and the index of the
    // league, without a bracket. The score is written straight to such a board to put the player
    // on it.
    const int64_t week = leagues.GetPeriodForTimestamp(Engine::DateTime::FromUnixSeconds(now)).first.ToUnixSeconds();
    metagame->Change(
        [&](Request& request) { request.SetScore("league/" + std::to_string(week) + "/1", early.playerId, 700); });
    EXPECT_EQ(board(early).leaders_size(), most + 1);
    EXPECT_EQ(board(early).player().score(), 700);

    now += 7 * Day;
    int rose = 0;
    for (Client& one : players) rose += one.LogIn().league_index() == 2;
    // Both brackets promote their full number. If all were ranked on one board, only half as many
    // would rise.
    EXPECT_EQ(rose, 2 * promoted);
}

/// Somebody could create thousands of accounts to slow down the server.
TEST_F(EventProgressTest, IdlePlayersDontFillTheLeaguesTable) {
    constexpr int Idle = 3000;
    metagame->ServeTesters();
    const LeaguesData& leagues = metagame->Content().configs.Leagues();
    const int64_t week = leagues.GetPeriodForTimestamp(Engine::DateTime::FromUnixSeconds(now)).first.ToUnixSeconds();
    for (int index = 0; index < DivisionCount(leagues); ++index) {
        SCOPED_TRACE(index);
        protos::SetLeagueScore args;
        // The message for scores also carries the index of the league for this handler.
        args.set_score(index);
        client.Ask<protos::Response>("leaguesCheatsHandler.setLeagueIndex", args);
        const auto join = [&](const std::string& name, int count, int64_t score) {
            metagame->Change([&](Request& request) {
                const std::string board = "league/" + std::to_string(week) + "/" + std::to_string(index);
                for (int i = 0; i < count; ++i) request.SetScore(board, name + std::to_string(i), score);
            });
        };
        join("idle", Idle, 0);
        // The idle players stay on the board for the second round, which adds 60 active ones above
        // them.
        for (const int active : {0, 60}) {
            join("active", active, 10'000);
            const auto board = client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard");
            // The board holds a bracket's worth of players besides those added here. With brackets
            // of 30 and 60 active players that makes 3090, so if 400 are shown, 2690 are hidden.
            const int shown = board.leaders_size(), hidden = Idle + leagues.MaxBracketSize() + active - shown;
            EXPECT_LE(shown, 400);
            const int idle = int(std::ranges::count(board.leaders(), 0, &protos::PlayerEntry::score));
            const League league = leagues.GetByIndex(index);
            const LeagueZones seen(shown, idle, league, leagues.MaxBracketSize());
            // The hidden players are taken to be idle ones from the bottom, so they are added to
            // both the total and the idle count.
            const LeagueZones real(shown + hidden, idle + hidden, league, leagues.MaxBracketSize());
            EXPECT_EQ(seen.promoted, real.promoted);
            // Players left out at the bottom are demoted if anybody is. With 2690 hidden and 20
            // demoted on the shown board, 2710 must be demoted in the full one. If nobody is
            // demoted, both sides are zero.
            EXPECT_EQ(seen.demoted + (real.demoted > 0 ? hidden : 0), real.demoted);
        }
    }
}

TEST_F(EventProgressTest, TheFirstBattlesOfAWeekCountInTheNewLeague) {
    for (int i = 0; i < 10; ++i) Fly(900);
    now += 7 * 24 * 3600;
    // This battle is the first request after the week has ended. The old week must be settled
    // before its score is entered, otherwise the 700 points would go to the league that the player
    // is leaving.
    Fly(700);
    EXPECT_EQ(client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo").result().current_league_index(),
              1);
    EXPECT_EQ(client.Ask<protos::PlayerLeaderboard>("leaderboardHandler.getLeagueLeaderboard").player().score(), 700);
}

TEST_F(EventProgressTest, StayingInALeagueIsReportedToo) {
    now += 7 * 24 * 3600;
    // The player hasn't fought at all in this week, but still gets a result, with the same index
    // before and after.
    const auto info = client.Ask<protos::GetLeagueInfoResponse>("leaguesHandler.getLeagueInfo");
    ASSERT_TRUE(info.has_result());
    EXPECT_EQ(info.result().current_league_index(), info.result().previous_league_index());
}

}  // namespace
}  // namespace Stratolance::Local
