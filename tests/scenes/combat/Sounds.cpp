#include "scenes/combat/Sounds.h"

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
    MissileExplosion = 1656671036,
    FlareDropped = 2112726472,
    Respawn = 2445154067,
};
}  // namespace

CombatSounds::CombatSounds(const std::vector<ShownJet>& jets) : jets(jets) {
    for (int i = 0; i < 8; ++i) places.push_back(&Entity::Create("Sound").Add<SoundObject>());
    Audio& audio = Audio::Current();
    for (const ShownJet& shown : jets) {
        const bool own = &shown == &jets.front();
        auto& sound = shown.look->GetOrAdd<SoundObject>();
        const uint64_t source = sound.Id();
        sources.push_back(source);
        auto post = [&audio, source](uint32_t event) { audio.Post(event, source); };
        post(own ? OwnEngine : OtherEngine);
        JetSystemsController& jet = *shown.jet;
        subscriptions += jet.Get<MachineGunSystem>()->OnShootingChanged.Subscribe([post, own](bool shoots) {
            post(own ? shoots ? GunOn : GunOff : shoots ? OtherGunOn : OtherGunOff);
        });
        subscriptions +=
            jet.Get<JetMissileSystem>()->OnShot.Subscribe([post](MissileComponent&, int32_t) { post(MissileLaunch); });
        subscriptions +=
            jet.Get<CountermeasureComponent>()->OnShot.Subscribe([post](const std::string&) { post(FlareDropped); });
        subscriptions += jet.healthComponent->OnDestroyed.Subscribe(
            [post, own](const DamageSource*) { post(own ? OwnJetDestroyed : JetDestroyed); });
        if (!own) continue;
        subscriptions += jet.healthComponent->OnDamaged.Subscribe([post](const DamageSource*, float) { post(JetHit); });
        subscriptions += jet.healthComponent->OnRevived.Subscribe([post] { post(Respawn); });
        post(Wind);
    }
}

uint64_t CombatSounds::At(Vector3 place) {
    SoundObject& source = *places[nextPlace++ % places.size()];
    source.Owner().SetPosition(place);
    return source.Id();
}
void CombatSounds::Explosion(Vector3 place) {
    Audio::Current().Post(MissileExplosion, At(place));
}

void CombatSounds::Update() {
    Audio& audio = Audio::Current();
    JetSystemsController& own = *jets.front().jet;
    const auto& physics = *own.Get<PhysicsComponent>();
    const uint64_t source = sources.front();
    const bool alive = own.healthComponent->IsAlive();
    audio.SetParameter("jet_engine_power", alive ? 30 + 70 * physics.thrust : 0, source);
    audio.SetParameter("jet_engine_velocity", 100 * Length(physics.velocity) / std::max(physics.speedMax, 1.0f),
                       source);

    const bool nowLocked = own.Get<TargetComponent>()->HasLock();
    if (nowLocked && !locked) audio.Post(TargetLocked, source);
    locked = nowLocked;
    const bool nowWarned = alive && own.Get<TargetableComponent>()->HasMissile();
    if (nowWarned != warned) audio.Post(nowWarned ? MissileWarning : StopMissileWarning, source);
    warned = nowWarned;
}
