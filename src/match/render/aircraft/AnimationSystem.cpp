/*
 * Passes the state of a jet on to its visuals. Events start and stop effects, while SystemUpdate
 * copies health, engine and control surface values. SystemSetup must run before the other methods
 * that use jetTransform, since it sets that reference. When the jet is destroyed, a wreck from the
 * pool takes over its position, velocity and, if possible, its look. Jets with a
 * PlayerJetComponent also get speed streaks and start the warm-up of the effects.
 */
#include "match/render/aircraft/AnimationSystem.h"

#include <set>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/items/ConsumableCollection.h"
#include "data/match/CountermeasureData.h"
#include "engine/physics/Physics.h"
#include "engine/render/Particles.h"
#include "engine/world/EntityLoader.h"
#include "libs/logging/Logger.h"
#include "match/jets/effects/BrokenJetSystem.h"
#include "match/jets/player/SmoothMotion.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/render/aircraft/GameplayAircraftVisualsController.h"
#include "match/render/aircraft/VFXMeshGroupFader.h"
#include "match/render/terrain/TerrainDrawer.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<AnimationSystem> registered;

namespace {
/// Translates the shaders of all effects while the match is loading. Otherwise, the picture would stand still when the
/// first smoke or trail appears.
void WarmUpEffects(const Engine::World& world) {
    // A set, because many renderers can share a material and it needs to be warmed up only once.
    std::set<std::shared_ptr<Engine::Material>> materials;
    for (Engine::Renderer* effect : world.FindAll<Engine::Renderer>(true)) {
        materials.insert(effect->SharedMaterials().begin(), effect->SharedMaterials().end());
    }
    for (VFXMeshGroupFader* effect : world.FindAll<VFXMeshGroupFader>(true)) materials.insert(effect->TargetMaterial());
    for (const auto& material : materials) {
        // The set can contain null. Materials up to LastSolidQueue are left out, since this is
        // about effects drawn after the solid ones.
        if (material && material->Queue() > Engine::Material::LastSolidQueue) WarmUp(material);
    }
}

/// Returns null if the catalogue or the table of countermeasures doesn't contain the id.
const Consumable* FindCountermeasure(const std::string& id) {
    const MatchContext& context = MatchContext::Current();
    // The configuration is checked first, so an item that is in the catalogue but has no
    // countermeasure entry gives null, too.
    return context.configs->PlayerCountermeasure().Get(id) ? context.collections->consumables.GetById(id) : nullptr;
}
}  // namespace

void AnimationSystem::SystemSetup() {
    jetTransform = &gameplayAircraftVisuals->GetJetTransform();
    gameplayAircraftVisuals->SetupHitParticleEffects();
    auto& motions = ComponentsContainer<SmoothMotion>::ListIterator();
    auto model = dynamic_cast<GameplayAircraftVisualsController*>(gameplayAircraftVisuals);
    // The cast gives null for other kinds of visuals, which then get no smoothed motion.
    if (model && !motions.empty()) motions.front()->Add(Owner(), model->Look());
    // Other jets leave velocityEffect null, which UpdateVelocityEffect checks for.
    if (Get<PlayerJetComponent>()) {
        velocityEffect = Engine::MakeFromTemplate("match/effects/aircraft/SpeedStreaks", jetTransform.Get())
                             .Get<Engine::ParticleSystem>();
        Engine::MakeFromTemplate("match/effects/SeaSpray");
        // Must come after the two templates are made, so that their materials are found as well.
        WarmUpEffects(GetWorld());
    }
    SetAllEnhancementsStates(false);
}

void AnimationSystem::SetAllEnhancementsStates(bool active) {
    SetDamageEffectState(active);
    SetHealEffectState(active);
    SetShieldEffectState(active);
    SetInvulnerabilityEffectState(active);
}

Vector3 AnimationSystem::GetForwardWorldPosition(float distance) const {
    return jetTransform->Position() + jetTransform->Forward() * distance;
}

void AnimationSystem::OnEnable() {
    // The handlers capture this, so the subscriptions must not outlive the component.
    subscriptions +=
        healthComponent->OnDamaged.Subscribe([this](const DamageSource* source, float) { HandleDamaged(source); });
    subscriptions +=
        healthComponent->OnDestroyed.Subscribe([this](const DamageSource* source) { HandleDestroyed(source); });
    subscriptions += healthComponent->OnRevived.Subscribe([this] {
        UpdateDamage();
        // The jet may be drawn before the next SystemUpdate. Don't show the flames of its last life.
        gameplayAircraftVisuals->UpdateAfterBurn(animationComponent->afterBurnIntensity);
    });
    subscriptions += countermeasureComponent->OnShot.Subscribe([this](const std::string& id) {
        const Consumable* item = FindCountermeasure(id);
        if (!item) return Logger::LogError("Unable to set countermeasure VFX: unknown countermeasureId");
        const auto effect = CountermeasureType::EffectOf(item->archetype);
        // Hiding lasts until OnFinished switches it off again, whereas the flares are played once
        // and need no end.
        if (effect == CountermeasureEffect::Hide) gameplayAircraftVisuals->SetChaffVfx(true);
        if (effect == CountermeasureEffect::Deflect) gameplayAircraftVisuals->PlayFlareVfx();
    });
    subscriptions += countermeasureComponent->OnFinished.Subscribe([this](const std::string& id) {
        const Consumable* item = FindCountermeasure(id);
        // An unknown id is skipped without a message here, because OnShot already logs it.
        if (item && CountermeasureType::EffectOf(item->archetype) == CountermeasureEffect::Hide)
            gameplayAircraftVisuals->SetChaffVfx(false);
    });
    subscriptions += targetComponent->OnJammedStateChanged.Subscribe([this](bool jammed) {
        Logger::GetLogger()->LogDebug("Jammed VFX object: {0}", jammed);
        gameplayAircraftVisuals->SetAstraEffectVfx(jammed);
    });
}

void AnimationSystem::SystemUpdate() {
    UpdateVelocityEffect();
    UpdateDamage();
    // Asked for in each update instead of through an event, so the effect ends by itself when the
    // invulnerability does.
    SetInvulnerabilityEffectState(healthComponent->Invulnerable());
    const AnimationComponent& animation = *animationComponent;
    gameplayAircraftVisuals->UpdateAfterBurn(animation.afterBurnIntensity);
    // The wing rotators have no value of their own in the animation component and follow the
    // afterburner.
    gameplayAircraftVisuals->UpdateWingRotators(animation.afterBurnIntensity);
    gameplayAircraftVisuals->UpdateFlaps(animation.flapLeftRotation, animation.flapRightRotation);
    gameplayAircraftVisuals->UpdateElevators(animation.elevatorRotation);
    gameplayAircraftVisuals->UpdateRudder(animation.rudderRotation);
    gameplayAircraftVisuals->UpdateBreak(animation.isBraking);
    gameplayAircraftVisuals->UpdateThrustChange(animation.afterBurnIntensity, animation.thrustChangeSpeed);
}

void AnimationSystem::OnPause(bool pause) {
    // Must be set first, because UpdateVelocityEffect reads it to hide the streaks at once.
    paused = pause;
    UpdateVelocityEffect();
}

/// Fades the speed streaks in over the last fifth of the throttle.
void AnimationSystem::UpdateVelocityEffect() {
    constexpr float Begin = 0.8f, Opacity = 0.3f;
    if (!velocityEffect) return;
    const float thrust = inputComponent->buffer.thrust;
    velocityEffect->Owner().SetActive(thrust >= Begin && !paused);
    // A thrust of 0.9 is halfway from 0.8 to 1 and gives an opacity of 0.3 * 0.5 = 0.15. Below 0.8
    // the fraction is negative, and the clamp keeps the opacity at 0.
    velocityEffect->startColor =
        velocityEffect->startColor.WithAlpha(Opacity * Engine::Clamp01((thrust - Begin) / (1 - Begin)));
}

void AnimationSystem::UpdateDamage() {
    constexpr float Heavy = 0.25f, Light = 0.6f;
    // Both limits belong to the milder state: 25 of 100 is LightDamaged and 24 is HeavyDamaged,
    // while 60 is NoDamage.
    const float share = healthComponent->health / healthComponent->maxHealth;
    gameplayAircraftVisuals->SetDamageEffectState(share < Heavy   ? JetDamageState::HeavyDamaged
                                                  : share < Light ? JetDamageState::LightDamaged
                                                                  : JetDamageState::NoDamage);
}

void AnimationSystem::HandleDamaged(const DamageSource* source) {
    const bool shielded = gameplayAircraftVisuals->GetShieldEffectActive();
    // Damage without a source counts as None and therefore shows the machine gun hit.
    const auto type = source ? source->damageType : DamageType::None;
    if (type == DamageType::Missile || type == DamageType::AreaExplosion) {
        gameplayAircraftVisuals->PlayMissileHitEffect(shielded);
    } else {
        gameplayAircraftVisuals->PlayMachineGunHitEffect(shielded);
    }
}

/// Returns the point at which the jet hit the ground or sea. Between two physics steps, a fast jet moves so deep into
/// the ground that its explosion would be hidden.
Vector3 AnimationSystem::PlaceOfCrash() const {
    constexpr float Seconds = 0.25f;  // long enough for low frame rates, too
    constexpr uint32_t Ground = MaskOfLayers({Layer::Default, Layer::Water});
    // Looks back along the path of the last quarter of a second, assuming constant velocity. At a
    // speed of 200, the ray starts 50 behind the jet and ends at its present position. If it hits
    // nothing, that position is returned.
    const Vector3 end = jetTransform->Position(), way = physicsComponent->velocity * Seconds;
    Engine::RayHit hit;
    return Engine::Physics::Of(GetWorld()).Raycast(end - way, way, Length(way), Ground, hit) ? hit.point : end;
}

// Swaps the jet for a wreck. A source with the type None is treated as a crash, so the jet is
// first moved back to the surface; a missing source moves nothing. If the pool has no wreck, the
// method returns before it changes anything, and the jet isn't moved either.
void AnimationSystem::HandleDestroyed(const DamageSource* source) {
    IBrokenJet* wreck = TemplatePoolCollection::Current().BrokenJet().Get();
    if (!wreck) return;
    Engine::Entity& entity = dynamic_cast<Engine::Component&>(*wreck).Owner();
    // Moves the jet as well, because the camera follows it.
    if (source && source->damageType == DamageType::None) Owner().SetPosition(PlaceOfCrash());
    // Read after the possible move above, so that the wreck starts at the point of impact.
    entity.SetPosition(jetTransform->Position());
    wreck->SetVelocity(physicsComponent->velocity);
    auto* broken = dynamic_cast<BrokenJetSystem*>(wreck);
    // Both casts must succeed. Otherwise the wreck keeps the rotation and look it already has, but
    // still gets position and velocity.
    if (auto* whole = dynamic_cast<GameplayAircraftVisualsController*>(gameplayAircraftVisuals); broken && whole) {
        entity.SetRotation(jetTransform->Rotation());
        // Takes the mesh and base texture of the far model, so the wreck shows the paint that this
        // jet's material has now.
        broken->SetAircraft(whole->FarLook().mesh, whole->FarLook().SharedMaterial()->GetTexture("_BaseMap"));
    }
    // Activated last, so that the wreck doesn't appear with the place or look of an earlier use.
    entity.SetActive(true);
}

}  // namespace Stratolance::Match
