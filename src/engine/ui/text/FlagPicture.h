#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Returns the picture with a name such as "Flags/FR": the flag of a country, given by its two-letter code, with an
/// aspect ratio of 3:2. Empty for other names, and if no installed font has the flag. Can be called on any thread.
std::optional<Picture> FlagPicture(std::string_view name, int height);

}  // namespace Engine
