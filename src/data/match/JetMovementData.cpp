/*
 * Computes how fast a jet can turn about each axis from its manoeuvrability and its speed. The
 * four getters differ only in the settings that they pick from the remote configuration, and leave
 * the formula to Rate.
 */
#include "data/match/JetMovementData.h"

namespace Stratolance {

void JetMovementConfig::Describe(Engine::Fields& fields) {
    fields("DragBraking", dragBraking)("DragIdle", dragIdle)("GravityForce", gravityForce)("MaxHeight", maxHeight);
    fields("BaseRoll", baseRoll)("BasePitchUpward", basePitchUpward)("BasePitchDownward", basePitchDownward);
    fields("BaseYaw", baseYaw)("PitchUpwardIncrement", pitchUpwardIncrement);
    fields("PitchDownwardIncrement", pitchDownwardIncrement)("RollIncrement", rollIncrement);
    fields("YawIncrement", yawIncrement)("PitchUpwardPenalty", pitchUpwardPenalty);
    fields("PitchDownwardPenalty", pitchDownwardPenalty)("RollPenalty", rollPenalty)("YawPenalty", yawPenalty);
}

// Level 1 gives the plain base rate, because the increment counts only the levels above it. The
// penalty then scales the whole sum: base 60, increment 5, penalty 0.001, level 3 and speed 200
// give (60 + 2 * 5) * (1 - 0.2) = 56. The result isn't clamped, so it is positive only while
// penalty * speed stays below 1.
static float Rate(float base, float increment, float penalty, float level, float speed) {
    return (base + (level - 1) * increment) * (1 - penalty * speed);
}

// Upward and downward pitch have separate settings, so a jet can pull up faster than it pushes
// down.
float JetMovementData::GetPitchUpwardValue(float level, float speed) const {
    auto& config = RemoteConfig();
    return Rate(config.basePitchUpward, config.pitchUpwardIncrement, config.pitchUpwardPenalty, level, speed);
}
float JetMovementData::GetPitchDownwardValue(float level, float speed) const {
    auto& config = RemoteConfig();
    return Rate(config.basePitchDownward, config.pitchDownwardIncrement, config.pitchDownwardPenalty, level, speed);
}
float JetMovementData::GetRollValue(float level, float speed) const {
    auto& config = RemoteConfig();
    return Rate(config.baseRoll, config.rollIncrement, config.rollPenalty, level, speed);
}
float JetMovementData::GetYawValue(float level, float speed) const {
    auto& config = RemoteConfig();
    return Rate(config.baseYaw, config.yawIncrement, config.yawPenalty, level, speed);
}

}  // namespace Stratolance
