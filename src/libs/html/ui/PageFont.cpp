#include "libs/html/ui/PageFont.h"

#include <limits>

#include "libs/html/parsing/Characters.h"

namespace Html {
namespace {

/// Limits for the caches, because a page can contain any number of different words.
constexpr size_t MostWidths = 20'000, MostLayouts = 2'000;

/// Longer words are cut off, because shaping them takes too long.
constexpr size_t LongestWord = 2'000;
std::string_view Shown(std::string_view word) {
    size_t length = std::min(word.size(), LongestWord);
    while (length < word.size() && (word[length] & 0xC0) == 0x80) --length;
    return word.substr(0, length);
}

bool EndsInBlank(std::string_view text) {
    size_t last = text.size() - 1;
    while (last > 0 && (text[last] & 0xC0) == 0x80) --last;
    return IsWhiteSpace(CharacterAt(text, last).code);
}

constexpr float Endless = std::numeric_limits<float>::infinity();

}  // namespace

PageFont::PageFont(Engine::TextFormat value) : format(std::move(value)) {
    format.tags = format.wraps = false;
    measures = Engine::MeasureFont(format);
    whitespaceWidth = MeasureString("a b") - MeasureString("ab");
}

double PageFont::MeasureString(std::string_view word) const {
    const std::string_view text = Shown(word);
    if (auto known = widths.find(text); known != widths.end()) return known->second;
    if (widths.size() >= MostWidths) widths.clear();
    const auto measure = [&](const std::string& letters) {
        Engine::TextLayout layout;
        layout.Set(letters, format);
        return layout.Measure(Endless).x;
    };
    // Spaces at the end of a line have no width, so the text is measured with a letter after it.
    const bool endsInBlank = !text.empty() && EndsInBlank(text);
    const float width = endsInBlank ? measure(std::string(text) + "a") - measure("a") : measure(std::string(text));
    return widths.emplace(text, width).first->second;
}

const Engine::TextLayout& PageFont::LayOut(std::string_view whole, float unit) const {
    const std::string_view word = Shown(whole);
    if (auto known = layouts.find(word); known != layouts.end()) return known->second;
    if (layouts.size() >= MostLayouts) layouts.clear();
    Engine::TextLayout& layout = layouts[std::string(word)];
    Engine::TextFormat scaled = format;
    scaled.size *= unit;
    layout.Set(word, scaled);
    layout.Fit(layout.Measure(Endless));
    return layout;
}

RFont::Fit PageFont::MeasureString(std::string_view text, double maxWidth) const {
    Engine::TextLayout layout;
    layout.Set(Shown(text), format);
    layout.Fit(layout.Measure(Endless));
    const size_t place = layout.PlaceAt({float(maxWidth), float(Height() / 2)});
    return {place, layout.CaretAt(place).x};
}

}  // namespace Html
