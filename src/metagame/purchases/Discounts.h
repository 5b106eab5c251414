#pragma once

#include <string_view>

#include "data/economy/Price.h"

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;
struct PerkModifiers;
struct UpgradeInfo;

/// Whether aircraft and their upgrades are cheaper and come faster just now.
bool IsJetRushActive(const RemoteConfigCollection& configs, const MetagamePlayerCache& player);

/// An upgrade's price and delivery time for this player: the jet rush and the ace club take something off.
PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade);
/// With those perks instead of his own, to compare members with others.
PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade, const PerkModifiers& perks);

/// What an item can be improved into, and for how much. Null at the last tier and for items that have none.
const UpgradeInfo* FindItemUpgrade(const RemoteConfigCollection& configs, std::string_view itemId);

/// Of items whose single price has fractions.
int64_t GetQuantityPrice(int amount, float unitPrice);

}  // namespace Stratolance
