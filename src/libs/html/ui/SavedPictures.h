#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Html {

/// Saves an image file in the player's downloads folder and returns its path. The name comes from the image's address,
/// without unsafe characters; an existing file is never replaced. Throws std::system_error if the file can't be
/// written.
std::filesystem::path SaveDownload(const std::string& picture, std::string_view address);

}  // namespace Html
