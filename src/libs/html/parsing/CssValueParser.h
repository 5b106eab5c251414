#pragma once

#include <string_view>

#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

class CssBoxProperties;
class RAdapter;

/// Values that are needed to convert a length to pixels.
struct LengthScale {
    double hundredPercent = 0;
    /// Font size in pixels.
    double em = 0;
    /// Size of the screen, on which the units vw and vh depend.
    RSize screen;
    /// Unit for numbers without a unit. If empty, such numbers are converted to 0.
    std::string_view defaultUnit = {};
    /// True if the result should be in points instead of pixels.
    bool points = false;
};

/// Parses lengths and colours in style sheets.
class CssValueParser {
public:
    /// The adapter recognizes colour names. If it is null, only numeric colours are supported.
    CssValueParser(RAdapter* adapter, RSize screen) : adapter(adapter), screen(screen) {}

    RAdapter* Adapter() const { return adapter; }
    RSize Screen() const { return screen; }

    /// Returns a length in pixels, or 0 if the text isn't a length.
    static double ParseLength(std::string_view length, const LengthScale& scale);
    /// Uses the font and screen of the box.
    static double ParseLength(std::string_view length, double hundredPercent, CssBoxProperties& box,
                              std::string_view defaultUnit = {}, bool points = false);
    /// Returns the unit at the end of a length. Empty if it has none.
    static std::string_view GetUnit(std::string_view length);
    static bool IsValidLength(std::string_view value);
    static double GetActualBorderWidth(std::string_view width, CssBoxProperties& box);

    /// Returns false if the text isn't a colour. `color` is then black or empty.
    bool TryGetColor(std::string_view text, RColor& color) const;
    bool IsColorValid(std::string_view text) const;
    RColor GetActualColor(std::string_view text) const;

private:
    RAdapter* adapter;
    RSize screen;
};

}  // namespace Html
