#pragma once

#include <string_view>
#include <vector>

#include "engine/generate/Canvas.h"

namespace Engine {

/// Draws the flag of a two-letter country code over a canvas of 3 to 2; false when it isn't known.
bool DrawFlag(Canvas& canvas, std::string_view country);
std::vector<std::string_view> FlagCountries();

}  // namespace Engine
