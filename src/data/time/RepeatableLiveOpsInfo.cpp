/*
 * Calculates when events start, end, send reminders and let players claim rewards. For repeated
 * events, GetInstanceNumber selects an occurrence, GetStartDate turns it into a date, and the
 * other times are offsets from that. RemindedLiveOps and RepeatableStratoCupLiveOps apply this to
 * the current time, so their results jump to the next occurrence as time passes. TimePeriodInfo
 * has one fixed start and doesn't repeat.
 */
#include "data/time/RepeatableLiveOpsInfo.h"

#include <algorithm>
#include <cmath>

#include "data/Services.h"
#include "libs/logging/Logger.h"

using Engine::DateTime;
using Engine::TimeSpan;

namespace Stratolance {
namespace {

DateTime Now() {
    return Services::UtcNow();
}

}  // namespace

void RepeatableLiveOpsInfo::Describe(Engine::Fields& fields) {
    fields("StartUnix", startUnix)("StartDateUnix", startDateUnix);
    fields("Duration", duration)("RepeatAfter", repeatAfter);
}

void RepeatableLiveOpsInfo::Repair(std::string_view owner) {
    if (duration.ToTimeSpan() == TimeSpan::Zero()) Logger::LogError("{0} has no duration and never runs", owner);
    if (repeatAfter && repeatAfter->ToTimeSpan() == TimeSpan::Zero()) {
        Logger::LogError("{0} has a RepeatAfter of 0 and runs only once", owner);
        // GetInstanceNumber would otherwise divide by a period of 0. Removing it also keeps the
        // next check from reporting the same mistake again.
        repeatAfter.reset();
    }
    if (repeatAfter && *repeatAfter < duration) {
        Logger::LogError("{0} starts again before it ends: its RepeatAfter is {1}, its Duration {2}", owner,
                         repeatAfter->ToString(), duration.ToString());
    }
}

int64_t RepeatableLiveOpsInfo::GetStartUnix() const {
    // A negative startUnix counts as 0, the start of 1970.
    return startDateUnix > 0 ? startDateUnix : std::max<int64_t>(startUnix, 0);
}

DateTime RepeatableLiveOpsInfo::BaseStart() const {
    return DateTime::FromUnixSeconds(GetStartUnix());
}

int RepeatableLiveOpsInfo::GetInstanceNumber(DateTime now) const {
    if (!repeatAfter) return 0;
    if (IsYearly()) {
        // Counts calendar years, not days. The division is safe because IsYearly requires at least
        // one year.
        const int years = repeatAfter->AmountOfYears(), latest = (now.Year() - BaseStart().Year()) / years;
        // An event that begins in December can last until January.
        const bool goesOn = latest > 0 && now < BaseStart().AddMonths(12 * years * (latest - 1)) + duration;
        return goesOn ? latest - 1 : latest;
    }
    double elapsed = (now - BaseStart()).TotalSeconds();
    double period = repeatAfter->ToTimeSpan().TotalSeconds();
    double count = elapsed / period;
    // With a period of 10 days, 18 days after the first start give 1, but 19.5 days give 2,
    // because 9.5 is more than nine tenths of the period. Saturate keeps huge counts within int.
    return Engine::Saturate<int>(std::fmod(elapsed, period) > 0.9 * period ? std::ceil(count) : std::trunc(count));
}

DateTime RepeatableLiveOpsInfo::GetStartDate(DateTime now) const {
    DateTime base = BaseStart();
    // Before the first start, GetInstanceNumber could return a negative number, so the first start
    // is returned without asking it.
    if (base > now || !repeatAfter) return base;
    int instance = GetInstanceNumber(now);
    // Adding months keeps the calendar date, while steps of 365 days would drift by a day with
    // each leap year.
    if (IsYearly()) return base.AddMonths(12 * instance * repeatAfter->AmountOfYears());
    return base + TimeSpan(instance * repeatAfter->ToTimeSpan().Ticks());
}

bool RepeatableLiveOpsInfo::IsActive(DateTime now, bool ignoreEndDate) const {
    DateTime start = GetStartDate(now);
    // The start belongs to the event, the end doesn't. Once GetStartDate has moved on to the next
    // occurrence, this is false until that one starts, even with ignoreEndDate.
    return now >= start && (ignoreEndDate || now < start + duration);
}

DateTime RemindedLiveOps::GetStartsAt() const {
    return GetStartDate(Now());
}
bool RemindedLiveOps::IsStarted() const {
    return GetStartsAt() <= Now();
}
DateTime RemindedLiveOps::GetRemindAt() const {
    return GetStartsAt().AddSeconds(double(remindAfter));
}
bool RemindedLiveOps::CanNotifyStart() const {
    return GetStartsAt() > Now();
}
bool RemindedLiveOps::CanNotifyEnd() const {
    // The reminder has to come before the end: an event of 3600 seconds with remindAfter 3600 gets
    // none.
    return remindAfter > 0 && duration.ToTimeSpan().TotalSeconds() > double(remindAfter) && GetRemindAt() > Now();
}

void RepeatableRushLiveOps::Describe(Engine::Fields& fields) {
    RepeatableLiveOpsInfo::Describe(fields);
    // RemindedLiveOps has no Describe of its own, so each derived class lists remindAfter itself.
    fields("RemindAfter", remindAfter);
}

void RepeatableStratoCupLiveOps::Describe(Engine::Fields& fields) {
    RepeatableLiveOpsInfo::Describe(fields);
    fields("ClaimDuration", claimDuration)("StartingDuration", startingDuration);
    fields("RemindAfter", remindAfter)("RemindClaimAfter", remindClaimAfter);
}

DateTime RepeatableStratoCupLiveOps::GetRevealedAt() const {
    return GetStartsAt().AddSeconds(-double(startingDuration));
}
bool RepeatableStratoCupLiveOps::IsStarting() const {
    // GetStartsAt limits how early this can be true for a repetition. With a period of 10 days, it
    // switches to the next start after day 9, so a longer startingDuration has no effect before
    // that.
    return GetRevealedAt() <= Now() && !IsStarted();
}
DateTime RepeatableStratoCupLiveOps::GetRemindClaimAt() const {
    return GetExpiredAt().AddSeconds(double(remindClaimAfter));
}
DateTime RepeatableStratoCupLiveOps::GetClaimExpiredAt() const {
    return GetEndDate(Now()).AddSeconds(double(claimDuration));
}
bool RepeatableStratoCupLiveOps::CanClaim() const {
    // The switch to the next occurrence also ends claiming: with a period of 10 days, GetExpiredAt
    // lies in the future again after day 9, whatever claimDuration says.
    return GetExpiredAt() < Now() && GetClaimExpiredAt() > Now();
}
bool RepeatableStratoCupLiveOps::CanNotifyClaimStart() const {
    return claimDuration >= 1 && GetExpiredAt() > Now();
}
bool RepeatableStratoCupLiveOps::CanNotifyClaimEnd() const {
    // As with the end of the event, a reminder at or after the end of the claim time is never
    // sent.
    return remindClaimAfter >= 1 && remindClaimAfter < claimDuration && GetRemindClaimAt() > Now();
}

void TimePeriodInfo::Describe(Engine::Fields& fields) {
    fields("StartUnix", startUnix)("EndUnix", endUnix);
    fields("Duration", duration)("RemindAfter", remindAfter);
    fields("ClaimDuration", claimDuration)("RemindClaimAfter", remindClaimAfter)("StartingDuration", startingDuration);
}

DateTime TimePeriodInfo::GetStartsAt() const {
    return DateTime::FromUnixSeconds(startUnix);
}
DateTime TimePeriodInfo::GetExpiredAt() const {
    // With a start of 1000 and a duration of 500, an endUnix of 2000 gives 2000, but one of 900 is
    // ignored and gives 1500.
    return HasEndUnix() ? DateTime::FromUnixSeconds(endUnix) : GetStartsAt().AddSeconds(double(duration));
}
DateTime TimePeriodInfo::GetRemindAt() const {
    return GetStartsAt().AddSeconds(double(remindAfter));
}
DateTime TimePeriodInfo::GetRevealedAt() const {
    return GetStartsAt().AddSeconds(-double(startingDuration));
}
DateTime TimePeriodInfo::GetRemindClaimAt() const {
    return GetExpiredAt().AddSeconds(double(remindClaimAfter));
}
DateTime TimePeriodInfo::GetClaimExpiredAt() const {
    return GetExpiredAt().AddSeconds(double(claimDuration));
}
bool TimePeriodInfo::IsStarted() const {
    // Doesn't check IsValid: a startUnix of 0 is 1970 and counts as started. The functions for
    // notifications and claims therefore check it first.
    return GetStartsAt() <= Now();
}
bool TimePeriodInfo::IsExpired() const {
    return GetExpiredAt() <= Now();
}
bool TimePeriodInfo::IsStarting() const {
    // True from the announcement until just before the start; never true if startingDuration is 0.
    return GetRevealedAt() <= Now() && !IsStarted();
}
bool TimePeriodInfo::CanNotifyStart() const {
    return IsValid() && GetStartsAt() > Now();
}
bool TimePeriodInfo::CanNotifyEnd() const {
    return IsValid() && remindAfter > 0 && remindAfter < duration && GetRemindAt() > Now();
}
bool TimePeriodInfo::CanNotifyClaimStart() const {
    return IsValid() && claimDuration >= 1 && GetExpiredAt() > Now();
}
bool TimePeriodInfo::CanNotifyClaimEnd() const {
    return IsValid() && remindClaimAfter > 0 && remindClaimAfter < claimDuration && GetRemindClaimAt() > Now();
}
bool TimePeriodInfo::CanClaim() const {
    // The moment of the end already counts here, unlike in RepeatableStratoCupLiveOps::CanClaim.
    // With a claimDuration of 0, the result is always false.
    return IsValid() && IsExpired() && GetClaimExpiredAt() > Now();
}

}  // namespace Stratolance
