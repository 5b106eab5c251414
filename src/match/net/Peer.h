#pragma once

#include "engine/net/ReliableHost.h"
#include "match/net/Rpc.h"

namespace Stratolance::Match {

/// One connection, as route handlers see it: for telling players apart and for answering one of them.
class Peer {
public:
    Peer() = default;
    explicit Peer(Engine::ReliablePeerPtr peer) : peer(std::move(peer)) {}

    /// Never given to another connection.
    int Id() const { return peer->Id(); }
    const Engine::ReliablePeerPtr& Connection() const { return peer; }
    void Disconnect() const { peer->Disconnect(); }

    template <Record T = NoPayload>
    void Send(std::string_view route, const T& payload, Engine::Delivery delivery) const {
        peer->Send(Datagram::Of(route, payload), delivery);
    }
    /// Arrives, in order with the other events of this peer.
    template <Record T = NoPayload>
    void SendEvent(std::string_view route, const T& payload = {}) const {
        Send(route, payload, Engine::Delivery::ReliableOrdered);
    }
    /// May get lost.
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
