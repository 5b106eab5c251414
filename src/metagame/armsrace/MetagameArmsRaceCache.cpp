/*
 * Keeps the fetched arms races and predicts the player's score between fetches. An action adds
 * points to the running inner event, and ReachMilestones then records the milestones passed as
 * unclaimed. Claiming a milestone can add points to the whole race, which may in turn reach
 * milestones of the race. The races hold only ids and progress, so milestones, points and rewards
 * are looked up in the configuration by event id. The getters hand out pointers into the stored
 * events, which UpdateEventCache replaces.
 */
#include "metagame/armsrace/MetagameArmsRaceCache.h"

#include <algorithm>

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "engine/base/Math.h"
#include "engine/world/World.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

const ArmsRaceConfig& MetagameArmsRaceCache::Config() const {
    return std::as_const(configs.ArmsRaceData()).ArmsRaceConfig();
}

void MetagameArmsRaceCache::UpdateEventCache(std::vector<OuterEventInfo> fetched) {
    if (fetched.empty()) return;
    events = std::move(fetched);
    // The race that starts first is the current one, whatever the order in the reply. The list
    // can't be empty here, so min_element finds an entry.
    current = size_t(std::ranges::min_element(events, {}, &OuterEventInfo::startDate) - events.begin());
    NotifyObservers();
}

const InnerEventInfo* MetagameArmsRaceCache::GetActiveInnerEventInfo() const {
    if (!IsThere()) return nullptr;
    const auto& days = events[current].innerEvents;
    // The end of an inner event is exclusive, so when one ends at the moment the next starts, only
    // the next matches. In a gap between events the result is null.
    const auto today =
        std::ranges::find_if(days, [now = AppDateTime::UtcNow()](auto& day) { return day.IsActive(now); });
    return today == days.end() ? nullptr : &*today;
}

const OuterEvent* MetagameArmsRaceCache::GetArmsRaceOuterEventConfig() const {
    return IsThere() ? ConfigOf(events[current]) : nullptr;
}
const OuterEvent* MetagameArmsRaceCache::ConfigOf(const OuterEventInfo& race) const {
    for (auto& config : Config().armsRaceOuterEvents) {
        if (config->eventId == race.outerEventId) return config.get();
    }
    return nullptr;
}
const InnerEvent* MetagameArmsRaceCache::GetInnerEventConfig(const InnerEventInfo& event) const {
    if (const OuterEvent* outer = GetArmsRaceOuterEventConfig()) {
        const auto& days = outer->armsRaceInnerEvents;
        const auto found = std::ranges::find(days, event.innerEventId, &InnerEvent::innerEventId);
        if (found != days.end()) return &*found;
    }
    Logger::LogError("Could not find inner event config with id {0} and segment {1}", event.innerEventId,
                     IsThere() ? events[current].filterId : "");
    return nullptr;
}

// Events without a configuration are left out. The local offset is added before the date is cut
// off: a start at 22:00 UTC with an offset of three hours falls on the next day. The pointers in
// the result are valid only until the events or the configuration are replaced.
std::map<Engine::DateTime, std::vector<MetagameArmsRaceCache::DailyEvent>> MetagameArmsRaceCache::GetDailyInnerEvents()
    const {
    std::map<Engine::DateTime, std::vector<DailyEvent>> days;
    for (const OuterEventInfo& outer : events) {
        const OuterEvent* race = ConfigOf(outer);
        if (!race) continue;
        for (const InnerEventInfo& inner : outer.innerEvents) {
            const auto config =
                std::ranges::find(race->armsRaceInnerEvents, inner.innerEventId, &InnerEvent::innerEventId);
            if (config == race->armsRaceInnerEvents.end()) continue;
            const Engine::DateTime start =
                inner.startDate + Engine::World::Current().Time().LocalOffset(inner.startDate);
            days[start.Date()].push_back({&inner, &*config});
        }
    }
    return days;
}

// False while the feature is disabled, so a disabled arms race doesn't ask for new events.
bool MetagameArmsRaceCache::IsOuterEventInvalidated() const {
    return IsFeatureEnable() && (!IsThere() || AppDateTime::UtcNow() > events[current].endDate);
}
bool MetagameArmsRaceCache::IsAnyMilestoneToClaim() const {
    // Passing this check also proves that events[current] exists, which the lines below rely on.
    if (!IsFeatureEnable() || IsOuterEventInvalidated()) return false;
    const InnerEventInfo* today = GetActiveInnerEventInfo();
    const auto isUnclaimed = [](auto& milestone) { return !milestone.second; };
    return today && (std::ranges::any_of(events[current].milestoneStatus, isUnclaimed) ||
                     std::ranges::any_of(today->milestonesClaimStatus, isUnclaimed));
}

// Requires a current race. The lower bound is exclusive and the upper one inclusive, so
// consecutive calls report a milestone once: with milestones at 100 and 200, going from 100 to 200
// reaches only 200. They are sorted so that analytics events go out in ascending order.
std::vector<int64_t> MetagameArmsRaceCache::ReachMilestones(const std::vector<MilestoneReward>& milestones,
                                                            int64_t before, int64_t after, MilestoneStatus& status,
                                                            const std::string& innerEventUniqueId) {
    std::vector<int64_t> reached;
    for (const MilestoneReward& milestone : milestones) {
        if (before < milestone.score && milestone.score <= after) reached.push_back(milestone.score);
    }
    std::ranges::sort(reached);
    for (int64_t score : reached) {
        status[score] = false;
        AnalyticsManager::ArmsRaceMilestoneReached(events[current].outerEventUniqueId, innerEventUniqueId, score);
    }
    return reached;
}

void MetagameArmsRaceCache::AddInnerScoreInCache(const std::string& action, int64_t amount) {
    // Counted before the early returns, because a fetch that is under way must notice every call,
    // even one that earns nothing here.
    ++actions;
    if (!IsFeatureEnable() || amount <= 0) return;
    // The cast only removes the const that the getter adds: the object lies in this cache's own
    // events, which this method may change.
    InnerEventInfo* today = const_cast<InnerEventInfo*>(GetActiveInnerEventInfo());
    const InnerEvent* config = today ? GetInnerEventConfig(*today) : nullptr;
    const double* pointsPerUnit = config ? config->scoreActions.Find(action) : nullptr;
    if (!pointsPerUnit) return;
    // The outer configuration can't be null here, since GetInnerEventConfig has found the inner
    // one through it.
    const double* divider = GetArmsRaceOuterEventConfig()->actionScoreDivider.Find(action);
    // A missing divider counts as 1. With 300 units, a divider of 100 and 2 points per unit, the
    // result is 6.
    const auto points = Engine::Saturate<int64_t>(double(amount) / (divider ? *divider : 1) * *pointsPerUnit);
    const int64_t previous = today->score;
    today->score += points;
    isScoreOutdated = true;

    InnerEventScoreLog log{action, amount, previous, today->score, 0, {}, {}};
    log.reachedMilestones = ReachMilestones(config->milestoneRewards, previous, today->score,
                                            today->milestonesClaimStatus, today->innerEventUniqueId);
    const auto known = std::ranges::find(scoreLogs, action, &InnerEventScoreLog::action);
    if (known == scoreLogs.end()) {
        for (const MilestoneReward& milestone : config->milestoneRewards)
            log.milestoneScores.push_back(milestone.score);
        // Relies on the configuration listing milestones in ascending order, as the last one is
        // taken as the end of the scale.
        if (!log.milestoneScores.empty()) log.max = log.milestoneScores.back();
        scoreLogs.push_back(std::move(log));
    } else {
        // Say the entry covers 100 to 130 and another action has since raised the score to 150.
        // Ten more points give a start of 150 - 30 = 120 and an end of 160, so the entry spans its
        // own 40 points. The start must be computed before current is overwritten.
        known->amount += amount;
        // Points of other actions may lie in between, so the start is computed back from the new score.
        known->previous = log.previous - (known->current - known->previous);
        known->current = log.current;
        std::ranges::copy(log.reachedMilestones, std::back_inserter(known->reachedMilestones));
    }
    AnalyticsManager::ArmsRacePointGained(action, amount);
    NotifyObservers();
}

void MetagameArmsRaceCache::AddOuterEventScoreInCache(int64_t score) {
    if (!IsThere()) return;
    OuterEventInfo& race = events[current];
    const int64_t previous = std::exchange(race.score, race.score + score);
    isScoreOutdated = true;
    if (const OuterEvent* config = GetArmsRaceOuterEventConfig()) {
        ReachMilestones(config->outerEventMilestoneRewards, previous, race.score, race.milestoneStatus, "");
    }
    NotifyObservers();
}

// Only milestones recorded as reached, and not yet claimed, of inner events that have ended count.
// They are marked as claimed whatever their rewards are, so a second call adds nothing. The points
// are summed first and added to the race in one step.
void MetagameArmsRaceCache::AddUnclaimedPoints() {
    if (!IsThere()) return;
    int64_t points = 0;
    for (InnerEventInfo& event : events[current].innerEvents) {
        const InnerEvent* config = event.endDate <= AppDateTime::UtcNow() ? GetInnerEventConfig(event) : nullptr;
        if (!config) continue;
        for (const MilestoneReward& milestone : config->milestoneRewards) {
            const auto reached = event.milestonesClaimStatus.find(milestone.score);
            if (reached == event.milestonesClaimStatus.end() || std::exchange(reached->second, true)) continue;
            for (const ArmsRaceReward& reward : milestone.rewards) {
                if (reward.IsOuterEventScore()) points += reward.amount;
            }
        }
    }
    if (points > 0) AddOuterEventScoreInCache(points);
}

// A milestone that wasn't recorded as reached is added as claimed, and the call returns true. An
// inner event id that the current race doesn't contain gives false.
bool MetagameArmsRaceCache::SetMilestoneClaimed(const std::string& innerEventUniqueId, int64_t milestoneScore) {
    if (!IsThere()) return false;
    MilestoneStatus* status = innerEventUniqueId.empty() ? &events[current].milestoneStatus : nullptr;
    for (InnerEventInfo& event : events[current].innerEvents) {
        if (event.innerEventUniqueId == innerEventUniqueId) status = &event.milestonesClaimStatus;
    }
    if (!status || std::exchange((*status)[milestoneScore], true)) return false;
    NotifyObservers();
    return true;
}

// Once an entry is taken out, further points for the same action start a new one.
std::optional<InnerEventScoreLog> MetagameArmsRaceCache::GetNextEventScoreLog() {
    if (scoreLogs.empty()) return std::nullopt;
    InnerEventScoreLog log = std::move(scoreLogs.back());
    scoreLogs.pop_back();
    return log;
}

}  // namespace Stratolance
