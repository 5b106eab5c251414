#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace Html {

/// A character in a UTF-8 text, and its length in bytes.
struct Character {
    char32_t code = 0;
    size_t length = 1;
};

/// Returns the character that starts at this byte. Invalid bytes are returned one by one as U+FFFD.
Character CharacterAt(std::string_view text, size_t at);
void AppendCharacter(std::string& text, char32_t code);

/// White space characters in HTML and CSS.
constexpr std::string_view Blanks = " \t\r\n\f\v";
/// Returns the text without these characters at both ends.
std::string_view Trimmed(std::string_view text, std::string_view characters = Blanks);
bool IsWhiteSpace(char32_t c);
/// True if the text is empty or contains only white space.
bool IsAllWhiteSpace(std::string_view text);
/// True for Chinese and similar characters, after which a line can be broken.
bool IsAsianCharecter(char32_t c);
/// True for signs and small letters that never begin a line in Chinese, Japanese and Korean texts.
bool NeverBeginsLine(char32_t c);

}  // namespace Html
