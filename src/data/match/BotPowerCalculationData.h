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

/// Tiers by the names that the weights of paint jobs and decals have.
enum class PaintJobTiers { NoPaintJob = 0, PaintJobTier1 = 1, PaintJobTier2 = 2, PaintJobTier3 = 3 };
enum class DecalTiers { NoDecal = 0, DecalTier1 = 1, DecalTier2 = 2 };

struct BotConsumableConfig {
    std::string itemID;
    int amount = 0;
    void Describe(Engine::Fields& fields) { fields("ItemID", itemID)("Amount", amount); }
};

/// Between which shares of a part's levels a bot's upgrades lie.
struct BotUpgradesData {
    float minUpgrades = 0, maxUpgrades = 0;
    void Describe(Engine::Fields& fields) { fields("MinUpgrades", minUpgrades)("MaxUpgrades", maxUpgrades); }
};

/// What bots fly against players who have this much experience, up to the next row's.
struct BotPowerCalculationParams {
    int64_t minXP = 0;
    int64_t aircraftTier = 0;
    BotUpgradesData upgrades;
    /// Weights of the tiers.
    Engine::OrderedMap<std::string, float> paintJobs, decals;
    std::vector<BotConsumableConfig> missiles, countermeasures;

    void Describe(Engine::Fields& fields);
};

struct BotPowerCalculationConfig {
    /// By rising experience.
    std::vector<BotPowerCalculationParams> params;
    void Describe(Engine::Fields& fields) { fields("Params", params); }
};

/// How strong the bots of practice matches are. Also tells bots from people.
class BotPowerCalculationData : public RemoteConfigurableData<BotPowerCalculationConfig> {
public:
    using Players = google::protobuf::RepeatedPtrField<protos::MatchPlayer>;

    /// The id of every bot.
    static constexpr const char* MatchBotPlayerId = "00000000-0000-0000-0000-000000000000";
    /// Also an absent player.
    static bool IsMatchBot(const protos::MatchPlayer* player);
    static int CountHumanPlayers(const Players& players);
    /// 0 when there are only bots.
    static int64_t GetMaxHumanPlayerXp(const Players& players);

    const std::vector<BotPowerCalculationParams>& Params() const { return RemoteConfig().params; }
    // Null when the table is empty
    const BotPowerCalculationParams* GetBotParamsByRank(float xp) const;
    const BotPowerCalculationParams* GetBotParamsByXp(int64_t xp) const;
};

}  // namespace Stratolance
