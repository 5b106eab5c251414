#pragma once

#include <string_view>

#include "data/economy/Price.h"

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;
struct PerkModifiers;
struct UpgradeInfo;

/// Returns whether the jet rush event is active, during which aircraft and upgrades are cheaper and delivered faster.
bool IsJetRushActive(const RemoteConfigCollection& configs, const MetagamePlayerCache& player);

/// Returns the price and the delivery time of an upgrade, reduced by the jet rush event and the player's perks.
PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade);
/// Uses the given perks instead of the player's own, for example to show what club members pay.
PurchaseInfo ApplyDiscounts(const RemoteConfigCollection& configs, const MetagamePlayerCache& player,
                            const PurchaseInfo& upgrade, const PerkModifiers& perks);

/// Returns the item's next tier and the price of the upgrade. Null if the item is at its last tier or can't be
/// upgraded.
const UpgradeInfo* FindItemUpgrade(const RemoteConfigCollection& configs, std::string_view itemId);

/// Returns the price of several items, rounded up. The price of a single item may have fractions.
int64_t GetQuantityPrice(int amount, float unitPrice);

}  // namespace Stratolance
