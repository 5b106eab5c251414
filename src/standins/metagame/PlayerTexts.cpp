/*
 * Decides whether text typed by a player may be shown to others, and answers with an error code or
 * with the empty text Fine. Names, tags and the picture names of badges share one test of their
 * characters, while descriptions must come out of the cleaning functions unchanged. Nothing is
 * repaired here: a text that differs from its cleaned form is refused.
 */
#include "standins/metagame/PlayerTexts.h"

#include "core/utilities/InputUtils.h"
#include "data/social/TextLengths.h"
#include "engine/base/Expression.h"
#include "engine/base/Text.h"
#include "standins/metagame/Refusal.h"

namespace Stratolance::Local {
namespace {

constexpr const char* Fine = "";

bool HasOnlyLettersOfNames(const std::string& text) {
    // The last part finds heaps of accents, which would cover the neighbouring lines.
    static const Engine::Expression unwanted(
        R"([^\p{L}\p{N}\p{Mn}\p{Mc} _#.\-]|\p{Default_Ignorable_Code_Point}|\p{M}{5})");
    // One letter or digit is enough, but a text without any, such as "_#-" or an empty one, fails.
    static const Engine::Expression legible(R"([\p{L}\p{N}])");
    return text == Engine::ValidUtf8(text) && text == Engine::Trim(text) && !unwanted.Fits(text) && legible.Fits(text);
}

}  // namespace

const char* CheckName(const std::string& name, int longest) {
    if (Engine::Trim(name).empty()) return Codes::NameCantBeBlank;
    const int length = int(Engine::Utf16Length(name));
    // Both limits are inclusive: if longest is 16, a name of 16 units passes and one of 17 gets
    // NameSize.
    if (length < TextLengths::MinName || length > longest) return Codes::NameSize;
    return HasOnlyLettersOfNames(name) ? Fine : Codes::NameNotAllowed;
}

const char* CheckTag(const std::string& tag) {
    if (Engine::Trim(tag).empty()) return Codes::TagCantBeBlank;
    // A tag that is too long gets the same code as one with unwanted characters.
    return Engine::Utf16Length(tag) <= TextLengths::MaxClanTag && HasOnlyLettersOfNames(tag) ? Fine
                                                                                             : Codes::NameNotAllowed;
}

const char* CheckDescription(const std::string& description) {
    constexpr size_t Longest = TextLengths::MaxClanDescription;
    // A UTF-16 unit needs at most three bytes in UTF-8, so the limit of four bytes refuses nothing
    // that the exact one would accept. It spares the later steps from working through huge texts.
    const bool isFine = description.size() <= Longest * 4 && Engine::Utf16Length(description) <= Longest &&
                        description == Engine::ValidUtf8(description) &&
                        description == InputUtils::CleanDescription(description);
    return isFine ? Fine : Codes::DescriptionNotAllowed;
}

bool IsBadge(const protos::ClanBadge& badge) {
    const auto isPicture = [](const std::string& name) {
        constexpr size_t Longest = 40;
        return name.size() <= Longest && HasOnlyLettersOfNames(name);
    };
    std::string_view color = badge.shape_color();
    // The sign is optional: "#1A2B3C" and "1A2B3C" both pass, but "#FFF" leaves only three digits
    // and fails.
    if (color.starts_with('#')) color.remove_prefix(1);
    return isPicture(badge.shape()) && isPicture(badge.symbol()) && color.size() == 6 &&
           color.find_first_not_of("0123456789ABCDEFabcdef") == color.npos;
}

}  // namespace Stratolance::Local
