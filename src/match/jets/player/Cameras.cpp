#include "match/jets/player/Cameras.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<MainCameraComponent, DeathCameraComponent, DeadCameraComponent> registered;

void DeathCameraComponent::OnLateFrame() {
    if (!CameraEnabled() || !reference) return;
    camera->Owner().SetPlace(reference->TransformPoint(offset), reference->Rotation());
}

}  // namespace Stratolance::Match
