/*
 * Buys a star with two kinds of shards and checks balances, requests and the look of the star's
 * card. The aircraft, its selection and the currencies are put into the caches before the screen
 * is created.
 */
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/economy/StarTierData.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/ScreenTest.h"
#include "screens/stars/StarUpViewController.h"

using namespace Stratolance;

namespace {

class StarUpTest : public ScreenTest {
protected:
    StarUpTest() {
        configs.SetupAuthenticationConfigs(ContentConfiguration().ClientConfig("new-economy"));
        configs.SetupNewEconomyParameters();
    }
};

TEST_F(StarUpTest, SellsStarsForSpecificShardsAndThenForGenericOnes) {
    MetagameAircraft dart;
    dart.id = dart.aircraftId = "dart";
    dart.upgrades = AircraftData::DefaultAircraftUpgrades();
    dart.starFragments = 4;
    caches.aircrafts->AddOwnedAircraft(dart);
    caches.aircrafts->SetSelectedAircraft("dart");
    const int price = configs.StarTier().StarTierConfig().tiers.at(4).currencyCostToUnlockNextTier;
    // Ten specific shards and price - 5 generic ones are 5 more than the star costs. Spending the
    // 10 first leaves price - 10 to pay, so 5 generic shards remain.
    caches.player->AddCurrencies({{"dart_shard", 10}, {"rare_shard", price - 5}}, "test");
    wireframe.PresentViewController(factory.CreateStarUpViewController());
    Run(10);
    StarUpView& view = *world.FindFirst<StarUpView>();
    view.Show();
    Run(40);
    const auto alphaOfFirstCard = [&] {
        return view.scrollView->Content()->Owner().Child(0).Get<Engine::CanvasGroup>()->Alpha();
    };
    EXPECT_EQ(alphaOfFirstCard(), 1);

    view.specificShardButton->Click();
    // Specific shards alone don't complete the star, so nothing is sent yet.
    EXPECT_TRUE(client.requests.empty());
    Run(30);
    view.genericShardButton->Click();
    // A double click must neither pay twice nor send a second request.
    view.genericShardButton->Click();
    ASSERT_EQ(client.requests.size(), 1u);
    EXPECT_EQ(client.requests[0].route, "metagame.aircraftHandler.upgradeAircraftStarFragments");
    EXPECT_EQ(caches.player->GetCurrencyBalance("dart_shard"), 0);
    EXPECT_EQ(caches.player->GetCurrencyBalance("rare_shard"), 5);
    Run(30);
    EXPECT_EQ(alphaOfFirstCard(), 0.5f);  // This star has been reached.
    // The 5 shards left must not lead to another purchase.
    view.genericShardButton->Click();
    EXPECT_EQ(client.requests.size(), 1u);
}

}  // namespace
