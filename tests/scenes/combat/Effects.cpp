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
    sparks = &MakeFire("Sparks", 4, Gradient({{0, Color::Rgb(0xFFF0C0)}, {1, Color::Rgb(0xFF7020, 0)}}));
    sparks->shapeRadius = 0.5f;
    sparks->life = {0.1f, 0.35f};
    sparks->speed = {10, 45};
    sparks->size = 0.6f;
    sparks->stretch = 0.05f;

    flashes = &MakeFire("Muzzles", 5, Gradient({{0, Color::Rgb(0xFFE6A0)}, {1, Color::Rgb(0xFF8A30, 0)}}));
    flashes->shapeRadius = 0.05f;
    flashes->life = 0.04f;
    flashes->speed = 0;
    flashes->size = {1.2f, 2.2f};

    wind = &MakeFire("Wind", 1, Gradient({{0, Color::White.WithAlpha(0)}, {0.4f, Color::White.WithAlpha(0.35f)}}));
    wind->shape = EmitterShape::Box;
    wind->shapeRadius = 28;
    wind->life = 0.8f;
    wind->speed = {10, 25};
    wind->size = {0.08f, 0.14f};
    wind->stretch = 0.35f;

    for (int i = 0; i < 12; ++i) {
        auto& fire = MakeFire(
            "Flare", 4,
            Gradient({{0, Color::Rgb(0xFFF8E0)}, {0.3f, Color::Rgb(0xFFB050, 0.8f)}, {1, Color::Rgb(0xB04010, 0)}}));
        fire.rate = 60;
        fire.speed = {0, 2};
        fire.life = {0.5f, 1.1f};
        fire.size = {1.2f, 2.6f};
        flares.push_back({&fire, {}});
    }
}

void CombatEffects::DropFlare(Vector3 place, Vector3 velocity) {
    Flare& flare = flares[nextFlare++ % flares.size()];
    flare.fire->Owner().SetPosition(place);
    flare.velocity = velocity;
    flare.seconds = 2.5f;
    flare.fire->Play();
}

void CombatEffects::ShowWind(const Entity& camera, float speed) {
    constexpr float Ahead = 95;
    wind->Owner().SetPlace(camera.Position() + camera.Forward() * Ahead, Quaternion::LookRotation(-camera.Forward()));
    wind->rate = 70 * speed * speed;
    if (!wind->Playing()) wind->Play();
}

void CombatEffects::Update(float seconds) {
    constexpr Vector3 Gravity{0, -9.8f, 0};
    for (Flare& flare : flares) {
        if (flare.seconds <= 0) continue;
        flare.seconds -= seconds;
        if (flare.seconds <= 0) flare.fire->StopEmitting();
        flare.velocity += (Gravity - flare.velocity * 0.9f) * seconds;
        flare.fire->Owner().SetPosition(flare.fire->Owner().Position() + flare.velocity * seconds);
    }
}
