#include "metagame/consumables/MetagameMetaItemRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/MetaItemsData.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/Message.h"
#include "protocol/economy/activate_item.pb.h"

namespace Stratolance {

void MetagameMetaItemRequestor::ActivateItem(const std::string& itemId, const std::string& source,
                                             const Metadata& metadata, OnSuccess<> success, OnFailure failure) {
    const MetaItemConfig* item = configs.MetaItems().GetById(itemId);
    if (!item) return Logger::LogError("<MetaItemRequestor> could not find the item config for {0}", itemId);
    if (caches.consumables->GetAmount(itemId) < 1) {
        return Logger::LogError("<MetaItemRequestor> no units available of the item {0}", itemId);
    }
    caches.consumables->Consume({{itemId, 1}});
    ApplyEffect(*item, metadata);

    auto activated = [=, item = *item] {
        AnalyticsManager::MetaItemActivated(item, source);
        if (success) success();
    };
    protos::ActivateItemArgs args;
    args.set_item_id(itemId);
    for (auto& [key, value] : metadata) Protocol::Set(*args.mutable_metadata(), key, value);
    Request("metagame.metaItemHandler.activateItem", args, activated, std::move(failure));
}

void MetagameMetaItemRequestor::ApplyEffect(const MetaItemConfig& item, const Metadata& metadata) {
    Engine::TimeSpan duration = item.GetDurationInSeconds();
    if (item.type == MetaItemConfig::UnlimitedEnergyType) {
        caches.energy->UpdateUnlimitedEnergy(duration);
    } else if (item.type == MetaItemConfig::RewardsMultiplierType) {
        caches.player->UpdateRewardsMultiplier(item.GetMultiplier(), duration);
    } else if (item.type == MetaItemConfig::DivAduzPassType) {
        caches.player->AddDivAduzPassTime(int64_t(duration.TotalSeconds()));
    } else if (item.type == MetaItemConfig::EnergyRefillType) {
        caches.energy->Refill();
    } else if (item.type == MetaItemConfig::SkipLootboxTimeType || item.type == MetaItemConfig::SkipUpgradeTimeType) {
        const std::string* deliveryId = metadata.Find(MetaItemConfig::DeliveryItemMetadata);
        if (deliveryId) caches.pendingDeliveries->SkipTime(*deliveryId, item.GetSecondsToSkip());
    }
}

}  // namespace Stratolance
