/*
 * Plays reward screens in a small world: the fixture presents a bare root screen, on which the
 * tests put a summary, a box opening or a whole delivery by RewardDeliveryPresenter. The tests
 * advance time themselves by running frames, so clicks and checks are separated by runs that leave
 * room for animations and routines. What the player would see is read from the root's presented
 * controller. Tests with several cases close the screens of one case before the next begins, as
 * the root is shared.
 */
#include <gmock/gmock.h>

#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/ticks/TickSystem.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Screen.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardDeliveryPresenter.h"
#include "screens/rewards/RewardsSummaryViewController.h"

using namespace Stratolance;

namespace {

// Borrows the view type of the summary but none of its controller's logic, so it can carry other
// screens and a test can still reach its screenButton.
class EmptyScreen final : public ViewControllerImplementation<RewardsSummaryView> {};

/// Shows rewards on an otherwise empty screen.
class RewardsTest : public testing::Test {
protected:
    RewardsTest() {
        // The click positions used further down are meant for this size; the middle, for example,
        // is 640, 360.
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        // The wireframe is constructed from the factory and the factory needs the wireframe, so
        // this second step closes the circle before a controller is made.
        factory.Inject(nullptr, wireframe, caches, nullptr);
        auto made = std::make_unique<EmptyScreen>();
        // Taken before the move, which hands the controller to the wireframe and leaves made
        // empty.
        screen = made.get();
        wireframe.PresentViewController(std::move(made));
    }
    void Run(float seconds) {
        // Small steps let animations and routines pass through their states instead of jumping to
        // the end: Run(3) is about 150 frames.
        for (float time = 0; time < seconds; time += 0.02f) world.RunFrame(0.02);
    }
    /// Taps whenever nothing is moving, until all reward screens are closed. Returns the number of taps.
    int TapsUntilFree(int most = 60) {
        int taps = 0;
        // The limit turns a screen that won't close into a wrong count instead of an endless loop.
        // A screen that is neither a box nor a summary gets no click, yet its rounds count as taps
        // too.
        for (; taps < most && screen->IsPresentingViewController(); ++taps) {
            ViewController& top = *screen->PresentedViewController();
            if (auto box = dynamic_cast<LootboxOpeningViewController*>(&top)) box->View()->screenButton->Click();
            if (auto summary = dynamic_cast<RewardsSummaryViewController*>(&top))
                summary->View()->screenButton->Click();
            Run(3);
        }
        return taps;
    }
    template <class Controller>
    Controller* Shown() const {
        // Null means either that another type of screen is shown or that there is none, so one
        // check covers both.
        return dynamic_cast<Controller*>(screen->PresentedViewController());
    }
    static StoreDeliveredItem Delivered(StoreDeliveryType type, int soft) {
        StoreDeliveredItem item;
        item.type = type;
        item.itemId = "Gold";
        item.reward.currency.soft = soft;
        return item;
    }

    // The order of these members matters: the initializers below use members above them, and
    // destruction runs in reverse.
    Engine::World world{{.content = "content"}};
    NullAppDelegate app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    ViewControllerFactory factory{configs, collections, app};
    SceneWireframe wireframe{factory};
    ScreenServices services{wireframe, factory, caches, nullptr, configs, collections};
    ViewController* screen = nullptr;
};

TEST_F(RewardsTest, ShowsTwelveCardsPerPage) {
    // Twelve cards fill a page and an empty reward still has one: 13 cards need 2 pages and 25
    // need 3. One tap leaves each page and the last closes the screen, so taps and pages must be
    // equal.
    for (auto [cards, pages] : {std::pair{0, 1}, {12, 1}, {13, 2}, {25, 3}}) {
        Reward reward;
        for (int i = 0; i < cards; ++i) reward.consumables.push_back({"flare_1", 2});
        auto summary = factory.CreateRewardsSummaryViewController(true);
        summary->SetRewards(reward);
        screen->PresentViewController(std::move(summary));
        Shown<RewardsSummaryViewController>()->View()->screenButton->Click();  // The click comes too early to count.
        Run(3);
        EXPECT_EQ(TapsUntilFree(), pages) << cards;
    }
}

TEST_F(RewardsTest, TheSpaceBarContinues) {
    auto summary = factory.CreateRewardsSummaryViewController(true);
    summary->SetRewards({.currency = {.soft = 100}});
    screen->PresentViewController(std::move(summary));
    Run(3);
    const auto pressSpace = [this] {
        // Press and release are pushed separately with frames in between, so that they don't
        // arrive in the same frame.
        for (bool down : {true, false}) {
            Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Space, down});
            Run(0.1f);
        }
    };
    auto& chat = Engine::Entity::Create("chat").Add<Engine::InputField>();
    chat.Focus();
    pressSpace();
    EXPECT_TRUE(Shown<RewardsSummaryViewController>()) << "the space belongs to the message";
    // With the field inactive, the same key press must reach the summary and close it.
    chat.Owner().SetActive(false);
    pressSpace();
    EXPECT_FALSE(Shown<RewardsSummaryViewController>());
}

TEST_F(RewardsTest, OpensABoxAndShowsEachReward) {
    Reward reward;
    // The second id is one the game doesn't know. It must be passed over without a tap of its own,
    // which is why two consumables and two currencies lead to 4 taps with the summary, not 5.
    reward.consumables = {{"flare_1", 2}, {"an item of tomorrow", 1}};
    reward.currency.hard = 5;
    reward.currency.soft = 100;
    auto opening = factory.CreateLootboxOpeningViewController(
        {.lootbox = collections.lootboxes.GetById("Gold"), .displaySkipToSummary = true, .speedUpAnimation = true});
    screen->PresentViewController(std::move(opening));
    auto* box = Shown<LootboxOpeningViewController>();
    Run(5);
    EXPECT_FALSE(box->View()->rewardCeremony->CeremonyStarted());  // The contents of the box aren't known yet.
    EXPECT_TRUE(world.FindFirst<LootboxModel>());
    box->SetupWithRewards(reward);
    Run(4);
    EXPECT_TRUE(box->View()->rewardCeremony->CeremonyStarted());
    EXPECT_EQ(TapsUntilFree(), 4);  // The taps are for the item, two currencies and the summary.
    Run(0.1f);
    EXPECT_FALSE(world.FindFirst<LootboxModel>());
}

TEST_F(RewardsTest, ClickingOnAndOnShowsAllRewardsAndClosesThemButPressesNothingBelow) {
    auto& page = dynamic_cast<RewardsSummaryView&>(*screen->View()).screenButton->Owner();
    // Fills the parent of the root's own button, so it catches clicks that get past the reward
    // screens.
    auto& below = Engine::Entity::Create("Below", page.Parent()).Add<Engine::Button>();
    below.Owner().Add<Engine::Image>();
    Engine::RectTransform::Of(below.Owner()).Fill();
    int pressed = 0;
    const auto press = below.OnClick.Subscribe([&] { ++pressed; });
    Reward reward;
    reward.consumables = {{"flare_1", 2}};
    reward.currency.soft = 100;
    constexpr Engine::Vector2 Middle{640, 360}, PlaceOfSkipButton{1135, 52};
    for (const Engine::Vector2 place : {Middle, PlaceOfSkipButton}) {
        pressed = 0;
        screen->PresentViewController(factory.CreateLootboxOpeningViewController(
            {.lootbox = collections.lootboxes.GetById("Gold"), .displaySkipToSummary = true}));
        Shown<LootboxOpeningViewController>()->SetupWithRewards(reward);
        int clicks = 0;
        const auto click = [&] {
            Engine::InterfaceInput::Of(world).Click(place);
            Run(0.14f);
        };
        while (Shown<LootboxOpeningViewController>() && ++clicks < 150) click();
        EXPECT_FALSE(Shown<LootboxOpeningViewController>());
        // A player who is still clicking fast when the screens close must not hit the button below
        // by accident, so these clicks go on for almost 3 seconds without a pause.
        for (int i = 0; i < 20; ++i) click();
        EXPECT_EQ(pressed, 0);
        // After a second without clicks the button must work again, which shows that input isn't
        // blocked for good.
        Run(1);
        click();
        EXPECT_EQ(pressed, 1);
    }
}

TEST_F(RewardsTest, ExplainsIfAPurchaseCannotBeShownYet) {
    // Both an empty delivery and one whose type is unknown must lead to a message. The second does
    // carry 5 soft currency, but that must not bring up the summary.
    const std::vector<StoreDeliveredItem> none, ofANewerServer{Delivered(StoreDeliveryType::Unknown, 5)};
    for (auto& items : {none, ofANewerServer}) {
        RewardDeliveryPresenter presenter(*screen, services);
        screen->View()->StartRoutine(presenter.ShowItemsDelivered(items));
        Run(1);
        ASSERT_TRUE(screen->IsPresentingViewController());
        EXPECT_FALSE(Shown<RewardsSummaryViewController>());
        screen->PresentedViewController()->SelfDismiss();
        Run(1);
    }
}

TEST_F(RewardsTest, ShowsAnAircraftThatWasBoughtAlone) {
    RewardDeliveryPresenter presenter(*screen, services);
    StoreDeliveredItem titan = Delivered(StoreDeliveryType::Aircraft, 0);
    titan.reward.aircrafts.push_back({"titan", std::make_shared<MetagameAircraft>()});
    screen->View()->StartRoutine(presenter.ShowItemsDelivered({titan}));
    Run(3);
    ASSERT_TRUE(Shown<RewardsSummaryViewController>());
    EXPECT_TRUE(world.FindFirst<RewardSummaryAnimation>());
}

TEST_F(RewardsTest, EndsWithTheBoxIfThereAreNoOtherRewards) {
    RewardDeliveryPresenter presenter(*screen, services);
    bool finished = false;
    screen->View()->StartRoutine(
        presenter.ShowItemsDelivered({Delivered(StoreDeliveryType::Lootbox, 10)}, [&] { finished = true; }));
    Run(6);
    while (auto* box = Shown<LootboxOpeningViewController>()) {
        box->View()->screenButton->Click();
        Run(3);
    }
    EXPECT_FALSE(screen->IsPresentingViewController());
    EXPECT_TRUE(finished);
}

TEST_F(RewardsTest, OpensBoxesOneAfterAnotherUntilThePlayerSkipsThem) {
    RewardDeliveryPresenter presenter(*screen, services);
    int finished = 0;
    using Type = StoreDeliveryType;
    // The counter isn't reset between the rounds: it must be 1 after tapping through the boxes and
    // 2 after skipping them.
    for (bool skips : {false, true}) {
        screen->View()->StartRoutine(presenter.ShowItemsDelivered(
            {Delivered(Type::Lootbox, 10), Delivered(Type::Currency, 5), Delivered(Type::Lootbox, 20)},
            [&] { ++finished; }));
        Run(6);
        ASSERT_TRUE(Shown<LootboxOpeningViewController>());
        if (skips) {
            // Skipping during the first box must lead straight to the summary, without opening the
            // second.
            Shown<LootboxOpeningViewController>()->View()->skipAllButton->Click();
            Run(3);
            EXPECT_TRUE(Shown<RewardsSummaryViewController>());
        }
        TapsUntilFree();
        EXPECT_EQ(finished, skips ? 2 : 1);
    }
}

}  // namespace
