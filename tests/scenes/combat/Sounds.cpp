/*
 * Translates what happens in a fight into numbered audio events. The constructor subscribes to
 * each jet's guns, missiles, flares and destruction, and for the player's jet also to damage and
 * revival. Update covers what has to be looked up each frame: the engine's parameters, the target
 * lock and the missile warning.
 */
#include "scenes/combat/Sounds.h"

#include <algorithm>

#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"

using namespace Engine;
using namespace Stratolance::Match;

namespace {
// Numbers of content/audio/Events.json
enum : uint32_t {
    OwnEngine = 2656400789,
    OtherEngine = 2507125105,
    Wind = 3085578291,
    GunOn = 4247610738,
    GunOff = 1715819636,
    OtherGunOn = 3878310011,
    OtherGunOff = 916382757,
    TargetLocked = 3382220426,
    OwnJetDestroyed = 2618268413,
    JetDestroyed = 22289112,
    JetHit = 638682648,
    MissileWarning = 4050488611,
    StopMissileWarning = 2061198133,
    MissileLaunch = 3932056614,
    MissileFlight = 1845888011,
    StopMissileFlight = 2804809825,
    MissileExplosion = 1656671036,
    FlareDropped = 2112726472,
    Respawn = 2445154067,
};
}  // namespace

CombatSounds::CombatSounds(const std::vector<ShownJet>& jets)
    : jets(jets), source(jets.front().look->GetOrAdd<SoundObject>().Id()) {
    for (const ShownJet& shown : jets) ListenTo(shown);
    auto post = [this](uint32_t event) { Audio::Current().Post(event, source); };
    HealthComponent& health = *jets.front().jet->healthComponent;
    subscriptions += health.OnDamaged.Subscribe([post](const DamageSource*, float) { post(JetHit); });
    subscriptions += health.OnRevived.Subscribe([post] { post(Respawn); });
    post(Wind);
}

void CombatSounds::ListenTo(const ShownJet& shown) {
    // The player's jet is recognised by its address, so this needs a reference to the element in
    // the vector; a copy would count as another's jet.
    const bool own = &shown == &jets.front();
    // The callbacks keep the sound object's number and not the ShownJet, so they don't depend on
    // where the vector stores it.
    auto post = [id = shown.look->GetOrAdd<SoundObject>().Id()](uint32_t event) { Audio::Current().Post(event, id); };
    JetSystemsController& jet = *shown.jet;
    subscriptions += jet.Get<MachineGunSystem>()->OnShootingChanged.Subscribe([post, own](bool shoots) {
        post(own ? shoots ? GunOn : GunOff : shoots ? OtherGunOn : OtherGunOff);
    });
    subscriptions += jet.Get<JetMissileSystem>()->OnShot.Subscribe([this, post](MissileComponent& missile, int32_t) {
        post(MissileLaunch);
        ListenTo(missile);
    });
    subscriptions +=
        jet.Get<CountermeasureComponent>()->OnShot.Subscribe([post](const std::string&) { post(FlareDropped); });
    subscriptions += jet.healthComponent->OnDestroyed.Subscribe(
        [post, own](const DamageSource*) { post(own ? OwnJetDestroyed : JetDestroyed); });
    post(own ? OwnEngine : OtherEngine);
}

void CombatSounds::ListenTo(MissileComponent& missile) {
    const uint64_t id = missile.Owner().GetOrAdd<SoundObject>().Id();
    Audio::Current().Post(MissileFlight, id);
    // A pooled missile can be fired again. Its flight sound starts every time, but a second
    // subscription would play each explosion twice.
    if (std::find(missiles.begin(), missiles.end(), &missile) != missiles.end()) return;
    missiles.push_back(&missile);
    subscriptions += missile.OnExploded.Subscribe([id] {
        Audio::Current().Post(StopMissileFlight, id);
        Audio::Current().Post(MissileExplosion, id);
    });
}

void CombatSounds::Update() {
    Audio& audio = Audio::Current();
    JetSystemsController& own = *jets.front().jet;
    const auto& physics = *own.Get<PhysicsComponent>();
    const bool alive = own.healthComponent->IsAlive();
    const float speed = Length(physics.velocity) / std::max(physics.speedMax, 1.0f);
    // A living engine idles at 30 and reaches 100 at full thrust; thrust 0.5 gives 65.
    audio.SetParameter("jet_engine_power", alive ? 30 + 70 * physics.thrust : 0, source);
    audio.SetParameter("jet_engine_velocity", 100 * speed, source);

    const bool nowLocked = own.Get<TargetComponent>()->HasLock();
    if (nowLocked && !locked) audio.Post(TargetLocked, source);
    locked = nowLocked;
    // Death counts as the end of the warning, so the stop event is posted even if a missile is
    // still on its way.
    const bool nowWarned = alive && own.Get<TargetableComponent>()->HasMissile();
    if (nowWarned != warned) audio.Post(nowWarned ? MissileWarning : StopMissileWarning, source);
    warned = nowWarned;
}
