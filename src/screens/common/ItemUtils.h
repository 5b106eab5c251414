#pragma once

#include <string>

#include "engine/base/OrderedMap.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct Consumable;
struct MetaItemConfig;

/// What screens say of items, and what their use needs.
namespace ItemUtils {

/// For MetagameMetaItemRequestor::ActivateItem: which delivery a time skip shortens. Empty for other items.
Engine::OrderedMap<std::string, std::string> BuildMetadataArgs(const MetaItemConfig& metaItem,
                                                               const MetagameCacheCollection& caches);

/// Of an upgrade on its way, by its id: the aircraft, the part and the level.
std::string DescribeUpgrade(const std::string& upgradeId, const RemoteConfigCollection& configs);

// A line for each thing that the item does in a match; empty for items that stay at home.

std::string GetConsumableStatText(const Consumable& consumable, const RemoteConfigCollection& configs);
/// Of what it can be improved into.
std::string GetConsumableSuccessorStatText(const Consumable& consumable, const RemoteConfigCollection& configs);

}  // namespace ItemUtils
}  // namespace Stratolance
