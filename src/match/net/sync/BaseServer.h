#pragma once

#include <memory>
#include <unordered_map>

#include "match/net/FailureLog.h"
#include "match/net/sync/Connection.h"

namespace SyncKit {

/// A port with up to 250 peers, which derived classes give a meaning. Everything happens inside Process; a failure
/// there is logged and costs nothing but the event that caused it.
class BaseServer {
public:
    static constexpr int MaxPeers = 250;

    /// Refuses everyone whose connection key is another. A port of 0 lets the system choose.
    BaseServer(int port, std::string password);
    virtual ~BaseServer() = default;

    void Process() { manager->Poll(); }
    int Port() const { return manager->Port(); }
    virtual int GetPing() const { return 0; }
    /// Of the whole endpoint, in percent.
    virtual int GetLoss() const;
    /// Bytes received so far.
    virtual int GetLoad() const;

protected:
    virtual void OnConnected(Connection& connection) = 0;
    virtual void OnDisconnected(Connection& connection) = 0;
    virtual void OnReceivePacket(Connection& connection, std::string_view bytes) = 0;

private:
    const std::string password;
    std::unordered_map<int, Connection> connections;  // by the peer's number
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
    Stratolance::Match::FailureLog failures;
};

}  // namespace SyncKit
