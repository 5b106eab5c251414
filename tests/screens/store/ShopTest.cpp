#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "localbilling/LocalBilling.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/ScreenTest.h"
#include "screens/store/StoreViewController.h"
#include "store/fakes/IAPPopup.h"
#include "support/LogLines.h"

using namespace Stratolance;
using Harrowen::Store::Fakes::IAPPopup;

namespace {

/// A new player in the shop of a real server.
class ShopTest : public ServedScreenTest {
protected:
    ShopTest() {
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        LogIn();
        wireframe.PresentViewController(factory.CreateStoreViewController());
        view = world.FindFirst<StoreView>();
        Support::RunUntil(world, [&] { return view->IsSet(); });
    }

    StoreCell& Cell(const std::string& id) {
        StoreCell* cell = view->FindCell(id);
        if (!cell) throw std::runtime_error("The shop doesn't have " + id);
        return *cell;
    }
    /// Taps the cell, and answers the billing's question.
    void Buy(const std::string& id, bool pays) {
        Cell(id).OnPurchaseClick();
        Cell(id).OnPurchaseClick();  // a second finger
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>(); });
        world.FindFirst<IAPPopup>()->Answer(pays);
        Support::RunUntil(world, [&] { return wireframe.CurrentViewController()->IsPresentingViewController(); });
        for (int i = 0; i < 50; ++i) world.RunFrame(0.02);
        wireframe.CurrentViewController()->DismissPresentedViewController();
        world.RunFrame(0.02);
    }

    Support::LogLines& log = Support::LogLines::Of(world);
    LocalBilling billing{{server.PurchaseUrl(), server.PurchaseKey()}};
    StoreView* view = nullptr;
};

TEST_F(ShopTest, SellsForMoneyWhatIsOnTheCard) {
    EXPECT_EQ(Cell("hard.pack.1").Content().price, "$1.99");
    EXPECT_EQ(Cell("hard.pack.1").Content().title, "100");
    EXPECT_EQ(Cell("hard.pack.1").Content().detail, "+ 100");
    const int64_t before = caches.player->HardCurrency();
    Buy("hard.pack.1", false);
    EXPECT_EQ(caches.player->HardCurrency(), before);
    Buy("hard.pack.1", true);
    const int64_t after = caches.player->HardCurrency();
    EXPECT_EQ(after, before + 200 + 100);  // with the bonus on the card, and the welcome gift
    EXPECT_EQ(Cell("hard.pack.1").Content().tag, "");  // the bonus is for the first one

    Buy("offer.starter", true);
    EXPECT_GE(caches.player->HardCurrency(), after + 250);
    Support::RunUntil(world, [&] { return !Cell("offer.starter").Content().available; });
}

TEST_F(ShopTest, SellsForCoinsAtThePriceThatThePlayerSaw) {
    const std::string id = "consumable.missile.missile_fast";
    caches.player->AddSoftCurrency(-caches.player->SoftCurrency(), "test");
    view->Refresh();
    Cell(id).OnPurchaseClick();
    world.RunFrame(0.02);
    ViewController& shop = *wireframe.CurrentViewController();
    EXPECT_TRUE(shop.IsPresentingViewController());  // he can't pay
    shop.DismissPresentedViewController();
    world.RunFrame(0.02);

    caches.player->AddSoftCurrency(5000, "test");
    const std::string missile = Consumable::AddTierToId("missile_fast", caches.player->Tier());
    const int owned = caches.consumables->GetAmount(missile);
    caches.player->UpdateTier(caches.player->Tier() + 1);  // nothing is drawn anew before the tap
    Cell(id).OnPurchaseClick();
    for (int i = 0; i < 50; ++i) world.RunFrame(0.02);
    EXPECT_EQ(caches.player->SoftCurrency(), 5000);
    EXPECT_EQ(caches.consumables->GetAmount(missile), owned);
    EXPECT_THAT(Cell(id).Content().price, testing::EndsWith("750"));
}

}  // namespace
