#pragma once

#include <string>
#include <string_view>

namespace Html {

enum class CssUnit { None, Ems, Pixels, Ex, Inches, Centimeters, Milimeters, Points, Picas };

/// A length in a style sheet, such as 12px, 1.5em or 50%. If the text is invalid, HasError is true and the number is 0.
class CssLength {
public:
    explicit CssLength(std::string_view text);

    /// The number in the text. Percentages are returned as fractions: 0.5 for 50%.
    double Number() const { return number; }
    CssUnit Unit() const { return unit; }
    bool IsPercentage() const { return isPercentage; }
    /// True if the length depends on the font size or the screen's resolution.
    bool IsRelative() const { return unit == CssUnit::Ems || unit == CssUnit::Ex || unit == CssUnit::Pixels; }
    bool HasError() const { return hasError; }
    const std::string& Length() const { return length; }

    /// Throw std::logic_error unless the unit is em. The result is rounded to one decimal.
    CssLength ConvertEmToPoints(double emSize) const { return ConvertEm(emSize, "pt"); }
    CssLength ConvertEmToPixels(double pixelFactor) const { return ConvertEm(pixelFactor, "px"); }

    std::string ToString() const;

private:
    CssLength ConvertEm(double factor, std::string_view unitName) const;

    std::string length;
    double number = 0;
    CssUnit unit = CssUnit::None;
    bool isPercentage = false, hasError = false;
};

}  // namespace Html
