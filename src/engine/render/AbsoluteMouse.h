#pragma once

#include <string_view>

namespace Engine {

/// Returns true if a text in the format of /proc/bus/input/devices lists a mouse that reports positions instead of
/// movements, as virtual machines have it. Pens, touchpads and devices made by programs don't count.
bool ListsAbsoluteMouse(std::string_view devices);

}  // namespace Engine
