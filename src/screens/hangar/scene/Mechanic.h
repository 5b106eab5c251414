#pragma once

#include <array>
#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance {

/// Looks after the aircraft: walks from one place to the next, and stays at each for a while with his list.
class Mechanic final : public Engine::Component {
public:
    /// On the floor, in turn.
    std::vector<Engine::Vector3> places;
    /// Seconds at each of them.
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
    /// Degrees about the right axis, positive backwards.
    using Pose = std::array<float, All>;

    Pose Standing() const;
    Pose Walking() const;
    void Walk(float seconds);

    std::array<Engine::Ref<Engine::Entity>, All> joints;
    size_t next = 0;
    /// Seconds that he has stood here, metres that he has walked, and how far his pose is that of somebody who walks.
    float stood = 0, walked = 0, walks = 0;
};

}  // namespace Stratolance
