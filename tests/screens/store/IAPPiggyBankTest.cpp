#include <gmock/gmock.h>

#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankRequestor.h"
#include "protocol/economy/iap_piggy_bank.pb.h"
#include "screens/ScreenTest.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/MoneyScreenTest.h"

using namespace Stratolance;

namespace {

class IAPPiggyBankTest : public MoneyScreenTest {
protected:
    void Open() {
        wireframe.PresentViewController(factory.CreateIAPPiggyBankViewController());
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
    Engine::Ref<IAPPiggyBankViewController> screen;
};

TEST_F(IAPPiggyBankTest, ReportsIfTheFreeBankIsRefused) {
    Fill(0, 30);
    Open();
    const int64_t before = caches.player->HardCurrency();
    screen->View()->OnPurchase();
    Support::RunUntil(world, [&] { return screen->IsPresentingViewController(); });
    EXPECT_EQ(caches.player->HardCurrency(), before);
    EXPECT_EQ(caches.iapPiggyBank->Bank()->points, 30);
}

TEST_F(IAPPiggyBankTest, LaterLevelsCostMoney) {
    Fill(1, 150);
    Open();
    const int64_t before = caches.player->HardCurrency();
    screen->View()->OnPurchase();
    screen->View()->OnPurchase();  // The player clicks twice.
    Run(10);
    EXPECT_FALSE(screen->IsPresentingViewController());
    Answer(*screen, false);
    EXPECT_EQ(caches.player->HardCurrency(), before);
    screen->View()->OnPurchase();
    Answer(*screen, true);
    // The server knows of no points. Still, a payment brings more than the gift for the first purchase.
    EXPECT_GT(caches.player->HardCurrency(), before + 100);
    Support::RunUntil(world, [&] { return caches.iapPiggyBank->Bank()->points == 0; });
}

TEST_F(IAPPiggyBankTest, ExplainsIfAPurchaseArrivesWithTheNextStart) {
    const LateBilling late;
    Fill(1, 150);
    Open();
    screen->View()->OnPurchase();
    Answer(*screen, true);
    EXPECT_THAT(TextOnTop(), testing::HasSubstr("purchaseArrivesLater"));
}

/// A server that answers nothing, so that only the requests count.
using ExpiredPiggyBankTest = ScreenTest;

TEST_F(ExpiredPiggyBankTest, IsLostWhenItsPopupClosesEvenIfItIsFree) {
    protos::IAPPiggyBank bank;
    bank.set_points(1000);
    bank.set_full_at(1);
    caches.iapPiggyBank->UpdateCache(bank);
    wireframe.PresentViewController(factory.CreateIAPPiggyBankViewController());
    Run(40);
    client.requests.clear();
    wireframe.TopMostViewController()->OnAppBackKeyPressed();
    Run(40);
    EXPECT_THAT(client.Routes(), testing::Contains("metagame.iapPiggyBankHandler.resetBankDueToExpiration"));
}

}  // namespace
