#pragma once

#include <string>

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

}  // namespace Html
