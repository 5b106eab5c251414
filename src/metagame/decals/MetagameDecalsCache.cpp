/*
 * Keeps the decals taken from the inventory in one list, sorted by last change, and answers what
 * each aircraft wears. UpdateCache replaces the list with the server's data, while AddDecal,
 * SelectDecal and UnselectDecal change it locally; a change ends with sorting and notifying the
 * observers. An expired decal stays in the list until a tick erases it, so only queries that go
 * through IsApplied leave it out.
 */
#include "metagame/decals/MetagameDecalsCache.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "protocol/economy/decal.pb.h"

namespace Stratolance {

// The lifetime counts from the creation, not from the last change: a decal created at second 1000
// with an effect time of 3600 expires at 4600, however often it changes aircraft.
MetagameDecal::MetagameDecal(const protos::Decal& message)
    : id(message.id()),
      aircraftId(message.aircraft_id()),
      selected(message.selected()),
      updatedAt(Engine::DateTime::FromUnixSeconds(message.updated_at_unix())),
      expiresAt(
          Engine::DateTime::FromUnixSeconds(message.created_at_unix()).AddSeconds(double(message.effect_time()))) {}

// The initializer of expiresAt can use updatedAt because updatedAt is declared first in the
// struct. The decal stays unselected until SelectDecal is called for it.
MetagameDecal::MetagameDecal(const std::string& id, const std::string& aircraftId, int64_t seconds)
    : id(id),
      aircraftId(aircraftId),
      updatedAt(AppDateTime::UtcNow()),
      expiresAt(updatedAt.AddSeconds(double(seconds))) {}

bool MetagameDecal::IsExpired() const {
    return expiresAt <= AppDateTime::UtcNow();
}

// The cast drops fractions of a second: 3601 seconds with a multiplier of 1.5 give 5401.
int64_t ApplyExtensions(const PerkModifiers& perks, int64_t effectTime) {
    return int64_t(perks.decalDurationMultiplier * float(effectTime));
}

MetagameDecalsCache::MetagameDecalsCache(const RemoteConfigCollection& configs, TickSystem& ticks) : configs(configs) {
    ticks.AddRunner(*this);
}

void MetagameDecalsCache::UpdateCache(const MessageList<protos::Decal>& decals) {
    ownedDecals.clear();
    for (auto& message : decals) Insert(MetagameDecal(message));
    SortByUpdate();
    NotifyObservers();
}

void MetagameDecalsCache::Insert(const MetagameDecal& decal) {
    // Insert the new decal before an older one of the same kind, which may have expired: searches must find the new
    // one.
    auto same = std::find_if(ownedDecals.begin(), ownedDecals.end(), [&](auto& owned) { return owned.id == decal.id; });
    ownedDecals.insert(same, decal);
}
void MetagameDecalsCache::SortByUpdate() {
    std::stable_sort(ownedDecals.begin(), ownedDecals.end(),
                     [](auto& a, auto& b) { return a.updatedAt < b.updatedAt; });
}

// May return an expired decal that no tick has removed yet, so callers that need a working one
// must also check IsExpired.
const MetagameDecal* MetagameDecalsCache::GetDecalById(std::string_view id) const {
    auto found = std::find_if(ownedDecals.begin(), ownedDecals.end(), [&](auto& decal) { return decal.id == id; });
    return found == ownedDecals.end() ? nullptr : &*found;
}
std::vector<std::string> MetagameDecalsCache::GetSelectedAndActiveDecals(std::string_view aircraftId) const {
    std::vector<std::string> ids;
    for (const MetagameDecal& decal : ownedDecals) {
        if (decal.selected && decal.IsApplied(aircraftId)) ids.push_back(decal.id);
    }
    return ids;
}

// With a maximum of 2, an aircraft with one active decal has room (1 < 2), and one with two has
// not. An expired decal frees its slot at once, even before it is erased.
bool MetagameDecalsCache::AircraftHaveEmptyDecalSlot(std::string_view aircraftId) const {
    return int(GetSelectedAndActiveDecals(aircraftId).size()) < configs.Decals().MaxEquipped();
}
bool MetagameDecalsCache::CanApplyDecal(const MetagameAircraft& aircraft, const DecalConfig& decal) const {
    bool worn = std::any_of(ownedDecals.begin(), ownedDecals.end(),
                            [&](auto& owned) { return owned.id == decal.id && owned.selected; });
    return !worn && AircraftHaveEnoughStarsToEquip(configs, aircraft, decal) &&
           AircraftHaveEmptyDecalSlot(aircraft.aircraftId);
}

void MetagameDecalsCache::AddDecal(const MetagameDecal& decal) {
    Insert(decal);
    SortByUpdate();
    NotifyObservers();
}

bool MetagameDecalsCache::SelectDecal(std::string_view id, const std::string& aircraftId) {
    if (!AircraftHaveEmptyDecalSlot(aircraftId)) return false;
    SetStatus(id, true, aircraftId);
    return true;
}
// Leaves expiresAt alone, so the decal's time runs on while no aircraft wears it.
void MetagameDecalsCache::UnselectDecal(std::string_view id) {
    SetStatus(id, false, "");
}
// Changes every entry with this id and gives it a new updatedAt, which moves it towards the end of
// the list. An unknown id changes nothing, but the observers are still notified.
void MetagameDecalsCache::SetStatus(std::string_view id, bool selected, const std::string& aircraftId) {
    for (MetagameDecal& decal : ownedDecals) {
        if (decal.id != id) continue;
        decal.selected = selected;
        decal.aircraftId = aircraftId;
        decal.updatedAt = AppDateTime::UtcNow();
    }
    SortByUpdate();
    NotifyObservers();
}

void MetagameDecalsCache::ExecuteOnTick() {
    if (std::erase_if(ownedDecals, [](auto& decal) { return decal.IsExpired(); })) NotifyObservers();
}

}  // namespace Stratolance
