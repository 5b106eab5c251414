#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/items/LootboxQuality.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Lootbox;
}

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;

struct OwnedLootbox {
    std::string id;
    LootboxQuality quality;
};

/// The lootboxes in the player's slots. The one that is being opened is also listed in the pending deliveries cache.
class MetagameLootboxCache final : public MetagameCache<MetagameLootboxCache> {
public:
    explicit MetagameLootboxCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// Raised immediately when a lootbox has been opened. The cache's observers are only called in a later frame.
    Engine::Event<> OnLootboxClaimed;

    /// Logs an error and skips lootboxes of unknown quality.
    void UpdateCache(const MessageList<protos::Lootbox>& messages);

    const std::vector<OwnedLootbox>& Lootboxes() const { return lootboxes; }
    /// Null if the player has no such lootbox. Valid until the next change of the cache.
    const OwnedLootbox* GetById(std::string_view lootboxId) const;
    bool PlayerHasTutorialLootbox() const;
    bool HasEmptySlot(const MetagamePlayerCache& player) const;

    /// Returns false if all slots are taken.
    bool TryAddLootbox(const OwnedLootbox& lootbox, const MetagamePlayerCache& player);
    void RemoveLootbox(std::string_view lootboxId);

private:
    const RemoteConfigCollection& configs;
    std::vector<OwnedLootbox> lootboxes;
};

}  // namespace Stratolance
