/*
 * Decides whether the condition of a media rule holds for a page of a given size. Holds splits the
 * query at commas, and one true alternative is enough. PartHolds combines the words of an
 * alternative from left to right, with Take as its tokenizer, and calls itself for nested
 * parentheses. FeatureHolds answers a single expression, and leaves comparisons with signs to
 * RangeHolds.
 */
#include "libs/html/parsing/MediaQuery.h"

#include <algorithm>
#include <optional>

#include "engine/base/Text.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/CssValueParser.h"

namespace Html {
namespace {

// Limits the recursion of PartHolds. An expression nested deeper counts as false.
constexpr int Deepest = 10;

/// Returns the next word or expression in parentheses, and removes it from the text.
std::string_view Take(std::string_view& text) {
    // After trimming, at least one character is taken from a text that isn't empty. An empty
    // result thus means the end, on which PartHolds relies.
    text = Trimmed(text);
    int depth = 0;
    size_t end = 0;
    for (; end < text.size(); ++end) {
        // Ends a word at a parenthesis that follows without a blank: "and(hover)" gives "and",
        // then "(hover)".
        if (text[end] == '(' && depth++ == 0 && end > 0) break;
        if (text[end] == ')' && --depth == 0) {
            ++end;
            break;
        }
        if (depth == 0 && Blanks.find(text[end]) != Blanks.npos) break;
    }
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(end);
    return taken;
}

// An em is 16 here, whatever font size the page sets.
double LengthOf(std::string_view text, RSize view) {
    constexpr double Em = 16;
    return CssValueParser::ParseLength(Trimmed(text), {0, Em, view});
}

// The view is the only size known, so the device has the same measures as the page. Null means
// that the name isn't a measure.
std::optional<double> Measure(std::string_view name, RSize view) {
    if (name == "width" || name == "device-width") return view.width;
    if (name == "height" || name == "device-height") return view.height;
    return std::nullopt;
}

/// Checks ranges such as "400px <= width" and "width < 60em".
bool RangeHolds(std::string_view text, RSize view, bool isSecond = false) {
    const size_t sign = text.find_first_of("<>=");
    const size_t end = std::min(text.find_first_not_of("<>=", sign), text.size());
    const bool hasEqual = text.substr(sign, end - sign).find('=') != text.npos;
    const std::string_view left = Trimmed(text.substr(0, sign)), rest = text.substr(end);
    const size_t next = rest.find_first_of("<>=");
    const std::string_view right = Trimmed(rest.substr(0, next));
    // Either side can be the measure, so "width > 400px" and "400px < width" work alike.
    const auto valueOf = [&](std::string_view side) {
        const auto measure = Measure(side, view);
        return measure ? *measure : LengthOf(side, view);
    };
    const double a = valueOf(left), b = valueOf(right);
    const bool holds = text[sign] == '<' ? a < b : text[sign] == '>' ? a > b : a == b;
    return (holds || (hasEqual && a == b)) && (next == rest.npos || (!isSecond && RangeHolds(rest, view, true)));
}

bool FeatureHolds(std::string_view text, RSize view) {
    constexpr std::pair<std::string_view, std::string_view> Known[] = {{"prefers-color-scheme", "light"},
                                                                       {"prefers-reduced-motion", "no-preference"},
                                                                       {"hover", "hover"},
                                                                       {"any-hover", "hover"},
                                                                       {"pointer", "fine"},
                                                                       {"any-pointer", "fine"}};
    // Must come before the search for a colon, because ranges have none.
    if (text.find_first_of("<>=") != text.npos) return RangeHolds(text, view);
    const size_t colon = std::min(text.find(':'), text.size());
    std::string_view name = Trimmed(text.substr(0, colon));
    const std::string_view value = Trimmed(text.substr(std::min(colon + 1, text.size())));
    // A square page is portrait.
    if (name == "orientation") return value == (view.width > view.height ? "landscape" : "portrait");
    for (const auto& [known, own] : Known) {
        // Without a value, as in "(hover)", the question is only whether the feature exists.
        if (name == known) return value.empty() || value == own;
    }
    const bool least = name.starts_with("min-"), most = name.starts_with("max-");
    // Both prefixes have four characters. "min-width: 400px" becomes "width" and holds from a
    // width of 400.
    if (least || most) name.remove_prefix(4);
    const auto measure = Measure(name, view);
    if (!measure) return false;
    if (value.empty()) return *measure > 0;
    const double length = LengthOf(value, view);
    return least ? *measure >= length : most ? *measure <= length : *measure == length;
}

/// Checks one of the alternatives that are separated by commas.
bool PartHolds(std::string_view text, RSize view, int depth) {
    // Starting with true makes the first operand decide alone, because operands are joined with
    // "and" unless "or" came before. That is why "and" itself can be skipped.
    bool holds = true, negates = false, either = false;
    while (true) {
        std::string_view word = Take(text);
        if (word.empty()) return holds;
        if (word == "only" || word == "and") continue;
        if (word == "not" || word == "or") {
            (word == "not" ? negates : either) = true;
            continue;
        }
        // Other words, such as "print", are false.
        bool own = word == "all" || word == "screen";
        if (word.starts_with('(') && word.ends_with(')') && depth < Deepest) {
            word = Trimmed(word.substr(1, word.size() - 2));
            // After the outer parentheses are removed, "(hover) and (width > 400px)" is a
            // condition of its own, while "min-width: 400px" is a feature.
            const bool isNested = word.starts_with('(') || word.starts_with("not");
            own = isNested ? PartHolds(word, view, depth + 1) : FeatureHolds(word, view);
        }
        // Inequality inverts the operand if "not" came before. Both flags are reset, so they
        // affect only the operand that follows them.
        own = own != std::exchange(negates, false);
        holds = std::exchange(either, false) ? holds || own : holds && own;
    }
}

}  // namespace

bool MediaQuery::Holds(std::string_view query, RSize view) {
    // Must stay alive during the loop, because `rest` and all words are views of it.
    const std::string lower = Engine::ToLower(query);
    std::string_view rest = Trimmed(lower);
    if (rest.empty()) return true;
    while (!rest.empty()) {
        const size_t comma = std::min(rest.find(','), rest.size());
        if (PartHolds(rest.substr(0, comma), view, 0)) return true;
        rest.remove_prefix(std::min(comma + 1, rest.size()));
    }
    return false;
}

}  // namespace Html
