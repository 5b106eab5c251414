/*
 * Admits peers to one port and keeps a Connection for each, keyed by peer id. Endpoint events look
 * up, add or remove these entries and pass them to the virtual handlers, so attributes attached to
 * a Connection last until its peer leaves.
 */
#include "match/net/sync/BaseServer.h"

#include "match/net/sync/Endpoint.h"

namespace SyncKit {

BaseServer::BaseServer(int port, std::string password) : password(std::move(password)) {
    subscriptions += listener.OnConnectionRequest.Subscribe([this](Engine::ConnectionRequest& request) {
        // With 249 peers one more is admitted, with 250 none. The name password without this->
        // would mean the constructor's parameter, which the lambda doesn't capture.
        if (manager->ConnectedPeers() < MaxPeers && request.Key() == this->password) request.Accept();
    });
    subscriptions += listener.OnPeerConnected.Subscribe([this](const Engine::ReliablePeerPtr& peer) {
        // Keeps the existing entry if the id is already in the map.
        OnConnected(connections.try_emplace(peer->Id(), peer).first->second);
    });
    subscriptions += listener.OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr& peer, const Engine::DisconnectInfo&) {
            // Remove the connection first, so that it is gone even if the handler throws.
            if (auto node = connections.extract(peer->Id())) OnDisconnected(node.mapped());
        });
    subscriptions += listener.OnReceived.Subscribe([this](const Engine::ReliablePeerPtr& peer, std::string_view bytes) {
        auto found = connections.find(peer->Id());
        if (found == connections.end()) return;
        try {
            OnReceivePacket(found->second, bytes);
        } catch (const std::exception& error) {
            failures.Report("SyncServer", "peer " + std::to_string(peer->Id()), error);
        }
    });
    manager = MakeEndpoint(listener, port);
}

int BaseServer::GetLoss() const {
    return LossOf(manager.get());
}

int BaseServer::GetLoad() const {
    return LoadOf(manager.get());
}

}  // namespace SyncKit
