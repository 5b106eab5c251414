#pragma once

#include <string_view>
#include <vector>

#include "engine/generate/Painter.h"

namespace Art {
using namespace Engine;

/// Draws the flag of a country, given by its two-letter code, on a painter with an aspect ratio of 3:2. Returns false
/// if the code is unknown.
bool DrawFlag(Painter& painter, std::string_view country);
std::vector<std::string_view> FlagCountries();

}  // namespace Art
