#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Math.h"

namespace Harrowen::Platform::Popups {

/// Parses "#" with 3, 4, 6 or 8 hexadecimal digits, or one of the basic colour names. With 4 or 8 digits, the last part
/// is the opacity. Empty if the text is neither.
std::optional<Engine::Color> ParseHtmlColor(std::string_view text);

}  // namespace Harrowen::Platform::Popups
