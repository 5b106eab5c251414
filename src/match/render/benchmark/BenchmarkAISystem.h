#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "match/jets/input/InputComponent.h"

namespace Stratolance::Match {

/// Flies a jet on the same circuit every time, so that benchmarks of frame times are comparable.
class BenchmarkAISystem : public Engine::Component {
public:
    /// Call it before the first frame of the flight.
    void Setup() { input = Get<InputComponent>(); }
    int CurrentWaypoint() const { return int(currentWaypoint); }

    void Describe(Engine::Fields& fields) override { fields("camera", camera)("waypoints", waypoints); }
    /// Runs after the jets have moved in this frame.
    void OnLateFrame() override;

private:
    /// Camera whose view the steering directions refer to. If not set, the main camera is used.
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<InputComponent> input;
    std::vector<Engine::Vector3> waypoints{
        {-4000, 1215, -1400}, {0, 1215, 2600}, {4000, 1215, -1400}, {0, 1215, -5400}};
    size_t currentWaypoint = 0;
};

}  // namespace Stratolance::Match
