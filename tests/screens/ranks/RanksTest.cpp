/*
 * Checks how experience becomes a rank, and the screens for ranks, leagues, promotions and league
 * changes. Most screens read the cached player, so the tests update the experience or the league
 * there before they present a screen. The progress and the view of a league change are also tested
 * directly, with values that a normal player wouldn't have. Input that comes too early has to be
 * ignored, which is why the numbers of frames matter in the last tests.
 */
#include <gmock/gmock.h>

#include "data/RemoteConfigCollection.h"
#include "data/match/ControllerInputData.h"
#include "engine/input/Input.h"
#include "protocol/economy/get_league_info.pb.h"
#include "screens/ScreenTest.h"
#include "screens/ranks/LeagueChangeViewController.h"
#include "screens/ranks/LeagueProgressionViewController.h"
#include "screens/ranks/RankUpViewController.h"
#include "screens/ranks/RanksViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/overlays/KeyNavigation.h"

using namespace Stratolance;

namespace {

using RanksTest = ScreenTest;

TEST_F(RanksTest, ShowsTheProgressFromTheFirstRankToTheLast) {
    const std::vector<Rank>& ranks = configs.Ranks().Ranks();
    ASSERT_GE(ranks.size(), 2u);
    const Rank &first = ranks.front(), &last = ranks.back();
    // The rows are the edges: below zero, one point before the second rank, exactly on it and
    // beyond the last one. With -5 points the way to the second rank is 5 longer than its
    // threshold, and reaching a threshold already counts as the new rank. After the last rank
    // nothing is left, so the distance is 0 and not negative.
    const struct {
        int64_t xp;
        const Rank* rank;
        int64_t toNext;
    } cases[] = {{-5, &first, ranks[1].xpNeeded + 5},
                 {ranks[1].xpNeeded - 1, &first, 1},
                 {ranks[1].xpNeeded, &ranks[1], ranks[2].xpNeeded - ranks[1].xpNeeded},
                 {last.xpNeeded + 1000, &last, 0}};
    for (auto& one : cases) {
        const RankProgress progress(configs.Ranks(), one.xp);
        // Compares addresses, so the progress has to point into the configured ranks and not to a
        // copy.
        EXPECT_EQ(progress.rank, one.rank) << one.xp;
        EXPECT_EQ(progress.XpToNextPromotion(), one.toNext) << one.xp;
        // The index counts the major ranks only, not all ranks.
        EXPECT_EQ(progress.majorRanks.at(size_t(progress.index)), progress.majorRank) << one.xp;
    }
}

TEST_F(RanksTest, TheFocusBeginsAtThePlayersRank) {
    // The last rank keeps the index above 0. At 0 the test would also pass if the focus simply
    // began at the first item.
    caches.player->UpdatePlayerXP(configs.Ranks().Ranks().back().xpNeeded);
    wireframe.PresentViewController(factory.CreateRanksViewController());
    Run(60);
    const RankProgress progress(configs.Ranks(), caches.player->XP());
    ASSERT_GT(progress.index, 0);
    Engine::Control* first = KeyNavigation::FindFirst(world);
    ASSERT_TRUE(first);
    RankItem* item = first->Owner().GetInParents<RankItem>();
    ASSERT_TRUE(item);
    // The page has one item for each major rank in the same order, so the position among its
    // siblings can be compared with the index.
    EXPECT_EQ(item->Owner().SiblingIndex(), progress.index);
}

TEST_F(RanksTest, LeaguesHaveTheirNamesInTurkishCapitals) {
    auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
    texts.Initialize("tr");
    bool areLoaded = false;
    texts.StartLoadLanguageStrings([&] { areLoaded = true; });
    // The strings are loaded in the background. The screen must not be created before they are
    // there.
    Support::RunUntil(world, [&] { return areLoaded; });
    wireframe.PresentViewController(factory.CreateLeagueProgressionViewController());
    std::vector<std::string> shown;
    for (const Engine::Text* text : world.FindAll<Engine::Text>()) shown.push_back(text->GetText());
    // In Turkish the capital of "i" is "İ" with a dot. The usual rule would give "ACEMILER".
    EXPECT_THAT(shown, testing::Contains("ACEMİLER"));
}

TEST_F(RanksTest, OnlyThePlayersLeagueIsMarked) {
    protos::GetLeagueInfoResponse info;
    info.mutable_result()->set_current_league_index(4);
    caches.player->UpdateLeagueInfo(info);
    wireframe.PresentViewController(factory.CreateLeagueProgressionViewController());
    Run(1);
    std::vector<int> marked;
    for (const LeaguePanel* panel : world.FindAll<LeaguePanel>()) {
        if (panel->Owner().Find("selected")->ActiveSelf()) marked.push_back(panel->Owner().SiblingIndex());
    }
    // Expects exactly one marked panel, at the place of the player's tier. A second mark would
    // fail as well.
    EXPECT_THAT(marked, testing::ElementsAre(caches.player->League().tierIndex));
}

TEST_F(RanksTest, AKeyMeantForThePageBelowDoesNotCloseThePromotion) {
    ControllerInputManager::Initialize(configs.ControllerInputData());
    // Presses and releases Enter in two separate frames, so that the game sees both changes.
    const auto press = [this] {
        for (bool down : {true, false}) {
            Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Enter, down});
            Run(1);
        }
    };
    wireframe.PresentViewController(factory.CreateRankUpViewController());
    // This key comes right after the promotion is presented, when the player still means the page
    // below. It must be dropped, not kept for later, so the popup is still open 40 frames on.
    press();
    Run(40);
    EXPECT_TRUE(world.FindFirst<RankUpView>());
    Run(10);
    press();
    Run(40);
    EXPECT_FALSE(world.FindFirst<RankUpView>());
}

TEST_F(RanksTest, LeaguesOfOtherServersHaveTheirMedals) {
    League first, beyondAll;
    first.tierId = "wood";
    beyondAll.tierId = "heaven";
    // Far beyond the known leagues. Such an index must not end up at the medal of the last league,
    // while the index of the other one leads to the first medal.
    beyondAll.tierIndex = 1000;
    LeagueChangeView& view = Engine::MakeView<LeagueChangeView>();
    view.Setup(first, beyondAll, collections.leagues);
    const auto has = [&](const std::string& medal) {
        return std::ranges::any_of(view.Owner().GetAllInChildren<Engine::Image>(true),
                                   [&](Engine::Image* image) { return image->GetPicture() == Engine::Sprite(medal); });
    };
    EXPECT_TRUE(has(collections.leagues.Leagues()[0].Sprite()));
    EXPECT_FALSE(has(collections.leagues.Leagues().back().Sprite()));
}

TEST_F(RanksTest, ALeagueChangeIsShownOnceAndCannotBeSkippedTooEarly) {
    protos::GetLeagueInfoResponse info;
    info.mutable_result()->set_current_league_index(1);
    info.mutable_result()->mutable_rewards()->set_soft(500);
    caches.player->UpdateLeagueInfo(info);
    wireframe.PresentViewController(factory.CreateLeagueChangeViewController());
    Run(50);
    LeagueChangeView* view = world.FindFirst<LeagueChangeView>();
    // The first click comes during the animation and must do nothing. After 80 more frames the
    // same click leads to the rewards.
    view->backdrop->Click();
    Run(5);
    EXPECT_FALSE(world.FindFirst<RewardsSummaryView>());
    Run(80);
    view->backdrop->Click();
    Run(40);
    EXPECT_TRUE(world.FindFirst<RewardsSummaryView>());
    // The change counts as seen only when the rewards are closed, not when they appear.
    EXPECT_TRUE(caches.player->LeagueChanged());
    // The summary may need several clicks. The limit of 10 lets the test fail instead of running
    // forever if it never closes.
    for (int i = 0; i < 10 && world.FindFirst<RewardsSummaryView>(); ++i) {
        world.FindFirst<RewardsSummaryView>()->screenButton->Click();
        Run(60);
    }
    EXPECT_FALSE(world.FindFirst<LeagueChangeView>());
    EXPECT_FALSE(caches.player->LeagueChanged());
}

}  // namespace
