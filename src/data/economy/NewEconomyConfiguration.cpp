/*
 * Converts the new economy message into plain values and answers from them when an aircraft is
 * shown and unlocked and which tier an amount of experience gives. Each unlock date is the
 * creation date of the player's server plus a number of time units. Unknown units travel as a
 * marker value from GetTimePropertyAsTimeSpan to Span, which logs them and returns no span, and
 * each caller then picks its own fallback.
 */
#include "data/economy/NewEconomyConfiguration.h"

#include <algorithm>

#include "data/ParseEnum.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "protocol/account_match/SplitServerExtension.h"
#include "protocol/economy/new_economy.pb.h"

using Engine::DateTime;
using Engine::TimeSpan;

namespace Stratolance {
namespace NewEconomy {
namespace {

// The values are matched by position, so their order has to follow that of AircraftAttributes.
AircraftAttributes AttributesOf(const protos::AircraftAttributes& message) {
    return {float(message.durability()), float(message.speed()), float(message.maneuverability()),
            float(message.fire_power())};
}

// The default instance lives as long as the program, so the reference stays valid for a null
// server too.
const protos::SplitServer& OrOldest(const protos::SplitServer* server) {
    return server ? *server : protos::SplitServer::default_instance();
}

/// Adds the time span. Limits the result to valid dates.
DateTime Add(DateTime date, TimeSpan span) {
    int64_t ticks = 0;
    // A date's ticks start at 0, so only a positive span can overflow, and the latest date is the
    // right limit. A sum below 0 becomes the earliest date.
    if (__builtin_add_overflow(date.Ticks(), span.Ticks(), &ticks)) ticks = DateTime::MaxTicks;
    return DateTime(std::clamp<int64_t>(ticks, 0, DateTime::MaxTicks));
}

}  // namespace

// A unit name that can't be parsed counts as minutes, so a time of 90 then means 90 minutes.
CalendarBasedUnlockable::CalendarBasedUnlockable(const protos::CalendarBasedUnlockable& message)
    : timeToShow(int(message.time_to_show())),
      timeToUnlock(int(message.time_to_unlock())),
      timeUnit(ParseEnum<TimeUnitEnum>(message.time_unit()).value_or(TimeUnitEnum::Minutes)) {}

void CalendarBasedUnlockable::Describe(Engine::Fields& fields) {
    fields("TimeToShow", timeToShow)("TimeToUnlock", timeToUnlock)("TimeUnit", timeUnit);
}

TimeSpan CalendarBasedUnlockable::GetTimePropertyAsTimeSpan(int count) const {
    int64_t unit = 0;
    switch (timeUnit) {
        case TimeUnitEnum::Minutes:
            unit = TimeSpan::TicksPerMinute;
            break;
        case TimeUnitEnum::Hours:
            unit = TimeSpan::TicksPerHour;
            break;
        case TimeUnitEnum::Days:
            unit = TimeSpan::TicksPerDay;
            break;
        default:
            return TimeSpan::MinValue();
    }
    int64_t ticks = 0;
    // A large negative count ends at -MaxValue() and not at MinValue(), because Span takes
    // MinValue() as the sign of an unknown unit.
    if (__builtin_mul_overflow(count, unit, &ticks)) return count < 0 ? -TimeSpan::MaxValue() : TimeSpan::MaxValue();
    return TimeSpan(ticks);
}

std::optional<TimeSpan> CalendarBasedUnlockable::Span(int count) const {
    TimeSpan span = GetTimePropertyAsTimeSpan(count);
    if (span != TimeSpan::MinValue()) return span;
    Logger::LogError("Unknown time unit {0}", int(timeUnit));
    return std::nullopt;
}

// With timeToShow 2 in days, the aircraft is hidden while the server's age is under two days and
// shown from exactly two days on. An unknown unit hides it.
bool CalendarBasedUnlockable::IsHiddenForServer(const protos::SplitServer* server) const {
    auto span = Span(timeToShow);
    return !span || Protocol::SplitServerExtension::GetAge(OrOldest(server)) < *span;
}

// An unknown unit keeps the aircraft locked. Otherwise it opens at the unlock date itself, since
// only earlier times count as locked.
bool CalendarBasedUnlockable::IsLockedForServer(const protos::SplitServer* server) const {
    auto span = Span(timeToUnlock);
    if (!span) return true;
    DateTime unlock = Add(Protocol::SplitServerExtension::GetCreationDate(OrOldest(server)), *span);
    return Engine::World::Current().Time().UtcNow() < unlock;
}

// The date may lie in the past. For an unknown unit it is the current time, although
// IsLockedForServer reports the aircraft as locked, so use that method to decide.
DateTime CalendarBasedUnlockable::GetUnlockDateForServer(const protos::SplitServer* server) const {
    auto span = Span(timeToUnlock);
    if (!span) return Engine::World::Current().Time().UtcNow();
    return Add(Protocol::SplitServerExtension::GetCreationDate(OrOldest(server)), *span);
}

// An unknown rarity becomes Rare here, whereas a Shard with an unknown rarity throws.
AircraftData::AircraftData(const std::string& aircraftId, const protos::AircraftInfo& message)
    : aircraftId(aircraftId), aircraftRarity(ParseEnum<Rarity>(message.rarity()).value_or(Rarity::Rare)) {
    if (message.has_purchase_generic_currency_info()) {
        auto& price = message.purchase_generic_currency_info();
        purchaseGenericCurrencyInfo = {price.currency_id(), price.cost()};
    }
    if (message.has_aircraft_unlock_data()) aircraftUnlockData.emplace(message.aircraft_unlock_data());
    if (message.has_aircraft_attributes()) aircraftAttributes = AttributesOf(message.aircraft_attributes());
    // Only logs: the fields that are missing stay empty, and the aircraft is still added to the
    // configuration.
    if (!purchaseGenericCurrencyInfo || !aircraftUnlockData || !aircraftAttributes) {
        Logger::LogError("The new economy lacks the price, unlock date or attributes of aircraft {0}", aircraftId);
    }
    for (auto& part : message.upgrade_part_attributes()) upgradePartAttributes[part.key()] = AttributesOf(part.value());
}

}  // namespace NewEconomy

NewEconomyConfiguration::NewEconomyConfiguration(const protos::NewEconomyConfig& message)
    : enabled(message.enabled()),
      tierXPRange(message.tier_xp_range().begin(), message.tier_xp_range().end()),
      tierMultiplierOverride{message.tier_multiplier_override().decals(),
                             message.tier_multiplier_override().paint_jobs()},
      aircraftUpgradeCosts(message.upgrade_costs().begin(), message.upgrade_costs().end()),
      enablePowerLeaderboard(message.enable_power_leaderboard()) {
    for (auto& entry : message.aircrafts()) {
        // The map key also becomes the aircraftId, so the two agree.
        aircrafts[entry.key()] = NewEconomy::AircraftData(entry.key(), entry.value());
    }
}

// Takes the first tier whose upper limit isn't exceeded, so the limits must be in ascending order.
// With limits 100 and 250, an xp of 100 gives tier 1, 101 gives tier 2, and 251 finds no limit and
// gives tier 3.
int NewEconomyConfiguration::CalculatePlayerTierBasedOnXP(int64_t xp) const {
    if (tierXPRange.empty()) return 0;
    auto bound = std::find_if(tierXPRange.begin(), tierXPRange.end(), [&](int64_t upper) { return xp <= upper; });
    return int(bound - tierXPRange.begin()) + 1;
}

}  // namespace Stratolance
