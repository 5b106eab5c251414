/*
 * Decodes and encodes UTF-8, and sorts characters into the classes that white space handling and
 * line breaking need. CharacterAt reports the length of what it decoded, so a caller such as
 * IsAllWhiteSpace steps through a text by adding it. AppendCharacter is the way back from a code
 * to bytes.
 */
#include "libs/html/parsing/Characters.h"

#include <algorithm>

#include "libs/html/parsing/SubString.h"

namespace Html {

Character CharacterAt(std::string_view text, size_t at) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[at + i]); };
    unsigned char first = byte(0);
    if (first < 0x80) return {first, 1};
    size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // Bytes from 0x80 to 0xBF can't start a character, and one cut off by the end of the text
    // mustn't be read further. The length 1 lets the caller go on with the next byte.
    if (first < 0xC0 || length > text.size() - at) return {0xFFFD, 1};
    // Keeps the payload bits of the first byte: 0x1F for two bytes, 0x0F for three, 0x07 for four.
    char32_t code = first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) return {0xFFFD, 1};
        code = code << 6 | (byte(i) & 0x3F);
    }
    return {code, length};
}

void AppendCharacter(std::string& text, char32_t code) {
    // Appends a continuation byte with six bits of the code. U+20AC becomes E2 82 AC: its top four
    // bits, then rest(6) and rest(0).
    auto rest = [&](int shift) { text += char(0x80 | (code >> shift & 0x3F)); };
    if (code < 0x80) {
        text += char(code);
    } else if (code < 0x800) {
        text += char(0xC0 | code >> 6);
    } else if (code < 0x10000) {
        text += char(0xE0 | code >> 12);
        rest(6);
    } else {
        text += char(0xF0 | code >> 18);
        rest(12);
        rest(6);
    }
    if (code >= 0x80) rest(0);
}

std::string_view Trimmed(std::string_view text, std::string_view characters) {
    // If the text has no other characters, npos is limited to the size here and wraps to 0 below,
    // so the result is empty.
    text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
    return text.substr(0, text.find_last_not_of(characters) + 1);
}

bool IsWhiteSpace(char32_t c) {
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r');
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}

bool IsAllWhiteSpace(std::string_view text) {
    for (size_t i = 0; i < text.size();) {
        Character character = CharacterAt(text, i);
        if (!IsWhiteSpace(character.code)) return false;
        i += character.length;
    }
    return true;
}

bool IsAsianCharecter(char32_t c) {
    // Includes Hangul syllables, but not kana, which lie below U+4E00.
    return c >= 0x4E00 && c <= 0xFA2D;
}

bool NeverBeginsLine(char32_t c) {
    constexpr std::u32string_view Signs =
        U"!%),.:;?]}·’”‥…、。々〉》」』】〕〗〜！％），．：；？］｝～・"
        U"ーゝゞヽヾぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ";
    return Signs.find(c) != Signs.npos;
}

bool SubString::IsEmptyOrWhitespace() const {
    return IsAllWhiteSpace(text);
}

}  // namespace Html
