/*
 * Gives every aircraft in the configuration the same prefab and checks that screens then show
 * nothing but that model's thumbnail. One arena match is played first, so that the battle history
 * has an entry to open. Each screen is then presented on the same wireframe, and the thumbnail
 * names found in the world are gathered into a set.
 */
#include <gmock/gmock.h>

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "screens/ScreenTest.h"
#include "screens/arena/ArenaSquadViewController.h"
#include "screens/arena/BattleHistoryViewController.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/profile/PlayerProfileViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"
#include "screens/workshop/WorkshopViewController.h"

using namespace Stratolance;

using SharedModelTest = ServedScreenTest;

TEST_F(SharedModelTest, EveryScreenShowsTheModelOfAnAircraft) {
    LogIn();
    Engine::Json catalogue = ContentConfiguration().Table("aircraftdata");
    for (auto& [id, aircraft] : catalogue.items()) aircraft["PrefabIdentifier"] = "titan";
    configs.Aircrafts().SetDefault(catalogue);
    // Starts a request and runs the world until its callback has come. The flag lives on the
    // stack, so the callback must not come after this returns.
    const auto finish = [&](auto request) {
        bool done = false;
        request([&done](const auto&...) { done = true; });
        Support::RunUntil(world, [&] { return done; });
    };
    finish([&](auto done) { requestors.arena->GetArena(done); });
    // The id is copied because the requests below can replace the arena data it comes from.
    const std::string rival = caches.arena->ArenaInfo()->challengeLineup.front().id;
    finish([&](auto done) { requestors.arena->SimulateMatch(rival, done); });
    finish([&](auto done) { requestors.arena->GetArena(done); });

    const auto expectTitans = [&](const char* screen) {
        Run(60);
        std::set<std::string> models;
        for (auto* image : world.FindAll<Engine::Image>()) {
            const std::string& name = image->GetPicture().Name();
            // Cutting at the first plus or underscore leaves the model, so "titan_Thumbnail"
            // becomes "titan".
            if (name.ends_with("_Thumbnail")) models.insert(name.substr(0, name.find_first_of("+_")));
        }
        // An empty set fails too, so a screen without thumbnails doesn't pass unnoticed.
        EXPECT_THAT(models, testing::ElementsAre("titan")) << screen;
    };
    const auto open = [&](const char* screen, std::unique_ptr<ViewController> controller) {
        wireframe.PresentViewController(std::move(controller));
        expectTitans(screen);
    };
    open("workshop", factory.CreateWorkshopViewController());
    open("profile", factory.CreatePlayerProfileViewController(caches.player->PlayerId()));
    open("arena squad", factory.CreateArenaSquadViewController());
    open("paint job of the battle pass", factory.CreateBattlePassAircraftSelectorPopupViewController(
                                             *configs.PaintJobs().GetById("golden_bands"), [](auto&) {}));
    auto rewards = factory.CreateRewardsSummaryViewController(true);
    // The reward is a "dart", yet its picture has to be the titan's.
    rewards->SetRewards({.aircrafts = {{"dart"}}});
    open("rewards", std::move(rewards));
    open("fights", factory.CreateBattleHistoryViewController());
    world.FindFirst<BattleHistoryView>()->rowsContainer->GetInChildren<BattleHistoryEntryView>()->rowButton->Click();
    expectTitans("summary of a fight");
}
