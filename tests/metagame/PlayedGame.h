/*
 * Runs the game's metagame code against a local server and keeps count of the requests made by a
 * test. Construction connects, logs in and loads the configuration, so a finished object has
 * filled caches and can be used at once. A test passes Success() and `failure` to its requests and
 * then calls Finish, which waits for the answers. Balance sums up the account as text for
 * comparison.
 */
#pragma once

#include <map>

#include <gmock/gmock.h>

#include "metagame/MetagameFixture.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "standins/metagame/LocalServer.h"
#include "support/Await.h"

namespace Stratolance {

/// One run of the game without screens, connected to a local metagame server.
class PlayedGame : public MetagameFixture<Harrowen::MetagameBase::MetagameClient> {
public:
    PlayedGame(Engine::World& world, const LocalServer& server) : PlayedGame(world, server.Port()) {}
    // The base class creates an entity, so the world must exist before this constructor is called.
    PlayedGame(Engine::World& world, uint16_t port, Quenza::QuenzaClientOptions connection = {})
        : MetagameFixture(Harrowen::MetagameBase::MetagameClient::Options{"127.0.0.1", port, 0, {}},
                          Harrowen::MetagameBase::DeviceInfo(), std::make_unique<Quenza::QuenzaClient>(connection)),
          world(world) {
        client.Connect();
        // The order is fixed: the login needs a connection, and the configuration needs the id and
        // the token from the login.
        Support::RunUntil(world, [&] { return client.IsConnected(); });
        auto& authentication = *requestors.authentication;
        // The first run creates a player. A later run that finds the stored login data continues
        // with the same account.
        auto login = AuthFile::HasLocalAuthData() ? authentication.Authenticate() : authentication.Create();
        auto player = Support::Await(world, login);
        if (!player) throw std::runtime_error(player.error->ToString());
        auto error = Support::Await(world, requestors.configuration->GetConfigs(player->id, player->securityToken));
        if (error) throw std::runtime_error(error->ToString());
    }
    // Open requests fail here, while `failures` still exists for their callbacks to write to.
    ~PlayedGame() { client.Destroy(); }

    /// Waits until all requests so far have succeeded.
    void Finish() {
        // A failure also ends the wait, so that its text is reported at once instead of a timeout.
        Support::RunUntil(world, [&] { return successes == expected || !failures.empty(); });
        EXPECT_THAT(failures, testing::IsEmpty());
    }
    OnSuccess<> Success() {
        // Counted when the callback is made, not when the request is sent. Every callback obtained
        // here must therefore be used for exactly one request, or Finish can't be satisfied.
        ++expected;
        return [this] { ++successes; };
    }

    /// Returns the values that the game and the server must agree on.
    std::string Balance() const {
        std::string text = "soft " + std::to_string(caches.player->SoftCurrency()) + " hard " +
                           std::to_string(caches.player->HardCurrency());
        for (auto& aircraft : caches.aircrafts->OwnedAircrafts()) {
            text += " " + aircraft.aircraftId + "(" + aircraft.UpgradesToString() + ")";
        }
        // The sorted map makes the text independent of the inventory's order, and items with an
        // amount of zero don't appear.
        std::map<std::string, int> items;
        for (auto& [id, amount] : caches.consumables->Inventory()) {
            if (amount != 0) items[id] = amount;
        }
        for (auto& [id, amount] : items) text += " " + id + ":" + std::to_string(amount);
        for (auto& [id, delivery] : caches.pendingDeliveries->PendingDeliveries()) text += " awaits " + id;
        return text;
    }

    Engine::World& world;

    int expected = 0, successes = 0;
    std::vector<std::string> failures;
    OnFailure failure = [this](const MetagameError& error) { failures.push_back(error.ToString()); };
};

}  // namespace Stratolance
