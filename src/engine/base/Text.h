#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Functions for UTF-8 text. A culture has a name such as "tr" or "pt-BR". The default, an empty name, is the invariant
/// culture: its results don't depend on the player's language.
namespace Engine {

std::string ToUpper(std::string_view text, std::string_view culture = {});
std::string ToLower(std::string_view text, std::string_view culture = {});
/// Makes the first letter of every word upper case and all others lower case.
std::string ToTitle(std::string_view text, std::string_view culture = {});
/// Makes the first character upper case and leaves the rest unchanged.
std::string FirstToUpper(std::string_view text, std::string_view culture = {});

/// These functions compare character by character, independent of any language. Use them for keys and names in code and
/// files; for text that people read, use CompareText.
bool EqualIgnoringCase(std::string_view a, std::string_view b);
std::strong_ordering CompareIgnoringCase(std::string_view a, std::string_view b);
bool StartsWithIgnoringCase(std::string_view text, std::string_view start);
/// Returns the byte offset of the first occurrence of part at or after from; npos if there is none.
size_t FindIgnoringCase(std::string_view text, std::string_view part, size_t from = 0);

/// Compares in the culture's dictionary order. Use it to sort lists that people read.
std::weak_ordering CompareText(std::string_view a, std::string_view b, std::string_view culture = {},
                               bool ignoringCase = false);

/// Returns the length in UTF-16 units, in which the limits for names and messages are given.
size_t Utf16Length(std::string_view text);
/// Returns a part of the text, with offset and length in UTF-16 units. Shortened if the text ends earlier, or if a
/// character would be cut in half.
std::string Utf16Substring(std::string_view text, size_t begin, size_t length = std::string_view::npos);

/// Replaces invalid bytes with U+FFFD.
std::string ValidUtf8(std::string_view text);

/// Splits the text at each separator. Leaves out empty parts if withEmpty is false.
std::vector<std::string> Split(std::string_view text, std::string_view separator, bool withEmpty = true);
/// Removes white space, or the given ASCII characters, from both ends.
std::string Trim(std::string_view text, std::string_view characters = {});
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
/// Disables formatting tags: they are shown as plain text. Use it when text from outside sources, such as a player's
/// name, is inserted into text with tags.
std::string WithoutTags(std::string_view text);

/// Returns all items in one text, with the separator between them.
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
