#pragma once

#include <map>

#include "match/net/sync/BaseServer.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {

/// Applies packets from clients and forwards them to the other clients.
class SyncServer : public BaseServer, public IRole {
public:
    /// Maximum number of objects that one client can own.
    static constexpr int MaxObjectsPerClient = 1000;

    using BaseServer::BaseServer;

    void Transmit(SyncPacket& packet, bool reliable, const Connection* skipConnection, int addDelayMs) override;
    void Tick() override;
    /// Disconnects all peers. The server keeps running and accepts new ones.
    void Disconnect() override;
    void DisconnectPeer(uint64_t peerId) override;
    void SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) override;
    int GetPing() const override { return BaseServer::GetPing(); }
    int GetLoss() const override { return BaseServer::GetLoss(); }
    int GetLoad() const override { return BaseServer::GetLoad(); }
    int Port() const override { return BaseServer::Port(); }

protected:
    void OnConnected(Connection& connection) override;
    void OnDisconnected(Connection& connection) override;
    void OnReceivePacket(Connection& connection, std::string_view bytes) override;

private:
    /// The client that sent a packet, and the packet's age.
    struct Origin {
        Connection& connection;
        uint64_t peerId;
        int delayMs;
        float Delay() const { return float(delayMs) * 0.001f; }
    };
    void Handle(SyncPacket_Spawn& packet, const Origin& origin);
    void Handle(SyncPacket_Sync& packet, const Origin& origin);
    void Handle(SyncPacket_Destroy& packet, const Origin& origin);
    void Handle(SyncPacket_RPC& packet, const Origin& origin);
    void Send(Connection& connection, SyncPacket& packet, bool reliable);
    uint64_t GeneratePeerId() { return nextPeerId++; }

    int32_t timestamp = 0;
    std::map<uint64_t, Connection*> connections;
    uint64_t nextPeerId = 1;
    SchemeWriter writer;
};

}  // namespace SyncKit
