#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Permissions of files with secrets or personal data: for the owner only.
constexpr unsigned PrivateFile = 0600;

/// All bytes of a file; none when there is no such file. Throws std::system_error when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

/// Puts a file in place of the one there, if any: whoever reads it, even after a crash, finds the old or the new
/// content whole. Its folder must exist. Throws std::system_error, and then the old file stands.
void ReplaceFile(const std::filesystem::path& path, std::string_view content, unsigned permissions = 0644);

}  // namespace Engine
