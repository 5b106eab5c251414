/*
 * Puts together a random bot from the configuration. The player's experience selects a row of
 * parameters, whose tier narrows down the aircraft; upgrades and paint job then depend on the
 * aircraft chosen, while decals depend on the row alone. Tiers of decals and paint jobs are drawn
 * by weight, and the items within a tier by a random index. All draws share the current world's
 * random generator.
 */
#include "match/jets/bots/BotPowerCalculator.h"

#include "data/MissingEntry.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/game/ConstantsData.h"
#include "engine/base/EnumNames.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

static Engine::Random& Randoms() {
    return Engine::World::Current().Randoms();
}

template <class T>
static size_t RandomIndex(const std::vector<T>& candidates) {
    // Candidates must not be empty, as there would be no valid index to return.
    return size_t(Randoms().Range(0, int(candidates.size())));
}

BotPowerModifiers BotPowerCalculator::CalculateModifiers(float botXp) const {
    const BotPowerCalculationParams* row = powers.GetBotParamsByRank(botXp);
    if (!row) throw MissingEntry(powers.Key(), "Params: there are no bots");
    auto candidates = aircrafts.GetAircraftsByTier(row->aircraftTier);
    // Widens the search step by step, from the exact tier to all tiers up to it and then to every
    // aircraft, so that a gap in the configuration still yields a bot.
    if (candidates.empty()) candidates = aircrafts.GetAllAircraftsUntilTier(int(row->aircraftTier));
    if (candidates.empty()) candidates = aircrafts.GetAllAircrafts();
    if (candidates.empty()) throw MissingEntry(aircrafts.Key(), "aircraft");
    const Aircraft& aircraft = *candidates[RandomIndex(candidates)];

    BotPowerModifiers bot;
    bot.tier = row->aircraftTier;
    bot.aircraftId = aircraft.id;
    bot.upgrades = CalculateBotUpgrades(aircraft, row->upgrades);
    bot.decalIds = GetDecals(row->decals);
    bot.paintJobId = GetPaintJob(aircraft, row->paintJobs);
    bot.missiles = row->missiles;
    bot.countermeasures = row->countermeasures;
    return bot;
}

AircraftLevels BotPowerCalculator::CalculateBotUpgrades(const Aircraft& aircraft, const BotUpgradesData& range) {
    AircraftLevels levels;
    for (const char* part : ConstantsData::AircraftParts) {
        const auto* upgrades = aircraft.upgrades.Find(std::string_view(part));
        // A part without upgrades counts as 0 levels and so ends up at level 1.
        levels[part] = CalculateUpgradeValue(range, upgrades ? int(upgrades->size()) : 0);
    }
    return levels;
}

int BotPowerCalculator::CalculateUpgradeValue(const BotUpgradesData& range, int levelCount) {
    const float share = Randoms().Range(range.minUpgrades, range.maxUpgrades);
    // Halves go to the even number: a share of 0.5 of 5 levels is 2.5 and gives level 2. A share
    // of 0.1 would be 0.5 and is raised to 1.
    return Engine::Saturate<int>(Engine::RoundHalfEven(std::max(share * float(levelCount), 1.0f)));
}

std::vector<std::string> BotPowerCalculator::GetDecals(const Engine::OrderedMap<std::string, float>& weights) const {
    const auto tier = Engine::EnumFromName<DecalTiers>(GetWeightedRandomKey(weights));
    // An empty key, drawn when there are no weights, and a name that isn't a tier both mean no
    // decals.
    if (!tier || *tier == DecalTiers::NoDecal) return {};
    std::vector<std::string> ids;
    for (auto candidates = decals.GetForBotsByTier(int(*tier)); !candidates.empty() && ids.size() < 2;) {
        const auto chosen = candidates.begin() + ptrdiff_t(RandomIndex(candidates));
        ids.push_back((*chosen)->id);
        // Removing the chosen decal prevents duplicates. A tier with a single candidate yields one
        // decal instead of two.
        candidates.erase(chosen);
    }
    return ids;
}

std::string BotPowerCalculator::GetPaintJob(const Aircraft& aircraft,
                                            const Engine::OrderedMap<std::string, float>& weights) const {
    const auto tier = Engine::EnumFromName<PaintJobTiers>(GetWeightedRandomKey(weights));
    if (!tier || *tier == PaintJobTiers::NoPaintJob) return "";
    const auto candidates = paintJobs.GetForBotsByAircraftAndTier(aircraft.id, int(*tier));
    // An aircraft without paint jobs in the drawn tier goes without one; no other tier is tried.
    return candidates.empty() ? "" : candidates[RandomIndex(candidates)]->id;
}

std::string BotPowerCalculator::GetWeightedRandomKey(const Engine::OrderedMap<std::string, float>& weights) {
    const float draw = Randoms().Value();
    float total = 0, sum = 0;
    for (auto& [key, weight] : weights) total += weight;
    for (auto& [key, weight] : weights) {
        sum += weight;
        // Scaling the draw by the total means that weights needn't add up to 1. With weights 1 and
        // 3, a draw of 0.5 becomes 2, which exceeds the first sum, 1, but not the second, 4, so
        // the second key wins.
        if (draw * total <= sum) return key;
    }
    return "";
}

}  // namespace Stratolance::Match
