#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// How fast jets turn. An increment counts for each point of manoeuvrability above 1; a penalty is the share that is
/// lost for each metre per second.
struct JetMovementConfig {
    // Part of the section, though the flight model has constants of its own
    float dragBraking = 0, dragIdle = 0, gravityForce = 0, maxHeight = 0;

    // Degrees per second
    float baseRoll = 0, basePitchUpward = 0, basePitchDownward = 0, baseYaw = 0;
    float pitchUpwardIncrement = 0, pitchDownwardIncrement = 0, rollIncrement = 0, yawIncrement = 0;
    float pitchUpwardPenalty = 0, pitchDownwardPenalty = 0, rollPenalty = 0, yawPenalty = 0;

    void Describe(Engine::Fields& fields);
};

class JetMovementData : public RemoteConfigurableData<JetMovementConfig> {
public:
    // Degrees per second at full input, for a manoeuvrability and a speed
    float GetPitchUpwardValue(float level, float speed) const;
    float GetPitchDownwardValue(float level, float speed) const;
    float GetRollValue(float level, float speed) const;
    float GetYawValue(float level, float speed) const;
};

}  // namespace Stratolance
