#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/events/ArmsRaceData.h"
#include "metagame/armsrace/ArmsRaceEvents.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

class RemoteConfigCollection;

/// What the player is told about points that he has just earned with one kind of action.
struct InnerEventScoreLog {
    std::string action;
    /// Units of the action, all together.
    int64_t amount = 0;
    /// Apart by what they brought; current is the score after the last.
    int64_t previous = 0, current = 0;
    /// Of the inner event's last milestone.
    int64_t max = 0;
    std::vector<int64_t> reachedMilestones, milestoneScores;
};

/// The arms race that is on, those to come, and the player's points. What he does counts here at once; the server
/// counts for itself, and its numbers come with the next fetch.
class MetagameArmsRaceCache final : public MetagameCache<MetagameArmsRaceCache> {
public:
    explicit MetagameArmsRaceCache(const RemoteConfigCollection& configs) : configs(configs) {}

    /// An empty list changes nothing.
    void UpdateEventCache(std::vector<OuterEventInfo> events);

    bool IsFeatureEnable() const { return Config().enable; }
    bool EnableNewView() const { return Config().enableNewView; }

    /// Null before the first fetch.
    const OuterEventInfo* CurrentOuterEventInfo() const { return IsThere() ? &events[current] : nullptr; }
    const std::vector<OuterEventInfo>& CalendarOuterEventInfo() const { return events; }
    /// By the time of day; null between two of them.
    const InnerEventInfo* GetActiveInnerEventInfo() const;
    // Their configuration; null when there is none

    const OuterEvent* GetArmsRaceOuterEventConfig() const;
    const InnerEvent* GetInnerEventConfig(const InnerEventInfo& event) const;

    struct DailyEvent {
        const InnerEventInfo* event = nullptr;
        const InnerEvent* config = nullptr;
    };
    /// All inner events that are known and configured, by the midnight of the player's day.
    std::map<Engine::DateTime, std::vector<DailyEvent>> GetDailyInnerEvents() const;

    /// Whether there should be another outer event.
    bool IsOuterEventInvalidated() const;
    bool IsAnyMilestoneToClaim() const;

    // Points

    /// Adds what the amount of an action is worth today, if it is worth something: "match_kill", 3.
    void AddInnerScoreInCache(const std::string& action, int64_t amount);
    /// Points for the whole race, which only milestones bring.
    void AddOuterEventScoreInCache(int64_t score);
    /// Without an inner event's id it is a milestone of the outer one. The claim of an inner one counts for today's.
    void SetMilestoneClaimed(const std::string& innerEventUniqueId, int64_t milestoneScore);
    /// Of those that the player hasn't been told of, the one that began at the lowest score; each comes once.
    std::optional<InnerEventScoreLog> GetNextEventScoreLog();

    /// Whether the race's leaderboard is older than the player's points.
    bool IsLeaderboardInvalidated() const { return isScoreOutdated; }
    void SetScoreOutdated(bool value) { isScoreOutdated = value; }

    /// Whether the events have been fetched in this run of the game.
    bool IsConfigUpdated() const { return isConfigUpdated; }
    void SetConfigUpdated() { isConfigUpdated = true; }

private:
    const ArmsRaceConfig& Config() const;
    /// Null when there is none.
    const OuterEvent* ConfigOf(const OuterEventInfo& race) const;
    bool IsThere() const { return current < events.size(); }
    /// Marks and reports the milestones between two scores, and returns them.
    std::vector<int64_t> ReachMilestones(const std::vector<MilestoneReward>& milestones, int64_t before, int64_t after,
                                         MilestoneStatus& status, const std::string& innerEventUniqueId);

    const RemoteConfigCollection& configs;
    std::vector<OuterEventInfo> events;
    size_t current = 0;
    /// Oldest first.
    std::vector<InnerEventScoreLog> scoreLogs;
    bool isScoreOutdated = true, isConfigUpdated = false;
};

}  // namespace Stratolance
