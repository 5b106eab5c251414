/*
 * Steers the jet around a closed loop of waypoints by writing to its input buffer in each late
 * frame. It does nothing until Setup has found an InputComponent.
 */
#include "match/render/benchmark/BenchmarkAISystem.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<BenchmarkAISystem> registered;

void BenchmarkAISystem::OnLateFrame() {
    constexpr float NearSquared = 250, NoLength = 1e-5f, Thrust = 0.5f;
    if (!camera) camera = Engine::Camera::Main();
    if (!camera || !input || waypoints.empty()) return;
    const Vector3 way = waypoints[currentWaypoint] - Owner().Position();
    // Switches within about 15.8 metres, the root of 250. This frame still steers by the old
    // direction.
    if (LengthSquared(way) < NearSquared) currentWaypoint = (currentWaypoint + 1) % waypoints.size();
    const Vector3 direction = Length(way) > NoLength ? Normalized(way) : Vector3{};
    // Steering is relative to the screen, so the world direction goes through the camera's
    // matrices.
    const Vector3 seen = TransformDirection(camera->Projection(), TransformDirection(camera->View(), direction));
    input->buffer.steerActive = true;
    input->buffer.steerDirection = {seen.x, seen.y};
    input->buffer.thrust = Thrust;
}

}  // namespace Stratolance::Match
