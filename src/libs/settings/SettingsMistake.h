#pragma once

#include <string>
#include <string_view>

namespace Dravo {

/// Returns the place of the first mistake in settings/<name>.json in the data folder, as "FILE:3" or "FILE (setting)".
/// Empty if there is none, or if the settings haven't been loaded yet with ModuleData::Data.
std::string MistakeInSettings(std::string_view name);

}  // namespace Dravo
