#pragma once

#include <cmath>
#include <string>

#include "engine/base/Format.h"
#include "engine/base/Math.h"

namespace Stratolance {

/// Shows a quantity in another unit, and as the steps of a slider.
class UnitConverter {
public:
    /// formatStr has a place for the value ("{0:F0} m"). unitMultiplier: shown units in one unit; indexMultiplier:
    /// steps of the slider in one shown unit.
    UnitConverter(std::string formatStr, float unitMultiplier, float indexMultiplier)
        : formatStr(std::move(formatStr)), unitMultiplier(unitMultiplier), indexMultiplier(indexMultiplier) {}

    float ConvertUnit(float unit) const { return unitMultiplier * unit; }
    /// Halves go to the even step.
    int UnitToIndex(float unit) const { return Engine::Saturate<int>(std::nearbyint(indexMultiplier * unit)); }
    float IndexToUnit(int index) const { return float(index) / indexMultiplier; }
    std::string FormatUnit(float unit) const { return Engine::Format(formatStr, unit); }

private:
    std::string formatStr;
    float unitMultiplier, indexMultiplier;
};

}  // namespace Stratolance
