#pragma once

#include <string>
#include <string_view>

/// Cleans what players type into name fields.
namespace Stratolance::InputUtils {

std::string WithoutEmojis(std::string_view text);
/// Keeps letters, numbers, blanks and "_#.-", without blanks at the ends.
std::string RemoveInvalidCharacters(std::string_view input);
/// Lengths are counted in UTF-16 units.
std::string RemoveAfterMaxSize(std::string_view value, int maxLength);

}  // namespace Stratolance::InputUtils
