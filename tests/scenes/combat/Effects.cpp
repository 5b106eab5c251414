/*
 * Keeps one emitter of specks a fixed distance ahead of the camera, so that flying seems to pass
 * through moving air. The constructor creates the emitter without starting it, and the first call
 * of ShowWind starts it.
 */
#include "scenes/combat/Effects.h"

using namespace Engine;

namespace {

/// Emits when it is told to.
ParticleSystem& MakeFire(const char* name, float brightness, Gradient colors) {
    auto material = Material::Create("Particle");
    material->SetKeyword("_DISC", true);
    material->Set("_DstBlend", int(BlendFactor::One));
    material->Set("_Brightness", brightness);
    auto& fire = Entity::Create(name).Add<ParticleSystem>();
    fire.playOnEnable = false;
    fire.shape = EmitterShape::Sphere;
    fire.castShadows = false;
    fire.colorOverLife = std::move(colors);
    fire.SetSharedMaterial(std::move(material));
    return fire;
}

}  // namespace

CombatEffects::CombatEffects() {
    wind = &MakeFire("Wind", 1, Gradient({{0, Color::White.WithAlpha(0)}, {0.4f, Color::White.WithAlpha(0.35f)}}));
    wind->shape = EmitterShape::Box;
    wind->shapeRadius = 28;
    wind->life = 0.8f;
    wind->speed = {10, 25};
    wind->size = {0.08f, 0.14f};
    wind->stretch = 0.35f;
}

void CombatEffects::ShowWind(const Entity& camera, float speed) {
    constexpr float Ahead = 95;
    wind->Owner().SetPlace(camera.Position() + camera.Forward() * Ahead, Quaternion::LookRotation(-camera.Forward()));
    // The square keeps slow flight almost free of specks: speed 0.5 gives a rate of 17.5, and full
    // speed gives 70.
    wind->rate = 70 * speed * speed;
    if (!wind->Playing()) wind->Play();
}
