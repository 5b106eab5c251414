/*
 * Runs a whole practice match on its own. OnCreate fills the configs, describes the match in
 * ClientData and starts LoadMatch, which loads the scenes and initializes the match controller.
 * Its start event leads to Start, which creates effects, controls and display; until then these
 * are empty, and the frame methods check for that. From there OnFrame passes input to the player's
 * jet and OnLateFrame refreshes what is seen, while the match reports back through the interfaces
 * that AirCombat implements.
 */
#include <optional>

#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/match/EnvironmentData.h"
#include "engine/ui/Tween.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/client/PracticeMatch.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/render/aircraft/AircraftVisualCollection.h"
#include "match/render/aircraft/GameplayAircraftVisualsController.h"
#include "scenes/combat/Controls.h"
#include "scenes/combat/Display.h"
#include "scenes/combat/Effects.h"

using namespace Engine;
using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// A practice match over the archipelago, for who starts the game without a hangar.
class AirCombat : public Component, private IDeathLog, private IPlayerHud, private IShipProgression {
public:
    // Keeps the pointer and not a copy, so the text has to live as long as the component. String
    // literals do.
    explicit AirCombat(const char* gamemode = "deathmatch") : gamemode(gamemode) {}
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    Task<> LoadMatch();
    void Describe();
    void Start();
    void ShowResult(const MatchResult& result);

    void AppendLog(const Player* cause, const Player& target, DamageType damageType) override;
    void SetHudAndSubviewsActive(bool visible) override;
    void SetTimer(float eta, bool infinite) override;

    const char* gamemode;
    RemoteConfigCollection configs;
    std::optional<GameCollections> collections;
    AircraftVisualCollection aircrafts;
    IPlayerAccount account;
    IMatchAnalytics analytics;
    MatchControllerClient* match = nullptr;
    std::vector<ShownJet> jets;
    std::optional<CombatEffects> effects;
    std::optional<CombatControls> controls;
    Ref<CombatDisplay> display;
    Subscriptions subscriptions;
};

// Only the mode differs. A type for each one lets them be registered and chosen separately.
struct PayloadCombat : AirCombat {
    PayloadCombat() : AirCombat("payload") {}
};
struct SkirmishCombat : AirCombat {
    SkirmishCombat() : AirCombat("skirmish") {}
};
struct FreeForAllCombat : AirCombat {
    FreeForAllCombat() : AirCombat("freeForAll") {}
};
const RegisterComponents<AirCombat, PayloadCombat, SkirmishCombat, FreeForAllCombat> registered;

void AirCombat::OnCreate() {
    auto& time = GetWorld().Time();
    // Pictures take longer than the time that they show.
    if (!GetWorld().Options().realTime) {
        // Ties the date to the world's own time: after 90 unscaled seconds it is 00:01:30 on the
        // first of January, however long the pictures took.
        time.SetWallClock([&time] { return DateTime(2026, 1, 1) + TimeSpan::FromSeconds(time.UnscaledNow()); });
    }
    const ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    // Built from the configs, so it has to wait until they are filled.
    collections.emplace(configs);
    Describe();
    // Nobody waits for this task. OnCreate returns while the scenes are still loading, and frames
    // pass before there is a match.
    LoadMatch();
}

void AirCombat::Describe() {
    protos::MatchPlayer player;
    player.set_id("player");
    player.set_name("You");
    player.set_team_id(1);
    player.set_aircraft_id("titan");
    auto carry = [](auto& item, const char* id, int amount) {
        item.set_item_id(id);
        item.set_amount(amount);
    };
    carry(*player.add_countermeasures(), "flare_1", 12);
    ClientData& data = ClientData::Current();
    data.matchData = {.matchInfo = DescribePractice(configs, gamemode, "archipelago", player,
                                                    {"Heron", "Siskin", "Curlew", "Plover", "Magpie"})};
    data.playerId = player.id();
    // These are plain pointers to members of this component, so they are good only as long as it
    // lives.
    data.configs = &configs;
    data.collections = &*collections;
}

Task<> AirCombat::LoadMatch() {
    // Loading takes a while, and the component may be destroyed meanwhile. The Ref then tests
    // false, and nothing of this may be touched after that, not even to load the second scene.
    Ref<AirCombat> self = this;
    const std::string map = configs.EnvironmentData().GetSceneNameByKey("archipelago");
    // One after the other, the map first, and additively, so that the scene with this component
    // stays.
    for (const std::string& scene : {map, std::string("MatchScene")}) {
        auto loading = GetWorld().GetScenes().Load(scene, LoadMode::Additive);
        co_await loading;
        if (!self) co_return;
    }
    match = ComponentsContainer<MatchControllerClient>::First();
    MatchViews views;
    views.hud = this;
    views.deathLog = this;
    views.shipProgression = this;
    // Subscribed before Initialize, so that an event raised during it isn't missed.
    subscriptions += match->OnMatchStarted.Subscribe([this](const std::string&) { Start(); });
    subscriptions +=
        match->OnMatchEnded.Subscribe([this](auto&, const MatchResult& result, int) { ShowResult(result); });
    match->Initialize({views, aircrafts, account, analytics});
}

void AirCombat::Start() {
    effects.emplace();
    controls.emplace();
    // The display takes the first jet in its list for the player's own, so ActiveJets has to begin
    // with that one.
    for (JetSystemsController* jet : match->ActiveJets()) {
        // The cast is to a reference, so visuals of another type throw std::bad_cast instead of
        // giving null.
        auto& look = dynamic_cast<GameplayAircraftVisualsController&>(*jet->GameplayAircraftVisuals()).Look();
        jets.push_back({jet, &look, jet->Get<NameComponent>()->playerName,
                        jet->teamComponent->team == match->PlayerJet().teamComponent->team});
    }
    display = &CombatDisplay::Show(*ComponentsContainer<MainCameraComponent>::First()->Camera());
    display->jets = jets;
    display->SetHint(CombatControls::Help);
    CallLater(*this, 20, [this] { display->SetHint(""); });
    subscriptions += match->PlayerJet().Get<MachineGunSystem>()->OnBulletHit.Subscribe([this] { display->ShowHit(); });
}

void AirCombat::ShowResult(const MatchResult& result) {
    // The same id that Describe gives the player; the two have to agree.
    display->Announce(result.IsPlayerWinner("player") ? "Victory" : "Defeat");
    display->SetHint("");
    // With controls empty, OnFrame passes on no more input and OnLateFrame takes the cursor off
    // the display.
    controls.reset();
}

void AirCombat::AppendLog(const Player* cause, const Player& target, DamageType damageType) {
    // The colour tells whose loss it is: reddish for the player's own team, bluish for the others.
    // Without a cause the line names only the target, as in "You crashed".
    const Team own = match->PlayerJet().teamComponent->team;
    const Color color = target.team == own ? Color::Rgb(0xFF8A78) : Color::Rgb(0x8CDCFF);
    if (cause) return display->Report(cause->name + "  ›  " + target.name, color);
    const bool byJet = damageType == DamageType::JetCollision;
    display->Report(target.name + (byJet ? " hit another jet" : " crashed"), color);
}

void AirCombat::SetHudAndSubviewsActive(bool visible) {
    if (display) display->Owner().SetActive(visible);
}

// Both arguments go unused: the call serves as a regular moment to fetch the scores. int(team) - 1
// has to give 0 and 1, the two places that the display's score line reads.
void AirCombat::SetTimer(float, bool) {
    if (!display) return;
    for (Team team : {Team::TeamId1, Team::TeamId2}) {
        display->kills[int(team) - 1] = match->MatchReferee()->EvaluateTeamScore(team);
    }
}

void AirCombat::OnFrame() {
    if (controls) controls->Update(*match->PlayerJet().Get<InputComponent>(), GetWorld().Time().Delta());
}

void AirCombat::OnLateFrame() {
    // Start fills effects first and display soon after in the same call, so this one check covers
    // both.
    if (!effects) return;
    const auto& physics = *match->PlayerJet().Get<PhysicsComponent>();
    // The wind follows the share of top speed, and the lower bound of 1 keeps a speedMax of zero
    // from dividing.
    effects->ShowWind(Camera::Main()->Owner(), Length(physics.velocity) / std::max(physics.speedMax, 1.0f));
    display->cursor = controls && controls->WithMouse() ? std::optional(controls->Stick()) : std::nullopt;
    display->Refresh();
}

}  // namespace
