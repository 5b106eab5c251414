#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace Html {

/// The character that begins at a byte of a text, and the bytes it takes.
struct Character {
    char32_t code = 0;
    size_t length = 1;
};

/// Bytes that are no UTF-8 are characters of their own.
Character CharacterAt(std::string_view text, size_t at);
void AppendCharacter(std::string& text, char32_t code);

/// The white space that markup is written with.
constexpr std::string_view Blanks = " \t\r\n\f\v";
/// Without such characters at its ends.
std::string_view Trimmed(std::string_view text, std::string_view characters = Blanks);
bool IsWhiteSpace(char32_t c);
/// Also an empty text.
bool IsAllWhiteSpace(std::string_view text);
/// Lines may be broken after every one of these letters.
bool IsAsianCharecter(char32_t c);

}  // namespace Html
