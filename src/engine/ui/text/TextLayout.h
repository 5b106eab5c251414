#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/RectTransform.h"
#include "engine/ui/text/Font.h"

namespace Engine {

/// Can be combined: FontStyle::Bold | FontStyle::Strikethrough.
enum class FontStyle : uint8_t { Normal = 0, Bold = 1, Italic = 2, Underline = 4, Strikethrough = 64 };
constexpr FontStyle operator|(FontStyle a, FontStyle b) {
    return FontStyle(uint8_t(a) | uint8_t(b));
}
constexpr bool Has(FontStyle styles, FontStyle one) {
    return (uint8_t(styles) & uint8_t(one)) != 0;
}

class TextLines;

enum class TextOverflow : uint8_t {
    Ellipsis,  // ends with "…" where it would leave the rectangle
    Truncate,  // leaves out what doesn't fit
    Overflow   // runs on
};

/// How a text is to be written.
struct TextFormat {
    std::shared_ptr<Font> font;
    float size = 28;
    /// Down to which size it may shrink to fit; 0 means never.
    float smallestSize = 0;
    FontStyle style = FontStyle::Normal;
    /// Extra space between letters, in hundredths of the size, and between lines, in shares of a line.
    float letterSpacing = 0, lineSpacing = 0;
    Side align = Side::Left;
    TextOverflow overflow = TextOverflow::Overflow;
    bool wraps = true;
    bool upperCase = false;
    /// Whether tags are obeyed or written out.
    bool tags = true;
    /// Lines begin on the right. Letters that someone has already joined for that are taken as they come, each to the
    /// left of the one before; the directions of other texts are found out anyway.
    bool rightToLeft = false;
    /// Letters stand in the order in which they are to be seen.
    bool asWritten = false;

    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

/// How far the letters of a font reach from the line that they stand on, and how far below it the line under them runs.
struct FontMeasures {
    float ascent = 0, descent = 0, underline = 0;
};
/// For code that places words by itself; in the format's units.
FontMeasures MeasureFont(const TextFormat& format);

/// A text brought into lines: shaped letter by letter, wrapped and aligned. Shaping happens once; another width or size
/// only moves what is there.
///
/// Tags, each closed by its name with a slash:
///     <b> <i> <u> <s>              bold, italic, underlined, struck through
///     <color=#RRGGBB> <alpha=#AA>  also a colour of the style by name
///     <size=30> <size=80%>         <cspace=2px> between letters   <line-height=120%>   <voffset=0.3em>
///     <sprite name="icon-soft">    a picture in the line; tint=1 gives it the text's colour, color=#… its own
///     <br>                         a new line
/// What is no known tag is written as it stands.
class TextLayout {
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    /// Quick when nothing has changed since the last call.
    void Set(std::string_view text, const TextFormat& format);
    /// Breaks lines for an area of this size; an infinite one never breaks.
    void Fit(Vector2 area);

    /// Of all lines at the wished font size, and no wider than width.
    Vector2 Measure(float width) const;

    // After Fit
    Vector2 Size() const;
    int LineCount() const;
    /// The size in use, perhaps shrunk.
    float FontSize() const;
    /// Something was left out.
    bool Cut() const;
    /// Letters that can be seen, sprites included.
    int LetterCount() const;

    /// For input fields. Places are counts of bytes; points count from the upper left corner of the area, downwards.
    Rect CaretAt(size_t place) const;
    size_t PlaceAt(Vector2 point) const;

    /// What drawing needs.
    const TextLines& Lines() const { return *lines; }

private:
    std::unique_ptr<TextLines> lines;
};

}  // namespace Engine
