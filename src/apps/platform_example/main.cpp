/*
 * Signs a player in, reads a value from the configuration, posts it as a score and buys a product.
 * The entry point builds the world, the test store and the platform, then runs frames until the
 * coroutine with these steps is done. The two meet in a task that the store's callback completes
 * and the coroutine awaits before it buys. A step that fails throws, which ends the round and
 * turns into exit code 1.
 */
#include <cstdio>

#include "engine/world/ProgramFolders.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/networking/PlatformServices.h"
#include "platform/more/MoreServices.h"
#include "platform/more/configuration/ConfigurationManager.h"
#include "platform/more/leaderboards/LeaderboardsService.h"
#include "platform/more/store/IStore.h"
#include "standins/billing/LocalBilling.h"

using namespace Harrowen::Platform;

/// A round of a game, from the login to a purchase.
Engine::Task<> Play(HarrowenPlatform& platform, Engine::Task<> storeStarted) {
    const OptionalServices& services = platform.Services();
    const std::optional<PlayerAccount> account = co_await platform.Account().LoggedInAccount();
    if (!account) throw std::runtime_error("can't sign in");
    std::printf("Signed in\n");

    const auto configuration = co_await services.Configuration->FetchScopes({"client-config"});
    if (!configuration.IsSuccessful()) throw std::runtime_error("there is no configuration");
    // A scope without this entry gives 1 point, so the round goes on. With {"points": 5} it posts
    // a score of 5.
    const int points = configuration.Value().GetConfigScope("client-config")->RawScope.value("points", 1);
    std::printf("A puzzle brings %d points\n", points);

    services.Analytics->SendEvent("PuzzleSolved", {{"points", std::to_string(points)}}, false);
    services.Analytics->TriggerAllEventsUpload();

    const auto score = co_await services.Leaderboards->Fetch("puzzles").UpsertScore(account->Id, points);
    if (!score.IsSuccessful()) throw std::runtime_error("can't post the score");
    std::printf("Rank %d\n", int(score.Value().rank));

    // The steps above don't need the store, so only the purchase waits for it.
    co_await storeStarted;
    const auto bought = co_await services.Store->Buy({.ProductId = "gems"});
    if (!bought) throw std::runtime_error(bought.error->ToString());
    std::printf("Bought %d gems\n", int(bought->Currencies.at("gems")));
}

int main() {
    const std::filesystem::path data = Engine::UserDataFolder("puzzle");
    if (!Engine::ClaimFolder(data)) return 1;  // the game is running already
    Engine::World world({.content = Engine::FindContentFolder(), .data = data, .realTime = true});
    // The test store. It must exist before the platform. A game would ask the player here.
    const Stratolance::LocalBilling billing({}, [](std::string, std::string) -> Engine::Task<bool> { co_return true; });

    // The callback below captures a copy of this source. Completing the copy has to finish the
    // task that Play received from this one.
    const Engine::TaskSource<> storeStarted;
    const auto& settings = Settings::PlatformServices::Data();
    const auto platform = HarrowenPlatformBuilder({.ProjectId = settings.projectId})
                              .WithServiceHosts(settings.hosts)
                              .WithServices(MoreServices())
                              .WithAnalytics(AnalyticsOptions())
                              .WithConfiguration()
                              .WithLeaderboards()
                              .WithWallet()
                              .WithStore({.StoreInitialized = [=](auto*, auto&) { storeStarted.Complete(); }})
                              .Build();
    platform->PlayerConsent().ConsentToDataCollection();  // ask the player first

    // Play keeps a reference to the platform across its waits. Because the round is declared after
    // the platform, it is also destroyed before it.
    const auto round = Play(*platform, storeStarted.GetTask());
    world.Time().SetTargetFrameRate(30);
    while (!round.Done()) world.RunFrame();
    return round.Failed() ? 1 : 0;  // the log says why
}
