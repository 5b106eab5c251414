#include <optional>

#include "data/match/MissileData.h"
#include "engine/ui/Tween.h"
#include "match/jets/MatchScene.h"
#include "match/jets/bots/Dogfight.h"
#include "match/jets/player/CameraSystem.h"
#include "match/jets/player/SmoothMotion.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "scenes/combat/Controls.h"
#include "scenes/combat/Display.h"
#include "scenes/combat/Effects.h"
#include "scenes/combat/JetLook.h"
#include "scenes/combat/Sounds.h"

using namespace Engine;
using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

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
    void ShowWreck(JetSystemsController& jet);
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
    SmoothMotion* motion = nullptr;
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
    match.emplace("match/PoolsShown");
    motion = &Entity::Create("Motion").Add<SmoothMotion>();  // enabled before this one, and so works before it
    fight.emplace(*match);
    AddPilots();
}

void AirCombat::BuildIslands() {
    MakeEntity({{"name", "Islands"},
                {"components", {{{"type", "MapGround"}, {"map", Map}}, {{"type", "MapScenery"}, {"map", Map}}}}},
               GetScene(), nullptr, "AirCombat");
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
        motion->Add(shown.jet->Owner(), *shown.look);
        ListenTo(shown);
    }
    subscriptions += jets.front().jet->Get<MachineGunSystem>()->OnBulletHit.Subscribe([this] { display->ShowHit(); });
    motion->Add(chaseCamera->Owner(), camera->Owner());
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
}

void AirCombat::ListenTo(const ShownJet& shown) {
    JetSystemsController& jet = *shown.jet;
    subscriptions += jet.healthComponent->OnDestroyed.Subscribe([this, shown](const DamageSource* source) {
        ShowWreck(*shown.jet);
        ReportKill(shown, source);
    });
    subscriptions += jet.Get<MachineGunSystem>()->OnShot.Subscribe(
        [this](BulletComponent& bullet) { effects->Flash(bullet.Owner().Position()); });
    subscriptions += jet.Get<CountermeasureComponent>()->OnShot.Subscribe([this, &jet](const std::string&) {
        const Entity& owner = jet.Owner();
        const Vector3 velocity = jet.Get<PhysicsComponent>()->velocity * 0.7f;
        for (float side : {-1.0f, -0.4f, 0.4f, 1.0f}) {
            effects->DropFlare(owner.Position() - owner.Forward() * 6,
                               velocity + owner.Right() * (side * 28) - owner.Up() * 14);
        }
    });
}

void AirCombat::ShowWreck(JetSystemsController& jet) {
    IBrokenJet* wreck = match->pools->BrokenJet().Get();
    Entity& entity = dynamic_cast<Component&>(*wreck).Owner();
    entity.SetPlace(jet.Owner().Position(), jet.Owner().Rotation());
    wreck->SetVelocity(jet.Get<PhysicsComponent>()->velocity);
    entity.SetActive(true);
}

void AirCombat::ReportKill(const ShownJet& victim, const DamageSource* source) {
    const int killer = source ? source->jetIndex : -1;
    const bool byOther = killer >= 0 && killer != victim.jet->idComponent->jetIndex && size_t(killer) < jets.size();
    const Color color = victim.friendly ? Color::Rgb(0xFF8A78) : Color::Rgb(0x8CDCFF);
    if (!byOther) {
        const bool byJet = source && source->damageType == DamageType::JetCollision;
        return display->Report(victim.name + (byJet ? " hit another jet" : " hit the ground"), color);
    }
    ++display->kills[jets[size_t(killer)].friendly ? 0 : 1];
    display->Report(jets[size_t(killer)].name + "  ›  " + victim.name, color);
    if (killer == 0) display->Announce(victim.name + " is down");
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
        CallLater(*this, 20, [this] { display->SetHint(""); });
    }
    controls->Update(*own.Get<InputComponent>(), GetWorld().Time().Delta());
}

void AirCombat::OnLateFrame() {
    if (!flying) return;
    camera->fieldOfView = chaseCamera->fieldOfView;
    for (JetLook& look : looks) look.Update(GetWorld().Time().Delta());
    const auto& physics = *jets.front().jet->Get<PhysicsComponent>();
    effects->ShowWind(camera->Owner(), Length(physics.velocity) / std::max(physics.speedMax, 1.0f));
    effects->Update(GetWorld().Time().Delta());
    sounds->Update();
    display->cursor = controls->WithMouse() ? std::optional(controls->Stick()) : std::nullopt;
    display->Refresh();
}

}  // namespace
