/*
 * Finds cached files by the shape of their names, and checks the free disk space. The search looks
 * at one folder without entering subfolders. The name test strips digits, ending and optional
 * counters in turn and, unless any extension will do, accepts a name only if nothing is left.
 */
#include "engine/base/KeptFiles.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr std::string_view DecimalDigits = "0123456789", HexDigits = "0123456789abcdefABCDEF";

/// Removes a mark at the start of the text, with the number that follows it.
void SkipNumbered(std::string_view& text, std::string_view mark) {
    if (!text.starts_with(mark)) return;
    text.remove_prefix(mark.size());
    text.remove_prefix(std::min(text.find_first_not_of(DecimalDigits), text.size()));
}

bool IsKeptName(std::string_view name, size_t digits, std::string_view ending) {
    // The whole run of digits counts: for 4, "12ab.png" passes, but "12abc.png" has 5 and fails.
    // So an ending mustn't start with a hexadecimal digit.
    if (std::min(name.find_first_not_of(HexDigits), name.size()) != digits) return false;
    name.remove_prefix(digits);
    if (ending == AnyExtension) return name.starts_with('.');
    if (!name.starts_with(ending)) return false;
    name.remove_prefix(ending.size());
    SkipNumbered(name, "-");  // numbers repeated downloads of the same file
    // This comes after the counter, so "-2.new1" is used up, but ".new1-2" leaves "-2" and fails.
    SkipNumbered(name, ".new");
    return name.empty();
}

}  // namespace

std::vector<std::filesystem::path> FindKeptFiles(const std::filesystem::path& folder, size_t digits,
                                                 std::string_view ending, std::error_code* failure) {
    std::vector<std::filesystem::path> files;
    std::error_code failed;
    if (std::filesystem::is_symlink(folder, failed)) return files;
    for (auto entry = std::filesystem::directory_iterator(folder, failed);
         entry != std::filesystem::directory_iterator(); entry.increment(failed)) {
        std::error_code isGone;
        // Reads the status of a link itself, so symbolic links are left out.
        const bool isFile = std::filesystem::is_regular_file(entry->symlink_status(isGone));
        if (isFile && IsKeptName(entry->path().filename().native(), digits, ending)) files.push_back(entry->path());
    }
    if (failure) *failure = failed;
    return files;
}

bool HasRoomToKeep(const std::filesystem::path& folder) {
    constexpr uintmax_t LeftForOthers = 200'000'000;
    std::error_code unknown;
    // If the query fails, space reports the largest possible value, so this returns true.
    return std::filesystem::space(folder, unknown).available >= LeftForOthers;
}

}  // namespace Engine
