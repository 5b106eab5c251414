/*
 * Drives the cup's screens with simulated clicks and checks what the player sees and what is sent
 * to the server. StratoCupTest ties the wall clock to its field now and fills the cup's cache
 * through ShowStanding, so a test picks a moment of the cup by assigning now. Frames have to run
 * after a screen is presented or a button clicked, before the result is looked up.
 */
#include <gmock/gmock.h>

#include "data/items/Rarity.h"
#include "protocol/social/strato_cup.pb.h"
#include "screens/ScreenTest.h"
#include "screens/events/RewardDetailsPopupViewController.h"
#include "screens/events/StratoCupEventDetailsPopupViewController.h"
#include "screens/events/StratoCupViewController.h"
#include "screens/leaderboard/LeaderboardViewController.h"
#include "screens/lobby/GameModeSelectionViewController.h"

using namespace Stratolance;
using testing::ElementsAre;

namespace {

constexpr int64_t CupStart = 1'704'448'800, Day = 24 * 3600;

struct StratoCupTest : ScreenTest {
    StratoCupTest() {
        // The lambda reads now whenever the time is asked for, so assigning now is enough to move
        // the clock.
        world.Time().SetWallClock([this] { return Engine::DateTime::FromUnixSeconds(now); });
        caches.player->UpdatePlayerXP(1'000'000);
        ShowStanding();
    }
    void ShowStanding() {
        protos::GetPlayerPerfomanceResponse standing;
        standing.set_score(500);
        standing.set_absolute_position(3);
        standing.set_relative_position(0.004);
        for (bool reached : {true, true, true, true}) standing.add_achieved_rewards(reached);
        standing.set_strato_cup_unique_id("cup");
        caches.stratoCup->UpdateCache(standing);
    }

    int64_t now = CupStart + Day;
};

TEST(StratoCupRewards, BetterRangesIncludeTheRewardsOfWiderOnes) {
    const auto range = [](const char* type, double value, int64_t soft, int64_t boxes) {
        return Cup::RewardRange{
            type, value, {.currency = {0, soft}, .lootboxes = {{"Gold", boxes}}, .consumables = {}}};
    };
    // The flags belong to the first four ranges in the given order. Absolute and Relative add up
    // separately, and All counts towards both. Absolute 1 gets 1000 + 100 + 10 + 1 = 1111 and 1 +
    // 2 + 1 + 1 = 5 boxes, Relative 0.5 gets 7 + 1 = 8 and 2 boxes.
    const auto rows =
        AccumulateAllRewardsRanges({range("Absolute", 100, 10, 1), range("Absolute", 1, 1000, 1),
                                    range("Relative", 0.5, 7, 1), range("Absolute", 10, 100, 2), range("All", 1, 1, 1)},
                                   {true, false, true, true});
    std::vector<std::tuple<double, int64_t, int64_t, bool>> seen;
    for (auto& row : rows) {
        ASSERT_EQ(row.rewards.lootboxes.size(), 1u);
        seen.emplace_back(row.value, row.rewards.currency.soft, row.rewards.lootboxes[0].amount, row.isAchieved);
    }
    // All has no row of its own. The range 100 was reached too but isn't marked, as the better
    // range 10 is reached and already contains its rewards.
    EXPECT_THAT(seen, ElementsAre(std::tuple(1, 1111, 5, false), std::tuple(10, 111, 4, true),
                                  std::tuple(100, 11, 2, false), std::tuple(0.5, 8, 2, true)));
}

TEST_F(StratoCupTest, TheTagOfAGameModeLeadsToTheCupAndItsRewards) {
    wireframe.PresentViewController(factory.CreateGameModeSelectionViewController());
    Run(5);
    world.FindFirst<GameModeSelectionView>()->skirmishModeCard->eventLiveTag->Click();
    Run(5);
    world.FindFirst<StratoCupEventDetailsPopupView>()->goToEventPageButton->Click();
    Run(5);
    StratoCupView* cup = world.FindFirst<StratoCupView>();
    ASSERT_TRUE(cup);
    EXPECT_FALSE(cup->claimButton->Interactable()) << "rewards can't be claimed while the cup is running";
    cup->rewardsContainer->GetInChildren<StratoCupRewardItem>()->button->Click();
    Run(5);
    EXPECT_TRUE(world.FindFirst<RewardDetailsPopupView>());
}

TEST_F(StratoCupTest, ItsLeaderboardOpensInItsOwnTabEvenBeforeTheStart) {
    now = CupStart - Day;
    wireframe.PresentViewController(factory.CreateStratoCupViewController());
    Run(40);
    world.FindFirst<StratoCupView>()->leaderboardButton->Click();
    Run(5);
    const Tab& tab = *world.FindFirst<LeaderboardView>()->stratoCupTab;
    EXPECT_TRUE(tab.Owner().ActiveInHierarchy());
    EXPECT_TRUE(tab.IsSelected());
}

TEST_F(StratoCupTest, APaintJobAmongThePrizesShowsItsRarity) {
    wireframe.PresentViewController(
        factory.CreateRewardDetailsPopupViewController({{RewardType::PAINTJOB, "chrome_shards", 3}}));
    Run(5);
    const auto images =
        world.FindFirst<RewardDetailsPopupView>()->rewardsList->Owner().GetAllInChildren<Engine::Image>();
    const auto badge = std::ranges::find(images, "raritySprite", [](auto* image) { return image->Owner().Name(); });
    ASSERT_NE(badge, images.end());
    EXPECT_EQ((*badge)->GetColor(), collections.consumables.GetRarityColor(Rarity::Epic));
}

TEST_F(StratoCupTest, PaysOnceAfterItsEnd) {
    now = CupStart + 4 * Day + 60;
    // The constructor stored the standing one day into the cup, so it is stored again at the new
    // time.
    ShowStanding();
    wireframe.PresentViewController(factory.CreateStratoCupViewController());
    Run(5);
    // Drops the requests sent while the screen opened, which would spoil the exact list of routes
    // below.
    client.requests.clear();
    StratoCupView& cup = *world.FindFirst<StratoCupView>();
    cup.claimButton->Click();
    // This click comes before any frame or answer and must not send a second claim.
    cup.claimButton->Click();
    Run(5);
    ASSERT_THAT(client.Routes(), ElementsAre("metagame.stratoCupHandler.claimRewards"));
    client.Answer(protos::ClaimRewardsResponse());
    Run(5);
    EXPECT_FALSE(cup.claimButton->Interactable());
}

TEST_F(StratoCupTest, NothingCanBeClaimedAfterTheDeadline) {
    // The test encloses the deadline: the button works 60 seconds before six days have passed, but
    // not one second after.
    now = CupStart + 6 * Day - 60;
    ShowStanding();
    wireframe.PresentViewController(factory.CreateStratoCupViewController());
    Run(5);
    StratoCupView& cup = *world.FindFirst<StratoCupView>();
    EXPECT_TRUE(cup.claimButton->Interactable());
    now += 61;
    // Makes the cache judge the new time while the screen stays open.
    caches.stratoCup->UpdateState();
    Run(5);
    EXPECT_FALSE(cup.claimButton->Interactable());
}

}  // namespace
