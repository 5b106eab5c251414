#pragma once

#include <memory>
#include <unordered_map>

#include "match/net/FailureLog.h"
#include "match/net/sync/Connection.h"

namespace SyncKit {

/// A UDP port with up to 250 peers. Derived classes handle their messages. All handlers run inside Process. A message
/// whose handler throws is logged and dropped.
class BaseServer {
public:
    static constexpr int MaxPeers = 250;

    /// Refuses clients with another password. If port is 0, the system chooses one.
    BaseServer(int port, std::string password);
    virtual ~BaseServer() = default;

    void Process() { manager->Poll(); }
    int Port() const { return manager->Port(); }
    virtual int GetPing() const { return 0; }
    /// Packet loss of all connections together, in percent.
    virtual int GetLoss() const;
    /// Number of bytes received so far.
    virtual int GetLoad() const;

protected:
    virtual void OnConnected(Connection& connection) = 0;
    virtual void OnDisconnected(Connection& connection) = 0;
    virtual void OnReceivePacket(Connection& connection, std::string_view bytes) = 0;

private:
    const std::string password;
    std::unordered_map<int, Connection> connections;  // by Peer::Id
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
    Stratolance::Match::FailureLog failures;
};

}  // namespace SyncKit
