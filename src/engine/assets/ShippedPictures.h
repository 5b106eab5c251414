#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Reads a picture from the folder content/pictures, where pictures are stored that new players see first and that take
/// long to paint. Empty if there is no file with this name. Large pictures are reduced to less than twice the requested
/// height. If you change how one of them is painted, create its file again as tests/art/ShippedPicturesTest.cpp
/// explains.
std::optional<Picture> ReadShippedPicture(const std::filesystem::path& folder, std::string_view name, int height);

}  // namespace Engine
