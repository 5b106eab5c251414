#pragma once

#include <string>
#include <string_view>

/// Functions that clean what players type.
namespace Stratolance::InputUtils {

std::string WithoutEmojis(std::string_view text);
/// Keeps letters, digits, spaces and "_#.-". Removes spaces at both ends.
std::string RemoveInvalidCharacters(std::string_view input);
/// maxLength is in UTF-16 code units.
std::string RemoveAfterMaxSize(std::string_view value, int maxLength);
std::string CleanName(std::string_view typed, int maxLength);
/// Does the same while the player is typing. Keeps a space at the end, because another word may follow it.
std::string CleanUnfinishedName(std::string_view typed, int maxLength);
/// Removes what servers refuse in the description of a clan: angle brackets, line breaks and invisible characters that
/// change the writing direction.
std::string CleanDescription(std::string_view typed);

}  // namespace Stratolance::InputUtils
