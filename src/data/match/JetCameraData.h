#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

struct JetCameraConfig {
    /// While the gun fires, in degrees.
    float zoomedInFov = 45;
    float zoomOutDelay = 0.3f;
    /// Share of the way that the field of view goes with each update.
    float zoomLerpAnimationFactor = 0.08f;

    // Part of the section; nothing reads them
    float positionDistance = 0, lookAtDistance = 0, positionLerpXY = 0, lookAtLerp = 0;
    float shakePivotDistance = 0, shakeVelocity = 0, shakeIntensity = 0, shakeAngleVariance = 0;
    float shakePeakHighAcceleration = 0, shakePeakLowAcceleration = 0;
    float shakeAccelerationHighSlowdownFactor = 0, shakeAccelerationLowSlowdownFactor = 0;
    FloatRange enemyReticleSize;

    // How far away a target is marked in which way, in metres
    FloatRange outerFollowDistance, reticleInfoDistance;
    float innerReticleDistance = 0, outerReticleDistance = 0;

    void Describe(Engine::Fields& fields);
};

/// The chase camera, and what depends on how it sees targets.
class JetCameraData : public RemoteConfigurableData<JetCameraConfig> {};

}  // namespace Stratolance
