#pragma once

#include <string>

#include "core/preferences/Settings.h"
#include "engine/base/Math.h"

namespace Stratolance::Match {

/// Formats distances and speeds in the player's unit, for labels that change constantly. Caches the texts of whole
/// steps.
struct UnitUtils {
    // Takes metres. Negative values count as 0.

    static std::string FormatDistance(DistanceUnit unit, float meters);
    /// Like FormatDistance, but in feet for DistanceUnit::Aviation.
    static std::string FormatAltitude(DistanceUnit unit, float meters);
    static std::string FormatSpeed(DistanceUnit unit, float speed);
    /// Formats a jet's displayed speed. Jets move slower through the world than they display, so the velocity is scaled
    /// up.
    static std::string FormatSpeed(DistanceUnit unit, Engine::Vector3 velocity);
};

}  // namespace Stratolance::Match
