#pragma once

#include <string>
#include <string_view>

namespace Html {

enum class RFontStyle { Regular = 0, Bold = 1, Italic = 2, Underline = 4, Strikeout = 8 };
constexpr RFontStyle operator|(RFontStyle a, RFontStyle b) {
    return RFontStyle(int(a) | int(b));
}
constexpr bool operator&(RFontStyle a, RFontStyle b) {
    return (int(a) & int(b)) != 0;
}

/// The font that a box asks for. It says which letters are meant; measuring them is left to what draws the page.
class RFontImpl {
public:
    RFontImpl(std::string family, float size, RFontStyle style) : family(std::move(family)), size(size), style(style) {}

    const std::string& FontFamily() const { return family; }
    /// In points.
    double Size() const { return size; }
    RFontStyle Style() const { return style; }
    /// In pixels, of which an inch has 96.
    double EmHeight() const { return Size() * 96 / 72; }

private:
    std::string family;
    float size;
    RFontStyle style;
};

/// A font that the platform has: it measures what it writes, in pixels.
class RFont {
public:
    virtual ~RFont() = default;

    virtual double Height() const = 0;
    /// From a text's top to the line on which its letters stand.
    virtual double Ascent() const = 0;
    /// Of the line under a text, from the text's top.
    virtual double UnderlineOffset() const = 0;
    virtual double GetWhitespaceWidth() const = 0;
    virtual double MeasureString(std::string_view text) const = 0;

    struct Fit {
        /// Bytes of the text, and how wide they are.
        size_t length = 0;
        double width = 0;
    };
    /// How much of a text comes nearest to a width.
    virtual Fit MeasureString(std::string_view text, double maxWidth) const = 0;
};

}  // namespace Html
