#include "screens/hangar/scene/StratoRotation.h"

#include "engine/render/Lighting.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<StratoRotation> registered;
}

void StratoRotation::OnFrame() {
    // Counts from the start of the scene, when the sun in the sky is where the light comes from.
    const auto& sky = Engine::Environment::Current().backdrop;
    if (sky) sky->Set("_Rotation", float(GetWorld().Time().SinceSceneLoad()) * rotateSpeed);
}

}  // namespace Stratolance
