/*
 * Plays a practice match with its whole HUD, without passing through any menu. OnCreate fills the
 * shared ClientData with default configs and an invented player, and starts loading the texts.
 * When these are loaded, LoadMatch adds the map and the match scene, and MakeViews then creates
 * the views and hands them to the match controller found there. ClientData keeps pointers to
 * members of this component, so the component has to outlive the match.
 */
#include <optional>

#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/client/PracticeMatch.h"
#include "match/hud/death/DeathLogView.h"
#include "match/hud/display/GameplayView.h"
#include "match/hud/intro/TimerView.h"
#include "match/hud/progress/ShipProgressionView.h"
#include "match/hud/radar/FullMapView.h"
#include "match/hud/results/ScoreTableView.h"
#include "match/render/aircraft/AircraftVisualCollection.h"

using namespace Engine;
using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// A practice match with the complete HUD. The subclasses choose other game modes.
class HudFlight : public Component {
public:
    // Stores the pointer without copying the text, so pass a string literal or something else that
    // outlives the component.
    explicit HudFlight(const char* gamemode = "deathmatch") : gamemode(gamemode) {}
    void OnCreate() override;

private:
    Task<> LoadMatch();
    void MakeViews();

    const char* gamemode;
    RemoteConfigCollection configs;
    // Optional because it is built from configs, which get their defaults only in OnCreate.
    std::optional<GameCollections> collections;
    AircraftVisualCollection aircrafts;
    IPlayerAccount account;
    IMatchAnalytics analytics;
    MatchControllerClient* match = nullptr;
    Ref<GameplayView> hud;
    // Owns the controllers. MakeViews hands out raw pointers to them, so nothing may be removed
    // while the match or a subscription uses them.
    std::vector<std::unique_ptr<ViewController>> controllers;
    // Members are destroyed in reverse order, so these go before the controllers that their
    // callbacks point to.
    Subscriptions subscriptions;
};
// With a type for each mode, the mode follows from the component's name and needs no constructor
// argument.
struct PayloadHudFlight : HudFlight {
    PayloadHudFlight() : HudFlight("payload") {}
};
struct SkirmishHudFlight : HudFlight {
    SkirmishHudFlight() : HudFlight("skirmish") {}
};
struct FreeForAllHudFlight : HudFlight {
    FreeForAllHudFlight() : HudFlight("freeForAll") {}
};
const RegisterComponents<HudFlight, PayloadHudFlight, SkirmishHudFlight, FreeForAllHudFlight> registeredFlights;

void HudFlight::OnCreate() {
    auto& time = GetWorld().Time();
    if (!GetWorld().Options().realTime) {
        // Derives the date from game time, so that whatever depends on the date is the same in
        // each run: after 90 unscaled seconds, the clock shows 00:01:30 on its fixed first day.
        // With the realTime option, the clock is left alone.
        time.SetWallClock([&time] { return DateTime(2026, 1, 1) + TimeSpan::FromSeconds(time.UnscaledNow()); });
    }
    Settings::Load();
    const char* language = std::getenv("STRATOLANCE_LANGUAGE");
    auto& texts = Entity::Create("Texts").Add<LocalizationManager>();
    texts.Initialize(language ? std::optional<std::string>(language) : std::nullopt);
    texts.StartLoadLanguageStrings([this] { LoadMatch(); });

    const ContentConfiguration content;
    content.SetDefaults(configs);
    collections.emplace(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());

    protos::MatchPlayer player;
    player.set_id("player");
    player.set_name("You");
    player.set_team_id(1);
    player.set_aircraft_id("titan");
    // The add_ functions append an item that the player message owns and return a pointer to it,
    // which is why the calls dereference it.
    auto carry = [](auto& item, const char* id, int amount) {
        item.set_item_id(id);
        item.set_amount(amount);
    };
    carry(*player.add_countermeasures(), "flare_1", 12);
    carry(*player.add_missiles(), "missile_fast_1", 8);
    carry(*player.add_enhancements(), "heal_small_1", 2);
    carry(*player.add_enhancements(), "attack_double_damage_1", 2);
    ClientData& data = ClientData::Current();
    data.matchData = {.matchInfo = DescribePractice(configs, gamemode, "archipelago", player,
                                                    {"Heron", "Siskin", "Curlew", "Plover", "Magpie"})};
    data.playerId = player.id();
    // These are plain pointers into this component. The collections must have been emplaced by
    // now, because the optional is dereferenced.
    data.configs = &configs;
    data.collections = &*collections;
}

Task<> HudFlight::LoadMatch() {
    // The component can be destroyed while a scene loads. The reference is null then, so check it
    // after each co_await before touching a member.
    Ref<HudFlight> self = this;
    const std::string map = configs.EnvironmentData().GetSceneNameByKey("archipelago");
    // Loads one scene after the other, the map first. Additive loading keeps what is already
    // there, including this component.
    for (const std::string& scene : {map, std::string("MatchScene")}) {
        auto loading = GetWorld().GetScenes().Load(scene, LoadMode::Additive);
        co_await loading;
        if (!self) co_return;
    }
    match = ComponentsContainer<MatchControllerClient>::First();
    // Must come after both scenes, because MakeViews dereferences the first player jet, main
    // camera and match controller without checking for null.
    MakeViews();
}

void HudFlight::MakeViews() {
    auto& jet = *ComponentsContainer<PlayerJetComponent>::First();
    auto& camera = *ComponentsContainer<MainCameraComponent>::First()->Camera();
    const std::string map = std::string("MapTexture_archipelago_") + gamemode;
    hud = &MakeView<GameplayView>();
    hud->Setup({jet, camera, collections->consumables, configs, map, true, 6000});

    // Activates the view, presents the controller and takes ownership of it. The returned pointer
    // stays valid when the vector grows, because only the unique_ptr moves, not the controller.
    auto add = [&](auto controller) {
        auto& added = *controller;
        added.View()->Owner().SetActive(true);
        added.Present();
        controllers.push_back(std::move(controller));
        return &added;
    };
    MatchViews views;
    views.hud = hud.Get();
    auto progress = add(std::make_unique<ShipProgressionViewController>(gamemode));
    auto log = add(std::make_unique<DeathLogViewController>(*jet.Get<TeamComponent>()));
    auto table = add(std::make_unique<ScoreTableViewController>());
    auto fullMap = add(std::make_unique<FullMapViewController>());
    fullMap->Setup(*jet.Get<TeamComponent>(), camera, RadarType::FullMap, map);
    views.timer = add(std::make_unique<TimerViewController>(ClientData::Current().matchData));
    views.shipProgression = progress;
    views.deathLog = log;
    views.scoreTable = table;
    hud->AddToHudSubviews(progress->View()->Owner());
    hud->AddToHudSubviews(log->View()->Owner());
    subscriptions += hud->OnRadarClicked.Subscribe([fullMap] { fullMap->ToggleView(); });
    subscriptions += progress->View()->OnProgressionPressed.Subscribe([table] { table->View()->Show(); });
    // Ships, scores and the referee are read when the match starts, not now. The subscription has
    // to precede Initialize below, so that the start can't be missed.
    subscriptions += match->OnMatchStarted.Subscribe([this, table, &jet](const std::string& mode) {
        ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::Gameplay);
        hud->SetGameMode(mode);
        hud->SetToastShips(match->Ships().ActiveShips(), mode);
        table->View()->Setup(mode, jet.Get<IdComponent>()->jetIndex, *jet.Get<TeamComponent>(),
                             ComponentsContainer<ScoreComponent>::ListIterator(), *match->MatchReferee());
    });
    hud->Owner().SetActive(true);
    // Comes last, when the views exist and their events are connected.
    match->Initialize({views, aircrafts, account, analytics});
}

}  // namespace
