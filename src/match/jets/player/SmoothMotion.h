#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "match/jets/scene/GameComponent.h"

namespace Stratolance::Match {

/// Shows what moves once per tick where it is between two of them, since pictures come more often than ticks: one tick
/// late, but evenly. One in a match that is seen. It works in the late frame; whoever needs the shown places is enabled
/// after it.
class SmoothMotion : public GameComponent<SmoothMotion> {
public:
    /// Lets shown follow source, until one of them is destroyed. Cameras also follow in their field of view.
    void Add(Engine::Entity& source, Engine::Entity& shown);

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
    /// The last one, and how many had passed since the one before it.
    int32_t tick = 0, ticksBetween = 1;
};

}  // namespace Stratolance::Match
