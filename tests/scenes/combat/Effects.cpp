#include "scenes/combat/Effects.h"

#include "engine/world/World.h"
#include "match/net/Clock.h"
#include "scenes/combat/Clouds.h"

using namespace Engine;
using namespace Stratolance::Match;

namespace {

/// Light that adds up: fire and sparks.
std::shared_ptr<Material> Glow(float brightness, bool puffs = false) {
    auto material = Material::Create("Particle");
    if (puffs) {
        material->Set("_MainTex", PuffTexture());
        material->SetTiling("_MainTex", {0.5f, 0.5f});
    } else {
        material->SetKeyword("_DISC", true);
    }
    material->Set("_DstBlend", int(BlendFactor::One));
    material->Set("_Brightness", brightness);
    return material;
}
std::shared_ptr<Material> Smoky() {
    auto material = Material::Create("Particle");
    material->Set("_MainTex", PuffTexture());
    material->SetTiling("_MainTex", {0.5f, 0.5f}, {0.5f, 0});
    material->Set("_Softness", 6.0f);
    return material;
}

ParticleSystem& AddBurst(const char* name, Entity* parent, int count, std::shared_ptr<Material> material) {
    auto& system = Entity::Create(name, parent).Add<ParticleSystem>();
    system.playOnEnable = system.looping = false;
    system.rate = 0;
    system.burst = count;
    system.duration = 0.1f;
    system.shape = EmitterShape::Sphere;
    system.maxParticles = std::max(count, 300);
    system.castShadows = false;
    system.SetSharedMaterial(std::move(material));
    return system;
}

ParticleSystem& MakeExplosion(float size) {
    auto& flash = AddBurst("Explosion", nullptr, 1, Glow(6));
    flash.life = 0.16f;
    flash.speed = 0;
    flash.size = 34 * size;
    flash.colorOverLife = Gradient({{0, Color::Rgb(0xFFF4D0)}, {1, Color::Rgb(0xFF9A3C, 0)}});

    auto& fire = AddBurst("Fire", &flash.Owner(), 26, Glow(2.2f, true));
    fire.shapeRadius = 2 * size;
    fire.life = {0.35f, 0.9f};
    fire.speed = {4 * size, 17 * size};
    fire.drag = 2.2f;
    fire.size = {7 * size, 13 * size};
    fire.startRotation = {0, 360};
    fire.spin = {-50, 50};
    fire.sizeOverLife = Curve::Through({{0, 0.5f}, {0.3f, 1}, {1, 1.35f}});
    fire.colorOverLife = Gradient({{0, Color::Rgb(0xFFE9A8)},
                                   {0.3f, Color::Rgb(0xFF9A33, 0.9f)},
                                   {0.7f, Color::Rgb(0xC43A10, 0.5f)},
                                   {1, Color::Rgb(0x401008, 0)}});

    auto& smoke = AddBurst("Smoke", &flash.Owner(), 22, Smoky());
    smoke.shapeRadius = 3 * size;
    smoke.life = {1.6f, 3.6f};
    smoke.speed = {3 * size, 11 * size};
    smoke.drag = 1.6f;
    smoke.size = {9 * size, 17 * size};
    smoke.startRotation = {0, 360};
    smoke.spin = {-20, 20};
    smoke.sizeOverLife = Curve::Through({{0, 0.4f}, {0.25f, 1}, {1, 1.9f}});
    smoke.colorOverLife = Gradient({{0, Color::Rgb(0x3A3028, 0)},
                                    {0.12f, Color::Rgb(0x453C36, 0.85f)},
                                    {0.5f, Color::Rgb(0x6C6866, 0.5f)},
                                    {1, Color::Rgb(0x9A9A9C, 0)}});
    smoke.sortingOrder = -1;

    auto& pieces = AddBurst("Pieces", &flash.Owner(), 28, Glow(3));
    pieces.life = {0.6f, 1.8f};
    pieces.speed = {22 * size, 60 * size};
    pieces.gravity = 12;
    pieces.drag = 0.5f;
    pieces.size = 0.7f * size;
    pieces.stretch = 0.05f;
    pieces.colorOverLife =
        Gradient({{0, Color::Rgb(0xFFE2A0)}, {0.6f, Color::Rgb(0xFF7A20)}, {1, Color::Rgb(0x601808, 0)}});
    return flash;
}

/// Two crossed strips, so that it can be seen from every side.
std::shared_ptr<Mesh> MakeStreak() {
    auto mesh = std::make_shared<Mesh>("Tracer");
    constexpr float Length = 26, Width = 0.22f;
    for (Vector3 side : {Vector3{Width, 0, 0}, Vector3{0, Width, 0}}) {
        const auto first = uint32_t(mesh->vertices.size());
        mesh->vertices.push_back({side * -1, {}, {0, 0}, PackColor(Color::Rgb(0xFF7A1E, 0))});
        mesh->vertices.push_back({side * -1 + Vector3{0, 0, Length}, {}, {1, 0}, PackColor(Color::Rgb(0xFFF0B8))});
        mesh->vertices.push_back({side + Vector3{0, 0, Length}, {}, {1, 1}, PackColor(Color::Rgb(0xFFF0B8))});
        mesh->vertices.push_back({side, {}, {0, 1}, PackColor(Color::Rgb(0xFF7A1E, 0))});
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(first + corner);
    }
    mesh->ComputeBounds();
    return mesh;
}

}  // namespace

CombatEffects::CombatEffects() {
    for (int i = 0; i < 6; ++i) large.push_back(&MakeExplosion(1.3f));
    for (int i = 0; i < 8; ++i) small.push_back(&MakeExplosion(0.55f));

    sparks = &AddBurst("Sparks", nullptr, 0, Glow(4));
    sparks->shapeRadius = 0.5f;
    sparks->life = {0.1f, 0.35f};
    sparks->speed = {10, 45};
    sparks->size = 0.6f;
    sparks->stretch = 0.05f;
    sparks->colorOverLife = Gradient({{0, Color::Rgb(0xFFF0C0)}, {1, Color::Rgb(0xFF7020, 0)}});

    flashes = &AddBurst("Muzzles", nullptr, 0, Glow(5));
    flashes->shapeRadius = 0.05f;
    flashes->life = 0.04f;
    flashes->speed = 0;
    flashes->size = {1.2f, 2.2f};
    flashes->colorOverLife = Gradient({{0, Color::Rgb(0xFFE6A0)}, {1, Color::Rgb(0xFF8A30, 0)}});

    auto white = Material::Create("Lit");
    white->Set("_BaseColor", Color::Rgb(0xDDE2E6));
    auto vapour = Material::Create("Particle");
    vapour->SetKeyword("_RIBBON", true);
    vapour->Set("_Softness", 3.0f);
    for (int i = 0; i < 16; ++i) {
        Entity& root = Entity::Create("Missile smoke");
        Smoke smoke{.root = &root};
        smoke.ribbon = &root.Add<TrailRenderer>();
        smoke.ribbon->life = 4;
        smoke.ribbon->width = 1.1f;
        smoke.ribbon->widthOverLife = Curve::Through({{0, 0.5f}, {0.15f, 1.4f}, {1, 5}});
        smoke.ribbon->color = Gradient({{0, Color::Rgb(0xFFE0B0, 0.9f)},
                                        {0.03f, Color::Rgb(0xF4F4F4, 0.8f)},
                                        {0.4f, Color::Rgb(0xE4E6EA, 0.45f)},
                                        {1, Color::Rgb(0xDDE2E8, 0)}});
        smoke.ribbon->emitting = false;
        smoke.ribbon->castShadows = false;
        smoke.ribbon->SetSharedMaterial(vapour);
        Entity& body = Entity::Create("Body", &root);
        body.SetLocalScale({0.35f, 0.35f, 3.4f});
        auto& shape = body.Add<MeshRenderer>();
        shape.mesh = Mesh::Sphere(0.5f, 12);
        shape.SetSharedMaterial(white);
        smoke.flame = &Entity::Create("Flame", &root).Add<ParticleSystem>();
        smoke.flame->Owner().SetLocalPosition({0, 0, -1.8f});
        smoke.flame->rate = 90;
        smoke.flame->worldSpace = false;
        smoke.flame->shape = EmitterShape::Point;
        smoke.flame->speed = 0;
        smoke.flame->life = 0.05f;
        smoke.flame->size = {1.6f, 2.8f};
        smoke.flame->SetSharedMaterial(Glow(4));
        smoke.flame->colorOverLife = Gradient({{0, Color::Rgb(0xFFF0C8)}, {1, Color::Rgb(0xFF8030, 0)}});
        root.SetActive(false);
        smokes.push_back(std::move(smoke));
    }
    for (int i = 0; i < 12; ++i) {
        Entity& root = Entity::Create("Flare");
        auto& fire = root.Add<ParticleSystem>();
        fire.playOnEnable = false;
        fire.rate = 60;
        fire.shape = EmitterShape::Point;
        fire.speed = {0, 2};
        fire.life = {0.5f, 1.1f};
        fire.size = {1.2f, 2.6f};
        fire.SetSharedMaterial(Glow(4));
        fire.castShadows = false;
        fire.colorOverLife =
            Gradient({{0, Color::Rgb(0xFFF8E0)}, {0.3f, Color::Rgb(0xFFB050, 0.8f)}, {1, Color::Rgb(0xB04010, 0)}});
        flares.push_back({&root, &fire, {}, 0});
    }
    tracerGlow = Material::Create("Particle");
    tracerGlow->SetKeyword("_RIBBON", true);
    tracerGlow->Set("_DstBlend", int(BlendFactor::One));
    tracerGlow->Set("_Brightness", 5.0f);
    tracerMesh = MakeStreak();
}

void CombatEffects::Explode(Vector3 place, bool isLarge) {
    auto& all = isLarge ? large : small;
    auto& next = isLarge ? nextLarge : nextSmall;
    ParticleSystem& explosion = *all[next++ % all.size()];
    explosion.Owner().SetPosition(place);
    explosion.Restart();
}

void CombatEffects::Spark(Vector3 place) {
    sparks->EmitAt(place, 9);
}
void CombatEffects::Flash(Vector3 muzzle) {
    flashes->EmitAt(muzzle, 1);
}
void CombatEffects::DropFlare(Vector3 place, Vector3 velocity) {
    Flare& flare = flares[nextFlare++ % flares.size()];
    flare.root->SetPosition(place);
    flare.velocity = velocity;
    flare.seconds = 2.5f;
    flare.fire->Play();
}

void CombatEffects::Follow(BulletComponent& bullet) {
    for (auto& tracer : tracers) {
        if (tracer.bullet == &bullet) return;  // pooled: it has its streak
    }
    Entity& streak = Entity::Create("Tracer", &bullet.Owner());
    streak.SetLocalPosition({});
    streak.SetLocalRotation({});
    auto& renderer = streak.Add<MeshRenderer>();
    renderer.mesh = tracerMesh;
    renderer.castShadows = false;
    renderer.SetSharedMaterial(tracerGlow);
    tracers.push_back({&bullet, &streak});
}

void CombatEffects::Follow(MissileComponent& missile) {
    Smoke& smoke = smokes[nextSmoke++ % smokes.size()];
    smoke.missile = &missile;
    smoke.use = missile.Use();
    smoke.root->SetActive(true);
    smoke.root->SetPlace(missile.Owner().Position(), missile.Owner().Rotation());
    smoke.ribbon->Clear();
    smoke.ribbon->emitting = true;
    for (int i = 0; i < smoke.root->ChildCount(); ++i) smoke.root->Child(i).SetActive(true);
    smoke.exploded = missile.OnExploded.Subscribe([this, &smoke] {
        if (!smoke.missile) return;
        explosions.push_back(smoke.missile->Owner().Position());
        Explode(explosions.back(), false);
        smoke.missile = nullptr;
    });
}

void CombatEffects::Update(float share) {
    const float behind = (share - 1) * Stratolance::Match::Clock::DeltaTime;  // of what ticks move
    const float seconds = World::Current().Time().Delta();
    for (Smoke& smoke : smokes) {
        const bool flies = smoke.missile && smoke.missile->Use() == smoke.use && smoke.missile->IsActiveAndEnabled();
        if (flies) {
            const Entity& missile = smoke.missile->Owner();
            smoke.root->SetPlace(missile.Position() + missile.Forward() * (smoke.missile->speed * behind),
                                 missile.Rotation());
        } else if (smoke.ribbon->emitting) {
            smoke.ribbon->emitting = false;
            for (int i = 0; i < smoke.root->ChildCount(); ++i) smoke.root->Child(i).SetActive(false);
        }
    }
    for (Flare& flare : flares) {
        if (flare.seconds <= 0) continue;
        flare.seconds -= seconds;
        if (flare.seconds <= 0) flare.fire->StopEmitting();
        flare.velocity += (Vector3{0, -9.8f, 0} - flare.velocity * 0.9f) * seconds;
        flare.root->SetPosition(flare.root->Position() + flare.velocity * seconds);
    }
    constexpr float BulletSpeed = 900;
    for (Tracer& tracer : tracers) tracer.streak->SetLocalPosition({0, 0, BulletSpeed * behind});
}
