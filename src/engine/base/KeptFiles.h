#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace Engine {

// What the game could make or load again it keeps in files named by a checksum, in folders where players may have files
// of their own.

/// Those whose names have so many hexadecimal digits and the ending, and what was left unfinished of such files.
/// Whatever clears up looks for them with this. None in a folder that is a link: it may lead to anything of the
/// player's.
std::vector<std::filesystem::path> FindKeptFiles(const std::filesystem::path& folder, size_t digits,
                                                 std::string_view ending = "");

/// False when little of the disk is free: that is for what can't be made again, such as the player's account.
bool HasRoomToKeep(const std::filesystem::path& folder);

}  // namespace Engine
