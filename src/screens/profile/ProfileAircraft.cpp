#include "screens/profile/ProfileAircraft.h"

#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"

namespace Stratolance::ProfileAircraft {

const MetagameAircraft* MainAircraft(const MetagameProfile& profile, const AircraftData& catalogue) {
    const MetagameAircraft* best = nullptr;
    for (auto& owned : profile.aircrafts) {
        if (owned.selected) return &owned;
        if (!catalogue.GetAircraftById(owned.aircraftId)) continue;
        if (!best || owned.wins - owned.losses > best->wins - best->losses) best = &owned;
    }
    return best;
}

const PaintJob* WornPaintJob(const MetagameProfile& profile, std::string_view aircraftId,
                             const PaintJobCollection& paintJobs) {
    for (auto& owned : profile.paintJobs) {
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

AircraftAttributes Attributes(const MetagameProfile& profile, const MetagameAircraft& owned, const Aircraft& model,
                              const RemoteConfigCollection& configs) {
    UpgradeIncrement bonus;
    for (auto& decal : profile.decals) {
        if (!decal.selected || decal.aircraftId != owned.aircraftId) continue;
        if (const DecalConfig* config = configs.Decals().GetById(decal.id)) bonus = bonus + config->attributesIncrement;
    }
    for (auto& paintJob : profile.paintJobs) {
        const PaintJobConfig* config =
            paintJob.IsApplied(owned.aircraftId) ? configs.PaintJobs().GetById(paintJob.id) : nullptr;
        if (!config) continue;
        bonus = bonus + config->attributesIncrement;
        break;
    }
    const AircraftAttributes sum = model.baseAttributes + model.GetUpgradedAttributes(owned.upgrades);
    return sum + sum * bonus;
}

}  // namespace Stratolance::ProfileAircraft
