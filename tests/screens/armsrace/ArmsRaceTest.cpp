/*
 * Checks the arms race on two levels: plain functions that calculate the bar, the next milestone,
 * the action list and the leaderboard rows, and then whole screens. The screen tests share a
 * fixture that fills the config and the event cache before a page opens. A test then clicks
 * widgets found in the world, lets frames run and looks at recorded requests, new views or sounds.
 * Requests count only from the end of Open, because it clears the list.
 */
#include <gmock/gmock.h>

#include "core/audio/AudioManager.h"
#include "engine/audio/AudioRecording.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "protocol/social/arms_race.pb.h"
#include "protocol/social/leaderboard.pb.h"
#include "screens/ScreenTest.h"
#include "screens/armsrace/ArmsRacePopups.h"
#include "screens/armsrace/ArmsRaceToastViewController.h"
#include "screens/armsrace/ArmsRaceViewController.h"
#include "screens/armsrace/ClassicArmsRaceViewController.h"
#include "screens/events/RewardDetailsPopupViewController.h"
#include "screens/ranks/RanksViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using testing::Contains;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;
using testing::Not;

// The score is interpolated linearly between neighbouring targets, and the same fraction is
// applied between their points on the bar. 200 is halfway from 100 to 300, so the fill is halfway
// from 0.2 to 0.5, which is 0.35. Below the first target the bar grows from zero, so 50 gives 0.1.
// Negative scores stay at 0, and scores beyond 600 stay at 0.9, not 1.
TEST(ArmsRaceMilestones, TheBarReachesEachMilestoneAtItsCard) {
    const int64_t targets[] = {100, 300, 600};
    const float points[] = {0.2f, 0.5f, 0.9f};
    // The type of the list is deduced from the first element, which is why that one spells out
    // std::pair.
    for (auto& [score, fill] :
         {std::pair(-5, 0.0f), {0, 0.0f}, {50, 0.1f}, {200, 0.35f}, {300, 0.5f}, {450, 0.7f}, {800, 0.9f}}) {
        EXPECT_THAT(SegmentedFill(score, targets, points), FloatNear(fill, 1e-5f)) << score;
    }
}

// The configs come unsorted, so the target has to be chosen by score and not by its place in the
// list: 100 is claimed, hence 200 is next although it's listed last. A score of 250 covers it, so
// it can be claimed.
TEST(ArmsRaceMilestones, TheNextMilestoneIsTheFirstUnclaimedOne) {
    const std::vector<MilestoneReward> configs{{300, {}}, {100, {}}, {200, {{"", "milestoneScore", 5}}}};
    const ArmsRaceProgress running(configs, 250, {{100, true}, {200, false}});
    EXPECT_EQ(running.Target()->targetScore, 200);
    EXPECT_TRUE(running.Target()->CanBeClaimed());
    EXPECT_EQ(running.Target()->GetOuterEventScoreRewardsAmount(), 5);
    // With everything claimed, the target stays at the highest milestone instead of becoming
    // empty.
    EXPECT_EQ(ArmsRaceProgress(configs, 900, {{100, true}, {200, true}, {300, true}}).Target()->targetScore, 300);
}

TEST(ArmsRaceActions, AreSortedAndGroupedBelowTheBestOfTheirKind) {
    Engine::World world{{.content = "content"}};
    OuterEvent race;
    InnerEvent event;
    for (const char* key : {"purchase_paint_job", "match_missile_3", "open_loot_box_bronze", "buy_diamonds",
                            "open_loot_box_diamond", "match_win", "a_new_one"}) {
        event.scoreActions[key] = 2;
    }
    std::vector<std::string> lines;
    for (const ArmsRaceAction& line : ArmsRaceUtils::ActionsOf(event, race)) {
        lines.push_back(line.description + "/" + std::to_string(line.subActions.size()));
    }
    // Seven keys become five lines. The bronze loot box moves under the diamond one, whose count
    // of 2 shows that the leading action is among its own subactions. match_missile_3 gets no
    // line, while a_new_one, which fits no group, is still listed.
    EXPECT_THAT(lines, ElementsAre("arms_race_match_win_description/0", "arms_race_open_loot_box_diamond_description/2",
                                   "arms_race_buy_diamonds_description/0", "arms_race_a_new_one_description/0",
                                   "arms_race_purchase_paint_job_description/0"));
}

// Rewards are looked up from zero: the entry under key 1 goes to the player in position 2, and
// position 1 has none. The row for position 57 is added after the leaders and marked as the local
// player's.
TEST(ArmsRaceLeaderboard, EndsWithThePlayerIfTheyAreNotAmongTheLeaders) {
    OuterEvent race;
    race.ostrelRewards[1] = {{"hard", "hardCurrency", 10}};
    PlayerLeaderboard board;
    for (int place : {1, 2, 57}) {
        PlayerEntry player;
        player.id = std::to_string(place);
        player.position = place;
        player.score = 100 - place;
        // Both branches must have the type void, since push_back returns nothing and a conditional
        // expression can't mix void with a value.
        place == 57 ? (void)(board.player = player) : board.leaders.push_back(player);
    }
    std::vector<std::tuple<int64_t, bool, size_t>> rows;
    for (auto& row : ArmsRaceLeaderboardEntriesOf(board, race)) {
        rows.emplace_back(row.player.position, row.isLocalPlayer, row.rewards.size());
    }
    EXPECT_THAT(rows, ElementsAre(std::tuple(1, false, 0), std::tuple(2, false, 1), std::tuple(57, true, 0)));
}

namespace {

/// An event with milestones at 20, 60 and 120 points. The first one is claimed and the second one is reached.
struct ArmsRaceScreenTest : ScreenTest {
    // Builds the two halves that the page needs: the config, which says what the milestones are
    // and pay, and the event info, which says how far the player has come. They are matched by the
    // ids "race" and "day", so these must be equal on both sides.
    ArmsRaceScreenTest() {
        protos::ArmsRaceConfig config;
        config.set_enable(true);
        config.set_enable_new_view(true);
        protos::ArmsRaceOuterEventConfig& race = *config.add_arms_race_outer_events();
        race.set_event_id("race");
        race.add_outer_event_milestone_rewards()->set_score(50);
        protos::ArmsRaceInnerEventConfig& event = *race.add_arms_race_inner_events();
        event.set_inner_event_id("day");
        event.set_event_name_localization("arms_race_top_gun_trials");
        Protocol::Set(*event.mutable_score_actions(), std::string("match_kill"), 5.0f);
        for (int score : {20, 60, 120}) {
            protos::MilestoneRewardConfig& milestone = *event.add_milestone_rewards();
            milestone.set_score(score);
            protos::RewardConfig& reward = *milestone.add_rewards();
            reward.set_type("softCurrency");
            reward.set_amount(100);
        }
        configs.ArmsRaceData().ArmsRaceConfig().LoadFromProto(config);

        const int64_t now = AppDateTime::UtcNow().ToUnixSeconds();
        outer.set_outer_event_id("race");
        outer.set_outer_event_unique_id("this race");
        outer.set_outer_event_start_date(now - 1000);
        outer.set_outer_event_end_date(now + 9000);
        // 55 is above the race's own milestone at 50, so that one is reached and waits to be
        // claimed.
        outer.set_score(55);
        Protocol::Set(*outer.mutable_milestones_claim_status(), int64_t(50), false);
        protos::InnerEventInfo& today = *outer.add_inner_event_infos();
        today.set_inner_event_id("day");
        today.set_inner_event_unique_id("today");
        today.set_inner_event_start_date(now - 1000);
        today.set_inner_event_end_date(now + 5000);
        // 70 lies between 60 and 120. With the claim marks below, this gives one milestone in each
        // state: 20 is claimed, 60 can be claimed and 120 is out of reach.
        today.set_score(70);
        Protocol::Set(*today.mutable_milestones_claim_status(), int64_t(20), true);
        Protocol::Set(*today.mutable_milestones_claim_status(), int64_t(60), false);
        caches.armsRace->UpdateEventCache({OuterEventInfo(outer)});
        caches.armsRace->SetScoreOutdated(false);
    }
    // Presents a new page on each call, even if one is already open. Requests made while opening
    // are dropped, so that tests see only what happens afterwards.
    void Open() {
        wireframe.PresentViewController(factory.CreateArmsRaceViewController());
        Run(5);
        client.requests.clear();
    }
    // Replaces the cached leaderboard by one with the places from 1 to the given number and no
    // entry for the local player. A page that is already open gets five frames to react.
    void ShowBoard(int players) {
        protos::PlayerLeaderboard board;
        for (int place = 1; place <= players; ++place) board.add_leaders()->set_position(place);
        caches.leaderboards->UpdateCache(LeaderboardType::ArmsRace, board);
        caches.armsRace->SetScoreOutdated(false);
        Run(5);
    }
    size_t RowCount() {
        size_t count = 0;
        for (auto* row : world.FindAll<ArmsRaceLeaderboardEntryView>()) count += row->Owner().ActiveInHierarchy();
        return count;
    }
    // The index follows the order of the cards in the world: 0 stands for 20 points, 1 for 60 and
    // 2 for 120. A failed assertion leaves only this helper, not the test that called it.
    void ClickMilestone(size_t index) {
        const auto cards = world.FindAll<EventMilestoneCardView>();
        ASSERT_GT(cards.size(), index);
        cards[index]->button->Click();
    }

    // Kept after construction so that a test can change the event and put it into the cache again.
    protos::OuterEventInfo outer;
};

TEST_F(ArmsRaceScreenTest, TheLeaderboardStaysTheSameUntilThePageIsOpenedAgain) {
    ShowBoard(2);
    Open();
    const size_t before = RowCount();
    ShowBoard(4);
    // The cache now holds four players, but the open page keeps its two. The second Open below
    // reads the cache again and adds the difference.
    EXPECT_EQ(RowCount(), before);
    Open();
    EXPECT_EQ(RowCount(), before + 2);
}

TEST_F(ArmsRaceScreenTest, ClaimsAReachedMilestoneOnceAndPreviewsOthers) {
    Open();
    ASSERT_TRUE(world.FindFirst<ArmsRaceView>());
    // 120 points aren't reached with 70, so this click shows the rewards instead of claiming them.
    ClickMilestone(2);
    Run(5);
    EXPECT_TRUE(world.FindFirst<RewardDetailsPopupView>());
    wireframe.CurrentViewController()->DismissPresentedViewController();
    Run(5);
    // No frame runs and no reply arrives between the two clicks, so the page itself has to
    // remember that a claim is under way. A second request would break the exact match below.
    ClickMilestone(1);
    ClickMilestone(1);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.armsRaceHandler.claimMilestone"));
    EXPECT_EQ(client.Argument<protos::ClaimArmsRaceMilestoneArgs>().milestone_score(), 60);
    EXPECT_EQ(client.Argument<protos::ClaimArmsRaceMilestoneArgs>().inner_event_unique_id(), "today");
}

TEST_F(ArmsRaceScreenTest, MilestonesOfTheWholeRacePayWithTheirPopupOpen) {
    Open();
    world.FindFirst<ArmsRaceView>()->outerEventMilestoneButton->Click();
    Run(5);
    ArmsRaceOuterMilestonesPopupView* popup = world.FindFirst<ArmsRaceOuterMilestonesPopupView>();
    ASSERT_TRUE(popup);
    EventMilestoneCardView* card = popup->Owner().GetInChildren<EventMilestoneCardView>();
    card->button->Click();
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.armsRaceHandler.claimMilestone"));
    EXPECT_EQ(client.Argument<protos::ClaimArmsRaceMilestoneArgs>().inner_event_unique_id(), "");
    // Only after this reply may the summary appear and the status of milestone 50 turn true in the
    // cache.
    protos::ClaimArmsRaceMilestoneResponse reply;
    reply.mutable_rewards()->set_soft(100);
    client.Answer(reply);
    Run(5);
    EXPECT_TRUE(world.FindFirst<RewardsSummaryView>());
    EXPECT_TRUE(caches.armsRace->CurrentOuterEventInfo()->milestoneStatus.at(50));
}

TEST_F(ArmsRaceScreenTest, ThePopupClosesWithOneSoundAndClaimsNothingWhileItFadesOut) {
    AudioManager::Create();
    Open();
    // Starts after Open, so that the sounds of the opening page aren't recorded. TakeEvents also
    // empties the recording, so the second check sees only the sound of closing.
    Engine::AudioRecording recording(world);
    world.FindFirst<ArmsRaceView>()->outerEventMilestoneButton->Click();
    Run(5);
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(AudioEvents::SfxGeneralButton, AudioEvents::ScreenOpen));
    world.FindFirst<ArmsRaceOuterMilestonesPopupView>()->closeButton->Click();
    Run(5);
    EXPECT_THAT(recording.TakeEvents(), ElementsAre(AudioEvents::ScreenClose));
    // The popup outlives the click on its close button while it fades, so its cards can still be
    // hit during these frames and have to ignore it.
    ArmsRaceOuterMilestonesPopupView* popup = world.FindFirst<ArmsRaceOuterMilestonesPopupView>();
    ASSERT_TRUE(popup);
    popup->Owner().GetInChildren<EventMilestoneCardView>()->button->Click();
    EXPECT_THAT(client.Routes(), IsEmpty()) << "the rewards would disappear together with the popup";
}

TEST_F(ArmsRaceScreenTest, NothingCanBeClaimedFromAFinishedRace) {
    // Copied before the loop changes the event. Each round puts this running state back first,
    // since the round before it has left a finished race in the cache.
    const OuterEventInfo running(outer);
    for (int64_t secondsAgo : {60, 1}) {
        caches.armsRace->UpdateEventCache({running});
        Open();
        const int64_t end = AppDateTime::UtcNow().ToUnixSeconds() - secondsAgo;
        outer.set_outer_event_end_date(end);
        outer.mutable_inner_event_infos(0)->set_inner_event_end_date(end);
        caches.armsRace->UpdateEventCache({OuterEventInfo(outer)});
        Run(5);
        // The end of the race alone opens no popup; the click does. In the second round this also
        // shows that the popup of the first one is gone.
        EXPECT_FALSE(world.FindFirst<GenericPopupView>());
        ClickMilestone(1);
        Run(5);
        EXPECT_THAT(client.Routes(), Not(Contains("metagame.armsRaceHandler.claimMilestone")));
        EXPECT_TRUE(world.FindFirst<GenericPopupView>()) << secondsAgo;
    }
}

TEST_F(ArmsRaceScreenTest, TheClassicPageShowsEverythingAtOnce) {
    // Set before Open, where the page is created according to this value.
    configs.ArmsRaceData().ArmsRaceConfig().enableNewView = false;
    Open();
    ClassicArmsRaceView* page = world.FindFirst<ClassicArmsRaceView>();
    ASSERT_TRUE(page);
    EXPECT_EQ(page->innerEventScoreValue->GetText(), "70");
    page->calendarButton->Click();
    Run(5);
    EXPECT_TRUE(world.FindFirst<ArmsRaceCalendarView>());
    wireframe.CurrentViewController()->DismissPresentedViewController();
    Run(40);
    // On this page a claim goes through the card's separate claim button. Cards that have nothing
    // to claim hide theirs and are skipped.
    for (auto* card : world.FindAll<EventMilestoneCardView>()) {
        if (card->claimButton->Owner().ActiveInHierarchy()) card->claimButton->Click();
    }
    EXPECT_THAT(client.Routes(), Contains("metagame.armsRaceHandler.claimMilestone"));
}

// The toast is looked at when 3, 8 and 16 have passed on the world's clock: it isn't there yet,
// then it's fully opaque, then it's hidden again.
TEST_F(ArmsRaceScreenTest, ShowsNewPointsAfterAShortDelay) {
    wireframe.PresentArmsRaceToast();
    caches.armsRace->AddInnerScoreInCache("match_kill", 2);
    world.RunFor(3);
    auto* toast = world.FindFirst<ArmsRaceToastView>()->Owner().GetInChildren<Engine::CanvasGroup>();
    EXPECT_FALSE(toast) << "the message appears only after a delay";
    world.RunFor(5);
    toast = world.FindFirst<ArmsRaceToastView>()->Owner().GetInChildren<Engine::CanvasGroup>();
    ASSERT_TRUE(toast);
    EXPECT_EQ(toast->Alpha(), 1);
    world.RunFor(8);
    // The toast is only deactivated, not destroyed, so the pointer from its visible phase can
    // still be used.
    EXPECT_FALSE(toast->Owner().ActiveInHierarchy());
}

TEST_F(ArmsRaceScreenTest, ShowsNewPointsOnTopOfPopups) {
    Open();
    wireframe.CurrentViewController()->PresentViewController(factory.CreateShardInfoPopupViewController());
    wireframe.PresentArmsRaceToast();
    caches.armsRace->AddInnerScoreInCache("match_kill", 2);
    // 9 lies within the visible phase of the test above, where the toast showed at 8 and was
    // hidden at 16.
    world.RunFor(9);
    EXPECT_TRUE(world.FindFirst<ArmsRaceToastView>()->Owner().GetInChildren<Engine::CanvasGroup>());
}

}  // namespace
