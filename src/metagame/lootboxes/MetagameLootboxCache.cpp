/*
 * Keeps the list of lootboxes that the player owns. The server's list replaces it as a whole,
 * while single lootboxes are added as long as a slot is free and removed once they are claimed.
 * Each change notifies the observers.
 */
#include "metagame/lootboxes/MetagameLootboxCache.h"

#include <algorithm>
#include <stdexcept>

#include "data/RemoteConfigCollection.h"
#include "data/items/LootboxData.h"
#include "libs/logging/Logger.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/lootbox.pb.h"

namespace Stratolance {

void MetagameLootboxCache::UpdateCache(const MessageList<protos::Lootbox>& messages) {
    lootboxes.clear();
    for (auto& message : messages) {
        try {
            // An unknown quality throws before anything is appended, so only that lootbox is
            // missing and the loop goes on.
            lootboxes.push_back({message.lootbox_id(), LootboxQuality::FromString(message.quality())});
        } catch (const std::invalid_argument& error) {
            Logger::LogError("[MetagameLootboxCache] Lootbox {0} is left out: {1}", message.lootbox_id(), error.what());
        }
    }
    NotifyObservers();
}

const OwnedLootbox* MetagameLootboxCache::GetById(std::string_view lootboxId) const {
    auto found =
        std::find_if(lootboxes.begin(), lootboxes.end(), [&](auto& lootbox) { return lootbox.id == lootboxId; });
    return found == lootboxes.end() ? nullptr : &*found;
}

bool MetagameLootboxCache::PlayerHasTutorialLootbox() const {
    return std::any_of(lootboxes.begin(), lootboxes.end(),
                       [](auto& lootbox) { return lootbox.quality == LootboxQuality::Tutorial; });
}

bool MetagameLootboxCache::HasEmptySlot(const MetagamePlayerCache& player) const {
    // With a limit of 4 and 1 extra slot from perks, a fifth lootbox still fits and a sixth
    // doesn't.
    return int(lootboxes.size()) < configs.Lootbox().InventoryLimit() + player.Perks().lootboxExtraSlots;
}

bool MetagameLootboxCache::TryAddLootbox(const OwnedLootbox& lootbox, const MetagamePlayerCache& player) {
    if (!HasEmptySlot(player)) return false;
    lootboxes.push_back(lootbox);
    NotifyObservers();
    return true;
}

void MetagameLootboxCache::RemoveLootbox(std::string_view lootboxId) {
    const OwnedLootbox* lootbox = GetById(lootboxId);
    // An unknown id changes nothing and raises no event.
    if (!lootbox) return;
    // The pointer refers to an element of the vector, so its distance from the start is the index
    // to erase. It must not be used afterwards.
    lootboxes.erase(lootboxes.begin() + (lootbox - lootboxes.data()));
    NotifyObservers();
    // Raised after the removal, so handlers no longer find the lootbox in the list.
    OnLootboxClaimed();
}

}  // namespace Stratolance
