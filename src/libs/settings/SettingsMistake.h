#pragma once

#include <string>
#include <string_view>

namespace Dravo {

/// Returns where the first mistake in a module's file in the data folder is, as "FILE:3" or "FILE (setting)"; empty if
/// there is none. The log tells of all. Ask after the module's Data was read.
std::string MistakeInSettings(std::string_view name);

}  // namespace Dravo
