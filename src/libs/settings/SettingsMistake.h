#pragma once

#include <string>
#include <string_view>

namespace Dravo {

/// Returns where the first mistake in a module's settings in the data folder is, as "FILE:3" or "FILE (setting)". Empty
/// if there is none. Call it after the module's Data; the log lists all mistakes.
std::string MistakeInSettings(std::string_view name);

}  // namespace Dravo
