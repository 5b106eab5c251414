/*
 * Puts words that read from right to left in their proper places, after all words of a line have
 * been placed from left to right. Each word gets a reading from its letters, or from its box's
 * direction if the line runs from left to right. Runs of words against the line's direction are
 * found first and mirrored in place. A line from right to left is then mirrored as a whole, which
 * gives those runs their own order back. Only positions change; the word list keeps its order.
 */
#include "libs/html/layout/WordOrder.h"

#include "libs/html/boxes/CssBox.h"
#include "libs/html/parsing/Characters.h"

namespace Html {
namespace {

enum class Reading { Either, Number, LeftToRight, RightToLeft };

// The order of the tests matters: the ranges for right to left and for emoji overlap the wide
// letter ranges below and would otherwise count as left to right.
Reading ReadingOf(char32_t c) {
    if ((c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF)) {
        return Reading::RightToLeft;
    }
    const bool emoji = (c >= 0xFE00 && c < 0xFE10) || (c >= 0x1F000 && c < 0x20000) || c >= 0xE0000;
    if (emoji) return Reading::Either;
    const bool letter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= 0xC0 && c < 0x2000) || c >= 0x2E80;
    return letter ? Reading::LeftToRight : Reading::Either;
}

/// Determines the direction from the word's first letter. Returns Either for signs, which follow the words around them.
/// In a line that runs from left to right, a box can have its own direction.
Reading ReadingOf(const CssRect& word, bool turned) {
    if (!turned && word.OwnerBox().Direction() == "rtl") return Reading::RightToLeft;
    const std::string& text = word.Text();
    for (size_t i = 0; i < text.size();) {
        Character character = CharacterAt(text, i);
        if (Reading reading = ReadingOf(character.code); reading != Reading::Either) return reading;
        i += character.length;
    }
    return text.find_first_of("0123456789") == text.npos ? Reading::Either : Reading::Number;
}

// Mirrors the words within the span that they cover: between 0 and 100, a word at 10 with a width
// of 20 moves to 70. Positions must still ascend, as the first and last word give the span.
void Turn(const CssLineBox::WordList& words, size_t begin, size_t end) {
    if (end - begin < 2) return;
    const double left = words[begin]->Left(), right = words[end - 1]->Right();
    for (size_t i = begin; i < end; ++i) words[i]->SetLeft(right - (words[i]->Left() - left) - words[i]->Width());
}

}  // namespace

size_t SignsBehind(const CssRect& word) {
    constexpr std::string_view Signs = ".,;:!?";
    const std::string& text = word.Text();
    // For a word made only of signs, npos + 1 wraps around to 0, and the whole length is returned.
    const size_t end = text.find_last_not_of(Signs) + 1;
    if (end == 0 || end == text.size()) return text.size();
    const bool fromRight = ReadingOf(word, true) == Reading::RightToLeft;
    // Signs are split off only if the letters run against the box's direction: "abc." gives 3 in
    // an rtl box, but 4 otherwise.
    return fromRight == (word.OwnerBox().Direction() == "rtl") ? text.size() : end;
}

bool IsReadFromRight(const CssRect& word) {
    return ReadingOf(word, true) == Reading::RightToLeft;
}

void ApplyWordOrder(CssLineBox& line) {
    const CssLineBox::WordList& words = line.Words();
    if (words.empty()) return;
    const bool turned = line.OwnerBox().Direction() == "rtl";
    // Finds groups of words that run against the line's direction and keep their own order. They must be found before
    // any word is moved.
    std::vector<std::pair<size_t, size_t>> runs;
    const Reading against = turned ? Reading::LeftToRight : Reading::RightToLeft;
    for (size_t i = 0; i < words.size(); ++i) {
        if (ReadingOf(*words[i], turned) != against) continue;
        size_t end = i + 1;
        for (size_t next = end; next < words.size(); ++next) {
            const Reading reading = ReadingOf(*words[next], turned);
            const bool belongs = reading == against || reading == Reading::Number;  // such as "Windows 11"
            // Words without a direction join the run only when a later word belongs to it, so
            // signs at its end stay outside.
            if (belongs) end = next + 1;
            if (!belongs && reading != Reading::Either) break;
        }
        runs.emplace_back(i, end);
        i = end - 1;
    }
    // Read before the runs are turned, because turning a run at either end of the line moves its
    // outermost word inwards.
    double left = words.front()->Left(), right = words.back()->Right();
    for (auto [begin, end] : runs) Turn(words, begin, end);
    if (!turned) return;
    // Rectangles can reach beyond the words. Both must be mirrored within the same span to stay
    // aligned.
    for (const auto& [button, rectangle] : line.Rectangles()) {
        left = std::min(left, rectangle.Left());
        right = std::max(right, rectangle.Right());
    }
    for (CssRect* word : words) word->SetLeft(right - (word->Left() - left) - word->Width());
    for (auto& [button, rectangle] : line.Rectangles()) rectangle.x = right - (rectangle.x - left) - rectangle.width;
}

}  // namespace Html
