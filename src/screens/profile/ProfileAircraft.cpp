/*
 * Works out from a player's profile which aircraft represents them, what it wears and which
 * attributes result. The functions keep no state. The aircraft returned by MainAircraft lies
 * inside the profile, so the profile must outlive the pointer.
 */
#include "screens/profile/ProfileAircraft.h"

#include <algorithm>

#include "data/aircraft/EquippedAttributes.h"

namespace Stratolance::ProfileAircraft {

const MetagameAircraft* MainAircraft(const MetagameProfile& profile, const AircraftData& catalogue) {
    const MetagameAircraft* best = nullptr;
    for (auto& owned : profile.aircrafts) {
        // The selected aircraft wins at once, even if the catalogue doesn't know it. The catalogue
        // only limits the comparison below.
        if (owned.selected) return &owned;
        if (!catalogue.GetAircraftById(owned.aircraftId)) continue;
        // 10 wins and 4 losses beat 20 and 15, because 6 is more than 5. Of equal aircraft, the
        // first one stays.
        if (!best || owned.wins - owned.losses > best->wins - best->losses) best = &owned;
    }
    return best;
}

const PaintJob* WornPaintJob(const MetagameProfile& profile, std::string_view aircraftId,
                             const PaintJobCollection& paintJobs) {
    for (auto& owned : profile.paintJobs) {
        // An applied paint job that the collection doesn't know is passed over, and the search
        // goes on.
        const PaintJob* known = owned.IsApplied(aircraftId) ? paintJobs.GetPaintJobById(owned.id) : nullptr;
        if (known) return known;
    }
    return nullptr;
}

std::vector<const Decal*> WornDecals(const MetagameProfile& profile, std::string_view aircraftId,
                                     const DecalCollection& decals) {
    std::vector<const Decal*> worn;
    for (auto& owned : profile.decals) {
        const bool applied = owned.selected && owned.aircraftId == aircraftId;
        if (const Decal* known = applied ? decals.GetById(owned.id) : nullptr) worn.push_back(known);
    }
    return worn;
}

AircraftAttributes Attributes(const MetagameProfile& profile, const MetagameAircraft& owned,
                              const RemoteConfigCollection& configs) {
    std::vector<std::string> decals;
    for (auto& decal : profile.decals) {
        if (decal.selected && decal.aircraftId == owned.aircraftId) decals.push_back(decal.id);
    }
    const auto worn =
        std::ranges::find_if(profile.paintJobs, [&](auto& one) { return one.IsApplied(owned.aircraftId); });
    // The ids go in without a lookup in the cosmetic collections. An empty id means that no paint
    // job is applied.
    return EquippedAttributes(owned, configs, worn == profile.paintJobs.end() ? "" : worn->id, decals, true);
}

}  // namespace Stratolance::ProfileAircraft
