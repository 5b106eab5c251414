/*
 * Splits a text into lines and each line into tokens and plain chunks, runs only the chunks
 * through a processor and joins the pieces again. For Arabic, the processor drops vowel signs,
 * joins the letters and puts them into visual order with ICU. If the widget draws from right to
 * left, each chunk is then reversed into reading order. The switch is kept per world and isn't
 * read while a text is processed, so callers have to check Enabled() first.
 */
#include "libs/localization/ui/LocalizationSupport.h"

#include <algorithm>

#include <unicode/ubidi.h>
#include <unicode/unistr.h>
#include <unicode/ushape.h>

#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Dravo {
namespace {

struct Switch {
    bool enabled = true;
};
const Engine::WorldLocal<Switch> support;

/// True for marks above and below letters, which games usually leave out.
bool IsVowelSign(UChar32 letter) {
    return (letter >= 0x64B && letter <= 0x652) || letter == 0x670;
}

icu::UnicodeString JoinLetters(std::string_view text) {
    icu::UnicodeString plain = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), int32_t(text.size())));
    icu::UnicodeString letters;
    for (int32_t i = 0; i < plain.length(); ++i) {
        if (!IsVowelSign(plain[i])) letters += plain[i];
    }
    icu::UnicodeString joined;
    UErrorCode status = U_ZERO_ERROR;
    // Lam and alef merge into one character, so the result can be shorter than the input and the
    // returned length counts. The extra unit is room for the terminator.
    int32_t length = u_shapeArabic(letters.getBuffer(), letters.length(), joined.getBuffer(letters.length() + 1),
                                   letters.length() + 1, U_SHAPE_LETTERS_SHAPE, &status);
    // The string can't be used between getBuffer and releaseBuffer, so it has to be released after
    // a failure too.
    joined.releaseBuffer(U_SUCCESS(status) ? length : 0);
    return U_SUCCESS(status) ? joined : letters;
}

/// Puts letters into visual order from left to right. Numbers and foreign words stay readable.
icu::UnicodeString Arrange(const icu::UnicodeString& letters) {
    icu::UnicodeString seen;
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<UBiDi, decltype(&ubidi_close)> directions(ubidi_open(), ubidi_close);
    // The base direction is fixed, so a line that begins with a foreign word or a number is still
    // laid out from the right.
    ubidi_setPara(directions.get(), letters.getBuffer(), letters.length(), UBIDI_RTL, nullptr, &status);
    int32_t length = ubidi_writeReordered(directions.get(), seen.getBuffer(letters.length() + 1), letters.length() + 1,
                                          UBIDI_DO_MIRRORING, &status);
    seen.releaseBuffer(U_SUCCESS(status) ? length : 0);
    return U_SUCCESS(status) ? seen : letters;
}

std::string ProcessArabic(std::string_view text) {
    constexpr const char* Alone[] = {"-", "(", ")", "<", ">", "[", "]", "{", "}"};
    std::string spaced(text);
    // Spaces separate the signs from words and digits while the line is arranged. The text's own
    // spaces survive: "a - b" gets two spaces on each side here and is "a - b" again at the end.
    for (std::string sign : Alone) spaced = Engine::Replace(spaced, sign, " " + sign + " ");
    std::string seen;
    Arrange(JoinLetters(spaced)).toUTF8String(seen);
    std::for_each(std::rbegin(Alone), std::rend(Alone),
                  [&](std::string sign) { seen = Engine::Replace(seen, " " + sign + " ", sign); });
    return seen;
}

// Reverses characters, not bytes, which would break UTF-8.
std::string Reversed(const std::string& text) {
    std::string reversed;
    icu::UnicodeString::fromUTF8(text).reverse().toUTF8String(reversed);
    return reversed;
}

std::string ProcessLine(std::string_view line, const LocalizationSupport::ProcessorFunction& processor, bool forRTL) {
    static const Engine::Expression tokenForm(R"(\[.*?\]|\{.*?\}|</?[a-z][^>]*>)");
    std::vector<Engine::Match> tokens = tokenForm.FindAll(line);
    std::vector<std::string> chunks;
    size_t begin = 0;
    // Runs once more than there are tokens, for the chunk behind the last one. So chunks[0] exists
    // even for an empty line.
    for (size_t i = 0; i <= tokens.size(); ++i) {
        size_t end = i < tokens.size() ? tokens[i].Begin() : line.size();
        std::string chunk = processor(line.substr(begin, end - begin));
        chunks.push_back(forRTL ? Reversed(chunk) : chunk);
        if (i < tokens.size()) begin = tokens[i].End();
    }
    // In visual order the first chunk belongs at the right end: "A{0}B" becomes "B{0}A". Tokens
    // keep their order, so an opening tag stays before its closing tag.
    if (!forRTL) std::reverse(chunks.begin(), chunks.end());

    std::string processed = chunks[0];
    for (size_t i = 0; i < tokens.size(); ++i) processed += tokens[i].Text() + chunks[i + 1];
    return processed;
}

}  // namespace

bool LocalizationSupport::Enabled() {
    return support->enabled;
}
void LocalizationSupport::SetEnabled(bool value) {
    support->enabled = value;
}

bool LocalizationSupport::NeedsSupport(Language language) {
    return language == Language::Arabic;
}

std::string LocalizationSupport::ApplyLanguageSupport(std::string_view text, Language language, bool forRTL) {
    return NeedsSupport(language) ? ProcessWithSpecialCharacters(text, ProcessArabic, forRTL) : std::string(text);
}

std::string LocalizationSupport::ProcessWithSpecialCharacters(std::string_view text, const ProcessorFunction& processor,
                                                              bool forRTL) {
    std::string processed;
    // "a|b" is processed as "a" and "b", so nothing moves across a separator. The rest behind the
    // last one is handled after the loop.
    for (size_t end; (end = text.find_first_of("\n\r|")) != text.npos; text.remove_prefix(end + 1)) {
        processed += ProcessLine(text.substr(0, end), processor, forRTL) + text[end];
    }
    return processed + ProcessLine(text, processor, forRTL);
}

}  // namespace Dravo
