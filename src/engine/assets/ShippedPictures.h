#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// Reads a picture that comes with the program, so that it needn't be painted. The folder is content/pictures; it
/// contains pictures that new players see first and that take long to paint. Empty if there is no file with this name.
/// Large pictures are reduced to less than twice the requested height. If you change the code that paints one of them,
/// create its file again as tests/art/ShippedPicturesTest.cpp explains.
std::optional<Picture> ReadShippedPicture(const std::filesystem::path& folder, std::string_view name, int height);

}  // namespace Engine
