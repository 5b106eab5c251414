/*
 * Keeps cameras out of the ground and places the death camera. AboveGround corrects a wanted
 * position, and DeathCameraComponent applies it in each late frame while its camera is enabled and
 * it has a reference to follow.
 */
#include "match/jets/player/Cameras.h"

#include <algorithm>

#include "data/game/GameUtils.h"
#include "engine/physics/Physics.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MainCameraComponent, DeathCameraComponent, DeadCameraComponent> registered;

Engine::Vector3 AboveGround(Engine::World& world, Engine::Vector3 camera, Engine::Vector3 jet) {
    constexpr float Clearance = 3, Headroom = 8;  // metres; rocks higher above the jet count as a roof
    const float top = std::max(camera.y, jet.y) + Headroom;
    Engine::RayHit hit;
    // For a camera at height 10 and a jet at 12, the ray starts at 20 and is 13 metres long, so it
    // ends 3 metres below the camera. Ground at 9 lifts the camera to 12; without a hit, it stays
    // at 10.
    if (Engine::Physics::Of(world).Raycast({camera.x, top, camera.z}, -Engine::Vector3::Up, top - camera.y + Clearance,
                                           MaskOfLayers({Layer::Default, Layer::Water}), hit))
        camera.y = std::max(camera.y, hit.point.y + Clearance);
    return camera;
}

void DeathCameraComponent::OnLateFrame() {
    if (!CameraEnabled() || !reference) return;
    camera->Owner().SetPlace(AboveGround(GetWorld(), reference->TransformPoint(offset), reference->Position()),
                             reference->Rotation());
}

void MainCameraComponent::Describe(Engine::Fields& fields) {
    fields("camera", camera)("LockCamera", lockCamera);
}
void DeathCameraComponent::Describe(Engine::Fields& fields) {
    fields("camera", camera)("offset", offset);
}
void DeadCameraComponent::Describe(Engine::Fields& fields) {
    fields("CameraPosition", cameraPosition);
}

}  // namespace Stratolance::Match
