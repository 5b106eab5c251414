#pragma once

#include <string>
#include <vector>

#include "data/aircraft/AircraftData.h"
#include "data/match/BotPowerCalculationData.h"

namespace Engine {
class Random;
}
namespace Stratolance {
class DecalData;
class PaintJobData;
}  // namespace Stratolance

namespace Stratolance::Match {

/// The aircraft and equipment of one bot.
struct BotPowerModifiers {
    int64_t tier = 0;
    std::string aircraftId;
    AircraftLevels upgrades;
    /// Empty if the aircraft has no paint job.
    std::string paintJobId;
    std::vector<std::string> decalIds;
    std::vector<BotConsumableConfig> missiles, countermeasures;
};

/// Randomly chooses the bots of a practice match to suit the player. Keeps references to the game's configuration.
class BotPowerCalculator {
public:
    BotPowerCalculator(const AircraftData& aircrafts, const DecalData& decals, const PaintJobData& paintJobs,
                       const BotPowerCalculationData& powers)
        : aircrafts(aircrafts), decals(decals), paintJobs(paintJobs), powers(powers) {}

    /// Chooses a bot for a player with this much experience. Throws MissingEntry if the configuration has no bots or no
    /// aircraft.
    BotPowerModifiers CalculateModifiers(float botXp) const;

    static AircraftLevels CalculateBotUpgrades(const Aircraft& aircraft, const BotUpgradesData& range);
    /// Returns a random upgrade level, at least 1.
    static int CalculateUpgradeValue(const BotUpgradesData& range, int levelCount);
    std::vector<std::string> GetDecals(const Engine::OrderedMap<std::string, float>& weights) const;
    std::string GetPaintJob(const Aircraft& aircraft, const Engine::OrderedMap<std::string, float>& weights) const;
    /// Returns a random key, with a probability in proportion to its weight. Empty if there are no weights.
    static std::string GetWeightedRandomKey(const Engine::OrderedMap<std::string, float>& weights);

private:
    const AircraftData& aircrafts;
    const DecalData& decals;
    const PaintJobData& paintJobs;
    const BotPowerCalculationData& powers;
};

}  // namespace Stratolance::Match
