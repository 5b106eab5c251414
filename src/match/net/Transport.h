#pragma once

#include "engine/net/ReliableHost.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// How the route layer reaches the other side: through a Client in the game, a Server on the match server.
class Transport : public Engine::Component {
public:
    Engine::Event<const Engine::ReliablePeerPtr&, const Engine::DisconnectInfo&> OnPeerDisconnected;
    /// The bytes last as long as the call.
    Engine::Event<const Engine::ReliablePeerPtr&, std::string_view> OnReceived;

    /// To every connected peer.
    virtual void Send(std::string_view data, Engine::Delivery delivery) = 0;
};

}  // namespace Stratolance::Match
