#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "screens/ScreenTest.h"
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"

using namespace Stratolance;

namespace {

class MilitaryContractsTest : public ServedScreenTest {
protected:
    MilitaryContractsTest() {
        LogIn();
        bool received = false;
        requestors.militaryContracts->GetSummary([&] { received = true; });
        Support::RunUntil(world, [&] { return received; });
    }
    void Open() {
        wireframe.PresentViewController(factory.CreateMilitaryContractsViewController());
        Run(3);
        view = world.FindFirst<MilitaryContractsView>();
    }
    const MilitaryContract& Treasury() const { return caches.militaryContracts->Contracts().at("treasury"); }
    /// Clicks the price in the popup that sells the contract or its next level.
    void TapPrice() {
        for (Engine::Button* button : world.FindAll<Engine::Button>()) {
            if (button->Owner().Name() == "softButton") button->Click();
        }
    }

    MilitaryContractsView* view = nullptr;
};

TEST_F(MilitaryContractsTest, NewPlayersSeeWhenContractsAreUnlocked) {
    Open();
    EXPECT_FALSE(world.FindFirst<MilitaryContractItem>());
}

TEST_F(MilitaryContractsTest, AreBoughtAndUpgraded) {
    PlayMatches(3000);
    caches.player->AddXP(3000);
    Open();
    EXPECT_EQ(world.FindAll<MilitaryContractItem>().size(), 3u);
    const int64_t before = caches.player->SoftCurrency();
    view->PurchaseAction("treasury");
    Run(3);
    TapPrice();
    Support::RunUntil(world, [&] { return !wireframe.CurrentViewController()->IsPresentingViewController(); });
    EXPECT_EQ(Treasury().currentLevelNumber, 1);
    EXPECT_EQ(caches.player->SoftCurrency(), before - 2500);

    // The next level costs more than the player has.
    caches.player->AddSoftCurrency(-caches.player->SoftCurrency(), "test");
    view->UpgradeAction("treasury");
    Run(3);
    TapPrice();
    Run(10);
    EXPECT_TRUE(wireframe.CurrentViewController()->PresentedViewController()->IsPresentingViewController());
    EXPECT_EQ(Treasury().currentLevelNumber, 1);
}

/// The answer to the purchase was lost, so the popup doesn't know that the server has accepted it.
TEST_F(MilitaryContractsTest, AContractThatIsAlreadyOwnedIsNotOfferedAgain) {
    PlayMatches(3000);
    caches.player->AddXP(3000);
    Open();
    const int64_t before = caches.player->SoftCurrency();
    view->PurchaseAction("treasury");
    Run(3);
    requestors.militaryContracts->PurchaseContract("treasury", {}, {});
    Support::RunUntil(world, [&] { return Treasury().IsPurchased(); });
    TapPrice();
    Support::RunUntil(world, [&] { return !wireframe.CurrentViewController()->IsPresentingViewController(); });
    EXPECT_EQ(caches.player->SoftCurrency(), before - 2500);
}

}  // namespace
