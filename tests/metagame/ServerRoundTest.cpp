#include "data/ContentConfiguration.h"
#include "data/aircraft/AircraftData.h"
#include "libs/logging/EngineLogger.h"
#include "metagame/PlayedGame.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/conquest/MetagameStratoConquestRequestor.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/cup/MetagameStratoCupRequestor.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "support/LogLines.h"

using namespace Stratolance;

TEST(ServerRound, BothSidesAgreeAfterEveryPurchase) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    LocalServer server({.content = "content"});

    std::string balance;
    {
        PlayedGame game(world, server);
        MetagamePurchaseRequestor& shop = *game.requestors.purchase;
        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        const auto& [part, level] = *jet.upgrades.begin();
        std::string upgrade = AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1);

        game.requestors.freeItem->Claim(game.Success(), game.failure);
        shop.DirectPurchase("consumable.missile.missile_fast", game.Success(), game.failure);
        shop.PurchaseAircraftUpgrade(upgrade, game.Success(), game.failure);
        game.caches.pendingDeliveries->CreateDelivery(upgrade, ItemType::AircraftUpgrade, 60);
        game.requestors.lootbox->UnlockLootbox(game.caches.lootboxes->Lootboxes().at(0).id, game.Success(),
                                               game.failure);
        game.Finish();
        balance = game.Balance();
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    EXPECT_TRUE(again.caches.pendingDeliveries->GetLootboxPendingDelivery());
}

TEST(ServerRound, BattlePasses) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    LocalServer server({.content = "content"});
    PlayedGame game(world, server);

    auto received = [done = game.Success()](bool any) {
        EXPECT_TRUE(any);
        done();
    };
    game.requestors.battlePass->RefreshBattlePasses(false, received, game.failure);
    game.Finish();
    auto passes = game.caches.battlePass->SortedBattlePasses();
    ASSERT_EQ(passes.size(), 2u);
    EXPECT_EQ(passes[0]->type, "battlepass");
    EXPECT_FALSE(game.caches.battlePass->IsExpired());

    // Not reached yet, not bought, and long over
    std::vector<std::string> refusals;
    auto refused = [&](const MetagameError& error) { refusals.push_back(error.code); };
    game.requestors.battlePass->ClaimBattlePassMilestoneLane(passes[0]->id, 0, BattlePassLanes::Free, "", {}, refused);
    game.requestors.battlePass->ClaimBattlePassMultipleMilestones(passes[0]->id, {{BattlePassLanes::Premium, {0}}}, {},
                                                                  refused);
    game.requestors.battlePass->ClaimBattlePassMilestoneLane(1, 0, BattlePassLanes::Free, "", {}, refused);
    Support::RunUntil(world, [&] { return refusals.size() == 3; });
    EXPECT_THAT(refusals, testing::ElementsAre("QV-400", "QV-BP-001", "QV-BP-000"));
}

TEST(ServerRound, MilitaryContracts) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    LocalServer server({.content = "content"});
    PlayedGame game(world, server);

    game.requestors.militaryContracts->GetSummary(game.Success(), game.failure);
    game.Finish();
    auto& contracts = game.caches.militaryContracts->Contracts();
    ASSERT_TRUE(contracts.contains("treasury"));
    const MilitaryContract& treasury = contracts.at("treasury");
    EXPECT_FALSE(treasury.IsPurchased());
    EXPECT_GT(treasury.item.currency.soft, 0);

    // Both sides agree that a new player can't have it yet
    EXPECT_FALSE(game.caches.militaryContracts->CanUpgrade(treasury));
    const std::string balance = game.Balance();
    std::string refusal;
    game.requestors.militaryContracts->PurchaseContract("treasury", {},
                                                        [&](const MetagameError& error) { refusal = error.code; });
    Support::RunUntil(world, [&] { return !refusal.empty(); });
    EXPECT_EQ(game.Balance(), balance);
}

TEST(ServerRound, Competitions) {
    Engine::World world{{.content = "content"}};
    // On a Monday the race counts what is spent for aircraft
    const auto today = Engine::DateTime::SystemNow();
    const auto clock = [shift = double((8 - today.DayOfWeek()) % 7)] { return Engine::DateTime::SystemNow().AddDays(shift); };
    world.Time().SetWallClock(clock);
    LocalServer server({.content = "content", .clock = clock});
    std::string balance;
    int64_t racePoints = 0;
    {
        PlayedGame game(world, server);
        game.requestors.armsRace->GetArmsRaceEvents(game.Success(), game.failure);
        game.requestors.arena->GetArena(game.Success(), game.failure);
        game.requestors.stratoCup->GetPlayerPerformance(game.Success(), game.failure);
        game.requestors.stratoConquest->GetSummary(game.Success(), game.failure);
        game.Finish();

        const MetagameArenaCache& arena = *game.caches.arena;
        ASSERT_GT(arena.AvailableChallengersCount(), 0);
        game.requestors.arena->SimulateMatch(arena.ArenaInfo()->challengeLineup[0].id, game.Success(), game.failure);
        game.Finish();
        EXPECT_FALSE(arena.LastMatch()->turns.empty());
        game.requestors.arena->PurchaseArenaAttempt(arena.ArenaInfo()->GetDailyMatchCountData().paidAttemptCost,
                                                    game.Success(), game.failure);
        const std::string tower = game.caches.stratoConquest->Towers().begin()->first;
        game.requestors.stratoConquest->StartRun(tower, game.Success(), game.failure);
        game.Finish();
        game.requestors.stratoConquest->WithdrawnCard(tower, game.Success(), game.failure);
        game.Finish();
        const auto ended = [done = game.Success()](const Reward&) { done(); };
        game.requestors.stratoConquest->EndRun(tower, ended, game.failure);

        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        const auto& [part, level] = *jet.upgrades.begin();
        game.requestors.purchase->PurchaseAircraftUpgrade(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), game.Success(), game.failure);
        game.Finish();
        game.caches.pendingDeliveries->CreateDelivery(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), ItemType::AircraftUpgrade, 60);
        racePoints = game.caches.armsRace->GetActiveInnerEventInfo()->score;
        EXPECT_GT(racePoints, 0);
        balance = game.Balance();
    }
    PlayedGame again(world, server);
    EXPECT_EQ(again.Balance(), balance);
    again.requestors.armsRace->GetArmsRaceEvents(again.Success(), again.failure);
    again.Finish();
    EXPECT_EQ(again.caches.armsRace->GetActiveInnerEventInfo()->score, racePoints);
}
