#pragma once

#include "engine/net/ReliableHost.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Base of the connections through which a Router sends and receives: Client in the game, Server on the match server.
class Transport : public Engine::Component {
public:
    Engine::Event<const Engine::ReliablePeerPtr&, const Engine::DisconnectInfo&> OnPeerDisconnected;
    /// The bytes are valid only during the call.
    Engine::Event<const Engine::ReliablePeerPtr&, std::string_view> OnReceived;

    /// Sends to the match server (Client), or to all players (Server).
    virtual void Send(std::string_view data, Engine::Delivery delivery) = 0;
};

}  // namespace Stratolance::Match
