#pragma once

#include <string>

#include "engine/base/OrderedMap.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct Consumable;
struct MetaItemConfig;

/// Texts that describe items, and the arguments for using them.
namespace ItemUtils {

/// Returns the metadata that MetagameMetaItemRequestor::ActivateItem needs. For an item that skips waiting time, this
/// is the id of the delivery that it shortens. Empty for other items, or if there is no such delivery.
Engine::OrderedMap<std::string, std::string> BuildMetadataArgs(const MetaItemConfig& metaItem,
                                                               const MetagameCacheCollection& caches);

/// Returns aircraft, part and level of an upgrade that is being delivered. Empty if the id is unknown.
std::string DescribeUpgrade(const std::string& upgradeId, const RemoteConfigCollection& configs);

// Returns the item's values in a match, one per line. Empty for items that aren't used in matches.

std::string GetConsumableStatText(const Consumable& consumable, const RemoteConfigCollection& configs);
/// Returns the values that the item will have at its next tier, one per line. Empty if it can't be upgraded.
std::string GetConsumableSuccessorStatText(const Consumable& consumable, const RemoteConfigCollection& configs);

}  // namespace ItemUtils
}  // namespace Stratolance
