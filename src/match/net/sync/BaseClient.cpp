/*
 * Ties the events of one network endpoint to a client's virtual handlers. The constructor
 * subscribes to the listener and then creates the endpoint; from there on, Process polls it. The
 * optional connection doubles as the client's state: Connect or the connected event fills it, and
 * it is emptied after OnDisconnected.
 */
#include "match/net/sync/BaseClient.h"

#include "match/net/sync/Endpoint.h"

namespace SyncKit {

BaseClient::BaseClient(std::string address, int port, std::string password)
    : address(std::move(address)), port(port), password(std::move(password)) {
    subscriptions += listener.OnPeerConnected.Subscribe([this](const Engine::ReliablePeerPtr& peer) {
        // Replaces the Connection that Connect made, so attributes assigned while connecting are
        // gone when OnConnected runs.
        connection.emplace(peer);
        OnConnected();
    });
    subscriptions +=
        listener.OnPeerDisconnected.Subscribe([this](const Engine::ReliablePeerPtr&, const Engine::DisconnectInfo&) {
            // Handlers may dereference connection, as Client does, so they must not run without
            // one.
            if (!connection) return;
            OnDisconnected();
            connection.reset();
        });
    subscriptions += listener.OnReceived.Subscribe([this](const Engine::ReliablePeerPtr&, std::string_view bytes) {
        // An exception from a handler is reported here instead of passing through the endpoint's
        // poll.
        try {
            OnReceivePacket(bytes);
        } catch (const std::exception& error) {
            failures.Report("SyncClient", "the server", error);
        }
    });
    manager = MakeEndpoint(listener, 0);
}

void BaseClient::Connect() {
    if (!connection && manager) connection.emplace(manager->Connect(address, port, password));
}

void BaseClient::Disconnect() {
    if (connection) connection->Disconnect();
}

void BaseClient::Send(std::string_view bytes, bool reliable) {
    if (connection) connection->Send(bytes, reliable);
}

void BaseClient::Process() {
    if (manager) manager->Poll();
}

void BaseClient::Terminate() {
    Disconnect();
    manager.reset();
    connection.reset();
}

int BaseClient::GetLoss() const {
    return LossOf(manager.get());
}

int BaseClient::GetLoad() const {
    return LoadOf(manager.get());
}

}  // namespace SyncKit
