#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "data/time/Duration.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// When something is on: from a first start, for a while, and perhaps again every so often. All instants are UTC. In
/// the last tenth of a period everything already speaks of the next instance.
class RepeatableLiveOpsInfo {
public:
    int64_t startUnix = 0;
    /// Counts before startUnix when it is positive.
    int64_t startDateUnix = 0;
    Duration duration;
    /// From one start to the next; absent: only once. From 365 days on it counts in calendar years.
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

    /// Makes a schedule harmless that can't work, and says so in the log. For the section that holds it.
    void Repair(std::string_view owner);

private:
    Engine::DateTime BaseStart() const;
};

/// A schedule with reminders.
class RemindedLiveOps : public RepeatableLiveOpsInfo {
public:
    /// Seconds from the start to the reminder of the end.
    int64_t remindAfter = 0;

    // Of the instance that is current by the application clock
    Engine::DateTime GetStartsAt() const;
    bool IsStarted() const;
    Engine::DateTime GetExpiredAt() const { return GetStartsAt() + duration; }
    Engine::DateTime GetRemindAt() const;
    bool CanNotifyStart() const;
    bool CanNotifyEnd() const;
};

/// Of a rush event.
class RepeatableRushLiveOps : public RemindedLiveOps {
public:
    void Describe(Engine::Fields& fields);
    /// Whether reminders are planned; unlike other schedules it must have a start date.
    bool IsValid() const { return startDateUnix != 0; }
};

/// Of the cup: shown before it starts, with time to claim rewards after its end.
class RepeatableStratoCupLiveOps : public RemindedLiveOps {
public:
    // Seconds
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

/// A period that comes once. All members are seconds, the instants since 1970.
class TimePeriodInfo {
public:
    /// 0: there is no period.
    int64_t startUnix = 0;
    /// Counts when it lies after the start; otherwise the duration does.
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
