/*
 * Shows flames, engine smoke and muzzle flashes. ShowAfterburners creates one effect per engine
 * and calls Setup, which sizes the flame and puts it into its idle state; afterwards the setters
 * change flame and smoke separately. A muzzle flash works by itself: Flash activates its entity
 * and starts a timer, and OnFrame deactivates it again.
 */
#include "match/render/aircraft/EngineEffects.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<AfterburnerEffect, MuzzleFlashVisual> registered;

namespace {

/// The box in which the shader "Afterburner" draws the flame. Its width is measured in nozzle radii; its length goes
/// from 0 to 1.
struct FlameMesh {
    std::shared_ptr<Engine::Mesh> mesh = Engine::Mesh::Cube();

    FlameMesh() {
        constexpr float Half = 1.8f;
        for (auto& vertex : mesh->vertices) {
            // Moves the cube's corners at x = 0.5 to 1.8, and shifts its length from -0.5..0.5 to
            // 0..1, so the flame begins at the nozzle and scaling stretches it in one direction.
            vertex.position = {vertex.position.x * 2 * Half, vertex.position.y * 2 * Half, vertex.position.z + 0.5f};
        }
        mesh->ComputeBounds();
    }
};
const Engine::WorldLocal<FlameMesh> flameMesh;

}  // namespace

// AfterburnerEffect

void AfterburnerEffect::Describe(Engine::Fields& fields) {
    fields("flame", flame)("thinSmoke", thinSmoke)("thickSmoke", thickSmoke);
    fields("thickSmokeThreshold", thickSmokeThreshold);
}

void AfterburnerEffect::Setup(float radius) {
    constexpr float Length = 11;  // in nozzle radii
    flame->mesh = flameMesh->mesh;
    // The mesh is shared between the flames, so the size is set on the entity. A radius of 0.5
    // gives a box 1.8 wide and 5.5 long.
    flame->Owner().SetLocalScale({radius, radius, radius * Length});
    SetThinSmoke(false);
    SetAfterburnerIntensity(0);
}

void AfterburnerEffect::SetAfterburnerIntensity(float intensity) {
    static const Engine::ShaderName Speedpercent = "_Speedpercent";
    shown.Set(Speedpercent, intensity);
    flame->SetBlock(shown);
}

void AfterburnerEffect::SetThinSmoke(bool on) {
    thinSmoke->Owner().SetActive(on);
}

void AfterburnerEffect::SetThickSmoke(float currentThrust, float thrustChangeSpeed) {
    constexpr float Idle = 0.2f;
    // Above idle thrust the puff disappears at once, including particles already emitted. Below
    // it, a puff starts if none is playing and the throttle falls fast enough: with a threshold of
    // 0.5, a change of -0.6 per second is enough, -0.4 isn't.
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
    // Resumes only an interrupted puff; an unconditional Play would make engines smoke that didn't
    // before the pause. Thin smoke needs no such check, since its entity's active state decides
    // whether it shows.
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
    // Adds to the previous rotation, so successive flashes look different. The orientation repeats
    // after twelve flashes.
    Owner().SetLocalRotation(Owner().LocalRotation() * Engine::Quaternion::AngleAxis(Turn, Vector3::Forward));
    // A shot during a flash restarts the full duration.
    flashTimer = FlashDuration;
    Owner().SetActive(true);
}

void MuzzleFlashVisual::OnFrame() {
    flashTimer -= GetWorld().Time().Delta();
    if (flashTimer <= 0) Owner().SetActive(false);
}

}  // namespace Stratolance::Match
