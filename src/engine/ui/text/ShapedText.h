#pragma once

#include <vector>

#include "engine/ui/text/FontStore.h"
#include "engine/ui/text/TextMarkup.h"

namespace Engine {

/// A text after shaping: its letters with their glyphs and widths, not yet broken into lines.
class ShapedText {
public:
    /// The smallest piece of text that a caret can't split: a letter with its accents, or several letters that are
    /// drawn as one.
    struct Letter {
        enum Kind : uint8_t { Ink, Space, LineEnd, Sprite };
        uint32_t begin;  // index in Markup::letters
        uint32_t firstGlyph;
        uint16_t glyphCount, font;
        /// Index in Markup::parts.
        uint32_t part;
        Kind kind;
        /// Direction: odd levels run from right to left.
        uint8_t level;
        /// True if the whole paragraph runs from right to left.
        bool paragraphTurned;
        bool mayBreakBefore;
        float width;
    };
    /// Height of a part's font above and below the baseline, even if some of its letters use another font.
    struct Measures {
        float ascent, descent;
    };

    /// Sets the text and shapes it if necessary. Returns true if anything changed.
    bool Set(std::string_view text, const TextFormat& format);
    /// Finds out before which letters a line may break. Only needed for texts that wrap.
    void FindBreaks();

    const Markup& GetMarkup() const { return markup; }
    const TextFormat& Format() const { return format; }
    const std::vector<Letter>& Letters() const { return letters; }
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const FontChoice& FontOf(const Letter& letter) const { return fonts[letter.font]; }
    const Markup::Part& PartOf(const Letter& letter) const { return markup.parts[letter.part]; }
    const Measures& MeasuresOf(size_t part) const { return measures[part]; }
    /// Returns the line height of the letter's font, at the letter's size.
    float HeightOf(const Letter& letter) const { return heights[letter.font] * PartOf(letter).look.size; }
    /// Returns the space that is added behind a picture if a letter follows directly.
    float GapAfter(const Letter& sprite) const;
    /// Returns the end of a letter, as an index in Markup::letters.
    uint32_t EndOf(size_t letter) const {
        return letter + 1 < letters.size() ? letters[letter + 1].begin : uint32_t(markup.letters.size());
    }
    FontStore& Store() const { return *store; }

private:
    /// A piece of text with the same font, script, direction and look.
    struct Run {
        uint32_t begin;
        uint32_t part;
        uint32_t script;
        FontChoice font;
        uint8_t level;
    };
    FontChoice FontFor(char32_t letter, char32_t next, const Run& run, const FontChoice& before) const;
    /// Returns true if the text has additional letter spacing. Its letters must not be joined.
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
    std::vector<uint8_t> levels;  // direction of each UTF-16 unit; empty if all run from left to right
    std::vector<FontChoice> fonts;
    std::vector<float> heights;  // line heights of the fonts, relative to the font size
    std::vector<Letter> letters;
    std::vector<Glyph> glyphs;
    std::vector<Measures> measures;
    std::u16string key;
    bool isNumber = false;
    bool breaksKnown = false;
};

/// Height of pictures between letters, and the distance of their lower edge from the baseline. Both are relative to the
/// font size.
constexpr float SpriteHeight = 1.1f, SpriteBottom = -0.19f;

}  // namespace Engine
