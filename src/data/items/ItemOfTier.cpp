/*
 * Picks the version of a reward's item that fits a player's tier, by probing the consumables from
 * that tier downwards.
 */
#include "data/items/ItemOfTier.h"

#include "data/items/ConsumableCollection.h"

namespace Stratolance {

std::string ItemOfTier(const ConsumablesData& items, std::string_view id, int playerTier) {
    const bool isTiered = Consumable::HasTierFromId(id);
    if (!isTiered && items.GetById(id)) return std::string(id);
    const std::string archetype = isTiered ? Consumable::RemoveTierFromId(id) : std::string(id);
    // A tiered id is its own fallback, so its search stops above tier 1; other ids are tried down
    // to tier 1.
    for (int tier = std::max(playerTier, 1); tier > int(isTiered); --tier) {
        std::string own = Consumable::AddTierToId(archetype, tier);
        if (items.GetById(own)) return own;
    }
    return std::string(id);
}

}  // namespace Stratolance
