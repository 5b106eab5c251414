/*
 * Runs one connection to a server and reports its changes to a status handler. Connect() and
 * Reconnect() share the same path: Begin() sets the number of attempts, Attempt() subscribes and
 * connects, and OnNetworkState() tries again or notifies the handler. Destroy() empties `client`,
 * which the other methods check before they use the connection.
 */
#include "platform/services/metagameconnection/MetagameClient.h"

#include "engine/world/World.h"
#include "libs/dispatch/ThreadDispatcher.h"

namespace Harrowen::MetagameBase {

using Quenza::QuenzaClientState;
using Quenza::QuenzaNetWorkState;

MetagameClient::MetagameClient(Options given, const DeviceInfo& device,
                               std::unique_ptr<Quenza::QuenzaClient> connection)
    : options(std::move(given)), client(std::move(connection)) {
    // The device's values replace entries with the same keys in the given options.
    Handshake& handshake = options.handshake;
    handshake["fiu"] = device.fiu;
    handshake["bundleId"] = device.bundleId;
    handshake["deviceType"] = device.deviceType;
    handshake["language"] = device.language;
    handshake["osVersion"] = device.osVersion;
    handshake["region"] = device.region;
}

void MetagameClient::Connect() {
    Begin(false);
}

void MetagameClient::Reconnect() {
    Begin(true);
}

void MetagameClient::Begin(bool again) {
    if (!client) return;
    reconnecting = again;
    // Attempt() counts down before it connects: 2 retries give 3 attempts, which leave 2, 1 and 0.
    // The failure that finds 0 is the one reported.
    remainingAttempts = options.connectionRetries + 1;
    Attempt();
}

void MetagameClient::Attempt() {
    --remainingAttempts;
    // Subscribed before Connect(), so that a change of state during that call isn't missed.
    watching = client->NetWorkStateChangedEvent.Subscribe(
        [this](QuenzaNetWorkState state, const Quenza::NetworkError* error) { OnNetworkState(state, error); });
    if (!reconnecting) options.texts.logger()->LogDebug(options.texts.connecting, options.host, options.port);
    client->Connect(options.host, options.port, options.handshake);
}

/// Stays subscribed while the connection exists, to be notified when it ends.
void MetagameClient::OnNetworkState(QuenzaNetWorkState state, const Quenza::NetworkError* error) {
    options.texts.logger()->LogDebug(reconnecting ? options.texts.stateOnReconnect : options.texts.stateOnConnect,
                                     Engine::EnumName(state));
    if (state == QuenzaNetWorkState::Connected) {
        if (!statusHandler) return;
        return reconnecting ? statusHandler->OnReconnected(*this) : statusHandler->OnConnected(*this);
    }
    // Ignore the end of an older connection while a new one is being made.
    const bool ended = client->State() == QuenzaClientState::Inited;
    if (!ended) return;
    // Must come before the retry and the handler's calls: either may start a new connection with
    // its own subscription, which a later reset would end.
    watching.Reset();
    if (state == QuenzaNetWorkState::FailToConnect && remainingAttempts > 0) return Attempt();
    if (!statusHandler) return;
    if (state == QuenzaNetWorkState::FailToConnect) statusHandler->OnFailedToConnect(*this, error);
    if (state == QuenzaNetWorkState::Disconnected) statusHandler->OnDisconnected(*this, error);
    if (state == QuenzaNetWorkState::Kicked) statusHandler->OnKicked(*this);
}

void MetagameClient::Disconnect() {
    options.texts.logger()->LogDebug(options.texts.disconnecting);
    // Without the subscription, the closing that follows doesn't reach OnNetworkState().
    // ForceDisconnect() keeps it, and so the handler is notified.
    watching.Reset();
    if (client) client->Disconnect();
}

void MetagameClient::ForceDisconnect() {
    options.texts.logger()->LogDebug(options.texts.disconnectingForcefully);
    if (client) client->Disconnect();
}

void MetagameClient::Destroy() {
    statusHandler = nullptr;
    watching.Reset();
    // Reset `client` first, because the callbacks of requests that fail now may call this object.
    if (const auto ended = std::exchange(client, nullptr)) ended->Dispose();
}

bool MetagameClient::IsConnected() const {
    return client && client->State() == QuenzaClientState::Connected;
}

void MetagameClient::Send(Quenza::QuenzaRequest request) {
    if (client) return client->Request(std::move(request));
    // Posted rather than called directly, so that the failure callback doesn't run inside the
    // caller's Send().
    Engine::World::Current().Post([request = std::move(request)] {
        request.Fail({std::string(Quenza::ErrorCodes::Exited), "quenza exited", {}});
    });
}

/// Replies are handled one frame after they arrive. Push messages are delayed, too, so that an older reply can't
/// overwrite a newer push.
Engine::Subscription MetagameClient::Listen(const std::string& route, std::function<void(Quenza::Body)> callback) {
    if (!client) return {};
    // The route's callback owns the listener, while a dispatched push holds a weak pointer. A push
    // that is still waiting when the route's callback is destroyed is therefore dropped.
    auto listener = std::make_shared<const std::function<void(Quenza::Body)>>(std::move(callback));
    return client->OnRoute(route, [listener = std::move(listener)](Quenza::Body push) {
        Dravo::Modules::Interface::MainThreadDispatcher::Dispatch(
            [listener = std::weak_ptr(listener), push = std::move(push)] {
                if (const auto stillThere = listener.lock()) (*stillThere)(push);
            });
    });
}

void MetagameClient::Unsubscribe(const std::string& route) {
    if (client) client->OffRoute(route);
}

}  // namespace Harrowen::MetagameBase
