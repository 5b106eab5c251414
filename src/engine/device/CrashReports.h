#pragma once

#include <filesystem>
#include <string_view>

/// If the program crashes, it writes a text file with the reason and the call stack.
namespace Engine {

/// Enables crash reports for the whole process and sets the folder for them. A later call changes the folder. Throws
/// std::filesystem::filesystem_error if the folder can't be created.
void WriteCrashReports(const std::filesystem::path& folder);
/// Sets the user id that later reports contain.
void SetCrashReportUser(std::string_view id);

}  // namespace Engine
