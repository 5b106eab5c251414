/*
 * Shifts dates by the device's UTC offset, forwards for display in local time and backwards for
 * parsed text without an offset of its own.
 */
#include "libs/clock/LocalTime.h"

#include <algorithm>

#include "engine/world/World.h"

namespace Dravo::LocalTime {
namespace {

using Engine::DateTime;
using Engine::TimeSpan;

DateTime Shifted(DateTime date, TimeSpan by) {
    return DateTime(std::clamp(date.Ticks() + by.Ticks(), int64_t(0), DateTime::MaxTicks));
}

bool SaysItsOffset(const std::string& date) {
    const size_t time = date.find(':');
    // Searches from the first colon, so the hyphens of the date don't count: "2024-05-01 10:00"
    // has no offset, "2024-05-01T10:00-03:00" has one.
    return time != date.npos && date.find_first_of("Zz+-G", time) != date.npos;
}

}  // namespace

DateTime FromUtc(DateTime utc) {
    return Shifted(utc, Engine::World::Current().Time().LocalOffset(utc));
}

std::optional<DateTime> Parse(const std::string& text) {
    const auto date = DateTime::Parse(text);
    if (!date || SaysItsOffset(text)) return date;
    return Shifted(*date, -Engine::World::Current().Time().LocalOffset(*date));
}

}  // namespace Dravo::LocalTime
