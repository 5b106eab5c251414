#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"

/// Converts times between UTC and the device's time zone. The earliest and latest possible dates mean "always" and
/// "never", so results are limited to that range.
namespace Dravo::LocalTime {

Engine::DateTime FromUtc(Engine::DateTime utc);
/// Returns the date in UTC. If the text has no time zone offset, the device's time zone is used. Null if the text isn't
/// a date.
std::optional<Engine::DateTime> Parse(const std::string& text);

}  // namespace Dravo::LocalTime
