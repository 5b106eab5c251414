#include <optional>

#include "data/match/MissileData.h"
#include "match/jets/MatchScene.h"
#include "match/jets/bots/Dogfight.h"
#include "match/jets/player/CameraSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "scenes/combat/Clouds.h"
#include "scenes/combat/Controls.h"
#include "scenes/combat/Display.h"
#include "scenes/combat/Effects.h"
#include "scenes/combat/JetLook.h"
#include "scenes/combat/Sounds.h"

using namespace Engine;
using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// Shows what moves once per tick where it is between two of them: pictures come more often than ticks.
class SmoothMotion {
public:
    void Add(const Entity& source, Entity& shown) {
        const Pose pose{source.Position(), source.Rotation()};
        movers.push_back({&source, &shown, pose, pose});
    }
    void Tick() {
        constexpr float Jump = 100;  // it was put somewhere else
        for (Mover& mover : movers) {
            const Pose pose{mover.source->Position(), mover.source->Rotation()};
            mover.before = Distance(pose.position, mover.now.position) < Jump ? mover.now : pose;
            mover.now = pose;
        }
    }
    void Show(float share) {
        for (Mover& mover : movers) {
            mover.shown->SetPlace(Lerp(mover.before.position, mover.now.position, share),
                                  Lerp(mover.before.rotation, mover.now.rotation, share));
        }
    }

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    struct Mover {
        const Entity* source;
        Entity* shown;
        Pose before, now;
    };
    std::vector<Mover> movers;
};

constexpr const char* Map = "archipelago";

struct Pilot {
    const char* name;
    const char* aircraft;
    const char* look;
    Team team;
};
constexpr Pilot Pilots[] = {
    {"You", "shadow", "titan", Team::TeamId1},      {"Heron", "dart", "swallow", Team::TeamId1},
    {"Siskin", "dart", "dart", Team::TeamId1},      {"Curlew", "shadow", "shadow", Team::TeamId2},
    {"Plover", "dart", "sickle", Team::TeamId2},    {"Magpie", "titan", "manta", Team::TeamId2},
    {"Bunting", "shadow", "shadow", Team::TeamId2},
};

/// A fight over the archipelago: six bots, and a jet to fly. A bot flies that one, too, until somebody takes the
/// controls.
class AirCombat final : public Component {
public:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void BuildIslands();
    void AddPilots();
    void AddCamera();
    void ListenTo(const ShownJet& shown);
    void Start();
    void ReportKill(const ShownJet& victim, const DamageSource* source);

    std::optional<MatchScene> match;
    std::optional<Dogfight> fight;
    HeadlessAircraftCollection aircrafts;
    std::vector<Task<>> launches;

    std::vector<ShownJet> jets;
    std::vector<JetLook> looks;
    std::optional<CombatEffects> effects;
    std::optional<CombatSounds> sounds;
    std::optional<CombatControls> controls;
    CombatDisplay* display = nullptr;
    PuffClouds* clouds = nullptr;
    SmoothMotion motion;
    /// Flies behind the jet in ticks; the shown one follows it smoothly.
    Camera *chaseCamera = nullptr, *camera = nullptr;
    Subscriptions subscriptions;
    bool flying = false, taken = false;
};
const RegisterComponents<AirCombat> registered;

void AirCombat::OnCreate() {
    auto& time = GetWorld().Time();
    // Pictures take longer than the time that they show.
    if (!GetWorld().Options().realTime) {
        time.SetWallClock([&time] { return DateTime(2026, 1, 1) + TimeSpan::FromSeconds(time.UnscaledNow()); });
    }
    BuildIslands();
    match.emplace();
    fight.emplace(*match);
    AddPilots();
}

void AirCombat::BuildIslands() {
    MakeEntity({{"name", "Islands"},
                {"components", {{{"type", "MapGround"}, {"map", Map}}, {{"type", "MapScenery"}, {"map", Map}}}}},
               GetScene(), nullptr, "AirCombat");
    clouds = &Entity::Create("Clouds").Add<PuffClouds>();
    clouds->Build(CloudField(CloudRecipe::Preset(Map)), SkyRecipe::Preset("day"));
}

void AirCombat::AddPilots() {
    for (const Pilot& pilot : Pilots) {
        auto& jet = fight->AddBot(pilot.team);
        const bool own = jets.empty();
        if (own) jet.Owner().Add<PlayerJetComponent>();
        auto& flares = *jet.Get<CountermeasureComponent>();
        flares.countermeasureId = "flare_1";
        flares.amount = own ? 12 : 4;
        looks.emplace_back(jet, pilot.look);
        jets.push_back({&jet, &looks.back().Root(), pilot.name, pilot.team == Team::TeamId1});
        launches.push_back(fight->Launch(jet, pilot.aircraft, aircrafts));
    }
}

void AirCombat::Start() {
    flying = true;
    effects.emplace();
    AddCamera();
    sounds.emplace(jets);
    controls.emplace();
    display = &CombatDisplay::Show(*camera);
    display->jets = jets;
    display->SetHint("Move the mouse or press a key to take the controls");
    for (const ShownJet& shown : jets) {
        motion.Add(shown.jet->Owner(), *shown.look);
        ListenTo(shown);
    }
    motion.Add(chaseCamera->Owner(), camera->Owner());
    subscriptions += match->clock->OnLateTick.Subscribe([this](int) { motion.Tick(); });
    subscriptions += match->pools->Bullet().OnHit.Subscribe(
        [this](BulletComponent& bullet) { effects->Spark(bullet.Owner().Position()); });
}

void AirCombat::AddCamera() {
    auto make = [](const char* name) {
        Entity& entity = Entity::Create(name);
        entity.SetActive(false);
        auto& made = entity.Add<Camera>();
        made.nearPlane = 0.5f;
        made.farPlane = 40000;
        made.fieldOfView = 58;
        return &made;
    };
    chaseCamera = make("Chase camera");
    chaseCamera->SetEnabled(false);
    chaseCamera->Owner().Add<CameraSystem>().jet = jets.front().jet;
    camera = make("Camera");
    camera->Owner().Add<AudioListener>();
    for (Camera* one : {chaseCamera, camera}) one->Owner().SetActive(true);
    chaseCamera->Get<CameraSystem>()->UpdatePosition(1);
    clouds->camera = camera;
}

void AirCombat::ListenTo(const ShownJet& shown) {
    JetSystemsController& jet = *shown.jet;
    subscriptions += jet.healthComponent->OnDestroyed.Subscribe([this, shown](const DamageSource* source) {
        effects->Explode(shown.jet->Owner().Position(), true);
        ReportKill(shown, source);
    });
    subscriptions += jet.Get<MachineGunSystem>()->OnShot.Subscribe([this](BulletComponent& bullet) {
        effects->Follow(bullet);
        effects->Flash(bullet.Owner().Position());
    });
    subscriptions += jet.Get<JetMissileSystem>()->OnShot.Subscribe(
        [this](MissileComponent& missile, int32_t) { effects->Follow(missile); });
    subscriptions += jet.Get<CountermeasureComponent>()->OnShot.Subscribe([this, &jet](const std::string&) {
        const Entity& owner = jet.Owner();
        const Vector3 velocity = jet.Get<PhysicsComponent>()->velocity * 0.7f;
        for (float side : {-1.0f, -0.4f, 0.4f, 1.0f}) {
            effects->DropFlare(owner.Position() - owner.Forward() * 6,
                               velocity + owner.Right() * (side * 28) - owner.Up() * 14);
        }
    });
}

void AirCombat::ReportKill(const ShownJet& victim, const DamageSource* source) {
    const int killer = source ? source->jetIndex : -1;
    const bool byOther = killer >= 0 && killer != victim.jet->idComponent->jetIndex && size_t(killer) < jets.size();
    const Color color = victim.friendly ? Color::Rgb(0xFF8A78) : Color::Rgb(0x8CDCFF);
    if (!byOther) return display->Report(victim.name + " crashed", color);
    ++display->kills[jets[size_t(killer)].friendly ? 0 : 1];
    display->Report(jets[size_t(killer)].name + "  ›  " + victim.name, color);
}

void AirCombat::OnFrame() {
    if (!flying) {
        for (auto& launch : launches) {
            if (!launch.Done()) return;
            launch.Result();
        }
        Start();
    }
    JetSystemsController& own = *jets.front().jet;
    if (controls->Used() && !taken) {
        taken = true;
        own.Get<JetAISystem>()->SetEnabled(false);
        own.Get<TargetComponent>()->machineGunAutoShoot = false;
        display->SetHint(CombatControls::Help);
    }
    controls->Update(*own.Get<InputComponent>(), GetWorld().Time().Delta());
}

void AirCombat::OnLateFrame() {
    if (!flying) return;
    const NetTime& now = NetTime::Now();
    const float share = Clamp01(now.time / Match::Clock::DeltaTime - float(now.tick));
    motion.Show(share);
    camera->fieldOfView = chaseCamera->fieldOfView;
    for (JetLook& look : looks) look.Update(GetWorld().Time().Delta());
    effects->Update(share);
    for (Vector3 place : effects->TakeExplosions()) sounds->Explosion(place);
    sounds->Update();
    clouds->Face();
    display->cursor = controls->WithMouse() ? std::optional(controls->Stick()) : std::nullopt;
    display->Refresh();
}

}  // namespace
