/*
 * Times how long the hangar, workshop and quests screens take to open, from creating the view
 * controller to painting the interface. Home sets up the world, the configurations and a logged-in
 * player before the timed loop; Open then presents a screen, runs one frame and paints.
 * OpenAScreen is instantiated with the factory method of the screen in question.
 */
#include "core/audio/AudioManager.h"
#include "data/ContentConfiguration.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/Screen.h"
#include "metagame/MetagameFixture.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "support/Allocations.h"
#include "support/FakeMetagameClient.h"

using namespace Stratolance;

namespace {

/// The hangar of a player who owns three aircraft. The server never answers.
struct Home : WorldWithContent, MetagameFixture<Support::FakeMetagameClient> {
    Home() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        caches.armsRace->SetConfigUpdated();
        ticks.Initialize();
        // The factory and the wireframe need each other: the wireframe is constructed with the
        // factory, which gets the wireframe only here, before the first screen is created.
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
        // Requests that the screens send would otherwise pile up from pass to pass.
        client.requests.clear();
    }

    // Declared before the wireframe, whose initializer uses it.
    ViewControllerFactory factory{configs, collections, app};
    SceneWireframe wireframe{factory};
};

template <auto Create>
void OpenAScreen(benchmark::State& state) {
    Home home;
    // Five openings outside the timed loop keep the cost of first use out of the result.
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
