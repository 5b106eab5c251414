#pragma once

#include <filesystem>
#include <string_view>

/// When the program crashes, a text file with the reason and the calls that led there is left in a folder.
namespace Engine {

/// From now on, for the whole process; the last call names the folder. Throws std::filesystem::filesystem_error when it
/// can't be made.
void WriteCrashReports(const std::filesystem::path& folder);
/// Stands in the reports from now on.
void SetCrashReportUser(std::string_view id);

}  // namespace Engine
