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

/// The lootboxes on the player's shelf. Whether one is being opened stands among the pending deliveries.
class MetagameLootboxCache final : public MetagameCache<MetagameLootboxCache> {
public:
    explicit MetagameLootboxCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// At once.
    Engine::Event<> OnLootboxClaimed;

    /// Boxes of an unknown quality are logged and left out.
    void UpdateCache(const MessageList<protos::Lootbox>& messages);

    const std::vector<OwnedLootbox>& Lootboxes() const { return lootboxes; }
    /// Null when there is none. Good until the next change.
    const OwnedLootbox* GetById(std::string_view lootboxId) const;
    bool PlayerHasTutorialLootbox() const;
    bool HasEmptySlot(const MetagamePlayerCache& player) const;

    /// False when the shelf is full.
    bool TryAddLootbox(const OwnedLootbox& lootbox, const MetagamePlayerCache& player);
    void RemoveLootbox(std::string_view lootboxId);

private:
    const RemoteConfigCollection& configs;
    std::vector<OwnedLootbox> lootboxes;
};

}  // namespace Stratolance
