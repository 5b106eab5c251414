#pragma once

#include <array>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

/// A mechanic who walks from one place to the next around the aircraft, and checks it at each.
class Mechanic final : public Engine::Component {
public:
    /// Positions on the floor, which the mechanic visits in turn.
    std::vector<Engine::Vector3> places;
    /// Seconds that the mechanic stays at each place.
    float stay = 9;
    uint32_t clothes = 0x2F4E7A;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    enum Joint {
        LeftHip,
        LeftKnee,
        RightHip,
        RightKnee,
        LeftShoulder,
        LeftElbow,
        RightShoulder,
        RightElbow,
        Neck,
        All
    };
    /// Angle of each joint around the x axis, in degrees. Positive angles turn backwards.
    using Pose = std::array<float, All>;

    Pose Standing() const;
    Pose Walking() const;
    void Walk(float seconds);

    std::array<Engine::Ref<Engine::Entity>, All> joints;
    size_t next = 0;
    /// Seconds spent at the current place, metres walked so far, and the blend between the standing (0) and the walking
    /// pose (1).
    float stood = 0, walked = 0, walks = 0;
};

}  // namespace Stratolance
