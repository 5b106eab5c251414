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

/// A decal that was taken from the inventory. It expires at a fixed time, even if no aircraft wears it.
struct MetagameDecal {
    std::string id;
    /// Aircraft that wears the decal. Empty if none does.
    std::string aircraftId;
    bool selected = false;
    Engine::DateTime updatedAt, expiresAt;

    MetagameDecal() = default;
    explicit MetagameDecal(const protos::Decal& message);
    /// Creates a decal that expires after this many seconds.
    MetagameDecal(const std::string& id, const std::string& aircraftId, int64_t seconds);

    bool IsExpired() const;
    bool IsApplied() const { return !aircraftId.empty() && !IsExpired(); }
    bool IsApplied(std::string_view aircraft) const { return aircraftId == aircraft && !IsExpired(); }
};

/// Returns how many seconds a decal lasts for a player with these perks.
int64_t ApplyExtensions(const PerkModifiers& perks, int64_t effectTime);

/// The decals in use, ordered by their last change, newest last. Unused decals are in the consumables cache.
class MetagameDecalsCache final : public MetagameCache<MetagameDecalsCache>, public ITickRunner {
public:
    MetagameDecalsCache(const RemoteConfigCollection& configs, TickSystem& ticks);

    void UpdateCache(const MessageList<protos::Decal>& decals);

    const std::vector<MetagameDecal>& OwnedDecals() const { return ownedDecals; }
    /// Null if no such decal is in use. Valid until the next change of the cache.
    const MetagameDecal* GetDecalById(std::string_view id) const;
    bool HasDecal(std::string_view id) const { return GetDecalById(id) != nullptr; }
    /// Returns the ids of the decals that the aircraft wears.
    std::vector<std::string> GetSelectedAndActiveDecals(std::string_view aircraftId) const;

    bool AircraftHaveEmptyDecalSlot(std::string_view aircraftId) const;
    /// Returns whether the aircraft can wear the decal: it has enough stars and a free slot, and no aircraft wears the
    /// decal already.
    bool CanApplyDecal(const MetagameAircraft& aircraft, const DecalConfig& decal) const;

    void AddDecal(const MetagameDecal& decal);
    /// Returns false if the aircraft has no free slot.
    bool SelectDecal(std::string_view id, const std::string& aircraftId);
    void UnselectDecal(std::string_view id);

    /// Removes expired decals.
    void ExecuteOnTick() override;

private:
    void Insert(const MetagameDecal& decal);
    void SetStatus(std::string_view id, bool selected, const std::string& aircraftId);
    void SortByUpdate();

    const RemoteConfigCollection& configs;
    std::vector<MetagameDecal> ownedDecals;
};

}  // namespace Stratolance
