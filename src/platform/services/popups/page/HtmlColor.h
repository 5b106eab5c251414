#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Math.h"

namespace Harrowen::Platform::Popups {

/// "#" with 3, 4, 6 or 8 hexadecimal digits, of which the fourth part is the opacity, or one of the well-known names.
/// None for anything else.
std::optional<Engine::Color> ParseHtmlColor(std::string_view text);

}  // namespace Harrowen::Platform::Popups
