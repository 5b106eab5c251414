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
    /// The most items that it holds, and the seconds from empty to full.
    int64_t capacity = 0, timeToFill = 0;
    Price price;

    MilitaryContractLevelConfig() = default;
    explicit MilitaryContractLevelConfig(const protos::ContractLevelConfig& message);
    double RateInItemsPerSecond() const { return timeToFill > 0 ? double(capacity) / double(timeToFill) : 0; }
};

/// Produces one kind of item while the player is away, until it is full.
struct MilitaryContract {
    /// 0 until it is bought.
    int currentLevelNumber = 0;
    MilitaryContractLevelConfig currentLevel;
    /// None at the last level.
    std::optional<MilitaryContractLevelConfig> nextLevel;
    Engine::DateTime lastTimeCollected;
    /// One unit of what it produces.
    Reward item;
    /// The player's experience that the next level asks for.
    int64_t xpToUnlockNextLevel = 0;
    std::string titleLocalizationKey;

    MilitaryContract() = default;
    explicit MilitaryContract(const protos::ContractDetails& message);

    bool IsPurchased() const { return currentLevelNumber > 0; }
    int64_t GetAccumulatedRewardAmount() const;
    Reward GetAccumulatedReward() const;
    bool CanCollect() const { return GetAccumulatedRewardAmount() > 0; }
    /// Negative once it is full.
    Engine::TimeSpan TimeLeftToFill() const;
    bool IsFull() const { return TimeLeftToFill() <= Engine::TimeSpan(); }

    // What the player reads. Of the next level, or of the present one
    std::string GetContractName(bool capitalized) const;
    std::string GetCapacityText(bool getFromNextLevel) const;
    std::string GetAccumulatedText() const;
    std::string GetRateInHoursText(bool getFromNextLevel) const;
    /// onlyValue leaves out the words around the time.
    std::string GetTimeToFillText(bool getFromNextLevel, bool onlyValue) const;

private:
    /// One that holds nothing when there is no next level.
    MilitaryContractLevelConfig LevelOf(bool next) const;
};

/// The player's military contracts and those that he can buy.
class MetagameMilitaryContractsCache final : public MetagameCache<MetagameMilitaryContractsCache> {
public:
    MetagameMilitaryContractsCache(const RemoteConfigCollection& configs, const MetagamePlayerCache& player)
        : configs(configs), player(player) {}

    void UpdateCache(const protos::MilitaryContractsSummaryResponse& reply);
    void UpdateCache(const std::string& contractId, const protos::ContractDetails& details);

    /// By id.
    const Engine::OrderedMap<std::string, MilitaryContract>& Contracts() const { return contracts; }
    /// Whether a new summary should be fetched.
    bool IsInvalidated() const;
    void Invalidate() { refreshedAt = {}; }

    bool HasPurchasedAContract() const;
    bool HasFullContract() const;
    /// When the first of those that the player has will be full; none when he has none.
    std::optional<Engine::DateTime> GetNextFullContractDueTime() const;
    /// Whether the player may have contracts at all.
    bool HasEnoughRank() const;
    /// Whether his experience is enough for the next level, the first included.
    bool CanUpgrade(const MilitaryContract& contract) const;
    const Rank* RankToUpgrade(const MilitaryContract& contract) const;

private:
    const RemoteConfigCollection& configs;
    const MetagamePlayerCache& player;
    Engine::OrderedMap<std::string, MilitaryContract> contracts;
    Engine::DateTime refreshedAt;
};

}  // namespace Stratolance
