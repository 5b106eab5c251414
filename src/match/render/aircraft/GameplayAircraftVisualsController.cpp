/*
 * Creates the visible aircraft and animates it from values that the game passes in. Show must run
 * first: it builds the levels of detail under look, then attaches effects, trails, flames, flashes
 * and overlays, which the other methods use without checking that they exist. Control surfaces and
 * nozzles are changed on the parts in lodJetParts. Trails depend on two inputs, since
 * SetTrailState chooses colour and length while ShowVapour decides whether they emit. Hit effects
 * are separate and exist only after SetupHitParticleEffects; gun hits end by a timer that
 * OnFixedStep counts down.
 */
#include "match/render/aircraft/GameplayAircraftVisualsController.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/jets/effects/ParticleEffect.h"
#include "match/render/aircraft/AircraftCustomization.h"
#include "match/render/shadows/MovingShadow.h"

namespace Stratolance::Match {

using Art::JetPart;
using Engine::Entity;
using Engine::Vector3;

const Engine::RegisterComponents<GameplayAircraftVisualsController> registered;

// Creation

void GameplayAircraftVisualsController::Show(const AircraftShape& aircraft) {
    // The order must match EffectKind, whose values index the created effects. The smoke template
    // appears twice, for the left and the right wing.
    static constexpr const char* Names[] = {"HealEffect", "DamageEffect",     "AstraEffect",     "Chaff",
                                            "Flares",     "DamagedWingSmoke", "DamagedWingSmoke"};
    shape = &aircraft;
    look = &Entity::Create("Look", &Owner());
    lodJetParts = ShowAircraft(aircraft, *look);
    look->Get<Engine::LodGroup>()->coarseShadows = true;
    // The last level is the coarsest, a single mesh. The cast is unchecked, so that level must
    // begin with a MeshRenderer.
    look->Add<MovingShadow>().shape = static_cast<Engine::MeshRenderer*>(lodJetParts.back().renderers.front());
    for (size_t i = 0; i < EffectCount; ++i) effects[i] = &Attach(Names[i]);
    // Must come after the effects and the levels of detail, because it moves the wing smoke and
    // looks up the wings.
    AddTrails();
    afterburnerEffects = ShowAfterburners(aircraft, *look);
    for (Vector3 place : aircraft.model.gunPorts) {
        muzzleFlashVisuals.emplace_back(Attach("MuzzleFlash", place).Get<MuzzleFlashVisual>());
    }
    for (Vector3 place : aircraft.model.airBrakes) breakParticles.emplace_back(&Attach("AirBrake", place));
    // The shield would show seams between moving parts, but the glow has to surround them.
    shieldEffect = &AddFader("ShieldEffect", aircraft.model.levels.back());
    invulnerabilityEffect = &AddFader("InvulnerabilityEffect", aircraft.model.levels.front());
}

void GameplayAircraftVisualsController::ChangeCustomization(const std::vector<const Decal*>& decals,
                                                            const PaintJob* paintJob) {
    look->Get<AircraftCustomization>()->ChangeCustomization(decals, paintJob);
}

void GameplayAircraftVisualsController::SetPaintjobData(const AircraftPaintjobData& paintjobData) const {
    for (const LodJetParts& level : lodJetParts) paintjobData.ShowOn(level.renderers);
}

// Creates an effect from its template. place is in the coordinates of look even if a parent is
// given; it is then converted to a world position, so that a trail sits at the wing tip although
// it belongs to the wing.
Entity& GameplayAircraftVisualsController::Attach(const char* name, Vector3 place, Entity* parent) {
    Entity& effect =
        Engine::MakeFromTemplate(std::string("match/effects/aircraft/") + name, parent ? parent : look.Get());
    if (parent) {
        effect.SetPosition(look->TransformPoint(place));
    } else if (place != Vector3()) {
        effect.SetLocalPosition(place);
    }
    return effect;
}

/// Adds trails to the wing tips, and smoke for damaged wings. On aircraft with swing wings, both move with the wing.
void GameplayAircraftVisualsController::AddTrails() {
    const auto& trails = shape->model.trails;
    for (size_t i = 0; i < trails.size(); ++i) {
        const bool left = i == 0;
        // The first two trails belong to the left and right wing. The wing is null for further
        // trails and if the aircraft has no separate wing part; the trail is then attached to
        // look.
        Entity* wing = i < 2 ? lodJetParts.front().Find(left ? JetPart::WingLeft : JetPart::WingRight) : nullptr;
        trailRenderers.emplace_back(Attach("WingTrail", trails[i], wing).Get<Engine::TrailRenderer>());
        if (i > 1) continue;
        Entity& smoke = Effect(left ? DamagedLeftWing : DamagedRightWing);
        // Places the smoke at 60% of the way from the origin of look to the wing tip: a tip at x =
        // 5 gives x = 3.
        smoke.SetPosition(look->TransformPoint(trails[i] * 0.6f));
        if (wing) smoke.SetParent(wing);
    }
    SetTrailState(JetTrailState::Default, true);
}

// Lays a second skin over the aircraft, made from the given parts, and hands its renderers to the
// fader that shows and hides it.
VFXMeshGroupFader& GameplayAircraftVisualsController::AddFader(const char* name, const std::vector<JetPart>& parts) {
    auto& fader = *Attach(name).Get<VFXMeshGroupFader>();
    const LodJetParts skin = ShowLevel(parts, *shape, fader.Owner());
    for (Engine::Renderer* renderer : skin.renderers) {
        // The aircraft itself already casts a shadow.
        renderer->castShadows = false;
        fader.targetRenderers.emplace_back(renderer);
    }
    // Turns them together with the aircraft's own parts.
    auto& pieces = lodJetParts.front().pieces;
    pieces.insert(pieces.end(), skin.pieces.begin(), skin.pieces.end());
    return fader;
}

// Guns, engines and control surfaces

Entity& GameplayAircraftVisualsController::NextGunSlotTransform(int bulletCount) {
    if (!muzzleFlashVisuals.empty()) {
        // The cast keeps the index valid for a negative count. With two guns, bullets 4 and 5
        // flash at guns 0 and 1.
        muzzleFlashVisuals[size_t(uint32_t(bulletCount)) % muzzleFlashVisuals.size()]->Flash();
    }
    return ServerGameplayAircraftVisualsController::NextGunSlotTransform(bulletCount);
}

void GameplayAircraftVisualsController::Turn(JetPart::Kind kind, float angle, Vector3 axis, float speed) {
    constexpr float Delay = 0.1f;  // time in seconds for most of the movement
    // Share of the remaining angle covered in this frame. At speed 1, a frame of 0.02 s covers
    // 20%; the limit of 1 prevents overshooting in frames longer than 0.1 s.
    const float share = Engine::Clamp01(GetWorld().Time().Delta() / Delay * speed);
    const Engine::Quaternion turn = Engine::Quaternion::AngleAxis(angle, axis);
    // Turns the parts in all levels of detail, so that nothing jumps when the level changes.
    for (LodJetParts& level : lodJetParts) {
        for (LodJetParts::RotatablePiece& one : level.pieces) {
            if (one.kind != kind) continue;
            // The target is relative to the default rotation, so repeated calls approach the angle
            // instead of adding to it.
            one.piece->SetLocalRotation(Lerp(one.piece->LocalRotation(), one.defaultRotation * turn, share));
        }
    }
}

void GameplayAircraftVisualsController::UpdateRudder(float rudderRotation) {
    constexpr float RudderAngle = 20;
    for (auto rudder : {JetPart::RudderLeft, JetPart::RudderRight}) {
        Turn(rudder, RudderAngle * rudderRotation, Vector3::Forward);
    }
}
void GameplayAircraftVisualsController::UpdateElevators(float elevatorRotation) {
    constexpr float ElevatorAngle = 30;
    for (auto elevator : {JetPart::ElevatorLeft, JetPart::ElevatorRight}) {
        Turn(elevator, -ElevatorAngle * elevatorRotation, Vector3::Right);
    }
}
void GameplayAircraftVisualsController::UpdateFlaps(float left, float right) {
    constexpr float FlapAngle = 60;
    Turn(JetPart::FlapLeft, -FlapAngle * left, Vector3::Right);
    Turn(JetPart::FlapRight, -FlapAngle * right, Vector3::Right);
}
void GameplayAircraftVisualsController::UpdateWingRotators(float speedIntensity) {
    constexpr float Slowly = 0.1f;
    const float angle = shape->recipe.swing * speedIntensity;
    // Opposite axes make the wings swing symmetrically. The low speed makes them move a tenth as
    // fast as the other surfaces.
    Turn(JetPart::WingLeft, angle, Vector3::Forward * -1, Slowly);
    Turn(JetPart::WingRight, angle, Vector3::Forward, Slowly);
}

void GameplayAircraftVisualsController::UpdateAfterBurn(float intensity) {
    constexpr float Closed = 0.8f;  // size of a closed nozzle relative to an open one
    for (auto& effect : afterburnerEffects) effect->SetAfterburnerIntensity(intensity);
    // Half intensity gives 0.9. The nozzle's length doesn't change.
    const float size = Engine::Lerp(Closed, 1, intensity);
    for (LodJetParts& level : lodJetParts) {
        for (auto nozzle : {JetPart::NozzleLeft, JetPart::NozzleRight}) {
            if (Entity* piece = level.Find(nozzle)) piece->SetLocalScale({size, size, 1});
        }
    }
}
void GameplayAircraftVisualsController::UpdateThrustChange(float currentThrust, float changeSpeed) {
    for (auto& effect : afterburnerEffects) effect->SetThickSmoke(currentThrust, changeSpeed);
}
void GameplayAircraftVisualsController::UpdateBreak(bool isBraking) {
    for (auto& particles : breakParticles) particles->SetActive(isBraking);
    for (auto& effect : afterburnerEffects) effect->SetThinSmoke(isBraking);
}

// Effects

void GameplayAircraftVisualsController::PlayFlareVfx() {
    Effect(Flares).Get<IParticleEffect>()->Play();
}

void GameplayAircraftVisualsController::SetDamageEffectVfx(bool state) {
    Effect(Damage).SetActive(state);
    SetTrailState(JetTrailState::DamageEnhancement, state);
}
void GameplayAircraftVisualsController::SetHealEffectVfx(bool state) {
    Effect(Heal).SetActive(state);
    SetTrailState(JetTrailState::HealEnhancement, state);
}

void GameplayAircraftVisualsController::SetTrailState(JetTrailState state, bool enable) {
    // Switching off an effect that doesn't colour the trails at the moment changes nothing. If
    // healing starts and then damage, the end of healing leaves the damage colour; the end of
    // damage returns to Default.
    if (!enable && state != currentTrailState) return;
    static constexpr Engine::Color Colors[] = {Engine::Color::Rgb(0xFFFFFF, 0.22f), Engine::Color::Rgb(0x6CFF8A, 0.6f),
                                               Engine::Color::Rgb(0xFF6A4A, 0.6f)};
    currentTrailState = enable ? state : JetTrailState::Default;
    const Engine::Color color = Colors[int(currentTrailState)];
    constexpr float ShortOfTheEye = 0.05f;  // in seconds; longer trails would pass through the camera behind the jet
    for (auto& trail : trailRenderers) {
        // Fades from the full colour to transparent along the trail.
        trail->color = Engine::Gradient({{0, color}, {1, color.WithAlpha(0)}});
        trail->life = currentTrailState == JetTrailState::Default ? ShortOfTheEye : 0.9f;
    }
}

/// Shows vapour trails at the wing tips in tight turns.
void GameplayAircraftVisualsController::ShowVapour() {
    // degrees per second; faster turns happen only when the jet is moved to another place
    constexpr float Tight = 40, Smoothing = 0.15f, Possible = 360;
    const Vector3 nose = Owner().Forward(), before = std::exchange(noseBefore, nose);
    // Angle since the last step, as a rate: 1 degree in 0.02 s is 50 degrees per second.
    const float now = Engine::Angle(before, nose) / GetWorld().Time().FixedDelta();
    // Smoothing hides short jerks: from 0, a steady 50 exceeds the limit of 40 in the tenth step.
    // An impossible rate resets the value, so that moving the jet draws no trail.
    turning = now < Possible ? Engine::Lerp(turning, now, Smoothing) : 0;
    const bool shown = turning > Tight || currentTrailState != JetTrailState::Default;
    for (auto& trail : trailRenderers) trail->emitting = shown;
}

void GameplayAircraftVisualsController::SetDamageEffectState(JetDamageState state) {
    // Without this, a repeated call for light damage would choose a wing again and could make both
    // smoke.
    if (state == currentDamageState) return;
    currentDamageState = state;
    const bool both = state == JetDamageState::HeavyDamaged;
    const bool onlyLeft = state == JetDamageState::LightDamaged && GetWorld().Randoms().Value() < 0.5f;
    const bool onlyRight = state == JetDamageState::LightDamaged && !onlyLeft;
    for (auto [wing, on] : {std::pair{DamagedLeftWing, both || onlyLeft}, {DamagedRightWing, both || onlyRight}}) {
        // A smoking wing is switched off only when the damage is gone. Going from light to heavy
        // damage therefore adds the other wing, and going back leaves both smoking.
        if (on || state == JetDamageState::NoDamage) Effect(wing).SetActive(on);
    }
}

Engine::ParticleSystem& GameplayAircraftVisualsController::AddHitEffect(const char* name) {
    auto& effect = *Attach(name).Get<Engine::ParticleSystem>();
    // Uses the mesh of the second level as the shape of the effect. The index is valid because
    // SetupHitParticleEffects checks it before calling.
    effect.shapeMesh = dynamic_cast<Engine::MeshRenderer*>(lodJetParts[1].renderers.front());
    return effect;
}

void GameplayAircraftVisualsController::SetupHitParticleEffects() {
    // Without a second level the effects stay null, and the Play methods for hits do nothing.
    if (lodJetParts.size() < 2 || lodJetParts[1].renderers.empty()) return;
    machineGunHit = {&AddHitEffect("MachineGunHit"), &AddHitEffect("MachineGunHitShield")};
    missileHit = {&AddHitEffect("MissileHit"), &AddHitEffect("MissileHitShield")};
}

void GameplayAircraftVisualsController::PlayMachineGunHitEffect(bool isShielded) {
    constexpr float MachineGunHitTickLimit = 1;
    // One check covers both effects, since they are created together.
    if (!machineGunHit.plain) return;
    auto& [plain, shielded] = machineGunHit;
    // Ends the other variant if the shield went up or down between two hits.
    if (auto& opposite = isShielded ? plain : shielded; opposite->Playing()) opposite->StopEmitting();
    (isShielded ? shielded : plain)->Play();
    // Each hit restarts the full second, so the effect continues throughout a burst.
    machineGunHitTick = MachineGunHitTickLimit;
}

void GameplayAircraftVisualsController::OnFixedStep() {
    // Must run in the fixed step, because it divides by the fixed time step.
    ShowVapour();
    EndGunHits();
}

void GameplayAircraftVisualsController::EndGunHits() {
    // The timer is above 0 only after a hit was played, so the effects used below exist.
    if (machineGunHitTick <= 0) return;
    machineGunHitTick -= GetWorld().Time().FixedDelta();
    if (machineGunHitTick > 0) return;
    machineGunHit.plain->StopEmitting();
    machineGunHit.shielded->StopEmitting();
}

void GameplayAircraftVisualsController::PlayMissileHitEffect(bool isShielded) {
    // Has no timer, unlike gun hits; stopping is left to the effect itself.
    if (auto& effect = isShielded ? missileHit.shielded : missileHit.plain) effect->Play();
}

void GameplayAircraftVisualsController::SetPauseParticles(bool pause) {
    for (auto& effect : afterburnerEffects) effect->SetPause(pause);
}

}  // namespace Stratolance::Match
