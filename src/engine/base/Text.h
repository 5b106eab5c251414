#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Text is UTF-8. A culture is named like "tr" or "pt-BR"; the empty one is the invariant culture, which treats all
/// players' texts alike.
namespace Engine {

std::string ToUpper(std::string_view text, std::string_view culture = {});
std::string ToLower(std::string_view text, std::string_view culture = {});
/// The first letter of every word in upper case, the others in lower case.
std::string ToTitle(std::string_view text, std::string_view culture = {});
/// The first character in upper case, the rest unchanged.
std::string FirstToUpper(std::string_view text, std::string_view culture = {});

/// Character by character, whatever the language: for keys and names that programs made.
bool EqualIgnoringCase(std::string_view a, std::string_view b);
std::strong_ordering CompareIgnoringCase(std::string_view a, std::string_view b);
bool StartsWithIgnoringCase(std::string_view text, std::string_view start);
/// Where part begins in text, from the given byte on; npos when it does not occur.
size_t FindIgnoringCase(std::string_view text, std::string_view part, size_t from = 0);

/// In the order of a dictionary of that culture: for lists that people read.
std::weak_ordering CompareText(std::string_view a, std::string_view b, std::string_view culture = {},
                               bool ignoringCase = false);

/// Length and parts in UTF-16 units, as limits on names and messages count them.
size_t Utf16Length(std::string_view text);
/// Cut to what there is; never half a character.
std::string Utf16Substring(std::string_view text, size_t begin, size_t length = std::string_view::npos);

/// Bytes that are no UTF-8 become U+FFFD.
std::string ValidUtf8(std::string_view text);

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool withEmpty = true);
/// Without white space at both ends, or without the given ASCII characters.
std::string Trim(std::string_view text, std::string_view characters = {});
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
/// For outside text that goes into one with tags, such as a player's name: its own tags are written instead of obeyed.
std::string WithoutTags(std::string_view text);

/// The items of a list of texts with the separator between them.
template <class List>
std::string Join(const List& items, std::string_view separator) {
    std::string text;
    bool first = true;
    for (const auto& item : items) {
        if (!first) text += separator;
        first = false;
        text += item;
    }
    return text;
}

}  // namespace Engine
