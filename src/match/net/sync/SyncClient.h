/*
 * Joins the connection handling of BaseClient with the role that SyncManager drives. The manager
 * calls Tick, Transmit and Disconnect, while network events arrive through the protected handlers.
 */
#pragma once

#include "match/net/sync/BaseClient.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {

class SyncClient : public BaseClient, public IRole {
public:
    using BaseClient::BaseClient;

    void Transmit(SyncPacket& packet, bool reliable, const Connection*, int) override;
    void Tick() override;
    // Overrides the method of IRole; the one in BaseClient isn't virtual, so Terminate calls that
    // one directly.
    void Disconnect() override;
    void DisconnectPeer(uint64_t) override {}
    void SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) override;
    int GetPing() const override { return BaseClient::GetPing(); }
    int GetLoss() const override { return BaseClient::GetLoss(); }
    int GetLoad() const override { return BaseClient::GetLoad(); }

protected:
    void OnConnected() override { timestamp = 0; }
    void OnDisconnected() override;
    void OnReceivePacket(std::string_view bytes) override;

private:
    int32_t timestamp = 0;  // ticks since the connection began
    // Last context set for the local peer, kept here until Tick sends it.
    uint64_t contextBitmask = 0;
    Engine::Vector3 contextPosition;
    // True from the handshake until Disconnect, so a client that never got in doesn't report
    // leaving.
    bool entered = false;
    SchemeWriter writer;
};

}  // namespace SyncKit
