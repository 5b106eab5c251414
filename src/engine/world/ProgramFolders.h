#pragma once

#include <filesystem>

namespace Engine {

/// The folder content/ beside the running program or above it.
std::filesystem::path FindContentFolder();

/// Where this user's settings and downloads of a program are kept; made when it is not there.
std::filesystem::path UserDataFolder(std::string_view program);

/// The data folder of worlds that keep nothing: no file can be there, so a killed program leaves none behind.
inline constexpr const char* NoFolder = "/dev/null";

/// The folder is made when it is not there.
bool CanWriteTo(const std::filesystem::path& folder);

/// Until the program ends. False when another one has claimed the folder; two would write their files over each other.
bool ClaimFolder(const std::filesystem::path& folder);

}  // namespace Engine
