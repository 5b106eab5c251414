/*
 * Turns the state of a jet's components into what its model shows: steered parts, flames, vapour
 * trails and smoke. The constructor builds the model and hangs the smoke below its root. Update
 * then reads the components each frame and changes only the look, never the jet.
 */
#include "scenes/combat/JetLook.h"

#include "match/jets/state/PhysicsComponent.h"

using namespace Engine;
using namespace Stratolance::Match;

JetLook::JetLook(const JetSystemsController& jet, const char* aircraft)
    : jet(&jet), model(IslandScene::AddJet(aircraft, true)) {
    smoke = &Entity::Create("Damage", model.root).Add<ParticleSystem>();
    smoke->Owner().SetLocalPosition({0, 0.5f, -4});
    smoke->playOnEnable = false;
    smoke->rate = 45;
    smoke->speed = {0, 3};
    smoke->life = {0.8f, 1.8f};
    smoke->size = {2, 4};
    smoke->startRotation = {0, 360};
    smoke->sizeOverLife = Curve::Line(0, 0.6f, 1, 2.6f);
    smoke->colorOverLife = Gradient({{0, Color::Rgb(0x2A2624, 0.8f)}, {1, Color::Rgb(0x77797C, 0)}});
    smoke->castShadows = false;
    smoke->SetSharedMaterial(Material::Create("Smoke"));
}

void JetLook::Update(float seconds) {
    const HealthComponent& health = *jet->healthComponent;
    Root().SetActive(health.IsAlive());
    // A destroyed jet keeps its last flap positions, because nothing below runs until it lives
    // again.
    if (!health.IsAlive()) return;

    // The model's parts follow the commands as fast as real ones would.
    const auto& animation = *jet->Get<AnimationComponent>();
    // At 0.02 seconds a frame the share is 0.2, so a flap called from 0 to 1 stands at 0.2, then
    // at 0.36.
    const float share = 10 * seconds;
    roll = Lerp(roll, animation.flapLeftRotation, share);
    pitch = Lerp(pitch, animation.elevatorRotation, share);
    yaw = Lerp(yaw, animation.rudderRotation, share);
    model.Steer(roll, pitch, yaw);

    const auto& physics = *jet->Get<PhysicsComponent>();
    const float power = animation.afterBurnIntensity;
    for (ParticleSystem* flame : model.flames) {
        flame->rate = 200;
        flame->life = {0.03f + 0.07f * power, 0.05f + 0.14f * power};
    }
    // Hard turns press vapour out of the air.
    const Vector3 sideways = ProjectOnPlane(Normalized(physics.velocity), jet->Owner().Forward());
    // Pitch 0.2 and roll 0.4 in straight flight add up to 0.4, just enough for vapour.
    const float load = std::fabs(pitch) + std::fabs(roll) * 0.5f + Length(sideways) * 3;
    for (TrailRenderer* trail : model.trails) trail->emitting = load > 0.35f;

    const bool damaged = health.health < health.maxHealth * 0.45f;
    if (damaged != smoke->Playing()) damaged ? smoke->Play() : smoke->StopEmitting();
}
