#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// Moves visible entities smoothly between the positions of the last two ticks, because frames are more frequent than
/// ticks. Entities are therefore drawn one tick late. Each match that is drawn has one. It runs in OnLateFrame;
/// components that need the visible positions there must be enabled after it.
class SmoothMotion : public GameComponent<SmoothMotion> {
public:
    /// Makes shown follow source until one of them is destroyed. If both have a camera, the field of view follows, too.
    void Add(Engine::Entity& source, Engine::Entity& shown);
    /// Leaves shown where it is, so that something else can move it.
    void Remove(const Engine::Entity& shown);

    void OnLateFrame() override;

private:
    struct Pose {
        Engine::Vector3 position;
        Engine::Quaternion rotation;
        float fieldOfView;
    };
    struct Mover {
        Engine::Ref<Engine::Entity> source, shown;
        Engine::Ref<Engine::Camera> camera, shownCamera;
        Pose before{}, now{};

        Pose Read() const;
    };
    void TakePlaces(bool ticked);

    std::vector<Mover> movers;
    /// The tick of the latest update, and the number of ticks since the update before it.
    int32_t tick = 0, ticksBetween = 1;
};

}  // namespace Stratolance::Match
