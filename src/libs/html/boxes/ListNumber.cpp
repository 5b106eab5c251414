/*
 * Writes a number as a list marker in a named style. Two tables hold the signs: one kind of style
 * composes the number from a sign for each decimal digit, the other counts through an alphabet.
 * ConvertToAlphaNumber brings the style name into the form used in the tables and picks the
 * matching algorithm; lower-case Roman and Latin markers are made from the upper-case result.
 */
#include "libs/html/boxes/ListNumber.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/base/Text.h"

namespace Html {
namespace {

using Signs = std::vector<std::string>;

/// One row for each decimal place, with the signs for 1 to 9.
struct DigitStyle {
    std::string_view name;
    // Units come first. Rows that a style doesn't fill stay empty and limit its range: three rows
    // reach 999.
    std::array<Signs, 4> rows;
};
struct LetterStyle {
    std::string_view name;
    Signs letters;
};

const std::vector<DigitStyle>& DigitStyles() {
    static const std::vector<DigitStyle> styles = {
        {"upper-roman",
         {Signs{"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX"},
          Signs{"X", "XX", "XXX", "XL", "L", "LX", "LXX", "LXXX", "XC"},
          Signs{"C", "CC", "CCC", "CD", "D", "DC", "DCC", "DCCC", "CM"},
          Signs{"M", "MM", "MMM", "M(V)", "(V)", "(V)M", "(V)MM", "(V)MMM", "M(X)"}}},
        {"hebrew",
         {Signs{"א", "ב", "ג", "ד", "ה", "ו", "ז", "ח", "ט"}, Signs{"י", "כ", "ל", "מ", "נ", "ס", "ע", "פ", "צ"},
          Signs{"ק", "ר", "ש", "ת", "תק", "תר", "תש", "תת", "תתק"}}},
        {"georgian",
         {Signs{"ა", "ბ", "გ", "დ", "ე", "ვ", "ზ", "ჱ", "თ"}, Signs{"ი", "კ", "ლ", "მ", "ნ", "ჲ", "ო", "პ", "ჟ"},
          Signs{"რ", "ს", "ტ", "ჳ", "ფ", "ქ", "ღ", "ყ", "შ"}}},
        {"armenian",
         {Signs{"Ա", "Բ", "Գ", "Դ", "Ե", "Զ", "Է", "Ը", "Թ"}, Signs{"Ժ", "Ի", "Լ", "Խ", "Ծ", "Կ", "Հ", "Ձ", "Ղ"},
          Signs{"Ճ", "Մ", "Յ", "Ն", "Շ", "Ո", "Չ", "Պ", "Ջ"}}}};
    return styles;
}

const std::vector<LetterStyle>& LetterStyles() {
    // The entry for upper-latin must stay last, because ConvertToAlphaNumber falls back to the
    // last entry for unknown names.
    static const std::vector<LetterStyle> styles = {
        {"lower-greek", Engine::Split("α β γ δ ε ζ η θ ι κ λ μ ν ξ ο π ρ σ τ υ φ χ ψ ω", " ")},
        {"hiragana",
         Engine::Split("あ ぃ ぅ ぇ ぉ か き く け こ さ し す せ そ た ち つ て と な に ぬ ね の は ひ ふ "
                       "へ ほ ま み む め も ゃ ゅ ょ ら り る れ ろ ゎ ゐ ゑ を ん",
                       " ")},
        {"katakana",
         Engine::Split("ア イ ウ エ オ カ キ ク ケ コ サ シ ス セ ソ タ チ ツ テ ト ナ ニ ヌ ネ ノ ハ ヒ フ "
                       "ヘ ホ マ ミ ム メ モ ヤ ユ ヨ ラ リ ル レ ロ ワ ヰ ヱ ヲ ン",
                       " ")},
        {"upper-latin", Engine::Split("A B C D E F G H I J K L M N O P Q R S T U V W X Y Z", " ")}};
    return styles;
}

std::string InDigits(int number, const std::array<Signs, 4>& rows) {
    std::string text;
    int rest = number;
    for (const Signs& signs : rows) {
        if (signs.empty()) break;
        // Digits are taken from the right and their signs put in front; a 0 adds nothing. In
        // upper-roman, 1994 grows from IV to XCIV, CMXCIV and MCMXCIV.
        if (rest % 10 > 0) text = signs[size_t(rest % 10 - 1)] + text;
        rest /= 10;
    }
    // A rest means that the rows didn't suffice, so the number stays decimal, such as 1000 in
    // hebrew.
    return rest > 0 ? std::to_string(number) : text;
}

/// Counts like the columns of a spreadsheet: a, b, …, z, aa, ab.
std::string InLetters(int number, const Signs& letters) {
    std::string text;
    // No letter stands for zero, hence the 1 taken off in each step. With 26 letters, 28 gives
    // index 1 (B), then 27 / 26 = 1 gives index 0 (A), so the text is AB.
    for (int count = int(letters.size()); number > 0; number = (number - 1) / count) {
        text = letters[size_t((number - 1) % count)] + text;
    }
    return text;
}

}  // namespace

std::string ConvertToAlphaNumber(int number, std::string_view style) {
    if (number == 0) return {};
    if (number < 0) return std::to_string(number);
    std::string name = Engine::ToLower(style);
    // The tables have no entries with this ending, so "hiragana-iroha" is looked up as "hiragana".
    if (name.ends_with("-iroha")) name.resize(name.size() - 6);
    if (name == "lower-roman") return Engine::ToLower(ConvertToAlphaNumber(number, "upper-roman"));
    if (name == "lower-alpha" || name == "lower-latin")
        return Engine::ToLower(ConvertToAlphaNumber(number, "upper-latin"));
    for (const DigitStyle& digits : DigitStyles()) {
        if (digits.name == name) return InDigits(number, digits.rows);
    }
    for (const LetterStyle& letters : LetterStyles()) {
        if (letters.name == name) return InLetters(number, letters.letters);
    }
    return InLetters(number, LetterStyles().back().letters);
}

}  // namespace Html
