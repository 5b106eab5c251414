/*
 * Starts matches against bots directly, with one component for each kind of game, plus a scripted
 * flight that measures performance. The shared base first brings up localization; its callback
 * then builds configurations, caches, factory, wireframe and initializer in that order, since the
 * later objects are given the earlier ones, and finally loads the match scene. The benchmark
 * flight also subscribes to the start of the match. There it makes the jets harmless and adds a
 * pilot, whose waypoint it watches from frame to frame until the round is over.
 */
#include <cstdio>
#include <optional>

#include "core/IAppDelegate.h"
#include "core/input/ControllerInputManager.h"
#include "core/performance/BenchmarkInvoker.h"
#include "core/performance/Tessal.h"
#include "core/preferences/Settings.h"
#include "core/quality/QualitySystem.h"
#include "core/ticks/TickSystem.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/TessalConfigData.h"
#include "data/match/ControllerInputData.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/state/HealthComponent.h"
#include "match/net/NetTime.h"
#include "match/render/benchmark/BenchmarkAISystem.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/bot.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/GameplayInitializer.h"
#include "showroom/Album.h"
#include "ui/framework/SceneWireframe.h"

using namespace Engine;
using namespace Stratolance;

namespace {

/// Ends the program when the player leaves the match. The hangar would restart the game, because it needs a server.
struct PracticeApplication final : NullAppDelegate {
    void RestartGame() override { World::Current().Quit(); }
};

/// Starts a match against bots without hangar, login and server. The environment variable STRATOLANCE_MAP selects the
/// map; the default is the archipelago.
class Practice : public Component {
public:
    explicit Practice(const char* gamemode, int team = 1) : gamemode(gamemode), team(team) {}

    void OnCreate() override {
        // This component owns the configurations, caches and factory that the match works with, so
        // its entity has to outlive the scene change that LoadMatchScene causes.
        GetWorld().GetScenes().Keep(Owner());
        KeepAlbum();
        Owner().Add<Dravo::LocalizationManager>();
        LocalizationWrapper::Initialize([this] {
            // The callback can arrive when the program is already ending. Then no match is built.
            if (!GetWorld().Quitting()) Begin();
        });
    }

protected:
    const RemoteConfigCollection& Configs() const { return configs; }

private:
    void Begin() {
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        collections.emplace(configs);
        caches.emplace(configs, *collections, Owner().Add<TickSystem>());
        caches->player->UpdatePlayerName("Sparrow");
        caches->player->AddBattle(true);  // the first battle is easier and is measured separately
        MetagameAircraft aircraft;
        aircraft.id = aircraft.aircraftId = "titan";
        caches->aircrafts->AddOwnedAircraft(aircraft);
        caches->aircrafts->SetSelectedAircraft("titan");
        Settings::Load();
        QualitySystem::ApplySettings();
        // Puts eight pieces in stock before the consumable goes into its slot. Slots count from
        // zero for each type separately: the two missiles take 0 and 1, and so do the two
        // enhancements.
        auto carry = [&](ConsumableType type, const char* id, size_t place) {
            caches->consumables->Add(id, 8);
            caches->consumables->AddToLoadout(type, id, place);
        };
        carry(ConsumableType::Countermeasure, "flare_1", 0);
        carry(ConsumableType::Missile, "missile_rapid_fire_1", 0);
        carry(ConsumableType::Missile, "missile_cluster_1", 1);
        carry(ConsumableType::Enhancement, "heal_small_1", 0);
        carry(ConsumableType::Enhancement, "attack_double_damage_1", 1);
        factory.emplace(configs, *collections, application);
        wireframe.emplace(*factory);
        // The factory and the wireframe need each other. The wireframe's constructor takes the
        // factory, so the factory can get the wireframe only afterwards.
        factory->Inject(nullptr, *wireframe, *caches, nullptr);
        initializer.emplace(*factory, configs, *collections);
        initializer->Inject(*wireframe, *caches);
        ControllerInputManager::Initialize(configs.ControllerInputData());
        // Only an unset variable gives null and thus the default map. Any other value is passed on
        // as it is.
        const char* map = std::getenv("STRATOLANCE_MAP");
        initializer->SetupForPractice(gamemode, map ? map : "archipelago", team);
        initializer->LoadMatchScene();
    }

    // Only the pointer is kept, so the text must live as long as the component. The string
    // literals passed by the types below do.
    const char* gamemode;
    int team;
    PracticeApplication application;
    RemoteConfigCollection configs;
    // These stay empty until Begin, because their constructors need filled configurations. They
    // are declared in the order in which they are built. Members are destroyed in reverse, so each
    // is gone before the objects it was built from.
    std::optional<GameCollections> collections;
    std::optional<MetagameCacheCollection> caches;
    std::optional<ViewControllerFactory> factory;
    std::optional<SceneWireframe> wireframe;
    std::optional<GameplayInitializer> initializer;
};

struct AttackPractice : Practice {
    AttackPractice() : Practice("payload") {}
};
// Plays the same mode as the attack, but in team 2 instead of the default team 1.
struct DefencePractice : Practice {
    DefencePractice() : Practice("payload", 2) {}
};
struct SkirmishPractice : Practice {
    SkirmishPractice() : Practice("skirmish") {}
};
struct DeathmatchPractice : Practice {
    DeathmatchPractice() : Practice("deathmatch") {}
};
struct FreeForAllPractice : Practice {
    FreeForAllPractice() : Practice("freeForAll") {}
};

/// Flies one circuit through the same scenery each time, prints the measurements of the performance monitor, and ends
/// the program. Nobody fights, so all runs are comparable.
class BenchmarkFlight final : public Practice {
public:
    BenchmarkFlight() : Practice("skirmish") {}

    void OnCreate() override {
        // This override replaces the hook of the base, so without the explicit call no match would
        // be started.
        Practice::OnCreate();
        begin = BenchmarkInvoker::OnMatchStarted->Subscribe([this] {
            Tessal::Configure(Configs().Tessal().Config());
            auto* match = GetWorld().FindFirst<Stratolance::Match::MatchControllerClient>();
            KeepPeace(*match);
            pilot = &match->PlayerJet().Owner().Add<Stratolance::Match::BenchmarkAISystem>();
            pilot->Setup();
        });
    }
    void OnFrame() override {
        // The pilot is set when the match starts, so the frames spent on loading are not
        // evaluated.
        if (!pilot) return;
        constexpr float Longest = 200;  // in seconds, in case the pilot misses a waypoint
        const int before = std::exchange(waypoint, pilot->CurrentWaypoint());
        const float time = Stratolance::Match::NetTime::Now().time;
        // The flight goes on while the index stays or grows. It falls only when the pilot wraps
        // around to the start: going from 5 to 0, for example, fails the comparison and ends the
        // round. Reaching 200 seconds ends it too.
        if (waypoint >= before && time < Longest) return;
        std::printf("Round: %.1f s\n", double(time));
        for (auto& [name, figure] : Tessal::GetQuarnFormattedData()) {
            std::printf("%s: %s\n", name.c_str(), figure.c_str());
        }
        GetWorld().Quit();
    }

private:
    static void KeepPeace(const Stratolance::Match::MatchControllerClient& match) {
        protos::DumbBotSetup unarmed;
        unarmed.set_can_shoot(false);
        unarmed.set_damage_percent(1);
        // Covers the jets that are active at this moment, the player's included if it is listed.
        // The method runs once, at the start of the match.
        for (auto* jet : match.ActiveJets()) {
            jet->healthComponent->SetForceInvulnerable(true);
            for (auto* system : jet->JetSystems()) system->ApplyDumbBotSetup(unarmed);
        }
    }

    Subscription begin;
    Ref<Stratolance::Match::BenchmarkAISystem> pilot;
    int waypoint = 0;
};

const RegisterComponents<AttackPractice, DefencePractice, SkirmishPractice, DeathmatchPractice, FreeForAllPractice,
                         BenchmarkFlight>
    registered;

}  // namespace
