#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/economy/Price.h"
#include "data/economy/Reward.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class StratoConquestStartResult;
class StratoConquestSummaryResult;
class StratoConquestTowerConfig;
class StratoConquestTowerSummary;
class StratoConquestWithdrawnCardResult;
}  // namespace protos

namespace Stratolance {

class MetagamePlayerCache;
class RemoteConfigCollection;

/// A tower of the Strato Conquest, and the player's current run through its territories.
struct StratoConquestTowerCache {
    // Values of `status`, as the server writes them.

    static constexpr const char* StateNotStarted = "NotStarted";
    static constexpr const char* StateDrawingCard = "DrawingCard";
    static constexpr const char* StateDrawCardAfterContinue = "DrawCardAfterContinue";
    /// The player drew a losing card and must either pay to continue or give up.
    static constexpr const char* StateWaitingEndDecision = "WaitingEndDecision";
    static constexpr const char* StateWaitingClaimRewards = "WaitingClaimRewards";
    static constexpr const char* StateFinished = "Finished";
    static constexpr const char* StatePlayerGaveUp = "PlayerGaveUp";
    static constexpr const char* StateStale = "Stale";

    // Types of territories.

    static constexpr const char* TerritoryTypeCommon = "common";
    static constexpr const char* TerritoryTypeJackpot = "jackpot";
    static constexpr const char* TerritoryTypeSuperJackpot = "superjackpot";

    static constexpr const char* DefaultTitleLocalizationKey = "stratoConquest_tower_title_default";

    /// Creates a tower that can't be entered.
    StratoConquestTowerCache();
    explicit StratoConquestTowerCache(const protos::StratoConquestTowerSummary& summary);

    std::string status;
    /// Rewards collected in this run.
    Reward rewards;
    /// Index of the territory that the player is in, starting at 0.
    int currentTerritory = 0;
    /// Number of times that the player has paid to continue this run.
    int retryCount = 0;
    std::string runId;
    std::shared_ptr<const protos::StratoConquestTowerConfig> config;

    /// Returns the number of free runs left today. Includes those of a new day even if the towers haven't been fetched
    /// since the daily reset.
    int FreeRunsAvailable() const;
    /// Returns whether the player has a run that they haven't finished or given up.
    bool IsOngoing() const;
    /// Returns whether the player can enter the tower now. They can continue a run for some time after the tower has
    /// closed.
    bool IsValid() const;
    int TerritoryCount() const;
    /// Returns the reward of one territory, or an empty reward if the index is out of range.
    Reward GetTerritoryReward(int territory) const;
    /// Returns the rewards of all territories up to and including the current one.
    Reward GetAccumulatedTerritoryRewards() const;

private:
    friend class MetagameStratoConquestCache;
    void SetFreeRuns(int count);

    int freeRuns = 0;
    /// UTC day on which `freeRuns` was set. On a later day, all free runs are available again.
    Engine::DateTime day;
};

/// The towers of the Strato Conquest, and the card that the player drew last.
class MetagameStratoConquestCache final : public MetagameCache<MetagameStratoConquestCache> {
public:
    MetagameStratoConquestCache(const RemoteConfigCollection& configs, const MetagamePlayerCache& player)
        : configs(configs), player(player) {}

    void UpdateCache(const protos::StratoConquestSummaryResult& summary);
    void UpdateCache(const std::string& towerId, const protos::StratoConquestStartResult& started);
    void UpdateCache(const protos::StratoConquestWithdrawnCardResult& card);
    /// Deletes the progress and the rewards of the finished run.
    void EndRun(const std::string& towerId);
    /// Doesn't notify observers.
    void ChangeTowerStatus(const std::string& towerId, std::string_view status);
    /// Moves the run on after a card was drawn: to the next territory, to the claim of the rewards, or to the decision
    /// after a losing card. Doesn't notify observers.
    void AdvanceTower(const std::string& towerId, bool lost);
    /// Counts a paid continue. Doesn't notify observers.
    void IncreaseRetries(const std::string& towerId);
    void MergeWithCurrentRewards(const std::string& towerId, const Reward& reward);

    /// Towers by id.
    const Engine::OrderedMap<std::string, StratoConquestTowerCache>& Towers() const { return towers; }
    /// Null if the tower doesn't exist.
    const StratoConquestTowerCache* FindTower(std::string_view towerId) const { return towers.Find(towerId); }
    int GetAvailableTowersAmount() const;
    bool HasTowersAvailable() const { return GetAvailableTowersAmount() > 0; }
    bool TowerHasOngoingRun(std::string_view towerId) const;
    bool HasFreeRunAvailable() const;

    // The following functions return prices for the player's tier. Empty if the tower has none.

    std::optional<Price> GetEntryFee(std::string_view towerId) const;
    /// Returns the price to continue after a losing card. It rises with each continue of the run.
    std::optional<Price> GetContinueFee(std::string_view towerId) const;

    // The following functions describe the card that the player drew last.

    const Reward& SelectedCardReward() const { return selectedCardReward; }
    /// Rewards of the cards that the player didn't pick.
    const std::vector<Reward>& OtherCardsRewards() const { return otherCardsRewards; }
    /// Returns whether it was a losing card.
    bool LostOnWithdraw() const { return lostOnWithdraw; }

    /// Returns whether the towers must be fetched again.
    bool IsInvalidated() const;
    void Invalidate() { refreshedAt = {}; }

private:
    const RemoteConfigCollection& configs;
    const MetagamePlayerCache& player;
    Engine::OrderedMap<std::string, StratoConquestTowerCache> towers;
    Reward selectedCardReward;
    std::vector<Reward> otherCardsRewards;
    bool lostOnWithdraw = false;
    Engine::DateTime refreshedAt;
};

}  // namespace Stratolance
