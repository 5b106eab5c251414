#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Returns the .json files of a folder, sorted by name; none if there is no such folder. Leaves out hidden files and
/// the backup copies of text editors, such as "events.json~".
std::vector<std::filesystem::path> JsonFilesIn(const std::filesystem::path& folder);

/// Returns the names that an object in the text contains more than once. Parsing silently drops all but the last.
std::vector<std::string> RepeatedNames(std::string_view json);

}  // namespace Engine
