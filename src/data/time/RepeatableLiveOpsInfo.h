#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "data/time/Duration.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// Schedule of an event that takes place once or repeatedly. All times are UTC. During the last tenth of a repetition
/// period, the functions already describe the next occurrence.
class RepeatableLiveOpsInfo {
public:
    int64_t startUnix = 0;
    /// Used instead of startUnix if it is positive.
    int64_t startDateUnix = 0;
    Duration duration;
    /// Time from one start to the next. Empty if the event takes place only once. If it is a year or more, the event
    /// starts on the same date every time.
    std::optional<Duration> repeatAfter;

    void Describe(Engine::Fields& fields);

    int64_t GetStartUnix() const;
    bool IsValid() const { return startDateUnix > 0 || startUnix > 0; }
    bool IsRepeatable() const { return repeatAfter.has_value(); }
    bool IsYearly() const { return repeatAfter && repeatAfter->AmountOfYears() >= 1; }

    int GetInstanceNumber(Engine::DateTime now) const;
    Engine::DateTime GetStartDate(Engine::DateTime now) const;
    Engine::DateTime GetEndDate(Engine::DateTime now) const { return GetStartDate(now) + duration; }
    bool IsActive(Engine::DateTime now, bool ignoreEndDate = false) const;

    /// Logs an error for each mistake, in which `owner` names the event. Removes a repetition period of 0.
    void Repair(std::string_view owner);

private:
    Engine::DateTime BaseStart() const;
};

/// A schedule with reminders.
class RemindedLiveOps : public RepeatableLiveOpsInfo {
public:
    /// Seconds from the start until players are reminded that the event will end.
    int64_t remindAfter = 0;

    // The following functions describe the occurrence at the current time of the application clock.
    Engine::DateTime GetStartsAt() const;
    bool IsStarted() const;
    Engine::DateTime GetExpiredAt() const { return GetStartsAt() + duration; }
    Engine::DateTime GetRemindAt() const;
    bool CanNotifyStart() const;
    bool CanNotifyEnd() const;
};

/// Schedule of a rush event.
class RepeatableRushLiveOps : public RemindedLiveOps {
public:
    void Describe(Engine::Fields& fields);
    /// Returns whether players can get notifications about the event. Unlike other schedules, this one requires
    /// startDateUnix.
    bool IsValid() const { return startDateUnix != 0; }
};

/// Schedule of the Strato Cup. It is announced before it starts, and rewards can be claimed for some time after it has
/// ended.
class RepeatableStratoCupLiveOps : public RemindedLiveOps {
public:
    // Durations in seconds.
    int64_t claimDuration = 0, startingDuration = 0, remindClaimAfter = 0;

    void Describe(Engine::Fields& fields);

    Engine::DateTime GetRevealedAt() const;
    bool IsStarting() const;
    Engine::DateTime GetClaimAt() const { return GetExpiredAt(); }
    Engine::DateTime GetRemindClaimAt() const;
    Engine::DateTime GetClaimExpiredAt() const;
    bool CanClaim() const;
    bool CanNotifyClaimStart() const;
    bool CanNotifyClaimEnd() const;
};

/// A period that takes place once. Times are in Unix seconds and durations in seconds.
class TimePeriodInfo {
public:
    /// 0 if there is no period.
    int64_t startUnix = 0;
    /// Only used if it is later than the start. Otherwise, the duration determines the end.
    int64_t endUnix = 0;
    int64_t duration = 0, remindAfter = 0, claimDuration = 0, remindClaimAfter = 0, startingDuration = 0;

    void Describe(Engine::Fields& fields);

    bool HasEndUnix() const { return endUnix != 0 && startUnix < endUnix; }
    Engine::DateTime GetStartsAt() const;
    Engine::DateTime GetExpiredAt() const;
    Engine::DateTime GetClaimAt() const { return GetExpiredAt(); }
    Engine::DateTime GetRemindAt() const;
    Engine::DateTime GetRevealedAt() const;
    Engine::DateTime GetRemindClaimAt() const;
    Engine::DateTime GetClaimExpiredAt() const;

    bool IsValid() const { return startUnix != 0; }
    bool IsStarted() const;
    bool IsExpired() const;
    bool IsAvailable() const { return IsStarted() && !IsExpired(); }
    bool IsStarting() const;
    bool CanNotifyStart() const;
    bool CanNotifyEnd() const;
    bool CanNotifyClaimStart() const;
    bool CanNotifyClaimEnd() const;
    bool CanClaim() const;
};

}  // namespace Stratolance
