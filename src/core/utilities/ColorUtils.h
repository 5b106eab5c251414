#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace Stratolance::ColorUtils {

/// "RRGGBB"
std::string ToHex(Engine::Color color);
/// Of "#RRGGBB", "#RRGGBBAA" or "#RGB", also without "#". Magenta when it is none.
Engine::Color ToColor(std::string_view htmlColor);

}  // namespace Stratolance::ColorUtils
