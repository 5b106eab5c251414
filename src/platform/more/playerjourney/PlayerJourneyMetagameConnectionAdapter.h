/*
 * Passes connection signals and route messages of a shared MetagameConnection on to the player
 * journey, whose code then needs to know just IPlayerJourneyMetagameAdapter.
 */
#pragma once

#include "platform/more/playerjourney/IPlayerJourneyMetagameAdapter.h"
#include "platform/services/metagameconnection/MetagameConnection.h"

namespace Harrowen::Platform::Journeys {

/// Lets the player journey use the platform's MetagameConnection.
class PlayerJourneyMetagameConnectionAdapter final : public IPlayerJourneyMetagameAdapter {
public:
    explicit PlayerJourneyMetagameConnectionAdapter(std::shared_ptr<MetagameConnection> metagame)
        : connection(std::move(metagame)) {
        subscriptions += connection->OnConnected.Subscribe([this] { OnConnected(); });
        // A reconnection is reported like a first connection, so listeners get the same signal for
        // both.
        subscriptions += connection->OnReconnected.Subscribe([this] { OnConnected(); });
        subscriptions += connection->OnDisconnected.Subscribe([this](auto*) { OnDisconnected(); });
    }
    bool IsConnected() const override { return connection->IsConnected(); }
    Engine::Subscription Subscribe(const std::string& route,
                                   std::function<void(const PlayerJourneys& journeys)> callback) override {
        return connection->Subscribe<PlayerJourneys>(route, std::move(callback));
    }

private:
    const std::shared_ptr<MetagameConnection> connection;
    // Declared after connection and therefore destroyed before it: the callbacks capture this, and
    // their subscriptions go while the connection is still held.
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform::Journeys
