#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"

namespace Stratolance::ColorUtils {

/// Returns "RRGGBB".
std::string ToHex(Engine::Color color);
/// Accepts "#RRGGBB", "#RRGGBBAA" and "#RGB", with or without "#". Returns magenta if the text is invalid.
Engine::Color ToColor(std::string_view htmlColor);

}  // namespace Stratolance::ColorUtils
