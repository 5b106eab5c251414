#pragma once

#include <optional>
#include <string>

#include "data/economy/Price.h"
#include "data/economy/Reward.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class ContractDetails;
class ContractLevelConfig;
class MilitaryContractsSummaryResponse;
}  // namespace protos

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;
struct Rank;

struct MilitaryContractLevelConfig {
    /// Maximum number of items that the contract holds, and seconds that it takes to produce them.
    int64_t capacity = 0, timeToFill = 0;
    Price price;

    MilitaryContractLevelConfig() = default;
    explicit MilitaryContractLevelConfig(const protos::ContractLevelConfig& message);
    double RateInItemsPerSecond() const { return timeToFill > 0 ? double(capacity) / double(timeToFill) : 0; }
};

/// A contract that produces one kind of item over time, up to its capacity, until the player collects them.
struct MilitaryContract {
    /// Starts at 1. 0 if the player hasn't bought the contract.
    int currentLevelNumber = 0;
    MilitaryContractLevelConfig currentLevel;
    /// Empty at the last level.
    std::optional<MilitaryContractLevelConfig> nextLevel;
    Engine::DateTime lastTimeCollected;
    /// A single unit of the produced item.
    Reward item;
    /// Total experience that the player needs to buy the next level.
    int64_t xpToUnlockNextLevel = 0;
    std::string titleLocalizationKey;

    MilitaryContract() = default;
    explicit MilitaryContract(const protos::ContractDetails& message);

    bool IsPurchased() const { return currentLevelNumber > 0; }
    int64_t GetAccumulatedRewardAmount() const;
    Reward GetAccumulatedReward() const;
    bool CanCollect() const { return GetAccumulatedRewardAmount() > 0; }
    /// Returns the time until the contract is full. Negative if it has been full for some time.
    Engine::TimeSpan TimeLeftToFill() const;
    /// Returns how full the contract is, from 0 to 1.
    float FillShare() const;
    bool IsFull() const { return TimeLeftToFill() <= Engine::TimeSpan(); }

    // Texts for the player. Some can show the next level instead of the current one.
    std::string GetContractName(bool capitalized) const;
    std::string GetCapacityText(bool getFromNextLevel) const;
    std::string GetAccumulatedText() const;
    std::string GetRateInHoursText(bool getFromNextLevel) const;
    /// Returns the time that an empty contract takes to fill. With onlyValue, leaves out the words around it.
    std::string GetTimeToFillText(bool getFromNextLevel, bool onlyValue) const;

private:
    /// Returns a level with a capacity of 0 if there is no next level.
    MilitaryContractLevelConfig LevelOf(bool next) const;
};

/// The military contracts that the player has or can buy.
class MetagameMilitaryContractsCache final : public MetagameCache<MetagameMilitaryContractsCache> {
public:
    MetagameMilitaryContractsCache(const RemoteConfigCollection& configs, const MetagamePlayerCache& player)
        : configs(configs), player(player) {}

    void UpdateCache(const protos::MilitaryContractsSummaryResponse& reply);
    void UpdateCache(const std::string& contractId, const protos::ContractDetails& details);

    /// Contracts by id.
    const Engine::OrderedMap<std::string, MilitaryContract>& Contracts() const { return contracts; }
    /// Returns whether the contracts must be fetched again.
    bool IsInvalidated() const;
    void Invalidate() { refreshedAt = {}; }

    bool HasPurchasedAContract() const;
    bool HasFullContract() const;
    /// Returns when the next of the player's contracts will be full. Empty if they have none, or if all are full.
    std::optional<Engine::DateTime> GetNextFullContractDueTime() const;
    /// Returns whether the player's rank is high enough for military contracts at all.
    bool HasEnoughRank() const;
    /// Returns whether the player has enough experience for the next level. If they don't have the contract yet, that
    /// is the first level.
    bool CanUpgrade(const MilitaryContract& contract) const;
    /// Returns the rank that the player needs for the next level.
    const Rank* RankToUpgrade(const MilitaryContract& contract) const;

private:
    const RemoteConfigCollection& configs;
    const MetagamePlayerCache& player;
    Engine::OrderedMap<std::string, MilitaryContract> contracts;
    Engine::DateTime refreshedAt;
};

}  // namespace Stratolance
