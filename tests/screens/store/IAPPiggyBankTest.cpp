#include <gmock/gmock.h>

#include "libs/analytics/SentEvents.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "protocol/economy/iap_piggy_bank.pb.h"
#include "screens/ScreenTest.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/MoneyScreenTest.h"
#include "screens/store/StoreViewController.h"

using namespace Stratolance;

namespace {

class IAPPiggyBankTest : public MoneyScreenTest {
protected:
    void Open() {
        wireframe.PresentViewController(factory.CreateIAPPiggyBankViewController());
        // Kept as a concrete type, because the tests press the button through this controller's
        // own view.
        screen = dynamic_cast<IAPPiggyBankViewController*>(wireframe.CurrentViewController());
        Run(3);
    }
    /// Fills the client's piggy bank as after matches. The server's piggy bank stays unchanged.
    void Fill(int level, int points) {
        protos::IAPPiggyBank bank;
        bank.set_level(level);
        bank.set_points(points);
        bank.set_full_at(Engine::DateTime().ToUnixSeconds());
        caches.iapPiggyBank->UpdateCache(bank);
    }
    // Turns false once the screen is destroyed, so a test can check that replacing the screen
    // really removed it.
    Engine::Ref<IAPPiggyBankViewController> screen;
};

TEST_F(IAPPiggyBankTest, ReportsIfTheFreeBankIsRefused) {
    Fill(0, 30);
    Open();
    const int64_t before = caches.player->HardCurrency();
    screen->View()->OnPurchase();
    Support::RunUntil(world, [&] { return screen->IsPresentingViewController(); });
    EXPECT_EQ(caches.player->HardCurrency(), before);
    // A refusal must not empty the client's bank: the 30 points are still there for another try.
    EXPECT_EQ(caches.iapPiggyBank->Bank()->points, 30);
}

TEST_F(IAPPiggyBankTest, LaterLevelsCostMoney) {
    Fill(1, 150);
    Open();
    const int64_t before = caches.player->HardCurrency();
    screen->View()->OnPurchase();
    screen->View()->OnPurchase();  // The player clicks twice.
    Run(10);
    // The payment dialog is an object in the world and isn't presented by the screen, so nothing
    // counts as presented while it waits for an answer.
    EXPECT_FALSE(screen->IsPresentingViewController());
    Answer(*screen, false);
    EXPECT_EQ(caches.player->HardCurrency(), before);
    screen->View()->OnPurchase();
    Answer(*screen, true);
    // The server knows of no points. Still, a payment brings more than the gift for the first purchase.
    EXPECT_GT(caches.player->HardCurrency(), before + WelcomeGift());
    Support::RunUntil(world, [&] { return caches.iapPiggyBank->Bank()->points == 0; });
}

TEST_F(IAPPiggyBankTest, ReportsAPurchaseEvenIfThePopupIsClosedBeforeTheAnswer) {
    const Support::SentEvents sent;
    Fill(1, 150);
    Open();
    screen->View()->OnPurchase();
    // The dialog must be open before the screen is replaced, because it is what carries the
    // purchase on afterwards.
    Support::RunUntil(world, [&] { return world.FindFirst<Harrowen::Store::Fakes::IAPPopup>(); });
    wireframe.PresentViewController(factory.CreateStoreViewController());
    ASSERT_FALSE(screen);
    world.FindFirst<Harrowen::Store::Fakes::IAPPopup>()->Answer(true);
    // The screen is gone by now, so the event can't depend on it. Exactly one is expected for the
    // one payment.
    Support::RunUntil(world, [&] {
        return std::ranges::count(sent.all, "PurchasedIAPPiggyBank", &Support::SentEvents::Event::id) == 1;
    });
}

TEST_F(IAPPiggyBankTest, ExplainsIfAPurchaseArrivesWithTheNextStart) {
    // Lives until the test ends. Its server answers reports with an empty object, so the payment
    // succeeds but brings no diamonds.
    const LateBilling late;
    Fill(1, 150);
    Open();
    screen->View()->OnPurchase();
    Answer(*screen, true);
    EXPECT_THAT(TextOnTop(), testing::HasSubstr("purchaseArrivesLater"));
}

/// A server that answers nothing, so that only the requests count.
class ExpiredPiggyBankTest : public ScreenTest {
protected:
    /// Updates the cache as if the server had sent the bank.
    void Fetch(int level = 0) {
        protos::IAPPiggyBank bank;
        bank.set_level(level);
        bank.set_points(1000);
        // One second after the start of Unix time, so the bank has been full for decades and its
        // time to buy has run out.
        bank.set_full_at(1);
        caches.iapPiggyBank->UpdateCache(bank);
        Run(3);
    }
    // Looks only at the topmost controller, so a piggy bank that is covered by another popup
    // counts as not open.
    bool IsOpen() const { return dynamic_cast<IAPPiggyBankViewController*>(wireframe.TopMostViewController()); }
    static constexpr const char* Reset = "metagame.iapPiggyBankHandler.resetBankDueToExpiration";
};

TEST_F(ExpiredPiggyBankTest, OpensInTheHangarUnlessThePlayerUsesAnotherPage) {
    Fetch();
    // With a negative balance the hangar has a notice of its own to present, which competes with
    // the piggy bank.
    caches.player->UpdatePlayerHardCurrency(-5);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    ViewController& hangar = *wireframe.CurrentViewController();
    Run(40);
    ASSERT_TRUE(hangar.IsPresentingViewController());
    EXPECT_FALSE(IsOpen()) << "it must not replace the notice about the player's debts";
    hangar.DismissPresentedViewController();
    Run(40);
    EXPECT_FALSE(hangar.IsPresentingViewController());
    // Closing the notice alone didn't open the piggy bank. The next update of the cache does, now
    // that nothing covers the hangar.
    Fetch();
    EXPECT_TRUE(IsOpen());

    // Without debts, a new hangar opens the piggy bank from the cache, with no further update.
    caches.player->UpdatePlayerHardCurrency(10);
    wireframe.PresentViewController(factory.CreateHangarViewController());
    Run(3);
    EXPECT_TRUE(IsOpen());
    EXPECT_THAT(client.Routes(), testing::Not(testing::Contains(Reset))) << "the player hasn't closed the first popup";
}

TEST_F(ExpiredPiggyBankTest, IsOnlyLostToPlayersWhoRefuseIt) {
    Fetch();
    wireframe.PresentViewController(factory.CreateIAPPiggyBankViewController());
    Run(40);
    const auto& view = *world.FindFirst<IAPPiggyBankView>();
    // The free bank offers no close button, and a click beside the popup is ignored, so the player
    // can't lose it by accident.
    EXPECT_FALSE(view.closeButton->Owner().ActiveSelf());
    view.backdrop->Click();
    Run(40);
    ASSERT_THAT(client.Routes(), testing::Not(testing::Contains(Reset)));
    // The open popup switches to a bank that costs money, and only this one is refused with the
    // button below.
    Fetch(1);
    EXPECT_EQ(KeyNavigation::FindFirst(world)->Owner().Name(), "infoPanelButton") << "Enter neither pays nor refuses";
    Click(view, "fullPiggyLastChanceRejectButton");
    EXPECT_THAT(client.Routes(), testing::Contains(Reset));
}

TEST_F(ExpiredPiggyBankTest, IsLostWhenItsPopupClosesEvenIfItIsFree) {
    Fetch();
    wireframe.PresentViewController(factory.CreateIAPPiggyBankViewController());
    // Forgets what was sent while opening, so that the last check sees only what closing causes.
    client.requests.clear();
    // No frame has run since the popup was presented, so this key press must not close it.
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(40);
    ASSERT_TRUE(IsOpen()) << "the player was leaving another page";
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(40);
    EXPECT_THAT(client.Routes(), testing::Contains(Reset));
}

}  // namespace
