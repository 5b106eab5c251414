/*
 * Reads the table of missile effects and sounds from JSON and finds the entry for a missile id.
 * The tier is removed from the id first, so all tiers of a type share one entry, stored under the
 * id without a tier.
 */
#include "match/jets/weapons/MissileTemplateData.h"

#include "data/items/ConsumableCollection.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

static Engine::WorldLocal<MissileTemplateData> current;

void MissileTemplates::Describe(Engine::Fields& fields) {
    fields("MissileId", missileId)("TrailTemplate", trailTemplate)("ExplosionTemplate", explosionTemplate);
    fields("CastSfxEvent", castSfxEvent)("ExplosionSfxSwitch", explosionSfxSwitch);
    fields("OverwritePoolSize", overwritePoolSize);
}

MissileTemplateData::MissileTemplateData() {
    Engine::ReadJson(Engine::ContentJson("match/MissileTemplates"), *this);
}

const MissileTemplateData& MissileTemplateData::Current() {
    return *current;
}

const MissileTemplates* MissileTemplateData::Get(std::string_view missileId) const {
    const std::string type = Consumable::RemoveTierFromId(missileId);
    for (const MissileTemplates& one : data) {
        // The first entry wins if an id occurs twice. The returned pointer refers into data, so it
        // is valid only as long as that vector stays unchanged.
        if (one.missileId == type) return &one;
    }
    return nullptr;
}

}  // namespace Stratolance::Match
