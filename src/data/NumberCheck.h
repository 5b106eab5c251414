#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Stratolance {

/// Finds numbers in the game's own files that would do harm, such as a negative price, or a discount of 20 in place of
/// 0.2, which would make everything free. The names of the members say which numbers make sense. Throws a JsonError for
/// the first one that doesn't.
void CheckNumbers(const Engine::Json& part);

/// Returns a warning with file and line for each number in one of the game's files that is allowed, but probably a
/// mistake, such as a bonus of 50 in place of 0.5. The document must be parsed from the text.
std::set<std::string> FindDoubtfulNumbers(const std::filesystem::path& file, std::string_view text,
                                          const Engine::Json& document);

}  // namespace Stratolance
