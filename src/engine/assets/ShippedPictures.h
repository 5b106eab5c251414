#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Reads a picture that was painted in advance from the folder content/pictures. Only pictures that new players see
/// first, and that take long to paint, have such a file. The result has at least the requested height (if the file has)
/// and less than twice of it. Empty if there is no file with this name. If you change how one is painted, create its
/// file again as tests/art/ShippedPicturesTest.cpp explains.
std::optional<Picture> ReadShippedPicture(const std::filesystem::path& folder, std::string_view name, int height);

}  // namespace Engine
