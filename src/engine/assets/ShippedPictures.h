#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/base/Picture.h"

namespace Engine {

/// What DrawPicture makes, from a file of the folder content/pictures: for those that players see first and that take
/// long to paint. It is at least as high as asked for where the file is, and less than twice. Nothing for most names.
/// The test of this says how the files are made anew after their painter has changed.
std::optional<Picture> ReadShippedPicture(const std::filesystem::path& folder, std::string_view name, int height);

}  // namespace Engine
