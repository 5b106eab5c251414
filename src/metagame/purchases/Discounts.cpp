/*
 * Works out what an upgrade or a stack of items costs the player. Prices are reduced in one step
 * from two sources: the jet rush event, looked up for the player's server, and the perks, which
 * shorten the delivery. Nothing here changes a cache, so the functions can be called just to show
 * a price.
 */
#include "metagame/purchases/Discounts.h"

#include <cmath>

#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

// The event is configured by server. A server without an event counts as inactive.
bool IsJetRushActive(const RemoteConfigCollection& configs, const MetagamePlayerCache& player) {
    auto rush = configs.Events().JetRushConfig(player.Server());
    return rush && rush->IsAvailable();
}

PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade) {
    return ApplyDiscounts(configs, player, upgrade, player.Perks());
}

PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade, const PerkModifiers& perks) {
    auto rush = configs.Events().JetRushConfig(player.Server());
    // Outside the event, default metadata takes its place, so the defaults must mean no reduction.
    // The perks still apply then.
    JetRushMetadata discounts = rush && rush->IsAvailable() ? rush->metadata : JetRushMetadata();
    return upgrade.Discounted(discounts.costDiscount, discounts.timeReduction, perks.upgradeDurationDiscount);
}

// Finds the item's type first, because each type keeps its upgrades in a table of its own. An
// unknown id gets the type None and ends in null, as does an empty successor id, which marks the
// last tier.
const UpgradeInfo* FindItemUpgrade(const RemoteConfigCollection& configs, std::string_view itemId) {
    const ConsumableConfig* item = configs.Consumables().GetById(itemId);
    const auto upgradeIn = [&](const auto& items) -> const UpgradeInfo* {
        const auto found = items.Find(itemId);
        return found && !found->upgradeInfo.successorId.empty() ? &found->upgradeInfo : nullptr;
    };
    switch (item ? item->ConsumableType() : ConsumableType::None) {
        case ConsumableType::Missile:
            return upgradeIn(configs.Missile().RemoteConfig().missiles);
        case ConsumableType::Countermeasure:
            return upgradeIn(configs.PlayerCountermeasure().Countermeasures());
        case ConsumableType::Enhancement:
            return upgradeIn(configs.Enhancements().Enhancements());
        default:
            return nullptr;
    }
}

// Rounds the total, not each item: 3 items at 0.5 make 1.5 and cost 2. As a float, 0.1 is slightly
// too large, so 10 items come to 1.00000001. The small deduction keeps that at 1 where ceil alone
// would give 2.
int64_t GetQuantityPrice(int amount, float unitPrice) {
    // Rounding errors of the multiplication must not add a whole coin.
    return int64_t(std::ceil(double(amount) * unitPrice - 0.00001));
}

}  // namespace Stratolance
