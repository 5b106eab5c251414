/*
 * Obtains what the game offers in three ways: for money, for its own currencies and for free. The
 * purchase helpers of the fixture compare the reward cards with the growth of the player's
 * possessions, and each test ends by comparing the caches with a second game on the same server.
 * Each test runs once per economy.
 */
#include "screens/rewards/ArrivalTest.h"

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardRequestor.h"
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"
#include "metagame/store/MetagameFreeItemRequestor.h"

using namespace Stratolance;

namespace {

TEST_P(ArrivalTest, DeliversAndShowsEverythingSoldForMoney) {
    std::vector<std::string> sold;
    // The ids are collected first, so no purchase happens while the cache's containers are being
    // iterated.
    for (auto& [id, product] : caches.purchasableItems->StoreItems()->iaps) sold.push_back(id);
    for (auto& [id, product] : caches.purchasableItems->StoreItems()->offers) sold.push_back(id);
    for (const std::string& id : sold) BuyForMoney(id);
    EXPECT_TRUE(caches.player->HasDivAduzPass());
    EXPECT_TRUE(caches.aircrafts->IsOwned("titan"));
    ExpectThatTheServerAgrees();
}

TEST_P(ArrivalTest, DeliversEverythingSoldForTheGamesCurrencies) {
    GetRich();
    Support::MovedClock::seconds += 90 * 24 * 3600;  // Some aircraft become available later.
    MetagamePurchaseRequestor& shop = *requestors.purchase;
    // Aircraft are bought tier by tier, and the direct purchases are repeated after each tier, so
    // each of them is bought four times.
    for (int tier = 1; tier <= 4; ++tier) {
        for (const Aircraft* aircraft : configs.Aircrafts().GetAllAircrafts()) {
            if (aircraft->tier != tier || caches.aircrafts->IsOwned(aircraft->id)) continue;
            Finish(aircraft->id, [&](auto done, auto failed) { shop.PurchaseAircraft(*aircraft, done, failed); });
            EXPECT_TRUE(caches.aircrafts->IsOwned(aircraft->id));
        }
        for (auto& [id, product] : configs.Purchasables().DirectPurchases()) {
            if (id.starts_with("lootbox.")) {
                BuyBox(LootboxQuality::FromString(LootboxUtils::QualityFromProductId(id)).Id());
            } else {
                Finish(id, [&](auto done, auto failed) { shop.DirectPurchase(id, done, failed); });
            }
        }
    }
    const std::string jet = caches.aircrafts->SelectedAircraftId();
    for (const std::string& id : configs.PaintJobs().PatternIds()) {
        // The boxes above may already have brought this paint job, and it is not bought twice.
        const bool isFromBox = caches.paintJobs->HasPaintJobByIdAndAircraftId(id, jet);
        if (isFromBox || !configs.PaintJobs().GetById(id)->IsPurchaseable()) continue;
        Finish(id, [&](auto done, auto failed) { shop.PurchasePaintJob(id, done, failed); });
        EXPECT_TRUE(caches.paintJobs->HasPaintJobByIdAndAircraftId(id, jet));
    }
    for (const SkinConfig* skin : configs.PaintJobs().GetSkinsByAircraftId(jet)) {
        if (!skin->IsPurchaseable()) continue;
        Finish(skin->id, [&](auto done, auto failed) { shop.PurchasePaintJob(skin->id, done, failed); });
    }
    for (const DecalConfig* decal : configs.Decals().DecalItems()) {
        Finish(decal->id, [&](auto done, auto failed) { shop.PurchaseDecal(decal->id, done, failed); });
    }
    // This is a copy, because Upgrade can change the cached levels. A part at level 2 gets the
    // upgrade to level 3.
    const auto levels = caches.aircrafts->SelectedAircraft()->upgrades;
    for (auto& [part, level] : levels) Upgrade(AircraftPartUpgrade::BuildUpgradeConfigName(jet, part, level + 1));
    // Stars are raised in the new economy only.
    if (!GetParam().empty()) RaiseToTheLastStar();
    ExpectThatTheServerAgrees();
}

TEST_P(ArrivalTest, DeliversEverythingThatIsFree) {
    Finish("free item", [&](auto done, auto failed) { requestors.freeItem->Claim(done, failed); });
    requestors.dailyLoginReward->GetActiveTracks();
    // The request for the tracks takes no callbacks, so the test waits until the cache holds the
    // monthly one.
    Support::RunUntil(world, [&] { return caches.dailyLoginRewards->GetMonthlyTrack() != nullptr; });
    const auto calendar = caches.dailyLoginRewards->GetMonthlyTrack();
    Finish("calendar", [&](auto done, auto failed) {
        requestors.dailyLoginReward->CollectRewardFromTrack(calendar->trackId, done, failed);
    });
    ExpectThatTheServerAgrees();
}

// Test names may not be empty or contain a hyphen, so the parameters need names of their own.
INSTANTIATE_TEST_SUITE_P(Economies, ArrivalTest, testing::Values("", "new-economy"),
                         [](const auto& economy) { return economy.param.empty() ? "Normal" : "New"; });

}  // namespace
