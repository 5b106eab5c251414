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

/// Family, size and style of the font that a box requests. Text is measured with the RFont that the platform provides
/// for it.
class RFontImpl {
public:
    RFontImpl(std::string family, float size, RFontStyle style) : family(std::move(family)), size(size), style(style) {}

    const std::string& FontFamily() const { return family; }
    /// Font size in points.
    double Size() const { return size; }
    RFontStyle Style() const { return style; }
    /// Font size in pixels, at 96 pixels per inch.
    double EmHeight() const { return Size() * 96 / 72; }

private:
    std::string family;
    float size;
    RFontStyle style;
};

/// A font of the platform, which measures text in pixels.
class RFont {
public:
    virtual ~RFont() = default;

    virtual double Height() const = 0;
    /// Distance from the top of a text to its baseline.
    virtual double Ascent() const = 0;
    /// Distance from the top of a text to its underline.
    virtual double UnderlineOffset() const = 0;
    virtual double GetWhitespaceWidth() const = 0;
    virtual double MeasureString(std::string_view text) const = 0;

    struct Fit {
        /// Length of the beginning of a text in bytes, and its width in pixels.
        size_t length = 0;
        double width = 0;
    };
    /// Measures the beginning of the text whose width is closest to maxWidth. It may be slightly wider.
    virtual Fit MeasureString(std::string_view text, double maxWidth) const = 0;
};

}  // namespace Html
