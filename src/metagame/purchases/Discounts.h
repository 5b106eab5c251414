#pragma once

#include "data/economy/Price.h"

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;

/// Whether aircraft and their upgrades are cheaper and come faster just now.
bool IsJetRushActive(const RemoteConfigCollection& configs, const MetagamePlayerCache& player);

/// An upgrade's price and delivery time for this player: the jet rush and the ace club take something off.
PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade);

/// Of items whose single price has fractions.
int64_t GetQuantityPrice(int amount, float unitPrice);

}  // namespace Stratolance
