/*
 * Binds each camera and marker setting to the name under which servers send it, by passing the
 * pairs to Engine::Fields. The settings that nothing uses are listed too.
 */
#include "data/match/JetCameraData.h"

namespace Stratolance {

// The strings are the names in the data, so a member can be renamed freely but its string can't.
// The split into statements is only for line length, since a call's result takes the next pair.
void JetCameraConfig::Describe(Engine::Fields& fields) {
    fields("ZoomedInFov", zoomedInFov)("ZoomOutDelay", zoomOutDelay);
    fields("ZoomLerpAnimationFactor", zoomLerpAnimationFactor)("PositionDistance", positionDistance);
    fields("LookAtDistance", lookAtDistance)("PositionLerpXY", positionLerpXY)("LookAtLerp", lookAtLerp);
    fields("ShakePivotDistance", shakePivotDistance)("ShakeVelocity", shakeVelocity)("ShakeIntensity", shakeIntensity);
    fields("ShakeAngleVariance", shakeAngleVariance)("ShakePeakHighAcceleration", shakePeakHighAcceleration);
    fields("ShakePeakLowAcceleration", shakePeakLowAcceleration);
    fields("ShakeAccelerationHighSlowdownFactor", shakeAccelerationHighSlowdownFactor);
    fields("ShakeAccelerationLowSlowdownFactor", shakeAccelerationLowSlowdownFactor);
    fields("EnemyReticleSize", enemyReticleSize)("OuterFollowDistance", outerFollowDistance);
    fields("ReticleInfoDistance", reticleInfoDistance)("InnerReticleDistance", innerReticleDistance);
    fields("OuterReticleDistance", outerReticleDistance);
}

}  // namespace Stratolance
