#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/ticks/TickSystem.h"
#include "data/aircraft/MetagameAircraft.h"
#include "data/game/DivAduzData.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Decal;
}

namespace Stratolance {

class RemoteConfigCollection;
struct DecalConfig;

/// A decal that has left the inventory for an aircraft. Its time runs, also while no aircraft wears it.
struct MetagameDecal {
    std::string id;
    /// Of the aircraft that wears it; empty for none.
    std::string aircraftId;
    bool selected = false;
    Engine::DateTime updatedAt, expiresAt;

    MetagameDecal() = default;
    explicit MetagameDecal(const protos::Decal& message);
    /// One whose time begins now.
    MetagameDecal(const std::string& id, const std::string& aircraftId, int64_t seconds);

    bool IsExpired() const;
    bool IsApplied() const { return !aircraftId.empty() && !IsExpired(); }
    bool IsApplied(std::string_view aircraft) const { return aircraftId == aircraft && !IsExpired(); }
};

/// How many seconds a decal lasts for a player with these perks.
int64_t ApplyExtensions(const PerkModifiers& perks, int64_t effectTime);

/// The decals in use, those changed last at the end. The ones in stock are consumables.
class MetagameDecalsCache final : public MetagameCache<MetagameDecalsCache>, public ITickRunner {
public:
    MetagameDecalsCache(const RemoteConfigCollection& configs, TickSystem& ticks);

    void UpdateCache(const MessageList<protos::Decal>& decals);

    const std::vector<MetagameDecal>& OwnedDecals() const { return ownedDecals; }
    /// Null when there is none. Good until the next change.
    const MetagameDecal* GetDecalById(std::string_view id) const;
    bool HasDecal(std::string_view id) const { return GetDecalById(id) != nullptr; }
    /// The ids of what the aircraft wears.
    std::vector<std::string> GetSelectedAndActiveDecals(std::string_view aircraftId) const;

    bool AircraftHaveEmptyDecalSlot(std::string_view aircraftId) const;
    /// Whether nothing keeps the aircraft from wearing it: stars, slots, or another aircraft that does.
    bool CanApplyDecal(const MetagameAircraft& aircraft, const DecalConfig& decal) const;

    void AddDecal(const MetagameDecal& decal);
    /// False when the aircraft has no slot for it.
    bool SelectDecal(std::string_view id, const std::string& aircraftId);
    void UnselectDecal(std::string_view id);

    /// Drops those whose time is over.
    void ExecuteOnTick() override;

private:
    void Insert(const MetagameDecal& decal);
    void SetStatus(std::string_view id, bool selected, const std::string& aircraftId);
    void SortByUpdate();

    const RemoteConfigCollection& configs;
    std::vector<MetagameDecal> ownedDecals;
};

}  // namespace Stratolance
