#pragma once

#include <vector>

#include "engine/ui/text/FontStore.h"
#include "engine/ui/text/TextMarkup.h"

namespace Engine {

/// The letters of a text with their shapes and widths, before it is brought into lines.
class ShapedText {
public:
    /// What a caret can't part: a letter with its accents, or several that are written as one.
    struct Letter {
        enum Kind : uint8_t { Ink, Space, LineEnd, Sprite };
        uint32_t begin;  // in the markup's letters
        uint32_t firstGlyph;
        uint16_t glyphCount, font;
        uint32_t part;
        Kind kind;
        /// Odd: runs from right to left.
        uint8_t level;
        bool paragraphTurned;
        bool mayBreakBefore;
        float width;
    };
    /// Of the font of a part, whatever stands in for it.
    struct Measures {
        float ascent, descent;
    };

    /// Shapes only what is not known from the last time. True when anything changed.
    bool Set(std::string_view text, const TextFormat& format);
    void FindBreaks();

    const Markup& GetMarkup() const { return markup; }
    const TextFormat& Format() const { return format; }
    const std::vector<Letter>& Letters() const { return letters; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const FontChoice& FontOf(const Letter& letter) const { return fonts[letter.font]; }
    const Markup::Part& PartOf(const Letter& letter) const { return markup.parts[letter.part]; }
    const Measures& MeasuresOf(size_t part) const { return measures[part]; }
    /// That the letter's own font would like between two base lines.
    float HeightOf(const Letter& letter) const { return heights[letter.font] * PartOf(letter).look.size; }
    /// A part of a picture's width that keeps it from touching what is written right behind it.
    float GapAfter(const Letter& sprite) const;
    /// The end of a letter in the markup's letters.
    uint32_t EndOf(size_t letter) const {
        return letter + 1 < letters.size() ? letters[letter + 1].begin : uint32_t(markup.letters.size());
    }
    FontStore& Store() const { return *store; }

private:
    struct Run {
        uint32_t begin;
        uint32_t part;
        uint32_t script;
        FontChoice font;
        uint8_t level;
    };
    FontChoice FontFor(char32_t letter, const Run& run, const FontChoice& before) const;
    /// Letters that stand apart aren't joined.
    bool IsLoose(const Run& run) const { return markup.parts[run.part].look.spacing != 0; }
    void FindDirections();
    void Shape();
    void ShapeRun(const Run& run, uint32_t end);
    void ShapeWord(const Run& run, uint32_t begin, uint32_t end);
    void ShapePiece(const Run& run, uint32_t begin, uint32_t end);
    void AddLetters(const Run& run, uint32_t first);
    void AddLetter(const Run& run, uint32_t begin, uint32_t firstGlyph, uint32_t glyphCount);
    void Resize();

    FontStore* store = nullptr;
    int storeVersion = 0;
    std::string source;
    TextFormat format;
    Markup markup;
    std::vector<uint8_t> levels;  // of every unit; empty when all run from left to right
    std::vector<FontChoice> fonts;
    std::vector<float> heights;  // of the fonts, in shares of the size
    std::vector<Letter> letters;
    std::vector<Glyph> glyphs;
    std::vector<Measures> measures;
    std::u16string key;
    bool isNumber = false;
    bool breaksKnown = false;
};

/// In shares of the font size: pictures between letters are this high and stand this far above the base line.
constexpr float SpriteHeight = 1.1f, SpriteBottom = -0.19f;

}  // namespace Engine
