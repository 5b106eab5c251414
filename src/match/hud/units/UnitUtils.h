#pragma once

#include <string>

#include "core/preferences/Settings.h"
#include "engine/base/Math.h"

namespace Stratolance::Match {

/// Formats distances and speeds in the player's unit, for labels that change constantly. Values are rounded to steps,
/// such as whole metres, so that the texts can be cached.
struct UnitUtils {
    // Parameters are in metres and metres per second. Negative values count as 0.

    static std::string FormatDistance(DistanceUnit unit, float meters);
    /// Like FormatDistance, but in feet for DistanceUnit::Aviation.
    static std::string FormatAltitude(DistanceUnit unit, float meters);
    static std::string FormatSpeed(DistanceUnit unit, float speed);
    /// Formats the speed that the HUD shows for a jet. Jets fly more slowly through the world than the HUD says, so the
    /// velocity is scaled up.
    static std::string FormatSpeed(DistanceUnit unit, Engine::Vector3 velocity);
};

}  // namespace Stratolance::Match
