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

/// What one bot flies.
struct BotPowerModifiers {
    int64_t tier = 0;
    std::string aircraftId;
    AircraftLevels upgrades;
    /// Empty for none.
    std::string paintJobId;
    std::vector<std::string> decalIds;
    std::vector<BotConsumableConfig> missiles, countermeasures;
};

/// Draws the bots of a practice match so that they suit the player. Only holds on to the game's configuration.
class BotPowerCalculator {
public:
    BotPowerCalculator(const AircraftData& aircrafts, const DecalData& decals, const PaintJobData& paintJobs,
                       const BotPowerCalculationData& powers)
        : aircrafts(aircrafts), decals(decals), paintJobs(paintJobs), powers(powers) {}

    /// For one bot against a player of that experience. Its aircraft is like the given one, if there is one. Throws
    /// MissingEntry when the configuration has no bots or no aircraft.
    BotPowerModifiers CalculateModifiers(float botXp, const Aircraft* like = nullptr) const;

    static AircraftLevels CalculateBotUpgrades(const Aircraft& aircraft, const BotUpgradesData& range);
    /// At least 1.
    static int CalculateUpgradeValue(const BotUpgradesData& range, int levelCount);
    std::vector<std::string> GetDecals(const Engine::OrderedMap<std::string, float>& weights) const;
    std::string GetPaintJob(const Aircraft& aircraft, const Engine::OrderedMap<std::string, float>& weights) const;
    /// Empty when there are no weights.
    static std::string GetWeightedRandomKey(const Engine::OrderedMap<std::string, float>& weights);

private:
    const AircraftData& aircrafts;
    const DecalData& decals;
    const PaintJobData& paintJobs;
    const BotPowerCalculationData& powers;
};

}  // namespace Stratolance::Match
