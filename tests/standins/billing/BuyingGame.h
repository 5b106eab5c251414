#pragma once

#include "libs/logging/EngineLogger.h"
#include "metagame/MetagameFixture.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "standins/billing/LocalBilling.h"
#include "standins/metagame/LocalServer.h"
#include "store/fakes/IAPPopup.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/MovedClock.h"
#include "support/TemporaryFolder.h"

namespace Stratolance {

using Harrowen::Store::Fakes::IAPPopup;
using Support::TemporaryFolder;

/// A connection on which a test can change or drop the game's requests.
struct SpoiltClient : Harrowen::MetagameBase::MetagameClient {
    using MetagameClient::MetagameClient;
    /// Called for each request, which it may change. Returns false to drop it.
    std::function<bool(Quenza::QuenzaRequest&)> spoil;
    void Send(Quenza::QuenzaRequest request) override {
        if (!spoil || spoil(request)) MetagameClient::Send(std::move(request));
    }
};

/// The world of a game, and the store that sells its products.
struct WorldWithStore {
    WorldWithStore(const std::filesystem::path& data, const LocalServer& server)
        : world({.content = "content", .data = data}), billing({server.PurchaseUrl(), server.PurchaseKey()}) {}

    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    LocalBilling billing;
};

/// One run of the game, with a player who can buy products.
class BuyingGame : public WorldWithStore, public MetagameFixture<SpoiltClient> {
public:
    BuyingGame(const std::filesystem::path& data, const LocalServer& server,
               const std::function<void(BuyingGame&)>& beforeLogin = {})
        : WorldWithStore(data, server),
          MetagameFixture(SpoiltClient::Options{server.Address(), server.Port(), 0, {}},
                          Harrowen::MetagameBase::DeviceInfo(), std::make_unique<Quenza::QuenzaClient>()) {
        world.Time().SetWallClock(&Support::MovedClock::Now);
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        if (beforeLogin) beforeLogin(*this);
        client.Connect();
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        auto& authentication = *requestors.authentication;
        auto login = AuthFile::HasLocalAuthData() ? authentication.Authenticate() : authentication.Create();
        auto player = Support::Await(world, login);
        if (!player) throw std::runtime_error(player.error->ToString());
        auto error = Support::Await(world, requestors.configuration->GetConfigs(player->id, player->securityToken));
        if (error) throw std::runtime_error(error->ToString());
        error = Support::Await(world, requestors.store->GetStoreContent());
        if (error) throw std::runtime_error(error->ToString());
    }
    ~BuyingGame() { client.Destroy(); }

    Engine::Task<StorePurchase> StartBuying(const std::string& productId, bool pays = true) {
        auto purchase = requestors.store->BuyProduct(productId, "store");
        Support::RunUntil(world, [&] { return world.FindFirst<IAPPopup>() || purchase.Done(); });
        if (auto popup = world.FindFirst<IAPPopup>()) popup->Answer(pays);
        return purchase;
    }
    StorePurchase Buy(const std::string& productId, bool pays = true) {
        return Support::Await(world, StartBuying(productId, pays));
    }
    /// Closes the connection and opens it again, like a short failure of the network.
    void LoseConnection() {
        requestHandler.StopRequests();
        client.ForceDisconnect();
        Support::RunUntil(world, [&] { return client.IsDisconnected(); });
        client.Reconnect();
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        const auto player = Support::Await(world, requestors.authentication->Authenticate());
        if (!player) throw std::runtime_error(player.error->ToString());
        requestHandler.ResumeRequests();
    }
    /// Runs long enough for work that finishes in the background.
    void RunForAWhile() {
        for (int i = 0; i < 100; ++i) {
            world.RunFrame(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    int64_t Gold() const { return caches.player->HardCurrency(); }
    /// True if the store has saved a receipt, which then survives a crash.
    bool HasPaid() { return world.GetPreferences().GetString("localbilling.receipts").size() > 2; }

    std::vector<LocalBilling::Receipt> Receipts() {
        std::vector<LocalBilling::Receipt> receipts;
        Engine::ReadJson(world.GetPreferences().GetString("localbilling.receipts"), receipts);
        return receipts;
    }
    /// True if the server has registered a payment for a membership that is running now.
    bool IsMemberPaid() {
        return std::ranges::any_of(Receipts(), [](auto& receipt) {
            return receipt.isRegistered && receipt.expiration > Support::MovedClock::Now().ToUnixMilliseconds();
        });
    }
};

}  // namespace Stratolance
