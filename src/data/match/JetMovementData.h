#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Configuration of how fast jets turn. Increments are added for each point of manoeuvrability above 1. Penalties are
/// fractions that are lost for each metre per second of speed.
struct JetMovementConfig {
    // Only kept because servers send them. The flight model has its own constants.
    float dragBraking = 0, dragIdle = 0, gravityForce = 0, maxHeight = 0;

    // Turn rates in degrees per second.
    float baseRoll = 0, basePitchUpward = 0, basePitchDownward = 0, baseYaw = 0;
    float pitchUpwardIncrement = 0, pitchDownwardIncrement = 0, rollIncrement = 0, yawIncrement = 0;
    float pitchUpwardPenalty = 0, pitchDownwardPenalty = 0, rollPenalty = 0, yawPenalty = 0;

    void Describe(Engine::Fields& fields);
};

class JetMovementData : public RemoteConfigurableData<JetMovementConfig> {
public:
    // Return the turn rate in degrees per second at full input. `level` is the manoeuvrability, `speed` is in metres
    // per second.
    float GetPitchUpwardValue(float level, float speed) const;
    float GetPitchDownwardValue(float level, float speed) const;
    float GetRollValue(float level, float speed) const;
    float GetYawValue(float level, float speed) const;
};

}  // namespace Stratolance
