#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"

/// The time as the device's clock shows it. The first and the last date that there are mean "always" and "never": no
/// time zone moves anything beyond them.
namespace Dravo::LocalTime {

Engine::DateTime FromUtc(Engine::DateTime utc);
/// In UTC. A text that says no offset has the device's.
std::optional<Engine::DateTime> Parse(const std::string& text);

}  // namespace Dravo::LocalTime
