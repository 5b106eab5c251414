#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Html {

/// Puts a picture into the player's folder for downloads, as it came. Its name is like that in the address, but fits
/// its kind, has nothing that leads elsewhere, and is no other file's. Throws std::system_error when it can't be
/// written.
std::filesystem::path SaveDownload(const std::string& picture, std::string_view address);

}  // namespace Html
