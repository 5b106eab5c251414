#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/events/ArmsRaceData.h"
#include "metagame/armsrace/ArmsRaceEvents.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

class RemoteConfigCollection;

/// Points that the player has earned with one kind of action since the last toast about it.
struct InnerEventScoreLog {
    std::string action;
    /// Total units of the action, such as the number of kills.
    int64_t amount = 0;
    /// Score before and after these points.
    int64_t previous = 0, current = 0;
    /// Score of the inner event's last milestone.
    int64_t max = 0;
    std::vector<int64_t> reachedMilestones, milestoneScores;
};

/// The current and future arms races, and the player's score. The client adds points at once. The server counts them
/// too, and its score replaces the client's at the next fetch.
class MetagameArmsRaceCache final : public MetagameCache<MetagameArmsRaceCache> {
public:
    explicit MetagameArmsRaceCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// Does nothing if the list is empty.
    void UpdateEventCache(std::vector<OuterEventInfo> events);

    bool IsFeatureEnable() const { return Config().enable; }
    bool EnableNewView() const { return Config().enableNewView; }

    /// Null before the first fetch.
    const OuterEventInfo* CurrentOuterEventInfo() const { return IsThere() ? &events[current] : nullptr; }
    const std::vector<OuterEventInfo>& CalendarOuterEventInfo() const { return events; }
    /// Returns the inner event that is running now. Null if none is.
    const InnerEventInfo* GetActiveInnerEventInfo() const;
    // The following functions return null if the event isn't in the configuration.

    const OuterEvent* GetArmsRaceOuterEventConfig() const;
    const InnerEvent* GetInnerEventConfig(const InnerEventInfo& event) const;

    struct DailyEvent {
        const InnerEventInfo* event = nullptr;
        const InnerEvent* config = nullptr;
    };
    /// Returns the inner events of all races that have a configuration, by the day on which they start in local time.
    std::map<Engine::DateTime, std::vector<DailyEvent>> GetDailyInnerEvents() const;

    /// Returns whether the current race has ended or is missing, so that the events must be fetched again.
    bool IsOuterEventInvalidated() const;
    /// Returns whether the player has reached a milestone, of the race or of the running inner event, and hasn't
    /// claimed it.
    bool IsAnyMilestoneToClaim() const;

    // Score

    /// Adds the points for an action such as ("match_kill", 3). Does nothing if the running inner event gives no points
    /// for this action.
    void AddInnerScoreInCache(const std::string& action, int64_t amount);
    /// Returns how often AddInnerScoreInCache was called, even without an effect. If this changes during a fetch, the
    /// fetched score may lack the latest points.
    int ActionsCount() const { return actions; }
    /// Adds points to the score of the whole race. Only the rewards of inner events' milestones give such points.
    void AddOuterEventScoreInCache(int64_t score);
    /// Adds the points of rewards that the player didn't claim before their inner event ended, and marks these rewards
    /// as claimed. The server does the same, and sends the rest of them to the inbox.
    void AddUnclaimedPoints();
    /// Marks a milestone as claimed: of the whole race if the id is empty, of that inner event otherwise. Returns false
    /// if it was marked already, or if the race is over.
    bool SetMilestoneClaimed(const std::string& innerEventUniqueId, int64_t milestoneScore);
    /// Removes and returns the points for the next toast, the latest first. Empty if there is nothing to show.
    std::optional<InnerEventScoreLog> GetNextEventScoreLog();

    /// Returns whether the player's score has changed since the leaderboard was fetched.
    bool IsLeaderboardInvalidated() const { return isScoreOutdated; }
    void SetScoreOutdated(bool value) { isScoreOutdated = value; }

    /// Returns whether the events have been fetched since the game started.
    bool IsConfigUpdated() const { return isConfigUpdated; }
    void SetConfigUpdated() { isConfigUpdated = true; }

private:
    const ArmsRaceConfig& Config() const;
    /// Null if the race isn't in the configuration.
    const OuterEvent* ConfigOf(const OuterEventInfo& race) const;
    bool IsThere() const { return current < events.size(); }
    /// Marks the milestones between two scores as reached, sends analytics events about them, and returns them.
    std::vector<int64_t> ReachMilestones(const std::vector<MilestoneReward>& milestones, int64_t before, int64_t after,
                                         MilestoneStatus& status, const std::string& innerEventUniqueId);

    const RemoteConfigCollection& configs;
    std::vector<OuterEventInfo> events;
    size_t current = 0;
    /// Points that no toast has shown yet, one entry for each kind of action.
    std::vector<InnerEventScoreLog> scoreLogs;
    int actions = 0;
    bool isScoreOutdated = true, isConfigUpdated = false;
};

}  // namespace Stratolance
