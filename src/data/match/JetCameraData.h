#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

struct JetCameraConfig {
    /// Field of view in degrees while the gun fires.
    float zoomedInFov = 45;
    float zoomOutDelay = 0.3f;
    /// Fraction of the remaining difference by which the field of view changes in each update.
    float zoomLerpAnimationFactor = 0.08f;

    // Only kept because servers send them. Nothing uses them.
    float positionDistance = 0, lookAtDistance = 0, positionLerpXY = 0, lookAtLerp = 0;
    float shakePivotDistance = 0, shakeVelocity = 0, shakeIntensity = 0, shakeAngleVariance = 0;
    float shakePeakHighAcceleration = 0, shakePeakLowAcceleration = 0;
    float shakeAccelerationHighSlowdownFactor = 0, shakeAccelerationLowSlowdownFactor = 0;
    FloatRange enemyReticleSize;

    // Distances in metres up to which a target is marked in different ways.
    FloatRange outerFollowDistance, reticleInfoDistance;
    float innerReticleDistance = 0, outerReticleDistance = 0;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the camera behind the jet, and of the markers on targets.
class JetCameraData : public RemoteConfigurableData<JetCameraConfig> {};

}  // namespace Stratolance
