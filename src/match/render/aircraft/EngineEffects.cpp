#include "match/render/aircraft/EngineEffects.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::Vector3;

static const Engine::RegisterComponents<AfterburnerEffect, MuzzleFlashVisual> registered;

namespace {

/// An open cone of one unit each way, for the shader "Afterburner".
struct FlameMesh {
    std::shared_ptr<Engine::Mesh> mesh = std::make_shared<Engine::Mesh>("Flame");

    FlameMesh() {
        constexpr int Sides = 14, Rings = 8;
        for (int ring = 0; ring <= Rings; ++ring) {
            const float along = float(ring) / Rings, radius = 1 - 0.75f * along * along;
            for (int side = 0; side <= Sides; ++side) {
                const float angle = float(side) / Sides * 2 * Engine::Pi;
                const Vector3 out{std::cos(angle), std::sin(angle), 0};
                mesh->vertices.push_back({out * radius + Vector3{0, 0, along}, out, {float(side) / Sides, along}});
                if (ring == 0 || side == 0) continue;
                const auto here = uint32_t(mesh->vertices.size()) - 1, before = here - Sides - 1;
                for (uint32_t corner : {before - 1, here - 1, here, before - 1, here, before}) {
                    mesh->indices.push_back(corner);
                }
            }
        }
        mesh->ComputeBounds();
    }
};
const Engine::WorldLocal<FlameMesh> flameMesh;

}  // namespace

// AfterburnerEffect

void AfterburnerEffect::Describe(Engine::Fields& fields) {
    fields("flame", flame)("glow", glow)("thinSmoke", thinSmoke)("thickSmoke", thickSmoke)("thickSmokeThreshold",
                                                                                           thickSmokeThreshold);
}

void AfterburnerEffect::Setup(float radius) {
    constexpr float Length = 11, Glow = 3.4f;  // nozzle radii
    flame->mesh = flameMesh->mesh;
    flame->Owner().SetLocalScale({radius, radius, radius * Length});
    glow->Owner().SetLocalScale(Vector3::One * (radius * Glow));
    SetThinSmoke(false);
    SetAfterburnerIntensity(0);
}

void AfterburnerEffect::SetAfterburnerIntensity(float intensity) {
    static const Engine::ShaderName Speedpercent = "_Speedpercent";
    for (auto& renderer : {flame, glow}) {
        Engine::Block block = renderer->GetBlock();
        block.Set(Speedpercent, intensity);
        renderer->SetBlock(block);
    }
}

void AfterburnerEffect::SetThinSmoke(bool on) {
    thinSmoke->Owner().SetActive(on);
}

void AfterburnerEffect::SetThickSmoke(float currentThrust, float thrustChangeSpeed) {
    constexpr float Idle = 0.2f;
    if (currentThrust > Idle) {
        thickSmoke->StopEmitting();
        thickSmoke->Clear();
    } else if (!thickSmoke->Playing() && thrustChangeSpeed <= -thickSmokeThreshold) {
        thickSmoke->Play();
    }
}

void AfterburnerEffect::SetPause(bool pause) {
    if (pause) {
        thinSmoke->Pause();
        thickSmoke->Pause();
        return;
    }
    thinSmoke->Play();
    if (thickSmoke->Paused()) thickSmoke->Play();
}

std::vector<Engine::Ref<AfterburnerEffect>> ShowAfterburners(const AircraftShape& shape, Engine::Entity& look) {
    std::vector<Engine::Ref<AfterburnerEffect>> effects;
    for (Vector3 place : shape.model.afterburners) {
        Engine::Entity& engine = Engine::MakeFromTemplate("match/effects/aircraft/Afterburner", &look);
        engine.SetLocalPosition(place);
        effects.emplace_back(engine.Get<AfterburnerEffect>())->Setup(shape.model.nozzleRadius);
    }
    return effects;
}

// MuzzleFlashVisual

void MuzzleFlashVisual::Flash() {
    constexpr float FlashDuration = 0.02f, Turn = 30;
    Owner().SetLocalRotation(Owner().LocalRotation() * Engine::Quaternion::AngleAxis(Turn, Vector3::Forward));
    flashTimer = FlashDuration;
    Owner().SetActive(true);
}

void MuzzleFlashVisual::OnFrame() {
    flashTimer -= GetWorld().Time().Delta();
    if (flashTimer <= 0) Owner().SetActive(false);
}

}  // namespace Stratolance::Match
