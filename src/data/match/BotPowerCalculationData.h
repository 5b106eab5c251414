#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace google::protobuf {
template <typename Element>
class RepeatedPtrField;
}
namespace protos {
class MatchPlayer;
}

namespace Stratolance {

/// Tiers of paint jobs and decals. Their names are the keys in BotPowerCalculationParams::paintJobs and decals.
enum class PaintJobTiers { NoPaintJob = 0, PaintJobTier1 = 1, PaintJobTier2 = 2, PaintJobTier3 = 3 };
enum class DecalTiers { NoDecal = 0, DecalTier1 = 1, DecalTier2 = 2 };

struct BotConsumableConfig {
    std::string itemID;
    int amount = 0;
    void Describe(Engine::Fields& fields) { fields("ItemID", itemID)("Amount", amount); }
};

/// Range of a bot's part levels, as fractions of the highest level.
struct BotUpgradesData {
    float minUpgrades = 0, maxUpgrades = 0;
    void Describe(Engine::Fields& fields) { fields("MinUpgrades", minUpgrades)("MaxUpgrades", maxUpgrades); }
};

/// Equipment of bots in matches against players with at least minXP experience, but less than the minXP of the next
/// entry.
struct BotPowerCalculationParams {
    int64_t minXP = 0;
    int64_t aircraftTier = 0;
    BotUpgradesData upgrades;
    /// Probability weights by tier.
    Engine::OrderedMap<std::string, float> paintJobs, decals;
    std::vector<BotConsumableConfig> missiles, countermeasures;

    void Describe(Engine::Fields& fields);
};

struct BotPowerCalculationConfig {
    /// Entries by increasing experience.
    std::vector<BotPowerCalculationParams> params;
    void Describe(Engine::Fields& fields) { fields("Params", params); }
};

/// Configuration of the strength of bots in practice matches. Also has functions that distinguish bots from human
/// players.
class BotPowerCalculationData : public RemoteConfigurableData<BotPowerCalculationConfig> {
public:
    using Players = google::protobuf::RepeatedPtrField<protos::MatchPlayer>;

    /// Player id of all bots.
    static constexpr const char* MatchBotPlayerId = "00000000-0000-0000-0000-000000000000";
    /// Also returns true for null.
    static bool IsMatchBot(const protos::MatchPlayer* player);
    static int CountHumanPlayers(const Players& players);
    /// Returns 0 if there are only bots.
    static int64_t GetMaxHumanPlayerXp(const Players& players);

    const std::vector<BotPowerCalculationParams>& Params() const { return RemoteConfig().params; }
    // Return null if the table is empty.
    const BotPowerCalculationParams* GetBotParamsByRank(float xp) const;
    const BotPowerCalculationParams* GetBotParamsByXp(int64_t xp) const;
};

}  // namespace Stratolance
