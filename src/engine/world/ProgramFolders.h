#pragma once

#include <filesystem>

namespace Engine {

/// Returns the closest folder named "content" beside the running program or in a folder above it. Throws
/// std::runtime_error if there is none.
std::filesystem::path FindContentFolder();

/// Returns the folder for this user's settings and downloads of a program. Creates it if it doesn't exist. CanWriteTo
/// returns false for it if the user has no home folder.
std::filesystem::path UserDataFolder(std::string_view program);

/// Use this as WorldOptions::data for worlds that don't store anything. No file can be created in it, so a killed
/// program leaves none behind.
inline constexpr const char* NoFolder = "/dev/null";

/// Returns true if this program may create files in the folder. Creates the folder if it doesn't exist.
bool CanWriteTo(const std::filesystem::path& folder);

/// Reserves a data folder for this program until it ends. Returns false if another running program has reserved it:
/// don't use the folder then, because both would overwrite each other's files.
bool ClaimFolder(const std::filesystem::path& folder);

}  // namespace Engine
