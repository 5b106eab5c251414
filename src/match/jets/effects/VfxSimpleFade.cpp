/*
 * Plays a gradient on the renderer's colour from the moment of activation and holds its last
 * colour afterwards. Play restarts the time and may pick a new random size, while OnLateFrame
 * applies the colour and turns billboards to the main camera.
 */
#include "match/jets/effects/VfxSimpleFade.h"

#include "engine/render/Camera.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<VfxSimpleFade> registered;

void VfxSimpleFade::Describe(Engine::Fields& fields) {
    fields("lifetime", lifetime)("colorName", colorName)("baseColor", baseColor);
    fields("colorOverLifetime", colorOverLifetime)("hasRandomSize", hasRandomSize);
    fields("sizeMin", sizeMin)("sizeMax", sizeMax)("isBillboard", isBillboard);
}

void VfxSimpleFade::Play() {
    curLifetime = 0;
    if (!hasRandomSize) return;
    Engine::Random& random = GetWorld().Randoms();
    const float x = random.Range(sizeMin.x, sizeMax.x), y = random.Range(sizeMin.y, sizeMax.y),
                z = random.Range(sizeMin.z, sizeMax.z);
    // Scales from the size saved in OnCreate, so that repeated plays don't multiply their factors.
    Owner().SetLocalScale({ogScale.x * x, ogScale.y * y, ogScale.z * z});
}

void VfxSimpleFade::OnLateFrame() {
    curLifetime += GetWorld().Time().Delta();
    // A lifetime of 0 keeps the gradient at its start instead of dividing by zero.
    const float share = lifetime > 0 ? Engine::Clamp01(curLifetime / lifetime) : 0;
    auto& renderer = *Get<Engine::Renderer>();
    Engine::Block props = renderer.GetBlock();
    props.Set(colorName, colorOverLifetime.At(share) * baseColor);
    renderer.SetBlock(props);
    const Engine::Camera* camera = isBillboard ? Engine::Camera::Main() : nullptr;
    if (camera) Owner().LookAt(camera->Owner().Position());
}

}  // namespace Stratolance::Match
