#pragma once

#include <cmath>
#include <string>

#include "engine/base/Format.h"
#include "engine/base/Math.h"

namespace Stratolance {

/// Converts a value to the unit that the player sees and to the positions of a slider.
class UnitConverter {
public:
    /// formatStr contains a placeholder for the value, such as "{0:F0} m". unitMultiplier is the number of displayed
    /// units per internal unit, indexMultiplier the number of slider steps per displayed unit.
    UnitConverter(std::string formatStr, float unitMultiplier, float indexMultiplier)
        : formatStr(std::move(formatStr)), unitMultiplier(unitMultiplier), indexMultiplier(indexMultiplier) {}

    float ConvertUnit(float unit) const { return unitMultiplier * unit; }
    /// Rounds halves to the nearest even step.
    int UnitToIndex(float unit) const { return Engine::Saturate<int>(std::nearbyint(indexMultiplier * unit)); }
    float IndexToUnit(int index) const { return float(index) / indexMultiplier; }
    std::string FormatUnit(float unit) const { return Engine::Format(formatStr, unit); }

private:
    std::string formatStr;
    float unitMultiplier, indexMultiplier;
};

}  // namespace Stratolance
