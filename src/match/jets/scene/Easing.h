#pragma once

#include <cmath>

namespace Stratolance::Match {

/// Returns the share of a distance that is covered if each step covers this share of what remains. The number of steps
/// can be a fraction, so that a movement takes equally long at every frame rate.
inline float ShareAfter(float steps, float shareOfStep) {
    return 1 - std::pow(1 - shareOfStep, steps);
}

/// Returns the same for movements on the HUD, whose shares are those of a sixtieth of a second.
inline float HudShare(float seconds, float shareOfStep) {
    return ShareAfter(60 * seconds, shareOfStep);
}

}  // namespace Stratolance::Match
