/*
 * Tests whether names and folders can be used for files without leaving the intended place.
 */
#include "platform/core/utilities/FileNames.h"

#include <algorithm>

namespace Harrowen::Platform {

bool IsPlainName(const std::string& name) {
    constexpr size_t Longest = 200;  // leaves room for file extensions
    // Refusing a leading dot also rules out "..". Without the cast, UTF-8 bytes above 127 could be
    // negative and fail the last test.
    return !name.empty() && name.size() <= Longest && name.front() != '.' &&
           std::ranges::none_of(name, [](char c) { return c == '/' || c == '\\' || uint8_t(c) < ' '; });
}

bool IsBehindLink(const std::filesystem::path& folder) {
    // With an error code, a folder that doesn't exist counts as no link instead of throwing.
    std::error_code missing;
    return std::filesystem::is_symlink(folder, missing) || std::filesystem::is_symlink(folder.parent_path(), missing);
}

}  // namespace Harrowen::Platform
