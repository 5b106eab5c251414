#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// Flies a jet along the same circuit every time, so that measured frames show the same scenery.
class BenchmarkAISystem : public Engine::Component {
public:
    /// Before the first frame of flying.
    void Setup() { input = Get<InputComponent>(); }
    int CurrentWaypoint() const { return int(currentWaypoint); }

    void Describe(Engine::Fields& fields) override { fields("camera", camera)("waypoints", waypoints); }
    /// The jets have moved by then.
    void OnLateFrame() override;

private:
    /// Whose view the stick's directions refer to; the main one when there is none.
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<InputComponent> input;
    std::vector<Engine::Vector3> waypoints{
        {-4000, 1215, -1400}, {0, 1215, 2600}, {4000, 1215, -1400}, {0, 1215, -5400}};
    size_t currentWaypoint = 0;
};

}  // namespace Stratolance::Match
