#include "core/utilities/InputUtils.h"

#include <algorithm>

#include "engine/base/Expression.h"
#include "engine/base/Text.h"

namespace Stratolance {

/// Replaces all kinds of white space by normal spaces. Japanese and some French keyboards type other ones.
static std::string WithNormalSpaces(std::string_view text) {
    static const Engine::Expression space(R"(\s)");
    return space.Replace(text, " ");
}

std::string InputUtils::WithoutEmojis(std::string_view text) {
    // The first part matches an emoji with its modifiers, tags and the emojis joined to it; the second part matches
    // keycaps, such as a "1" in a box.
    static const Engine::Expression emoji(
        R"(((?![#*0-9])\p{Emoji}[\uFE0F\p{Emoji_Modifier}\x{E0020}-\x{E007F}]*\u200D?)+|[#*0-9]\uFE0F?\u20E3)");
    return emoji.Replace(text, "");
}

std::string InputUtils::RemoveInvalidCharacters(std::string_view input) {
    static const Engine::Expression invalid(R"([^\p{L}\p{N}\p{Mn}\p{Mc}\s_#\.-])");
    return WithNormalSpaces(invalid.Replace(Engine::Trim(WithoutEmojis(input)), ""));
}

std::string InputUtils::RemoveAfterMaxSize(std::string_view value, int maxLength) {
    return Engine::Utf16Substring(value, 0, size_t(std::max(maxLength, 0)));
}

std::string InputUtils::CleanName(std::string_view typed, int maxLength) {
    return RemoveAfterMaxSize(RemoveInvalidCharacters(typed), maxLength);
}

std::string InputUtils::CleanUnfinishedName(std::string_view typed, int maxLength) {
    const std::string name = CleanName(typed, maxLength);
    const bool mayGoOn = !name.empty() && int(Engine::Utf16Length(name)) < maxLength;
    return mayGoOn && WithNormalSpaces(typed).ends_with(' ') ? name + ' ' : name;
}

std::string InputUtils::CleanDescription(std::string_view typed) {
    static const Engine::Expression invalid(R"([<>\p{Cc}\p{Zl}\p{Zp}\p{Bidi_Control}])");
    return invalid.Replace(typed, "");
}

}  // namespace Stratolance
