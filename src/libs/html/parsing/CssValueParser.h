#pragma once

#include <string_view>

#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

class CssBoxProperties;
class RAdapter;

/// What a length is measured by.
struct LengthScale {
    double hundredPercent = 0;
    /// The height of the font in pixels.
    double em = 0;
    /// What vw and vh are hundredths of.
    RSize screen;
    /// For numbers without a unit; without it they count as 0.
    std::string_view defaultUnit = {};
    /// The result is in points, of which a pixel is three quarters.
    bool points = false;
};

/// Reads lengths and colours as style sheets write them.
class CssValueParser {
public:
    /// The adapter knows colours by name; without one, only numeric colours are colours.
    CssValueParser(RAdapter* adapter, RSize screen) : adapter(adapter), screen(screen) {}

    RAdapter* Adapter() const { return adapter; }
    RSize Screen() const { return screen; }

    /// In pixels; 0 for what is no length.
    static double ParseLength(std::string_view length, const LengthScale& scale);
    /// By the font and the screen of a box.
    static double ParseLength(std::string_view length, double hundredPercent, CssBoxProperties& box,
                              std::string_view defaultUnit = {}, bool points = false);
    /// The unit at the end of a length; empty when it has none.
    static std::string_view GetUnit(std::string_view length);
    static bool IsValidLength(std::string_view value);
    static double GetActualBorderWidth(std::string_view width, CssBoxProperties& box);

    /// False when the text is no colour, which then is black or empty.
    bool TryGetColor(std::string_view text, RColor& color) const;
    bool IsColorValid(std::string_view text) const;
    RColor GetActualColor(std::string_view text) const;

private:
    RAdapter* adapter;
    RSize screen;
};

}  // namespace Html
