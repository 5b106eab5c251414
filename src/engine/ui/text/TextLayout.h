#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/RectTransform.h"
#include "engine/ui/text/Font.h"

namespace Engine {

/// Flags that can be combined: FontStyle::Bold | FontStyle::Strikethrough.
enum class FontStyle : uint8_t { Normal = 0, Bold = 1, Italic = 2, Underline = 4, Strikethrough = 64 };
constexpr FontStyle operator|(FontStyle a, FontStyle b) {
    return FontStyle(uint8_t(a) | uint8_t(b));
}
constexpr bool Has(FontStyle styles, FontStyle one) {
    return (uint8_t(styles) & uint8_t(one)) != 0;
}

class TextLines;

enum class TextOverflow : uint8_t {
    Ellipsis,  // cuts the text and ends it with "…"
    Truncate,  // cuts the text
    Overflow   // continues outside the rectangle
};

/// The font, size and arrangement of a text.
struct TextFormat {
    std::shared_ptr<Font> font;
    float size = 28;
    /// Font size to which the text may shrink to fit; 0 disables shrinking.
    float smallestSize = 0;
    FontStyle style = FontStyle::Normal;
    /// Additional space between letters, in hundredths of the font size.
    float letterSpacing = 0;
    Side align = Side::Left;
    TextOverflow overflow = TextOverflow::Overflow;
    bool wraps = true;
    bool upperCase = false;
    /// If false, tags are shown as normal text.
    bool tags = true;
    /// Starts lines on the right and mirrors the alignment. Right-to-left texts are recognised without this, unless
    /// other code has already replaced their letters with the joined forms.
    bool rightToLeft = false;
    /// True if the letters are already in display order and must not be rearranged.
    bool asWritten = false;

    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

/// Distances from the baseline to the top of a font's letters, to their bottom, and to the underline.
struct FontMeasures {
    float ascent = 0, descent = 0, underline = 0;
};
/// Measures a font for code that positions words itself. The result has the same units as the format's size.
FontMeasures MeasureFont(const TextFormat& format);

/// Breaks a text into lines and aligns them. The letters are shaped only once; a change of the width or size only
/// rearranges them.
///
/// Tags format parts of the text, until they are closed: </b> ends <b>.
///     <b> <i> <u> <s>              bold, italic, underlined, struck through
///     <color=#RRGGBB> <alpha=#AA>  also a colour of the style by name
///     <size=30> <size=80%>         <cspace=2px> between letters   <line-height=120%>   <voffset=0.3em>
///     <sprite name="icon-soft">    a picture in the line; tint=1 gives it the text's colour, color=#… its own
///     <br>                         a new line
/// Unknown tags are shown as normal text.
class TextLayout {
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    /// Sets the text. Fast if nothing has changed since the last call.
    void Set(std::string_view text, const TextFormat& format);
    /// Breaks lines and shrinks the text to fit into an area of this size. With an infinite width, lines don't break.
    void Fit(Vector2 area);

    /// Returns the size of the whole text at its full font size, with lines broken at `width`.
    Vector2 Measure(float width) const;

    // Call Fit before these functions.
    Vector2 Size() const;
    int LineCount() const;
    /// Returns the font size after shrinking.
    float FontSize() const;
    /// Returns true if some of the text was left out.
    bool Cut() const;
    /// Returns the number of visible letters, including sprites.
    int LetterCount() const;

    /// Convert between an offset in the text, in bytes, and a position in the area, for input fields. Positions are
    /// relative to the area's upper left corner, with y downwards.
    Rect CaretAt(size_t place) const;
    size_t PlaceAt(Vector2 point) const;

    /// The lines and letter positions, for TextPainter.
    const TextLines& Lines() const { return *lines; }

private:
    std::unique_ptr<TextLines> lines;
};

}  // namespace Engine
