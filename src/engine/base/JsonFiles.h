#pragma once

#include <filesystem>
#include <vector>

namespace Engine {

/// Returns the .json files of a folder, sorted by name; none if there is no such folder. Leaves out hidden files and
/// copies such as "events.json~", which editors make beside the file that somebody edits.
std::vector<std::filesystem::path> JsonFilesIn(const std::filesystem::path& folder);

}  // namespace Engine
