/*
 * Changes case, compares, searches, cuts and cleans UTF-8 text, with ICU for what goes beyond
 * ASCII. Most functions walk through a string_view with TakeCharacter, which shortens the view by
 * one character, so the size of what remains tells the byte offset reached. Comparisons that
 * ignore case fold one character at a time and don't depend on a language, while CompareText asks
 * a collator that is cached for each thread. Offsets are in bytes, except in the two Utf16
 * functions, which count UTF-16 units and convert them to bytes first.
 */
#include "engine/base/Text.h"

#include <algorithm>
#include <map>
#include <memory>

#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "engine/base/IcuLocale.h"

namespace Engine {
namespace {

bool Ascii(std::string_view text) {
    // The cast matters because char is unsigned on some platforms, where a plain comparison with 0
    // would accept every byte.
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
}
char LowerAscii(char c) {
    return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}
char UpperAscii(char c) {
    return c >= 'a' && c <= 'z' ? char(c - 32) : c;
}
/// In Turkic languages, i and I are different letters, not a pair.
bool Turkic(std::string_view culture) {
    // Keeps ToUpper and ToLower off their ASCII shortcut, since "i" becomes "İ" in these
    // languages.
    return culture.starts_with("tr") || culture.starts_with("az");
}

/// Calls one of ICU's case conversions and returns its result as a string.
template <class Map>
std::string MapCase(Map map) {
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    UErrorCode status = U_ZERO_ERROR;
    map(sink, status);
    return result;
}
icu::StringPiece Piece(std::string_view text) {
    return {text.data(), int32_t(text.size())};
}

/// Removes the first character from the text and returns it. Returns U+FFFD for an invalid byte.
char32_t TakeCharacter(std::string_view& text) {
    if (static_cast<signed char>(text[0]) >= 0) {
        char32_t c = char32_t(text[0]);
        text.remove_prefix(1);
        return c;
    }
    // A UTF-8 character has at most four bytes, so ICU needs to see no more of a long text.
    int32_t at = 0, length = int32_t(std::min<size_t>(text.size(), 4));
    UChar32 c;
    U8_NEXT_OR_FFFD(text.data(), at, length, c);
    text.remove_prefix(size_t(at));
    return char32_t(c);
}
char32_t TakeFolded(std::string_view& text) {
    char32_t c = TakeCharacter(text);
    // Folds one character to one character, so "ß" doesn't equal "ss".
    return c < 128 ? char32_t(LowerAscii(char(c))) : char32_t(u_foldCase(UChar32(c), U_FOLD_CASE_DEFAULT));
}
/// Removes start from the beginning of the text, ignoring case. Returns false if the text begins differently.
bool TakeStart(std::string_view& text, std::string_view start) {
    while (!start.empty()) {
        if (text.empty() || TakeFolded(text) != TakeFolded(start)) return false;
    }
    return true;
}

// Creating a collator is slow, so each thread keeps its own, which also avoids a lock. The map
// owns them, and the pointer stays valid while the thread runs. Returns null if ICU can't create
// one; the next call then tries again.
const icu::Collator* CollatorOf(std::string_view culture, bool ignoringCase) {
    thread_local std::map<std::pair<std::string, bool>, std::unique_ptr<icu::Collator>> collators;
    auto& collator = collators[{std::string(culture), ignoringCase}];
    if (!collator) {
        UErrorCode status = U_ZERO_ERROR;
        collator.reset(icu::Collator::createInstance(LocaleOf(culture), status));
        // At secondary strength, accents still count but case doesn't.
        if (collator && ignoringCase) collator->setStrength(icu::Collator::SECONDARY);
    }
    return collator.get();
}

/// Returns the byte offset of a UTF-16 unit. For the second half of a surrogate pair, returns where the next character
/// begins.
size_t ByteOfUtf16(std::string_view text, size_t unit) {
    std::string_view rest = text;
    while (unit > 0 && !rest.empty()) unit -= std::min<size_t>(unit, TakeCharacter(rest) > 0xFFFF ? 2 : 1);
    return text.size() - rest.size();
}

}  // namespace

std::string ToUpper(std::string_view text, std::string_view culture) {
    if (Ascii(text) && !Turkic(culture)) {
        std::string result(text);
        std::transform(result.begin(), result.end(), result.begin(), UpperAscii);
        return result;
    }
    return MapCase([&](icu::ByteSink& sink, UErrorCode& status) {
        icu::CaseMap::utf8ToUpper(std::string(culture).c_str(), 0, Piece(text), sink, nullptr, status);
    });
}

std::string ToLower(std::string_view text, std::string_view culture) {
    if (Ascii(text) && !Turkic(culture)) {
        std::string result(text);
        std::transform(result.begin(), result.end(), result.begin(), LowerAscii);
        return result;
    }
    return MapCase([&](icu::ByteSink& sink, UErrorCode& status) {
        icu::CaseMap::utf8ToLower(std::string(culture).c_str(), 0, Piece(text), sink, nullptr, status);
    });
}

std::string ToTitle(std::string_view text, std::string_view culture) {
    return MapCase([&](icu::ByteSink& sink, UErrorCode& status) {
        // Without a break iterator, ICU finds the words by the rules of the culture.
        icu::CaseMap::utf8ToTitle(std::string(culture).c_str(), 0, nullptr, Piece(text), sink, nullptr, status);
    });
}

std::string FirstToUpper(std::string_view text, std::string_view culture) {
    if (text.empty()) return {};
    std::string_view rest = text;
    TakeCharacter(rest);
    // Upper case can be longer than the original: "ß" becomes "SS". That is why the result is
    // joined from two pieces, not changed in place.
    return ToUpper(text.substr(0, text.size() - rest.size()), culture) + std::string(rest);
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    // TakeStart alone would accept a longer a, such as "Names" for "name".
    return TakeStart(a, b) && a.empty();
}

std::strong_ordering CompareIgnoringCase(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        if (auto order = TakeFolded(a) <=> TakeFolded(b); order != 0) return order;
    }
    // At least one side is used up here, so the text that is a beginning of the other comes first.
    return a.size() <=> b.size();
}

bool StartsWithIgnoringCase(std::string_view text, std::string_view start) {
    return TakeStart(text, start);
}

size_t FindIgnoringCase(std::string_view text, std::string_view part, size_t from) {
    // substr would throw for an offset behind the end.
    if (from > text.size()) return text.npos;
    std::string_view rest = text.substr(from);
    for (;;) {
        // Tested before the check for the end, so that an empty part is found even there.
        if (StartsWithIgnoringCase(rest, part)) return text.size() - rest.size();
        if (rest.empty()) return text.npos;
        TakeCharacter(rest);
    }
}

std::weak_ordering CompareText(std::string_view a, std::string_view b, std::string_view culture, bool ignoringCase) {
    const icu::Collator* collator = CollatorOf(culture, ignoringCase);
    // Falls back to the order of the bytes, so sorting still works without a collator.
    if (!collator) return a <=> b;
    UErrorCode status = U_ZERO_ERROR;
    return int(collator->compareUTF8(Piece(a), Piece(b), status)) <=> 0;
}

size_t Utf16Length(std::string_view text) {
    size_t length = 0;
    while (!text.empty()) length += TakeCharacter(text) > 0xFFFF ? 2 : 1;
    return length;
}

std::string Utf16Substring(std::string_view text, size_t begin, size_t length) {
    text.remove_prefix(ByteOfUtf16(text, begin));
    size_t end = ByteOfUtf16(text, length);
    // Leaves out the last character if only the first half of its surrogate pair fits.
    if (length != text.npos && Utf16Length(text.substr(0, end)) > length) {
        do --end;
        while ((text[end] & 0xC0) == 0x80);
    }
    return std::string(text.substr(0, end));
}

std::string ValidUtf8(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        std::string_view before = text;
        char32_t c = TakeCharacter(text);
        size_t length = before.size() - text.size();
        // A U+FFFD that was already in the text is valid and gets copied like other characters.
        bool replaced = c == 0xFFFD && !before.starts_with("\uFFFD");
        result += replaced ? std::string_view("\uFFFD") : before.substr(0, length);
    }
    return result;
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool withEmpty) {
    std::vector<std::string> parts;
    // "a,,b" gives "a", "" and "b". An empty text gives one empty part, or none without withEmpty,
    // and an empty separator gives the whole text as one part.
    for (size_t begin = 0; begin != text.npos;) {
        size_t end = separator.empty() ? text.npos : text.find(separator, begin);
        std::string_view part = text.substr(begin, end == text.npos ? end : end - begin);
        if (withEmpty || !part.empty()) parts.emplace_back(part);
        begin = end == text.npos ? end : end + separator.size();
    }
    return parts;
}

std::string Trim(std::string_view text, std::string_view characters) {
    auto goes = [&](char32_t c) {
        // The check for ASCII comes first because char(c) drops the upper bits: U+0120 would turn
        // into a space.
        return characters.empty() ? u_isUWhiteSpace(UChar32(c)) : c < 128 && characters.find(char(c)) != text.npos;
    };
    while (!text.empty()) {
        std::string_view rest = text;
        if (!goes(TakeCharacter(rest))) break;
        text = rest;
    }
    while (!text.empty()) {
        // Goes back to the first byte of the last character, since TakeCharacter reads forwards.
        size_t last = text.size() - 1;
        while (last > 0 && (text[last] & 0xC0) == 0x80) --last;
        std::string_view end = text.substr(last);
        if (!goes(TakeCharacter(end))) break;
        text = text.substr(0, last);
    }
    return std::string(text);
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    std::string result(text);
    if (what.empty()) return result;
    // Continues behind the inserted text. WithoutTags relies on this: its replacement contains "<"
    // itself and would otherwise be found again without end.
    for (size_t at = 0; (at = result.find(what, at)) != std::string::npos; at += with.size()) {
        result.replace(at, what.size(), with);
    }
    return result;
}

std::string WithoutTags(std::string_view text) {
    return Replace(text, "<", "<\u2060");  // an invisible character keeps "<" from starting a tag
}

}  // namespace Engine
