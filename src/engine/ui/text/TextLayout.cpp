/*
 * Forwards the layout calls to TextLines, which is held by a pointer so that the header only has
 * to declare it. Set hands the text to the shaper, Fit arranges the shaped letters, and the other
 * functions read that arrangement or convert between bytes and positions.
 */
#include "engine/ui/text/TextLayout.h"

#include <algorithm>

#include "engine/ui/text/TextLines.h"
#include "engine/world/World.h"

namespace Engine {
using Letter = ShapedText::Letter;

FontMeasures MeasureFont(const TextFormat& format) {
    const FontChoice font = FontStore::Of(World::Current()).Choose(format.font, format.style);
    const FontFace::Measures measures = font.face ? font.face->GetMeasures() : FontFace::Measures();
    // Flips the underline's sign, because the face and FontMeasures count it in opposite
    // directions.
    return {measures.ascent * format.size, measures.descent * format.size, -measures.underline * format.size};
}

TextLayout::TextLayout() : lines(std::make_unique<TextLines>()) {}
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

void TextLayout::Set(std::string_view text, const TextFormat& format) {
    // Only a real change invalidates the lines, so repeating the same text doesn't cause another
    // fit.
    if (lines->text.Set(text, format)) lines->Changed();
}

void TextLayout::Fit(Vector2 area) {
    lines->Fit(area);
}

Vector2 TextLayout::Measure(float width) const {
    return lines->Measure(width);
}

Vector2 TextLayout::Size() const {
    return lines->Size();
}

int TextLayout::LineCount() const {
    // After Fit, even an empty text has one line, for the caret. It isn't counted here.
    return lines->text.Letters().empty() ? 0 : int(lines->Lines().size());
}

float TextLayout::FontSize() const {
    return lines->text.Format().size * lines->Factor();
}

bool TextLayout::Cut() const {
    return lines->Cut();
}

int TextLayout::LetterCount() const {
    int count = 0;
    for (auto& line : lines->Lines()) {
        for (uint32_t i = line.from; i < line.to; ++i) count += lines->text.Letters()[i].kind != Letter::Space;
    }
    return count;
}

Rect TextLayout::CaretAt(size_t place) const {
    return lines->CaretAt(place);
}

size_t TextLayout::PlaceAt(Vector2 point) const {
    return lines->PlaceAt(point);
}

}  // namespace Engine
