/*
 * Activates items that the player owns: it uses up one unit and applies the effect to the local
 * caches, then sends the request. Analytics and the success callback follow when the request
 * succeeds. ApplyEffect and DescribeOutcome both branch on the item's type, so a new type needs a
 * branch in each to have an effect here and to be described in analytics.
 */
#include "metagame/consumables/MetagameMetaItemRequestor.h"

#include "analytics/AnalyticsEvent.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/MetaItemsData.h"
#include "libs/logging/Logger.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/Discounts.h"
#include "protocol/Message.h"
#include "protocol/economy/activate_item.pb.h"

namespace Stratolance {

void MetagameMetaItemRequestor::ActivateItem(const std::string& itemId, const std::string& source,
                                             const Metadata& metadata, OnSuccess<> success, OnFailure failure) {
    const MetaItemConfig* item = configs.MetaItems().GetById(itemId);
    // This return and the next one come before any change. Nothing is sent, and neither success
    // nor failure is called.
    if (!item) return Logger::LogError("<MetaItemRequestor> could not find the item config for {0}", itemId);
    // Built-in items without an inventory entry are refused too, since GetAmount returns -1 for
    // them.
    if (caches.consumables->GetAmount(itemId) < 1) {
        return Logger::LogError("<MetaItemRequestor> no units available of the item {0}", itemId);
    }
    // Taking the unit before the request makes a second activation see the lower amount at once.
    // It also makes a GetConsumables reply that is still under way count as outdated.
    caches.consumables->Consume({{itemId, 1}});
    ApplyEffect(*item, metadata);

    // Runs after this function has returned, so it keeps its own copy of the item. The outcome is
    // described at that time, which means that remaining times are measured when the reply
    // arrives, not when the player activated the item.
    auto activated = [=, this, item = *item] {
        AnalyticsManager::MetaItemActivated(item, source, DescribeOutcome(item));
        success();
    };
    protos::ActivateItemArgs args;
    args.set_item_id(itemId);
    for (auto& [key, value] : metadata) Protocol::Set(*args.mutable_metadata(), key, value);
    Request("metagame.metaItemHandler.activateItem", args, activated, std::move(failure));
}

Dravo::AnalyticsParameters MetagameMetaItemRequestor::DescribeOutcome(const MetaItemConfig& item) const {
    const MetagamePlayerCache& player = *caches.player;
    const auto secondsOf = [](Engine::TimeSpan time) { return ExactText(time.TotalSeconds()); };
    if (item.type == MetaItemConfig::UnlimitedEnergyType) {
        return {{"UnlimitedEnergyTimeRemainingInSeconds", secondsOf(caches.energy->UnlimitedEnergyTimeRemaining())}};
    }
    if (item.type == MetaItemConfig::RewardsMultiplierType) {
        return {{"MultiplierTimeRemainingInSeconds", secondsOf(player.RewardsMultiplier().TimeRemaining())}};
    }
    if (item.type == MetaItemConfig::DivAduzPassType) {
        // The pass is reported as the Unix time at which it ends, unlike the types above, which
        // report the seconds left.
        return {{"PassValidUntilEpoch", std::to_string(player.DivAduzPassUntil().ToUnixSeconds())}};
    }
    if (item.type == MetaItemConfig::EnergyRefillType) {
        return {{"MaxEnergy", std::to_string(caches.energy->MaxCharges())}};
    }
    if (item.type == MetaItemConfig::SkipUpgradeTimeType) {
        // Looks up the delivery of the selected aircraft, whereas ApplyEffect takes the delivery's
        // id from the metadata.
        const auto* delivery =
            caches.pendingDeliveries->GetAircraftPendingDelivery(caches.aircrafts->SelectedAircraftId());
        const auto upgrade = delivery ? AircraftUpgradeInfo::FromId(delivery->itemId) : std::nullopt;
        // Without a delivery there is no upgrade either, so this one check also protects the use
        // of delivery below.
        if (!upgrade) return {};
        return {{"AircraftId", upgrade->aircraftId},
                {"PartName", upgrade->aircraftPart},
                {"PartLevel", std::to_string(upgrade->level)},
                {"TimeRemainingAfterSkip", secondsOf(delivery->TimeRemaining())},
                {"JetRushActive", IsJetRushActive(configs, player) ? "True" : "False"}};
    }
    if (item.type == MetaItemConfig::SkipLootboxTimeType) {
        const auto* delivery = caches.pendingDeliveries->GetLootboxPendingDelivery();
        const auto* box = delivery ? caches.lootboxes->GetById(delivery->itemId) : nullptr;
        // A box is only looked up for an existing delivery, so delivery can't be null after this
        // check.
        if (!box) return {};
        return {{"LootboxQuality", box->quality.Id()},
                {"LootboxTier", std::to_string(player.Tier())},
                {"TimeRemainingAfterSkip", secondsOf(delivery->TimeRemaining())}};
    }
    return {};
}

void MetagameMetaItemRequestor::ApplyEffect(const MetaItemConfig& item, const Metadata& metadata) {
    Engine::TimeSpan duration = item.GetDurationInSeconds();
    if (item.type == MetaItemConfig::UnlimitedEnergyType) {
        caches.energy->UpdateUnlimitedEnergy(duration);
    } else if (item.type == MetaItemConfig::RewardsMultiplierType) {
        caches.player->UpdateRewardsMultiplier(item.GetMultiplier(), duration);
    } else if (item.type == MetaItemConfig::DivAduzPassType) {
        // The cast drops fractions of a second: 90.5 seconds add 90.
        caches.player->AddDivAduzPassTime(int64_t(duration.TotalSeconds()));
    } else if (item.type == MetaItemConfig::EnergyRefillType) {
        caches.energy->Refill();
    } else if (item.type == MetaItemConfig::SkipLootboxTimeType || item.type == MetaItemConfig::SkipUpgradeTimeType) {
        // Both skip types share this branch because upgrades and lootboxes wait in the same cache
        // of pending deliveries. If the metadata lacks the key, no waiting time changes here.
        const std::string* deliveryId = metadata.Find(MetaItemConfig::DeliveryItemMetadata);
        if (deliveryId) caches.pendingDeliveries->SkipTime(*deliveryId, item.GetSecondsToSkip());
    }
}

}  // namespace Stratolance
