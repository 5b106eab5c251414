#pragma once

#include <filesystem>
#include <vector>

namespace Engine {

/// Returns the .json files of a folder, sorted by name; none if there is no such folder. Leaves out hidden files and
/// the backup copies of text editors, such as "events.json~".
std::vector<std::filesystem::path> JsonFilesIn(const std::filesystem::path& folder);

}  // namespace Engine
