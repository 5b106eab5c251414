#include "metagame/purchases/Discounts.h"

#include <cmath>

#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {

bool IsJetRushActive(const RemoteConfigCollection& configs, const MetagamePlayerCache& player) {
    auto rush = configs.Events().JetRushConfig(player.Server());
    return rush && rush->IsAvailable();
}

PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade) {
    auto rush = configs.Events().JetRushConfig(player.Server());
    JetRushMetadata discounts = rush && rush->IsAvailable() ? rush->metadata : JetRushMetadata();
    return upgrade.Discounted(discounts.costDiscount, discounts.timeReduction + player.Perks().upgradeDurationDiscount);
}

int64_t GetQuantityPrice(int amount, float unitPrice) {
    // What a fraction loses in the multiplication must not cost a whole coin.
    return int64_t(std::ceil(double(amount) * unitPrice - 0.00001));
}

}  // namespace Stratolance
