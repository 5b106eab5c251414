#pragma once

#include <string_view>
#include <vector>

#include "engine/generate/Painter.h"

namespace Art {
using namespace Engine;

/// Draws the flag of a two-letter country code over a painter of 3 to 2; false when it isn't known.
bool DrawFlag(Painter& painter, std::string_view country);
std::vector<std::string_view> FlagCountries();

}  // namespace Art
