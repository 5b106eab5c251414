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

/// A tower of the conquest and the player's run through its territories.
struct StratoConquestTowerCache {
    // What its status may be, as the server writes it

    static constexpr const char* StateNotStarted = "NotStarted";
    static constexpr const char* StateDrawingCard = "DrawingCard";
    static constexpr const char* StateDrawCardAfterContinue = "DrawCardAfterContinue";
    /// The last card was lost: go on for a fee, or give up.
    static constexpr const char* StateWaitingEndDecision = "WaitingEndDecision";
    static constexpr const char* StateWaitingClaimRewards = "WaitingClaimRewards";
    static constexpr const char* StateFinished = "Finished";
    static constexpr const char* StatePlayerGaveUp = "PlayerGaveUp";
    static constexpr const char* StateStale = "Stale";

    // Kinds of territories

    static constexpr const char* TerritoryTypeCommon = "common";
    static constexpr const char* TerritoryTypeJackpot = "jackpot";
    static constexpr const char* TerritoryTypeSuperJackpot = "superjackpot";

    static constexpr const char* DefaultTitleLocalizationKey = "stratoConquest_tower_title_default";

    /// One that nobody can enter.
    StratoConquestTowerCache();
    explicit StratoConquestTowerCache(const protos::StratoConquestTowerSummary& summary);

    std::string status;
    /// Collected in this run.
    Reward rewards;
    /// From 0.
    int currentTerritory = 0;
    /// Continues that were bought in this run.
    int retryCount = 0;
    std::string runId;
    std::shared_ptr<const protos::StratoConquestTowerConfig> config;

    /// With those of a day that has begun since.
    int FreeRunsAvailable() const;
    bool IsOngoing() const;
    /// Whether the player may enter it now; a run that he has begun may last longer than the tower.
    bool IsValid() const;
    int TerritoryCount() const;
    /// Of one territory; nothing beyond the last.
    Reward GetTerritoryReward(int territory) const;
    /// Of all territories up to the present one.
    Reward GetAccumulatedTerritoryRewards() const;

private:
    friend class MetagameStratoConquestCache;
    void SetFreeRuns(int count);

    int freeRuns = 0;
    /// The day of these free runs.
    Engine::DateTime day;
};

/// The towers of the conquest, and the last card that was drawn.
class MetagameStratoConquestCache final : public MetagameCache<MetagameStratoConquestCache> {
public:
    MetagameStratoConquestCache(const RemoteConfigCollection& configs, const MetagamePlayerCache& player)
        : configs(configs), player(player) {}

    void UpdateCache(const protos::StratoConquestSummaryResult& summary);
    void UpdateCache(const std::string& towerId, const protos::StratoConquestStartResult& started);
    void UpdateCache(const protos::StratoConquestWithdrawnCardResult& card);
    /// The run is over; nothing of it is left.
    void EndRun(const std::string& towerId);
    /// Doesn't notify.
    void ChangeTowerStatus(const std::string& towerId, std::string_view status);
    /// To where a drawn card brings it. Doesn't notify.
    void AdvanceTower(const std::string& towerId, bool lost);
    /// Doesn't notify.
    void IncreaseRetries(const std::string& towerId);
    void MergeWithCurrentRewards(const std::string& towerId, const Reward& reward);

    /// By id.
    const Engine::OrderedMap<std::string, StratoConquestTowerCache>& Towers() const { return towers; }
    /// Null for one that isn't there.
    const StratoConquestTowerCache* FindTower(std::string_view towerId) const { return towers.Find(towerId); }
    int GetAvailableTowersAmount() const;
    bool HasTowersAvailable() const { return GetAvailableTowersAmount() > 0; }
    bool TowerHasOngoingRun(std::string_view towerId) const;
    bool HasFreeRunAvailable() const;

    // Of the player's tier; none for a tower without prices

    std::optional<Price> GetEntryFee(std::string_view towerId) const;
    /// Rises with each continue of a run.
    std::optional<Price> GetContinueFee(std::string_view towerId) const;

    // The last card

    const Reward& SelectedCardReward() const { return selectedCardReward; }
    /// What lay under the others.
    const std::vector<Reward>& OtherCardsRewards() const { return otherCardsRewards; }
    bool LostOnWithdraw() const { return lostOnWithdraw; }

    /// Whether a new summary should be fetched.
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
