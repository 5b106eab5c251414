/*
 * Gives an image its own copy of a material at the start, then writes the current animated value
 * into the image's material on every frame.
 */
#include "ui/framework/widgets/MaterialAnimations.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<BorderRotationController, UIDissolveMaterialAnimation, UIMaskAnimation> registered;
}

void MaterialAnimation::OnStart() {
    if (image && material) image->SetMaterial(std::make_shared<Engine::Material>(*material));
}

void MaterialAnimation::OnFrame() {
    if (image && image->GetMaterial()) Write(*image->GetMaterial());
}

}  // namespace Stratolance
