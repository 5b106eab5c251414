#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace Engine {

// These functions manage folders with cached files, which the game can create or download again. Cached files are named
// by checksums, so that they can't be confused with files that players put into the same folders.

/// Pass it to FindKeptFiles as the ending to find files with any extension.
constexpr std::string_view AnyExtension = ".*";

/// Returns the files in the folder whose names consist of the given number of hexadecimal digits and the ending,
/// including incomplete ones. Use it to clean up a cache without touching the player's own files. Returns nothing if
/// the folder is a symbolic link, because the link may lead anywhere. If the folder can't be read, failure receives the
/// reason.
std::vector<std::filesystem::path> FindKeptFiles(const std::filesystem::path& folder, size_t digits,
                                                 std::string_view ending = "", std::error_code* failure = nullptr);

/// Returns false if the disk has less than 200 MB of free space. Don't cache anything then: the remaining space is for
/// data that can't be created again, such as the player's account.
bool HasRoomToKeep(const std::filesystem::path& folder);

}  // namespace Engine
