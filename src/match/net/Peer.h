#pragma once

#include "engine/net/ReliableHost.h"
#include "match/net/Rpc.h"

namespace Stratolance::Match {

/// A connection, as passed to route handlers. Use it to tell players apart and to send something to only one of them.
class Peer {
public:
    Peer() = default;
    explicit Peer(Engine::ReliablePeerPtr peer) : peer(std::move(peer)) {}

    /// Ids are never reused for another connection.
    int Id() const { return peer->Id(); }
    const Engine::ReliablePeerPtr& Connection() const { return peer; }
    void Disconnect() const { peer->Disconnect(); }

    template <Record T = NoPayload>
    void Send(std::string_view route, const T& payload, Engine::Delivery delivery) const {
        peer->Send(Datagram::Of(route, payload), delivery);
    }
    /// Sends reliably. Events for the same peer arrive in the order in which they were sent.
    template <Record T = NoPayload>
    void SendEvent(std::string_view route, const T& payload = {}) const {
        Send(route, payload, Engine::Delivery::ReliableOrdered);
    }
    /// Sends unreliably: a lost datagram isn't repeated.
    template <Record T = NoPayload>
    void SendSnapshot(std::string_view route, const T& payload = {}) const {
        Send(route, payload, Engine::Delivery::Unreliable);
    }

    friend bool operator==(const Peer&, const Peer&) = default;

private:
    Engine::ReliablePeerPtr peer;
};

}  // namespace Stratolance::Match

template <>
struct std::hash<Stratolance::Match::Peer> {
    size_t operator()(const Stratolance::Match::Peer& peer) const {
        return hash<Engine::ReliablePeerPtr>()(peer.Connection());
    }
};
