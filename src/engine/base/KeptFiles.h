#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace Engine {

// What the game could make or load again it keeps in files named by a checksum, in folders where players may have files
// of their own.

/// An ending that matches every extension.
constexpr std::string_view AnyExtension = ".*";

/// Returns the files in the folder whose names consist of that many hexadecimal digits and the ending, including
/// unfinished ones. Use it to clean up a cache without touching the player's own files. A folder that is a link counts
/// as empty, because it may lead anywhere. If the folder can't be read, failure says why.
std::vector<std::filesystem::path> FindKeptFiles(const std::filesystem::path& folder, size_t digits,
                                                 std::string_view ending = "", std::error_code* failure = nullptr);

/// False when little of the disk is free: that is for what can't be made again, such as the player's account.
bool HasRoomToKeep(const std::filesystem::path& folder);

}  // namespace Engine
