#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/ticks/TickSystem.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "protocol/account_match/authenticate.pb.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "support/Allocations.h"
#include "support/FakeMetagameClient.h"

using namespace Stratolance;

namespace {

/// The hangar of a player who owns three aircraft. The server never answers.
struct Home {
    Home() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        caches.armsRace->SetConfigUpdated();
        ticks.Initialize();
        factory.Inject(&client, wireframe, caches, &requestors);
        protos::AuthenticateResponse login;
        for (const char* id : {"dart", "falcon", "titan"}) login.add_aircrafts()->set_aircraft_id(id);
        caches.HookPlayerData(login);
        world.RunFrame(0.016);
    }
    /// Measures the time from the player's click to the first picture of the new screen.
    template <class Create>
    void Open(Create create) {
        wireframe.PresentViewController((factory.*create)());
        world.RunFrame(0.016);
        benchmark::DoNotOptimize(Engine::InterfaceTree::Of(world).Paint().vertices.size());
        client.sent.clear();
    }

    Engine::World world{{.content = "content"}};
    NullAppDelegate app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    Support::FakeMetagameClient client;
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};
    ViewControllerFactory factory{configs, collections, app};
    SceneWireframe wireframe{factory};
};

template <auto Create>
void OpenAScreen(benchmark::State& state) {
    Home home;
    for (int i = 0; i < 5; ++i) home.Open(Create);
    for (auto _ : state) home.Open(Create);
}
BENCHMARK(OpenAScreen<&ViewControllerFactory::CreateHangarViewController>)
    ->Name("OpenHome")
    ->Unit(benchmark::kMillisecond);
BENCHMARK(OpenAScreen<&ViewControllerFactory::CreateWorkshopViewController>)
    ->Name("OpenWorkshop")
    ->Unit(benchmark::kMillisecond);
BENCHMARK(OpenAScreen<&ViewControllerFactory::CreateQuestsViewController>)
    ->Name("OpenQuests")
    ->Unit(benchmark::kMillisecond);

}  // namespace
