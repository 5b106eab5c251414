/*
 * Buys products, aircraft, upgrades and cosmetics from the server and carries the results into the
 * player's caches. Direct purchases, lootboxes and name changes are paid in the callback, once the
 * server has accepted them. The others take the price from the cache first and then send the
 * request, so the new balance shows at once. Checks made before the request call failure and
 * return without touching the balance. Callbacks run long after their method has returned, so they
 * hold copies of what they need. Analytics get the balance from before the payment.
 */
#include "metagame/purchases/MetagamePurchaseRequestor.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/StarTierData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/ItemOfTier.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "data/items/UpgradeInfo.h"
#include "data/social/NameChange.h"
#include "engine/base/Text.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/aircraft/OwnedAircraftUpgrade.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/Discounts.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "protocol/account_match/change_name.pb.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"
#include "protocol/economy/direct_purchase.pb.h"
#include "protocol/economy/purchase_aircraft.pb.h"
#include "protocol/economy/purchase_aircraft_upgrade.pb.h"
#include "protocol/economy/purchase_decal.pb.h"
#include "protocol/economy/purchase_lootbox.pb.h"
#include "protocol/economy/purchase_lootbox_instant_open.pb.h"
#include "protocol/economy/purchase_paint_job.pb.h"
#include "protocol/economy/restore_purchases_finished.pb.h"
#include "protocol/economy/upgrade_item.pb.h"
#include "protocol/economy/upgrade_star_fragments.pb.h"

namespace Stratolance {
MetagamePurchaseRequestor::MetagamePurchaseRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    // The server sends this message on its own, not as the answer to a request. The callback uses
    // this, so the subscription must not outlive the requestor.
    restorePurchasesFinished = client.Subscribe<protos::GetRestorePurchasesFinished>(
        "client.restorePurchasesHandler.restorePurchasesFinished",
        [this](const protos::GetRestorePurchasesFinished&) { OnRestorePurchasesFinish(); });
}

// Payments

AnalyticsPayment MetagamePurchaseRequestor::PayHard(int64_t price, std::string_view reason) {
    // The balance has to be read before the price is taken. With 500 in the cache and a price of
    // 120, the payment records 120 and 500, and the cache goes to 380.
    AnalyticsPayment payment{price, CurrencyType::Hard, caches.player->HardCurrency()};
    caches.player->AddHardCurrency(-price, reason);
    return payment;
}
AnalyticsPayment MetagamePurchaseRequestor::PaySoft(int64_t price, std::string_view reason) {
    AnalyticsPayment payment{price, CurrencyType::Soft, caches.player->SoftCurrency()};
    caches.player->AddSoftCurrency(-price, reason);
    return payment;
}
// Charges a single currency, even if the price names several: generic currency comes first, then
// soft, then hard. A price without generic or soft cost therefore ends in PayHard, even when it is
// zero. The value can depend on the player's tier, so the tier must not change before this call.
AnalyticsPayment MetagamePurchaseRequestor::Pay(const PurchaseInfo& price, std::string_view reason) {
    int64_t value = price.Value(caches.player->Tier());
    if (auto generic = price.HasGenericCurrencyCost()) {
        AnalyticsPayment payment{value, generic->currencyId, caches.player->GetCurrencyBalance(generic->currencyId)};
        caches.player->AddCurrencies({{generic->currencyId, -value}}, reason);
        return payment;
    }
    return price.soft != 0 ? PaySoft(value, reason) : PayHard(value, reason);
}

// Corrects a payment that was made in advance, once the reply tells what the server really
// charged. Both the cache and the payment record are adjusted, so analytics sent afterwards show
// the final price.
template <class Reply>
void MetagamePurchaseRequestor::Settle(AnalyticsPayment& payment, const Reply& reply, std::string_view reason) {
    // Positive if too much was taken. With 100 paid in advance and 80 charged, the change is 20:
    // the record drops to 80 and 20 go back to the player. With 120 charged, the change is -20 and
    // another 20 are taken. A reply without a price leaves everything as it was.
    const int64_t change = reply.has_paid() ? payment.price - reply.paid().value() : 0;
    if (change == 0) return;
    payment.price -= change;
    payment.currency == CurrencyType::Soft ? caches.player->AddSoftCurrency(change, reason)
                                           : caches.player->AddHardCurrency(change, reason);
}

// Purchases that are paid when the server has accepted them

void MetagamePurchaseRequestor::DirectPurchase(const std::string& productId, OnSuccess<> success, OnFailure failure) {
    const Product* product = configs.Purchasables().GetProductById(productId);
    if (!product) return Fail(failure, MetagameClientErrors::InvalidProduct);
    if (!caches.player->CanPurchase(*product)) return Fail(failure, MetagameClientErrors::NotEnoughCurrency);
    // Copies the product, because the pointer into the config may not last until the answer. The
    // tier is the one at the time of the order.
    auto bought = [=, this, product = *product, tier = caches.player->Tier()] {
        // In the new economy, a battle that was reported before the order may have unlocked the next tier.
        const int unlocked = configs.IsNewEconomyOn()
                                 ? configs.NewEconomyConfiguration()->CalculatePlayerTierBasedOnXP(caches.player->XP())
                                 : 0;
        // An order made at tier 3 is received at tier 4 if the XP has reached that tier meanwhile.
        // In the old economy, the 0 lets the tier of the order win.
        ReceiveProduct(product, std::max(tier, unlocked));
        success();
    };
    protos::DirectPurchaseArgs args;
    args.set_product_id(productId);
    Request("metagame.purchaseHandler.directPurchase", args, bought,
            LogFailure(std::move(failure), "<PurchaseRequestor> Failed to request direct purchase: {0} / {1}"));
}

// Charges a product that the server has accepted and hands out its reward. It works on a copy of
// the reward, since the item id in it may be replaced.
void MetagamePurchaseRequestor::ReceiveProduct(const Product& product, int tier) {
    Reward reward = product.reward;
    // Only a reward with exactly one consumable counts as a pack. Others are paid and applied
    // without an item lookup or a pack event.
    RewardConsumable* pack = reward.consumables.size() == 1 ? &reward.consumables.front() : nullptr;
    const Consumable* item = pack ? collections.consumables.GetById(pack->itemId) : nullptr;
    // The id is tried as it stands first. Only if no such item exists is it taken as a name
    // without a tier and resolved for the given tier.
    if (pack && !item) item = collections.consumables.GetById(ItemOfTier(configs.Consumables(), pack->itemId, tier));
    ConsumableType type = item ? item->consumableDisplayInfo->Type() : ConsumableType::None;

    const char* reason = "genericPurchase";
    if (product.price.hard > 0 && type == ConsumableType::Missile) reason = "missilePurchase";
    if (product.price.hard > 0 && type == ConsumableType::Countermeasure) reason = "countermeasurePurchase";
    const int64_t price = product.price.Value(tier);
    AnalyticsPayment payment = product.price.hard > 0 ? PayHard(price, reason) : PaySoft(price, reason);
    if (item) {
        // Has to run before the next line and before the reward is applied: it reports the id as
        // the product names it, and the amount owned before the purchase.
        AnalyticsManager::ConsumablePackPurchased(Engine::EnumName(type), tier, pack->itemId, pack->amount, payment,
                                                  caches.consumables->GetAmount(item->id));
        pack->itemId = item->id;  // products name an item without its tier, and players get the one of their own tier
    }
    rewardApplier.ApplyReward(reward, reason);
}

void MetagamePurchaseRequestor::PurchaseLootbox(const std::string& qualityId, OnSuccess<protos::Rewards> success,
                                                OnFailure failure) {
    // The product is needed only for the price and the check. The request itself names the
    // quality.
    const Product* product = configs.Purchasables().GetProductById(LootboxUtils::ProductIdFromQualityId(qualityId));
    if (!product) return Fail(failure, MetagameClientErrors::InvalidProduct);
    if (!caches.player->CanPurchase(*product)) return Fail(failure, MetagameClientErrors::NotEnoughCurrency);
    // Only the price is kept from the product. The contents of the lootbox come from the reply, as
    // the server decides them.
    auto bought = [=, this, price = product->price](const protos::PurchaseLootboxResponse& reply) {
        int tier = caches.player->Tier();
        const int64_t value = price.Value(tier);
        AnalyticsPayment payment =
            price.hard > 0 ? PayHard(value, "lootboxPurchase") : PaySoft(value, "lootboxPurchase");
        AnalyticsManager::LootboxPackPurchased(tier, qualityId, payment, reply.rewards());
        rewardApplier.ApplyReward(Reward::BuildReward(reply.rewards()), "lootbox");
        // The score's name ends in the quality in lower case, so an id "Rare" would count for
        // "open_loot_box_rare".
        caches.armsRace->AddInnerScoreInCache("open_loot_box_" + Engine::ToLower(qualityId), 1);
        success(reply.rewards());
    };
    protos::PurchaseLootboxArgs args;
    args.set_quality_id(qualityId);
    Request<protos::PurchaseLootboxResponse>(
        "metagame.purchaseHandler.purchaseLootbox", args, bought,
        LogFailure(std::move(failure), "<PurchaseRequestor> Failed to request purchase lootbox: {0} / {1}"));
}

void MetagamePurchaseRequestor::PurchaseLootboxInstantOpen(const std::string& lootboxId, int64_t cost,
                                                           OnSuccess<protos::Rewards> success, OnFailure failure) {
    // A cost of zero goes through without a look at the balance.
    if (cost > 0 && caches.player->HardCurrency() < cost) return Fail(failure, MetagameClientErrors::NotEnoughCurrency);
    auto opened = [=, this](const protos::PurchaseLootboxInstantOpenResponse& reply) {
        // The quality and the remaining time must be read before the delivery and the lootbox are
        // removed below. A lootbox that is no longer in the cache counts with no time left.
        const OwnedLootbox* lootbox = caches.lootboxes->GetById(lootboxId);
        std::string quality = lootbox ? lootbox->quality.Id() : "";
        Engine::TimeSpan remaining = lootbox ? GetRemainingTimeForLootbox(*lootbox) : Engine::TimeSpan();
        // The server's price wins over the cost that the caller showed, for example when time has
        // passed since then.
        const int64_t price = reply.has_paid() ? reply.paid().value() : cost;
        AnalyticsManager::LootboxInstantOpenPurchased(caches.player->Tier(), quality,
                                                      {price, CurrencyType::Hard, caches.player->HardCurrency()},
                                                      remaining, reply.rewards());
        // Comes after the analytics event, which reads the balance from before the payment.
        PayHard(price, "lootboxInstantOpen");
        caches.pendingDeliveries->RemovePendingDelivery(lootboxId);
        caches.lootboxes->RemoveLootbox(lootboxId);
        // Counts whole hours that were skipped: 5400 seconds give 1, and anything below 3600 gives
        // 0.
        caches.armsRace->AddInnerScoreInCache("instant_open_loot_box", int64_t(remaining.TotalSeconds()) / 3600);
        caches.armsRace->AddInnerScoreInCache("open_loot_box_" + Engine::ToLower(quality), 1);
        rewardApplier.ApplyReward(Reward::BuildReward(reply.rewards()), "lootbox");
        success(reply.rewards());
    };
    protos::PurchaseLootboxInstantOpenArgs args;
    args.set_lootbox_id(lootboxId);
    Request<protos::PurchaseLootboxInstantOpenResponse>("metagame.purchaseHandler.purchaseLootboxInstantOpen", args,
                                                        opened, std::move(failure));
}

Engine::TimeSpan MetagamePurchaseRequestor::GetRemainingTimeForLootbox(const OwnedLootbox& lootbox) const {
    // Without a pending delivery, the full duration of the lootbox's quality is taken as the
    // remaining time.
    if (auto delivery = caches.pendingDeliveries->GetById(lootbox.id)) return delivery->TimeRemaining();
    return Engine::TimeSpan::FromSeconds(
        double(configs.Lootbox().GetQualityConfig(lootbox.quality).deliveryDurationSeconds));
}

void MetagamePurchaseRequestor::PurchaseNameChange(const std::string& name, int64_t cost, OnSuccess<> success,
                                                   OnFailure failure) {
    // The product only decides the currency, while the amount is the caller's cost. If the product
    // is missing, hard currency is used.
    const Product* product = configs.Purchasables().GetProductById(NameChange::ProductId);
    const bool isSoft = product && product->price.Currency().type == CurrencyType::Soft;
    auto answered = [=, this](const protos::ChangeNameResponse& reply) {
        // The server can refuse a name within a reply that otherwise succeeded. Leaving here keeps
        // the old name and the balance.
        if (!reply.error_code().empty()) return Fail(failure, reply.error_code());
        caches.player->UpdatePlayerName(name);
        if (caches.clan->HasClan()) caches.clan->UpdatePlayerName(caches.player->PlayerId(), name);
        // Leaderboards and arena data are dropped instead of edited, so that they don't go on
        // showing the old name.
        caches.leaderboards->InvalidateAll();
        caches.arena->Invalidate();
        isSoft ? PaySoft(cost, "nameChange") : PayHard(cost, "nameChange");
        success();
    };
    protos::ChangeNameArgs args;
    args.set_name(name);
    Request<protos::ChangeNameResponse>("metagame.purchaseHandler.purchaseNameChange", args, answered, failure);
}

// Purchases that are paid before the request is sent

void MetagamePurchaseRequestor::PurchaseAircraft(const Aircraft& aircraft, OnSuccess<> success, OnFailure failure) {
    // If this returns false, nothing is paid or sent. The order is known by the aircraft id, so
    // Succeed and Failing below must be given the same id.
    if (!aircraftOrders.Await(aircraft.id, std::move(success), std::move(failure))) return;
    // Read now and kept for the callback, since the event may end before the answer arrives.
    bool jetRush = IsJetRushActive(configs, *caches.player);
    // Must come before UpdateTier, because Pay works out the price from the player's current tier.
    AnalyticsPayment payment = Pay(aircraft.purchaseInfo, "aircraftPurchase");
    caches.player->UpdateTier(aircraft.tier);
    caches.armsRace->AddInnerScoreInCache(
        payment.currency == CurrencyType::Soft ? "buy_aircraft_coins" : "buy_aircraft_diamonds", payment.price);
    // Copies the id and the tier, as the aircraft is only a reference and may be gone by then.
    auto bought = [=, this, id = aircraft.id, tier = aircraft.tier](const protos::PurchaseAircraftResponse& reply) {
        caches.aircrafts->AddOwnedAircraft(MetagameAircraft(reply.new_aircraft()));
        caches.purchasableItems->Invalidate();  // offers that include this aircraft are withdrawn
        AnalyticsManager::PurchasedAircraft(id, tier, payment, jetRush);
        aircraftOrders.Succeed(id);
    };
    protos::PurchaseAircraftArgs args;
    args.set_aircraft_id(aircraft.id);
    Request<protos::PurchaseAircraftResponse>("metagame.purchaseHandler.purchaseAircraft", args, bought,
                                              aircraftOrders.Failing(aircraft.id));
}

void MetagamePurchaseRequestor::PurchaseAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success,
                                                        OnFailure failure) {
    // Resolves the id against the player's own aircraft, so an upgrade that can't be matched ends
    // here, before anything is paid.
    auto upgrade = OwnedAircraftUpgrade::FromId(upgradeId, configs.Aircrafts(), *caches.aircrafts);
    if (!upgrade) return Fail(failure, MetagameClientErrors::InvalidProduct);
    // Takes the discounted price in advance. If the server reckons with another one, Settle evens
    // out the difference when the reply comes.
    PurchaseInfo price = ApplyDiscounts(configs, *caches.player, upgrade->upgrade->purchaseInfo);
    AnalyticsPayment payment = Pay(price, "aircraftUpgrade");
    bool jetRush = IsJetRushActive(configs, *caches.player);
    const int64_t points = upgrade->upgrade->purchaseInfo.Cost();  // points count the full price, without discounts
    auto bought = [=, this, part = upgrade->ForAnalytics()](const protos::ClaimAircraftUpgradeResponse& reply) {
        // Captured values are constant inside the lambda, so Settle needs a copy that it can
        // change.
        AnalyticsPayment paid = payment;
        Settle(paid, reply, "aircraftUpgrade");
        // The delivery time of the reply counts only if the reply also has a price. Otherwise the
        // time worked out here is reported.
        const int64_t seconds = reply.has_paid() ? reply.deliver_time() : price.deliverTime;
        // The order may have been sent late, because the connection was lost.
        if (const auto* delivery = caches.pendingDeliveries->GetById(upgradeId)) {
            // A ready time of zero means that the reply has none, and a default date is passed on
            // instead. The count of skipped ads is carried over unchanged.
            const auto readyAt =
                reply.ready_at() > 0 ? Engine::DateTime::FromUnixSeconds(reply.ready_at()) : Engine::DateTime();
            caches.pendingDeliveries->UpdateDelivery(upgradeId, readyAt, delivery->amountOfAdsSkip);
        }
        caches.armsRace->AddInnerScoreInCache("spend_coins_aircraft_upgrade", points);
        AnalyticsManager::PurchasedAircraftUpgrade(part, paid, seconds, jetRush);
        success();
    };
    protos::PurchaseAircraftUpgradeArgs args;
    args.set_upgrade_id(upgradeId);
    Request<protos::ClaimAircraftUpgradeResponse>("metagame.purchaseHandler.purchaseAircraftUpgrade", args, bought,
                                                  std::move(failure));
}

void MetagamePurchaseRequestor::PurchaseAircraftUpgradeSkipDeliveryTime(const std::string& upgradeId, int64_t cost,
                                                                        OnSuccess<> success, OnFailure failure) {
    auto upgrade = OwnedAircraftUpgrade::FromId(upgradeId, configs.Aircrafts(), *caches.aircrafts);
    if (!upgrade) return Fail(failure, MetagameClientErrors::InvalidProduct);
    // Used twice: to show the new level at once, and to put the old one back if the server
    // refuses.
    auto setLevel = [this, info = upgrade->info](int level) {
        caches.aircrafts->UpdateAircraftUpgradePart(info.aircraftId, info.aircraftPart, level);
    };
    setLevel(upgrade->info.level);
    AnalyticsPayment payment = PayHard(cost, "aircraftUpgradeSkip");
    bool jetRush = IsJetRushActive(configs, *caches.player);
    // The time left must be read before the delivery is removed. Without a delivery it is 0.
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(upgradeId);
    int64_t secondsLeft = delivery ? int64_t(delivery->TimeRemaining().TotalSeconds()) : 0;
    caches.pendingDeliveries->RemovePendingDelivery(upgradeId);

    auto skipped = [=, this, part = upgrade->ForAnalytics()](const protos::ClaimAircraftUpgradeResponse& reply) {
        AnalyticsPayment paid = payment;
        Settle(paid, reply, "aircraftUpgradeSkip");
        AnalyticsManager::SkippedAndClaimedAircraftUpgrade(part, secondsLeft, paid, jetRush);
        success();
    };
    // Puts back the level and the payment. The whole cost is returned, because Settle runs only on
    // success and can't have changed the amount.
    auto refused = [=, this, level = upgrade->currentLevel](const MetagameError& error) {
        setLevel(level);
        caches.player->AddHardCurrency(cost, "aircraftUpgradeSkipRollback");
        failure(error);
    };
    protos::PurchaseAircraftUpgradeArgs args;
    args.set_upgrade_id(upgradeId);
    Request<protos::ClaimAircraftUpgradeResponse>("metagame.purchaseHandler.purchaseAircraftUpgradeSkipDeliveryTime",
                                                  args, skipped, refused);
    caches.armsRace->AddInnerScoreInCache("spend_speed_up_upgrade", cost);
}

void MetagamePurchaseRequestor::PurchaseStarTierUpgrade(const Aircraft& aircraft, OnSuccess<> success,
                                                        OnFailure failure) {
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    const auto ownShard = aircraft.purchaseInfo.genericCurrencyCost;
    const size_t stars = size_t(caches.aircrafts->GetStarFragments(aircraft.id));
    // The number of stars is also the index of the tier that holds the price of the next star.
    // With 6 tiers, 4 stars read tiers[4], while 5 stars get -1. Adding 1 on the left, instead of
    // subtracting from the size, also keeps an empty list from wrapping around.
    const int64_t cost = stars + 1 < tiers.size() ? tiers[stars].currencyCostToUnlockNextTier : -1;
    if (!ownShard || cost < 0) return Fail(failure, "Insufficient currency");  // the highest star has no next one

    const Shard* shard = configs.Currencies().TryGetShard(ownShard->currencyId);
    // Generic shards belong to a rarity and can stand in for the aircraft's own shards of that
    // rarity.
    const std::string genericShardId = shard ? shard->ShardRarityToShardId() : "";
    const int64_t own = caches.player->GetCurrencyBalance(ownShard->currencyId);
    const int64_t generic = caches.player->GetCurrencyBalance(genericShardId);
    const bool useGenericShard = own < cost;
    if (own + generic < cost) return Fail(failure, "Insufficient currency");

    // Own shards are used up first, and generic ones cover only the rest. With a cost of 50, 30
    // own and 40 generic shards, the changes are -30 and -20. With 60 own shards, only -50 is
    // booked and no generic shard is touched.
    MetagamePlayerCache::Currencies change{{ownShard->currencyId, -std::min(own, cost)}};
    if (useGenericShard) change[genericShardId] = own - cost;
    caches.player->AddCurrencies(change, "aircraftPurchase");
    caches.aircrafts->IncrementStarFragments(aircraft.id);
    auto bought = [=, id = aircraft.id] {
        // The stars and both balances were read before the change, so the new star is one more
        // than the stored number.
        AnalyticsManager::PurchasedStarTierUpgrade(id, int(stars) + 1, {cost, ownShard->currencyId, own},
                                                   useGenericShard ? genericShardId : "", generic);
        success();
    };
    protos::UpgradeStarFragmentsArgs args;
    args.set_aircraft_id(aircraft.id);
    args.set_use_generic_shard(useGenericShard);
    Request("metagame.aircraftHandler.upgradeAircraftStarFragments", args, bought, std::move(failure));
}

void MetagamePurchaseRequestor::PurchasePaintJob(const std::string& paintJobId, OnSuccess<> success,
                                                 OnFailure failure) {
    const PaintJobConfig* paintJob = configs.PaintJobs().GetById(paintJobId);
    if (!paintJob) return Fail(failure, MetagameClientErrors::InvalidProduct);
    // The same paint job can be ordered for several aircraft, so the selected aircraft is part of
    // the key.
    const std::string order = paintJobId + ":" + caches.aircrafts->SelectedAircraftId();
    if (!paintJobOrders.Await(order, std::move(success), std::move(failure))) return;
    AnalyticsPayment payment = Pay(paintJob->purchaseInfo, "paintJobPurchase");
    // Scores the cost from the config, not the value that Pay took for the player's tier.
    caches.armsRace->AddInnerScoreInCache("purchase_paint_job", paintJob->purchaseInfo.Cost());
    auto bought = [=, this](const protos::PurchasePaintJobResponse& reply) {
        MetagamePaintJob received(reply.paint_job());
        // Must come before Add. The other way round, the new paint job would be unselected along
        // with the old ones.
        caches.paintJobs->UnselectAllFromAircraft(received.aircraftId);
        caches.paintJobs->Add(received);
        AnalyticsManager::PurchasedPaintJob(paintJobId, received.aircraftId, payment);
        paintJobOrders.Succeed(order);
    };
    protos::PurchasePaintJobArgs args;
    args.set_paint_job_id(paintJobId);
    Request<protos::PurchasePaintJobResponse>("metagame.purchaseHandler.purchasePaintJob", args, bought,
                                              paintJobOrders.Failing(order));
}

void MetagamePurchaseRequestor::PurchaseDecal(const std::string& decalId, OnSuccess<> success, OnFailure failure) {
    const DecalConfig* decal = configs.Decals().GetById(decalId);
    if (!decal) return Fail(failure, MetagameClientErrors::InvalidProduct);
    AnalyticsPayment payment = Pay(decal->purchaseInfo, "decalPurchase");
    // Decals are kept among the consumables. This one is added before the server has answered,
    // just as it is paid in advance.
    caches.consumables->Add(decalId, 1);
    auto bought = [=, this] {
        caches.armsRace->AddInnerScoreInCache("purchase_decal", payment.price);
        AnalyticsManager::PurchasedDecal(decalId, payment);
        success();
    };
    protos::PurchaseDecalArgs args;
    args.set_decal_id(decalId);
    Request("metagame.purchaseHandler.purchaseDecal", args, bought, std::move(failure));
}

void MetagamePurchaseRequestor::PurchaseItemUpgrade(const std::string& itemId, int amount,
                                                    const std::string& currencyType, OnSuccess<> success,
                                                    OnFailure failure) {
    const ConsumableConfig* item = configs.Consumables().GetById(itemId);
    const UpgradeInfo* upgrade = FindItemUpgrade(configs, itemId);
    // Also covers the item pointer that is copied below: FindItemUpgrade looks up the same id and
    // finds an upgrade only if the item exists.
    if (!upgrade) return Fail(failure, MetagameClientErrors::InvalidProduct);
    const bool hard = currencyType == CurrencyType::Hard;
    // The sum is rounded up once, so 3 items at 2.5 cost 8 and not 9.
    const int64_t price = GetQuantityPrice(amount, hard ? upgrade->cost.hard : upgrade->cost.soft);
    hard ? PayHard(price, "upgradeItemPurchase") : PaySoft(price, "upgradeItemPurchase");

    // The payment is made in advance, but the items are swapped only when the server accepts. The
    // item and the successor id are copied, so the callback doesn't depend on pointers into the
    // config.
    auto improved = [=, this, item = *item, successorId = upgrade->successorId] {
        caches.consumables->Consume({{itemId, amount}});
        caches.consumables->Add(successorId, amount);
        // The price goes into either the hard or the soft place, and the other one gets 0.
        AnalyticsManager::PurchasedItemUpgrade(item.archetype, item.tier + 1, amount, hard ? price : 0,
                                               hard ? 0 : price);
        success();
    };
    protos::UpgradeItemArgs args;
    args.set_item_id(itemId);
    args.set_amount(amount);
    args.set_currency_to_be_used(currencyType);
    Request("metagame.itemLevelsHandler.upgradeItem", args, improved, std::move(failure));
}

// Restored purchases

void MetagamePurchaseRequestor::WillRestorePurchases(OnSuccess<> success, OnFailure failure) {
    // Success only means that the server has taken the announcement. The end of the restoring is
    // reported later by the message that the constructor subscribes to.
    Request("metagame.restorePurchasesHandler.willRestorePurchases", nullptr, std::move(success), std::move(failure));
}

}  // namespace Stratolance
