/*
 * Runs the client side of the protocol: Tick connects, polls and sends periodic packets, and
 * OnReceivePacket hands each message to the manager, its objects or an RPC. Two tick counts are
 * kept. The member timestamp counts this client's own ticks, while the attribute "Timestamp" holds
 * the last count received from the server, advanced locally. Outgoing packets carry the second,
 * and the delay of received ones is measured against the first.
 */
#include "match/net/sync/SyncClient.h"

#include "match/net/sync/SyncRPC.h"

namespace SyncKit {

void SyncClient::Transmit(SyncPacket& packet, bool reliable, const Connection*, int) {
    if (!connection) return;
    packet.timestamp = connection->Get<int32_t>("Timestamp", 0);
    writer.Clear();
    writer.WritePackage(SyncManager::Current().Protocol(), &packet);
    Send(writer.Bytes(), reliable);
}

void SyncClient::Tick() {
    // Called in every tick, so a lost connection is tried again without further code.
    Connect();
    Process();
    // Process may have run the disconnect handler and removed the connection that Connect made.
    if (!connection) return;
    ++timestamp;
    // Must stay an int32_t, since Get throws if the attribute has another type.
    connection->Assign("Timestamp", connection->Get<int32_t>("Timestamp", 0) + 1);

    const int ticksPerSecond = SyncManager::Current().TicksPerSecond();
    auto isDue = [&](int timesPerSecond) {
        // At 50 ticks per second, 5 times per second gives a period of 10 ticks and 2 times gives
        // 25. Below 5 ticks per second the first period is 0; the check then avoids a division by
        // zero, and that packet isn't sent.
        const int period = ticksPerSecond / timesPerSecond;
        return period > 0 && timestamp % period == 0;
    };
    if (isDue(5)) {
        SyncPacket_Timestamp packet;
        packet.remoteTimestamp = timestamp;
        Transmit(packet, false, nullptr, 0);
    }
    if (isDue(2)) {
        SyncPacket_SetContext packet;
        packet.bitmask = contextBitmask;
        packet.position = contextPosition;
        Transmit(packet, false, nullptr, 0);
    }
}

void SyncClient::Disconnect() {
    BaseClient::Disconnect();
    // The flag is cleared before the call, so leaving is reported once even if Disconnect runs
    // again, as it does when Reset calls it.
    if (std::exchange(entered, false)) SyncManager::Current().ClientOnLeave();
}

void SyncClient::SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) {
    if (peerId != SyncManager::Current().LocalPeerId()) return;
    contextBitmask = bitmask;
    contextPosition = position;
}

void SyncClient::OnDisconnected() {
    timestamp = 0;
    // Reset calls Disconnect on this client if it had entered, which reports the leave also when
    // the server ended the connection.
    SyncManager::Current().Reset();
}

void SyncClient::OnReceivePacket(std::string_view bytes) {
    SyncManager& manager = SyncManager::Current();
    auto packet = manager.ReadPacket(bytes);
    if (!packet) return;
    // DelayOf returns milliseconds, the handlers take seconds.
    const float delay = float(manager.DelayOf(*packet, timestamp, connection->Ping())) * 0.001f;

    if (auto spawn = dynamic_cast<SyncPacket_Spawn*>(packet.get())) {
        if (SyncObject* object = manager.Objects().Receive(*spawn, 0)) object->OnAfterReceiveSync(delay);
    } else if (auto sync = dynamic_cast<SyncPacket_Sync*>(packet.get())) {
        if (SyncBehaviour* component = manager.Objects().Receive(*sync, 0)) component->OnReceivedSync(delay);
    } else if (auto destroy = dynamic_cast<SyncPacket_Destroy*>(packet.get())) {
        manager.Objects().Receive(*destroy);
    } else if (auto destroyPeer = dynamic_cast<SyncPacket_DestroyPeer*>(packet.get())) {
        manager.Objects().Receive(*destroyPeer);
    } else if (auto time = dynamic_cast<SyncPacket_Timestamp*>(packet.get())) {
        connection->Assign("Timestamp", time->remoteTimestamp);
    } else if (auto handshake = dynamic_cast<SyncPacket_Handshake*>(packet.get())) {
        // Sets the local peer id before ClientOnEnter tells others about it.
        manager.Process(*handshake);
        connection->Assign("Timestamp", handshake->remoteTimestamp);
        entered = true;
        manager.ClientOnEnter(handshake->peerId);
    } else if (auto call = dynamic_cast<SyncPacket_RPC*>(packet.get())) {
        auto rpc = SyncRPC::Make(call->index);
        SchemeReader reader(call->data);
        // The arguments are a byte string inside the packet, with a reader of their own. They must
        // be read before IsValid can judge them.
        rpc->OnSerialize(reader, call->peerId, call->filter);
        if (rpc->IsValid()) rpc->OnExecute(delay);
    }
}

}  // namespace SyncKit
