#pragma once

#include <string>
#include <string_view>

namespace Html {

enum class CssUnit { None, Ems, Pixels, Ex, Inches, Centimeters, Milimeters, Points, Picas };

/// A length as a style sheet writes it: 12px, 1.5em or 50%. One that can't be understood has an error and stands for
/// nothing.
class CssLength {
public:
    explicit CssLength(std::string_view text);

    /// A percentage is a fraction: 50% is 0.5.
    double Number() const { return number; }
    CssUnit Unit() const { return unit; }
    bool IsPercentage() const { return isPercentage; }
    /// Measured by the font or by the screen's pixels.
    bool IsRelative() const { return unit == CssUnit::Ems || unit == CssUnit::Ex || unit == CssUnit::Pixels; }
    bool HasError() const { return hasError; }
    const std::string& Length() const { return length; }

    /// Rounded to one decimal. Only lengths in ems can be converted.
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
