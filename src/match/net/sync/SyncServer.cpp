/*
 * Receives packets from clients, applies them to the server's objects and passes the results on to
 * other connections. OnConnected gives a connection its id and sends it the existing objects; from
 * then on OnReceivePacket reads its bytes, works out the packet's age and picks a Handle function
 * by packet type. The handlers forward through Transmit or through the object's own Sync. Each
 * connection carries a running copy of its client's clock, which Tick advances, time packets
 * correct and Transmit uses to stamp outgoing packets.
 */
#include "match/net/sync/SyncServer.h"

#include "match/net/sync/SyncRPC.h"

namespace SyncKit {

void SyncServer::Send(Connection& connection, SyncPacket& packet, bool reliable) {
    // One buffer serves all sends, so the previous packet has to be cleared out first.
    writer.Clear();
    writer.WritePackage(SyncManager::Current().Protocol(), &packet);
    connection.Send(writer.Bytes(), reliable);
}

void SyncServer::Transmit(SyncPacket& packet, bool reliable, const Connection* skipConnection, int addDelayMs) {
    // Clients must not see who else receives a packet.
    std::optional<SyncFilter> filter;
    // Takes the filter out of the packet before it is written. The caller's packet has no filter
    // after this call.
    if (auto sync = dynamic_cast<SyncPacket_Sync*>(&packet)) filter = std::exchange(sync->filter, {});
    if (auto call = dynamic_cast<SyncPacket_RPC*>(&packet)) filter = std::exchange(call->filter, {});

    const int millisPerTick = std::max(1, SyncManager::Current().MillisPerTick());
    // Rounds to the nearest tick: at 20 ms per tick, 50 ms becomes 3 ticks and 49 ms becomes 2.
    const int ageInTicks = (addDelayMs + millisPerTick / 2) / millisPerTick;
    for (auto& [peerId, connection] : connections) {
        if (connection == skipConnection || (filter && !filter->Passes(*connection))) continue;
        // The stamp is in the receiver's own clock, so the packet is stamped anew for each
        // receiver. A client at 500 gets 497 for a packet that is 3 ticks old.
        packet.timestamp = connection->Get<int32_t>("Timestamp", 0) - ageInTicks;
        Send(*connection, packet, reliable);
    }
}

void SyncServer::Tick() {
    Process();
    ++timestamp;
    for (auto& [peerId, connection] : connections) {
        // Keeps the estimate of the client's clock moving between its time packets.
        connection->Assign("Timestamp", connection->Get<int32_t>("Timestamp", 0) + 1);
    }
    // At 60 ticks per second the period is 4, which gives 15 time packets a second. The test for 0
    // must stay before the modulo.
    const int period = SyncManager::Current().TicksPerSecond() / 15;
    if (period == 0 || timestamp % period != 0) return;
    SyncPacket_Timestamp packet;
    packet.remoteTimestamp = timestamp;
    Transmit(packet, false, nullptr, 0);
}

void SyncServer::Disconnect() {
    for (auto& [peerId, connection] : connections) connection->Disconnect();
    connections.clear();
    timestamp = 0;
    nextPeerId = 1;
    SyncManager::Current().Reset();
    SyncManager::Current().Process(SyncPacket_Handshake());
}

// Leaves the entry in the map, because OnDisconnected has to find it there to tell the other
// clients. Unknown ids are ignored.
void SyncServer::DisconnectPeer(uint64_t peerId) {
    if (auto found = connections.find(peerId); found != connections.end()) found->second->Disconnect();
}

void SyncServer::SetPeerContext(uint64_t peerId, uint64_t bitmask, Engine::Vector3 position) {
    auto found = connections.find(peerId);
    if (found == connections.end()) return;
    found->second->Assign("Bitmask", bitmask);
    found->second->Assign("Position", position);
}

// The handshake goes out before the connection enters the map, so no Transmit can reach the client
// before its id does. The manager hears of the client last, when the existing objects have been
// sent.
void SyncServer::OnConnected(Connection& connection) {
    const uint64_t peerId = GeneratePeerId();
    connection.Assign("PeerId", peerId);
    connection.Assign("Bitmask", SyncFilter::AllGroups);
    SyncPacket_Handshake handshake;
    handshake.peerId = peerId;
    handshake.remoteTimestamp = timestamp;
    Send(connection, handshake, true);

    connections.emplace(peerId, &connection);
    SyncManager& manager = SyncManager::Current();
    for (SyncObject* object : manager.Objects().EnumerateSyncObjects()) {
        if (auto packet = object->GetCreateObjectPacket(0)) Send(connection, *packet, true);
    }
    manager.ServerOnClientEnter(peerId);
}

void SyncServer::OnDisconnected(Connection& connection) {
    // After the server was restarted, this id may belong to another peer.
    auto found = connections.find(connection.Get<uint64_t>("PeerId", 0));
    if (found == connections.end() || found->second != &connection) return;
    SyncPacket_DestroyPeer packet;
    packet.peerId = found->first;
    // The id is already in the packet, as the iterator is invalid after this. Erasing first keeps
    // Transmit from writing to the closed connection.
    connections.erase(found);
    SyncManager::Current().Objects().Receive(packet);
    Transmit(packet, true, nullptr, 0);
    SyncManager::Current().ServerOnClientLeave(packet.peerId);
}

void SyncServer::OnReceivePacket(Connection& connection, std::string_view bytes) {
    SyncManager& manager = SyncManager::Current();
    auto packet = manager.ReadPacket(bytes);
    // Drops unreadable packets and those of a connection that OnConnected has not given an id yet.
    if (!packet || !connection.IsDefined("PeerId")) return;
    const Origin origin{connection, connection.Get<uint64_t>("PeerId", 0),
                        manager.DelayOf(*packet, timestamp, connection.Ping())};

    if (auto spawn = dynamic_cast<SyncPacket_Spawn*>(packet.get())) {
        Handle(*spawn, origin);
    } else if (auto sync = dynamic_cast<SyncPacket_Sync*>(packet.get())) {
        Handle(*sync, origin);
    } else if (auto destroy = dynamic_cast<SyncPacket_Destroy*>(packet.get())) {
        Handle(*destroy, origin);
    } else if (auto call = dynamic_cast<SyncPacket_RPC*>(packet.get())) {
        Handle(*call, origin);
    } else if (auto time = dynamic_cast<SyncPacket_Timestamp*>(packet.get())) {
        // Replaces the running estimate with the value of the client's own clock.
        connection.Assign("Timestamp", time->remoteTimestamp);
    } else if (auto context = dynamic_cast<SyncPacket_SetContext*>(packet.get())) {
        manager.ServerOnReceiveContextChange(origin.peerId, context->bitmask, context->position);
    }
}

// A client can create objects only under its own id. All checks come before Receive, so a refused
// spawn leaves no object behind. A client with 999 objects may add one more; at 1000 the call
// throws.
void SyncServer::Handle(SyncPacket_Spawn& packet, const Origin& origin) {
    SyncManager& manager = SyncManager::Current();
    if (packet.uid.ownerPeerId != origin.peerId) return;
    if (manager.Objects().CountOwnedBy(origin.peerId) >= MaxObjectsPerClient)
        throw std::runtime_error("too many objects");
    if (!manager.ServerShouldAcceptObjectCreation(packet.templatePath, packet.uid, origin.peerId)) return;

    SyncObject* object = manager.Objects().Receive(packet, origin.peerId);
    if (!object) return;
    // The others get a packet built from the server's object, not the client's bytes. The sender
    // is skipped because it already has the object.
    if (auto created = object->GetCreateObjectPacket(0)) Transmit(*created, true, &origin.connection, origin.delayMs);
    object->OnAfterReceiveSync(origin.Delay());
}

// Without bypass, the component handles the packet's age itself before the state is forwarded, so
// no age is added. With bypass, the state is forwarded first and carries the age along.
void SyncServer::Handle(SyncPacket_Sync& packet, const Origin& origin) {
    SyncBehaviour* component = SyncManager::Current().Objects().Receive(packet, origin.peerId);
    if (!component) return;
    if (!packet.bypass) component->OnReceivedSync(origin.Delay());
    if (!packet.filter || !packet.filter->IsServerOnly()) {
        const int options = SyncBehaviour::IgnoreOwnership | (packet.reliable ? 0 : SyncBehaviour::Unreliable);
        component->GetSyncObject().Sync(*component, options, packet.filter, &origin.connection,
                                        packet.bypass ? origin.delayMs : 0);
    }
    if (packet.bypass) component->OnReceivedSync(origin.Delay());
}

void SyncServer::Handle(SyncPacket_Destroy& packet, const Origin& origin) {
    if (packet.uid.ownerPeerId != origin.peerId) return;
    Transmit(packet, true, &origin.connection, 0);
    SyncManager::Current().Objects().Receive(packet);
}

void SyncServer::Handle(SyncPacket_RPC& packet, const Origin& origin) {
    auto call = SyncRPC::Make(packet.index);
    if (!call->ShouldServerAcceptClientRequests()) return;
    // Overwrites whatever id the client wrote, so that nobody can call in the name of another
    // peer.
    packet.peerId = origin.peerId;
    SchemeReader reader(packet.data);
    call->OnSerialize(reader, packet.peerId, packet.filter);
    if (!call->IsValid()) return;
    if (call->ShouldServerExecute()) call->OnExecute(origin.Delay());
    // Checked a second time because OnExecute may have made the call invalid.
    if (!call->IsValid() || !call->ShouldClientExecute()) return;
    if (packet.filter && packet.filter->IsServerOnly()) return;
    Transmit(packet, packet.reliable, packet.loopback ? nullptr : &origin.connection, origin.delayMs);
}

}  // namespace SyncKit
