/*
 * Looks up, orders and filters the configured paint jobs. Patterns and skins live in two maps, so
 * work that concerns both is done once for each. The returned lists of pointers refer to entries
 * of the current configuration and must not outlive them.
 */
#include "data/cosmetics/PaintJobData.h"

#include "data/Services.h"
#include "data/economy/NewEconomyConfiguration.h"

namespace Stratolance {
namespace {

// Copies the keys in the dictionary's own order, so the result stays usable after the
// configuration changes.
template <class Dictionary>
std::vector<std::string> Keys(const Dictionary& dictionary) {
    std::vector<std::string> keys;
    for (auto& [key, value] : dictionary) keys.push_back(key);
    return keys;
}

}  // namespace

std::string PaintJobConfig::GetNameLocalized() const {
    return Services::GetLocalizedString(LocalizationKey());
}

// Unlike the order of decals, this doesn't check whether the sale is running now. A limited paint
// job of tier 1 precedes a permanent one of tier 5; of two permanent ones, tier 5 precedes tier 3.
bool PaintJobConfig::Compare::operator()(const PaintJobConfig* a, const PaintJobConfig* b) const {
    return a->IsLiveOps() != b->IsLiveOps() ? a->IsLiveOps() : a->tierToUnlock > b->tierToUnlock;
}

void SkinConfig::Describe(Engine::Fields& fields) {
    PaintJobConfig::Describe(fields);
    fields("Aircraft", aircraft);
}

std::vector<std::string> PaintJobData::PatternIds() const {
    return Keys(RemoteConfig().patterns);
}
std::vector<std::string> PaintJobData::SkinIds() const {
    return Keys(RemoteConfig().skins);
}

const PaintJobConfig* PaintJobData::GetById(std::string_view id) const {
    if (const PatternConfig* pattern = GetPatternById(id)) return pattern;
    return GetSkinById(id);
}

// Goes through all skins on each call. The list is empty if the aircraft has none.
std::vector<const SkinConfig*> PaintJobData::GetSkinsByAircraftId(std::string_view aircraftId) const {
    std::vector<const SkinConfig*> list;
    for (auto& [id, skin] : RemoteConfig().skins) {
        if (skin.aircraft == aircraftId) list.push_back(&skin);
    }
    return list;
}

std::vector<const PaintJobConfig*> PaintJobData::GetForBotsByAircraftAndTier(std::string_view aircraftId,
                                                                             int tier) const {
    std::vector<const PaintJobConfig*> list;
    // Patterns aren't tied to an aircraft, so each one is a candidate; skins are limited to this
    // aircraft.
    for (auto& [id, pattern] : RemoteConfig().patterns) list.push_back(&pattern);
    for (const SkinConfig* skin : GetSkinsByAircraftId(aircraftId)) list.push_back(skin);
    // The tier must match exactly: for tier 3, a paint job of tier 2 is dropped too.
    std::erase_if(list, [&](auto paintJob) { return paintJob->disableForBots || paintJob->tierToUnlock != tier; });
    return list;
}

void PaintJobData::SetupNewEconomyParameters(const NewEconomyConfiguration& economy) {
    // Patterns and skins share one factor, so both maps have to be changed together.
    ChangeConfig([&](Stratolance::PaintJobs& paintJobs) {
        OverrideTierMultipliers(paintJobs.patterns, economy.tierMultiplierOverride.paintJobs);
        OverrideTierMultipliers(paintJobs.skins, economy.tierMultiplierOverride.paintJobs);
    });
}

void PaintJobData::Repair(Stratolance::PaintJobs& paintJobs) const {
    RepairCosmetics(paintJobs.patterns);
    RepairCosmetics(paintJobs.skins);
}

void PaintJobs::Describe(Engine::Fields& fields) {
    fields("Patterns", patterns)("Skins", skins);
}

}  // namespace Stratolance
