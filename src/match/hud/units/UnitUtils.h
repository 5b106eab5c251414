#pragma once

#include <string>

#include "core/preferences/Settings.h"
#include "engine/base/Math.h"

namespace Stratolance::Match {

/// Distances and speeds in the units that the player has chosen, for labels that change all the time. Texts of whole
/// numbers are kept, a few more every time they are asked for.
struct UnitUtils {
    // From metres and metres per second; negative ones count as 0

    static std::string FormatDistance(DistanceUnit unit, float meters);
    /// Aviators measure heights in feet.
    static std::string FormatAltitude(DistanceUnit unit, float meters);
    static std::string FormatSpeed(DistanceUnit unit, float speed);
    /// The speed that a jet's velocity stands for: jets fly slower than they say.
    static std::string FormatSpeed(DistanceUnit unit, Engine::Vector3 velocity);
};

}  // namespace Stratolance::Match
