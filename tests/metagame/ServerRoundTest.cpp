#include <gmock/gmock.h>

#include "core/IAppDelegate.h"
#include "core/ticks/TickSystem.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "engine/world/Entity.h"
#include "libs/logging/EngineLogger.h"
#include "localserver/LocalServer.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/contracts/MetagameMilitaryContractsCache.h"
#include "metagame/contracts/MetagameMilitaryContractsRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "metagame/store/MetagameFreeItemRequestor.h"
#include "platform/Runtime/Services/MetagameConnection/MetagameClient.h"
#include "platform/Runtime/Services/MetagameConnection/authentication/MetagameAuthenticationClient.h"
#include "platform/Runtime/Services/MetagameConnection/configuration/MetagameConfigurationClient.h"
#include "support/Await.h"
#include "support/LogLines.h"

using namespace Stratolance;
using testing::IsEmpty;

namespace {

/// One run of the game, without screens, on the metagame server for one machine.
class PlayedGame {
public:
    PlayedGame(Engine::World& world, const LocalServer& server)
        : world(world), client({server.Address(), server.Port(), 0, {}}, {}, std::make_unique<Quenza::QuenzaClient>()) {
        client.Connect();
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        auto& authentication = *requestors.authentication;
        auto login = AuthFile::HasLocalAuthData() ? authentication.Authenticate() : authentication.Create();
        auto player = Support::Await(world, login);
        if (!player) throw std::runtime_error(player.error->ToString());
        auto error = Support::Await(world, requestors.configuration->GetConfigs(player->id, player->securityToken));
        if (error) throw std::runtime_error(error->ToString());
    }
    ~PlayedGame() { client.Destroy(); }

    /// Waits for what was asked for last.
    void Finish() {
        Support::RunUntil(world, [&] { return successes == expected || !failures.empty(); });
        EXPECT_THAT(failures, IsEmpty());
    }
    OnSuccess<> Success() {
        ++expected;
        return [this] { ++successes; };
    }

    /// What both sides must agree on.
    std::string Balance() const {
        std::string text = "soft " + std::to_string(caches.player->SoftCurrency()) + " hard " +
                           std::to_string(caches.player->HardCurrency());
        for (auto& aircraft : caches.aircrafts->OwnedAircrafts()) {
            text += " " + aircraft.aircraftId + "(" + aircraft.UpgradesToString() + ")";
        }
        std::map<std::string, int> items;
        for (auto& [id, amount] : caches.consumables->Inventory()) {
            if (amount != 0) items[id] = amount;
        }
        for (auto& [id, amount] : items) text += " " + id + ":" + std::to_string(amount);
        for (auto& [id, delivery] : caches.pendingDeliveries->PendingDeliveries()) text += " awaits " + id;
        return text;
    }

    Engine::World& world;
    NullAppDelegate app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    Harrowen::MetagameBase::MetagameClient client;
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};

    int expected = 0, successes = 0;
    std::vector<std::string> failures;
    OnFailure failure = [this](const MetagameError& error) { failures.push_back(error.ToString()); };
};

}  // namespace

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
