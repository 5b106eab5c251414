/*
 * Plays runs through the towers of the conquest: drawing cards, paying for mines, claiming rewards
 * and leaving at awkward moments. The fixture builds a summary with one tower, Open() puts it into
 * the cache and presents the tower in a given state, and Draw() and Answer() play the player and
 * the server. Popup() looks at the topmost view, while the tower's own screen is the current view
 * controller beneath it. Frame counts matter, because cards move and popups open only while frames
 * run.
 */
#include <gmock/gmock.h>

#include "core/audio/AudioEvents.h"
#include "engine/audio/AudioRecording.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/social/strato_conquest.pb.h"
#include "screens/ScreenTest.h"
#include "screens/conquest/StratoConquestRunPopups.h"
#include "screens/conquest/StratoConquestTowerSelectionViewController.h"
#include "screens/conquest/StratoConquestViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/ranks/RanksViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "ui/framework/Framework.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;
using Tower = StratoConquestTowerCache;

namespace {

// Sets up a player with 100 hard currency and a tower of two territories with four cards and 10
// coins each. Entry costs 30 and going on after a mine 60, so the player can afford one mine but
// not two.
struct ConquestTest : ScreenTest {
    ConquestTest() {
        protos::AuthenticateResponse login;
        login.set_player_hard_currency(100);
        login.set_tier(1);
        caches.player->UpdateCache(login);
        config.set_amount_of_free_runs_per_day(1);
        for (const char* type : {"common", "superjackpot"}) {
            auto& territory = *config.add_territories();
            territory.set_type(type);
            territory.set_number_of_cards(4);
            territory.mutable_territory_reward()->set_soft(10);
        }
        config.mutable_prices()->add_entry_fee()->set_hard(30);
        config.mutable_prices()->add_continue_fee()->add_price()->set_hard(60);
    }

    // Changes the state of the tower, hands the whole summary to the cache and waits until the
    // cards are dealt or a popup has opened. Changes to tower or config must be made before the
    // call to show up on the screen.
    StratoConquestView& Open(const std::string& status, bool continued = true) {
        tower.set_status(status);
        caches.stratoConquest->UpdateCache(summary);
        wireframe.PresentViewController(factory.CreateStratoConquestViewController(Id, continued));
        Run(120);
        return *dynamic_cast<StratoConquestView*>(wireframe.CurrentViewController()->View());
    }
    void Answer(const Protocol::Message& reply) {
        // Other parts of the game may have sent requests too. They are dropped first, so that the
        // reply reaches the oldest request about the conquest.
        std::erase_if(client.requests,
                      [](auto& request) { return request.route.find("stratoConquest") == request.route.npos; });
        client.Answer(reply);
    }
    /// Draws a card, which turns out to be a mine or to contain 5 coins.
    void Draw(StratoConquestView& view, int card, bool lose) {
        view.cardSelectionView->Cards()[size_t(card)]->OnClick(card);
        protos::StratoConquestWithdrawnCardResult reply;
        reply.set_lose(lose);
        reply.mutable_won_reward()->set_soft(5);
        // Three more rewards for the three cards that the player didn't pick, all unlike the 5
        // coins that count.
        for (int i = 0; i < 3; ++i) reply.add_other_rewards()->set_soft(i + 1);
        Answer(reply);
        // Long enough for the cards to be revealed and for what follows, either the next territory
        // or a popup.
        Run(400);
    }
    template <class View>
    View* Popup() {
        // Gives null if the topmost view is of another type, so the tests use it both to find a
        // popup and to show that it is gone.
        return dynamic_cast<View*>(wireframe.TopMostViewController()->View());
    }

    const std::string Id = "tower";
    protos::StratoConquestSummaryResult summary;
    // Both references point into summary, so that changing them changes what Open() sends. Members
    // are initialized in the order of their declaration: Id and summary have to stay above tower,
    // and tower above config.
    protos::StratoConquestTowerSummary& tower = *Protocol::At(*summary.mutable_towers(), Id).mutable_value();
    protos::StratoConquestTowerConfig& config = *tower.mutable_configs();
};

TEST_F(ConquestTest, APlayerConquersAWholeTower) {
    StratoConquestView& view = Open(Tower::StateDrawingCard, false);
    StratoConquestLootItem& coins = view.accumulatedRewardsView->GetRewardItem("soft");
    EXPECT_EQ(coins.Amount(), 10);  // These are the coins of the first territory.
    EXPECT_EQ(view.cardSelectionView->ActiveCardsCount(), 4);
    EXPECT_TRUE(view.exitButton->Interactable());

    Draw(view, 1, false);
    // The card adds 5 to the first 10 coins, and reaching the second territory adds its 10, which
    // makes 25. The last card adds only 5, since no territory follows, and ends the run with 30.
    EXPECT_EQ(coins.Amount(), 25);
    EXPECT_EQ(caches.stratoConquest->FindTower(Id)->rewards.currency.soft, 25);
    EXPECT_EQ(view.cardSelectionView->ActiveCardsCount(), 4);
    Draw(view, 3, false);
    EXPECT_EQ(coins.Amount(), 30);

    auto* finished = Popup<StratoConquestFinishedRunPopupView>();
    ASSERT_TRUE(finished);
    finished->claimButton->Click();
    // Empty rewards leave nothing to show, so the hangar opens without a summary in between.
    Answer(protos::Rewards());
    Run(3);
    EXPECT_TRUE(dynamic_cast<HangarViewController*>(wireframe.CurrentViewController()));
}

TEST_F(ConquestTest, DealsTheNextCardsAfterALookAtAnotherPage) {
    // Each number is a moment at which the player leaves, spread over the revealing of the cards
    // and the dealing of the next ones. An animation that is interrupted must still end in the
    // same state.
    for (const int frames : {20, 60, 100, 130, 145, 155, 170, 185, 200, 215, 230, 250}) {
        SCOPED_TRACE(frames);
        tower.set_current_territory(0);
        StratoConquestView& view = Open(Tower::StateDrawingCard);
        view.cardSelectionView->Cards()[1]->OnClick(1);
        protos::StratoConquestWithdrawnCardResult reply;
        reply.mutable_won_reward()->set_soft(5);
        for (int i = 0; i < 3; ++i) reply.add_other_rewards()->set_soft(i + 1);
        Answer(reply);
        Run(frames);
        // Covers the tower with another page and returns from it much later. The tower's screen
        // itself stays open all the time.
        wireframe.CurrentViewController()->PresentViewController(factory.CreateRanksViewController());
        Run(400);
        wireframe.TopMostViewController()->SelfDismiss();
        Run(400);
        const auto cards = view.cardSelectionView->ActiveCards();
        ASSERT_EQ(cards.size(), 4u);
        // Four cards are centred around 0 at -1.5, -0.5, 0.5 and 1.5 steps, where a step is the
        // width of a card and the gap. They must all lie face down again.
        const float step = cards[0]->Width() + StratoConquestCardSelectionView::CardPadding;
        for (size_t i = 0; i < 4; ++i) {
            EXPECT_NEAR(cards[i]->Owner().LocalPosition().x, (float(i) - 1.5f) * step, 0.1f);
            EXPECT_FALSE(cards[i]->Flipped());
        }
    }
}

TEST_F(ConquestTest, TheCardsHideNoTerritoryOfTheMap) {
    while (config.territories_size() < 6) *config.add_territories() = protos::TerritoryConfig(config.territories(0));
    // The radius of a territory is 50 on a screen 1080 high and grows with the height: on a screen
    // half as high it is 25.
    const float radius = 50 * Engine::Screen::Of(world).Height() / 1080;
    for (int opened = 0; opened < 12; ++opened) {  // each time, the territories lie at other heights
        // With six territories, twelve rounds make each of them the current one twice.
        tower.set_current_territory(opened % config.territories_size());
        const StratoConquestView& view = Open(Tower::StateDrawingCard);
        float top = 0;
        for (const StratoConquestCard* card : view.cardSelectionView->ActiveCards()) {
            for (const Engine::Vector3 corner : Engine::RectTransform::Of(card->Owner()).WorldCorners()) {
                // Finds the highest corner of all cards. The lower edge of each territory has to
                // lie above it.
                top = std::max(top, corner.y);
            }
        }
        const auto& map = *view.Owner().GetAllInChildren<StratoConquestMapView>().front();
        for (int i = 0; i < config.territories_size(); ++i) {
            EXPECT_GT(map.GetTerritoryPosition(i).y - radius, top) << i;
        }
    }
}

TEST_F(ConquestTest, PaysForAMineAndContinuesWithTheOtherCards) {
    StratoConquestView& view = Open(Tower::StateDrawingCard);
    Draw(view, 1, true);
    auto* mine = Popup<StratoConquestContinueRunPopupView>();
    ASSERT_TRUE(mine);
    mine->continueButton->Click();
    Answer(protos::Response());
    Run(100);
    // Paying 60 of the 100 leaves 40.
    EXPECT_EQ(caches.player->HardCurrency(), 40);
    const auto left = view.cardSelectionView->ActiveCards();
    ASSERT_EQ(left.size(), 3u);
    // The card with the mine is gone, and the other three close the gap: they now lie at -1, 0 and
    // 1 steps.
    const float step = left[0]->Width() + StratoConquestCardSelectionView::CardPadding;
    for (int i = 0; i < 3; ++i) {
        EXPECT_NEAR(left[size_t(i)]->Owner().LocalPosition().x, float(i - 1) * step, 0.1f);
    }
    EXPECT_FALSE(view.exitButton->Interactable());

    // The next mine costs more than the player has.
    Draw(view, 2, true);
    Popup<StratoConquestContinueRunPopupView>()->continueButton->Click();
    // The mine costs 60 again, but only 40 are left. The game can tell this by itself, so nothing
    // is sent, and the popup gives way to another view.
    EXPECT_TRUE(client.requests.empty());
    EXPECT_FALSE(Popup<StratoConquestContinueRunPopupView>());
}

TEST_F(ConquestTest, ACardPickedWhileTheCardsMoveEndsUpInTheMiddle) {
    StratoConquestView& view = Open(Tower::StateDrawingCard);
    Draw(view, 1, true);
    Popup<StratoConquestContinueRunPopupView>()->continueButton->Click();
    Answer(protos::Response());
    StratoConquestCard& last = *view.cardSelectionView->Cards()[3];
    const auto& button = *last.Owner().GetInChildren<Engine::Button>();
    // Steps frame by frame to the first moment at which the card can be clicked, while it is still
    // on its way to its new place.
    for (int i = 0; i < 100 && !button.Interactable(); ++i) Run(1);
    const float place = last.Owner().LocalPosition().x;
    last.OnClick(3);
    Run(100);
    // Proves that the card was away from the middle when it was picked. Otherwise the last check
    // would say nothing.
    EXPECT_GT(place, 100);
    EXPECT_NEAR(last.Owner().LocalPosition().x, 0, 0.1f);
}

TEST_F(ConquestTest, DrawingAMineClosesTheQuestionWhetherToLeave) {
    StratoConquestView& view = Open(Tower::StateDrawingCard);
    view.cardSelectionView->Cards()[0]->OnClick(0);
    // Going back while the card is still being drawn asks whether to leave with the rewards. The
    // reply then turns that question into one that no longer makes sense.
    wireframe.CurrentViewController()->OnAppBackKeyPressed();
    ASSERT_TRUE(Popup<StratoConquestAbortRunPopupView>());
    protos::StratoConquestWithdrawnCardResult reply;
    reply.set_lose(true);
    Answer(reply);
    Run(160);
    EXPECT_FALSE(Popup<StratoConquestAbortRunPopupView>()) << "there is nothing left to claim";
    EXPECT_TRUE(Popup<StratoConquestContinueRunPopupView>());
}

TEST_F(ConquestTest, AMineCanBePaidForAfterARestartHoweverManyCardsThereAre) {
    // Dealing a hundred cards takes longer than dealing four. The question must still open within
    // the 120 frames of Open().
    config.mutable_territories(0)->set_number_of_cards(100);
    Open(Tower::StateWaitingEndDecision);
    EXPECT_TRUE(Popup<StratoConquestContinueRunPopupView>());
}

TEST_F(ConquestTest, AMineDoesNotHoldAPlayerWhoIsLeaving) {
    StratoConquestView& view = Open(Tower::StateDrawingCard);
    view.cardSelectionView->Cards()[0]->OnClick(0);
    wireframe.CurrentViewController()->OnAppBackKeyPressed();
    // Two requests are waiting now, the drawn card and the claim, and they are answered in this
    // order. The mine must not put its own question over a claim that is under way.
    Popup<StratoConquestAbortRunPopupView>()->claimButton->Click();
    protos::StratoConquestWithdrawnCardResult reply;
    reply.set_lose(true);
    Answer(reply);
    Run(160);
    EXPECT_TRUE(Popup<StratoConquestAbortRunPopupView>()) << "the server is ending the run";
    Answer(protos::Rewards());
    Run(3);
    EXPECT_TRUE(dynamic_cast<HangarViewController*>(wireframe.CurrentViewController()));
}

TEST_F(ConquestTest, AClaimedRunCannotContinue) {
    Open(Tower::StateDrawingCard);
    wireframe.CurrentViewController()->OnAppBackKeyPressed();
    auto& question = *Popup<StratoConquestAbortRunPopupView>();
    question.claimButton->Click();
    // Once the claim is sent, neither the other button nor going back may close the popup. The
    // comparison of addresses below shows that it is the same popup and not a new one.
    question.continueButton->Click();
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(3);
    ASSERT_EQ(Popup<StratoConquestAbortRunPopupView>(), &question);
    protos::Rewards rewards;
    rewards.set_soft(5);
    Answer(rewards);
    Run(3);
    EXPECT_TRUE(Popup<RewardsSummaryView>());
}

/// The event may be over, for example.
TEST_F(ConquestTest, TheHangarIsOpenToAPlayerWhoseRunTheServerDoesNotEnd) {
    Open(Tower::StateWaitingClaimRewards);
    Popup<StratoConquestFinishedRunPopupView>()->claimButton->Click();
    Run(3);
    // Refusing the claim must not trap the player in a finished run, so the hangar opens as it
    // does after a success.
    client.Refuse("QV-500");
    Run(3);
    EXPECT_TRUE(dynamic_cast<HangarViewController*>(wireframe.CurrentViewController()));
}

TEST_F(ConquestTest, NoHangarOpensWhenEverythingClosesDuringTheRewards) {
    // Two ways in which the summary can disappear without being confirmed: all views are
    // dismissed, or another screen takes their place.
    const auto restart = [this] { wireframe.DismissViews(); };
    const auto followInvitation = [this] { wireframe.PresentViewController(factory.CreateRanksViewController()); };
    for (const std::function<void()>& leave : {std::function(restart), std::function(followInvitation)}) {
        Open(Tower::StateWaitingClaimRewards);
        Popup<StratoConquestFinishedRunPopupView>()->claimButton->Click();
        protos::Rewards rewards;
        rewards.set_soft(5);
        Answer(rewards);
        Run(3);
        ASSERT_TRUE(Popup<RewardsSummaryView>());
        int hangars = 0;
        // Counting starts when the summary is already open. A hangar presented from here on could
        // only come from the closing summary, and it would cover the screen that the player is
        // being taken to.
        const auto counting = Framework::Current().OnPresenting.Subscribe(
            [&](ViewController& screen) { hangars += dynamic_cast<HangarViewController*>(&screen) != nullptr; });
        leave();
        Run(3);
        EXPECT_EQ(hangars, 0);
    }
}

TEST_F(ConquestTest, ContinuesAnUnfinishedRun) {
    // After paying for a mine, one of the four cards stays out of the game even when the run is
    // opened afresh.
    EXPECT_EQ(Open(Tower::StateDrawCardAfterContinue).cardSelectionView->ActiveCardsCount(), 3);
    Open(Tower::StateWaitingEndDecision);
    EXPECT_TRUE(Popup<StratoConquestContinueRunPopupView>());
    Open(Tower::StateWaitingClaimRewards);
    EXPECT_TRUE(Popup<StratoConquestFinishedRunPopupView>());
}

TEST_F(ConquestTest, ARunInAFinishedTowerShowsHowLongItCanContinue) {
    auto& button = Engine::MakeView<StratoConquestStartButton>();
    button.Owner().SetActive(true);
    // The player has both a free entry and a run under way. As long as the tower is open, the
    // button shows the number of free entries. Once it is over, no entry is possible, and the time
    // left for the run counts.
    StratoConquestStartButton::Offer offer{.freeRuns = 1, .hasOngoingRun = true, .endIsDefined = true};
    button.Setup(offer);
    EXPECT_FALSE(button.TimeLeftValueIsTime()) << "shows another free entry instead of the time";
    offer.isOver = true;
    button.Setup(offer);
    EXPECT_TRUE(button.TimeLeftValueIsTime());
}

TEST_F(ConquestTest, NothingIsSoldWithoutAPrice) {
    // Without a price the way on after a mine can't be sold, so its button disappears instead of
    // costing nothing.
    config.clear_prices();
    Draw(Open(Tower::StateDrawingCard), 1, true);
    EXPECT_FALSE(Popup<StratoConquestContinueRunPopupView>()->continueButton->Owner().ActiveSelf());

    auto& start = Engine::MakeView<StratoConquestStartButton>();
    start.Owner().SetActive(true);
    const auto& button = *start.Owner().GetInChildren<Engine::Button>();
    start.Setup({.freeRuns = 1});
    EXPECT_TRUE(button.Interactable());
    // No free run and no price: the start button must not mistake the missing price for a free
    // entry. Either of the two is enough to enable it.
    start.Setup({.freeRuns = 0});
    EXPECT_FALSE(button.Interactable());
    start.Setup({.price = 30});
    EXPECT_TRUE(button.Interactable());
}

TEST_F(ConquestTest, OffersTheFreeRunsOfANewDayWithoutAskingTheServer) {
    // The clock is replaced before the cache is filled, so that the summary and the later jump to
    // the next day are measured by the same clock.
    world.Time().SetWallClock(&Support::MovedClock::Now);
    caches.stratoConquest->UpdateCache(summary);
    wireframe.PresentViewController(factory.CreateStratoConquestTowerSelectionViewController());
    Run(3);
    const auto& start = *Popup<StratoConquestTowerSelectionView>()->Owner().GetInChildren<StratoConquestStartButton>();
    // Today's free run is used up, so the button counts down to the next one.
    EXPECT_TRUE(start.TimeLeftValueIsTime());
    Support::MovedClock::seconds = 24 * 3600;
    Run(3);
    EXPECT_FALSE(start.TimeLeftValueIsTime()) << "shows the number of free runs instead";
    EXPECT_THAT(client.Routes(), testing::Not(testing::Contains(testing::HasSubstr("stratoConquest"))));
    // The offset is static and outlives this test. Left at a day, it would move the time of any
    // later test that uses this clock.
    Support::MovedClock::seconds = 0;
}

TEST_F(ConquestTest, EntryIsFreeOrPaid) {
    caches.stratoConquest->UpdateCache(summary);
    wireframe.PresentViewController(factory.CreateStratoConquestTowerSelectionViewController());
    Run(3);
    auto& towers = *Popup<StratoConquestTowerSelectionView>();
    // Leaves 20, which is less than the fee of 30, so the first click sends nothing. Another 10
    // make the fee exactly affordable and the balance 0 at the end.
    caches.player->AddHardCurrency(-80, "test");
    towers.OnTowerClick(Id);  // No free run is left.
    EXPECT_TRUE(client.requests.empty());
    wireframe.CurrentViewController()->DismissPresentedViewController();
    Run(3);
    caches.player->AddHardCurrency(10, "test");
    towers.OnTowerClick(Id);
    // Going back while the entry is being paid must not lose it: the reply still leads into the
    // tower.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(3);
    Answer(protos::StratoConquestStartResult());
    Run(3);
    EXPECT_TRUE(dynamic_cast<StratoConquestViewController*>(wireframe.CurrentViewController()));
    EXPECT_EQ(caches.player->HardCurrency(), 0);
}

TEST_F(ConquestTest, TheMusicEndsOnceHoweverThePlayerLeaves) {
    using namespace AudioEvents;
    // The run is already under way, so a click on the tower leads straight into it without a reply
    // from the server.
    tower.set_status(Tower::StateDrawingCard);
    Engine::AudioRecording sounds(world);
    for (const bool claims : {false, true}) {
        caches.stratoConquest->UpdateCache(summary);
        wireframe.PresentViewController(factory.CreateStratoConquestTowerSelectionViewController());
        Run(3);
        Popup<StratoConquestTowerSelectionView>()->OnTowerClick(Id);
        Run(3);
        // Taking the events here empties the recording, so that the counts below cover only what
        // happens on leaving. Other sounds may occur as well.
        EXPECT_THAT(sounds.TakeEvents(), testing::IsSupersetOf({MusicConquest, StopMusicHangar}));
        if (claims) {
            wireframe.CurrentViewController()->OnAppBackKeyPressed();
            Popup<StratoConquestAbortRunPopupView>()->claimButton->Click();
            Answer(protos::Rewards());
        } else {
            wireframe.PresentViewController(factory.CreateRanksViewController());  // as after an invitation
        }
        Run(3);
        const auto events = sounds.TakeEvents();
        // Both ways out have to stop the music of the conquest and start that of the hangar
        // exactly once. A count of 2 would mean that two places react to the same departure.
        EXPECT_EQ(std::ranges::count(events, StopMusicConquest), 1) << claims;
        EXPECT_EQ(std::ranges::count(events, MusicHangar), 1) << claims;
    }
}

}  // namespace
