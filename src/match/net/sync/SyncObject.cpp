/*
 * Connects one entity with the network: gives it an id, writes its components into packets and
 * lets them read received state. While uid is empty the object is offline, and Sync and Join lead
 * to TrySpawn, which registers it and sends its whole state. Once it is online, Sync sends one
 * packet per component instead. Received packets come in through SyncObjectManager, which calls
 * StartOnline, SerializeAll, OnSerializeBehaviour and Discard.
 */
#include "match/net/sync/SyncObject.h"

#include <algorithm>

#include "libs/logging/Logger.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {

const Engine::RegisterComponents<SyncObject> registered;

SyncObject* SyncObject::GetByUid(const Uid& uid) {
    return SyncManager::Current().Objects().GetSyncObject(uid);
}

bool SyncObject::IsOwnedByLocalPeer() const {
    // An offline object counts as this peer's own, since it has no owner id to compare.
    return !uid || uid->ownerPeerId == SyncManager::Current().LocalPeerId();
}

bool SyncObject::CheckSpawnPermission() {
    const SyncManager& manager = SyncManager::Current();
    // Without a connection IsServer is false on every peer, so the next check would destroy
    // SpawnType::Server objects even where a server is about to start.
    if (!manager.IsConnected()) return false;
    if (spawnType != (manager.IsServer() ? SpawnType::Client : SpawnType::Server)) return true;
    Owner().Destroy();
    return false;
}

void SyncObject::TrySpawn() {
    SyncManager& manager = SyncManager::Current();
    // A discarded entity stays in the scene until the frame ends. Without the flag, Join could
    // bring it back under a new id.
    if (discarted || !CheckSpawnPermission()) return;
    // Registering comes first because it sets uid, without which GetCreateObjectPacket returns
    // nothing.
    manager.Objects().Register(*this, manager.Objects().GenerateUid());
    if (auto packet = GetCreateObjectPacket(manager.LocalPeerId())) manager.Transmit(*packet, true);
}

void SyncObject::Sync(int options, const std::optional<SyncFilter>& filter, const Connection* skipConnection,
                      int addDelayMs) {
    if (!IsOnline()) return TrySpawn();
    for (auto& component : syncBehaviours) {
        if (component) Sync(*component, options, filter, skipConnection, addDelayMs);
    }
}

void SyncObject::Sync(SyncBehaviour& component, int options, std::optional<SyncFilter> filter,
                      const Connection* skipConnection, int addDelayMs) {
    if (!IsOnline()) return TrySpawn();
    if (!(options & SyncBehaviour::IgnoreOwnership) && !IsOwnedByLocalPeer()) return;
    SyncManager& manager = SyncManager::Current();
    const bool reliable = !(options & SyncBehaviour::Unreliable);
    auto packet = GetSyncBehaviourPacket(component, reliable, options & SyncBehaviour::BypassServer,
                                         manager.LocalPeerId(), std::move(filter));
    if (packet) manager.Transmit(*packet, reliable, skipConnection, addDelayMs);
}

std::optional<SyncPacket_Spawn> SyncObject::GetCreateObjectPacket(uint64_t syncerId) {
    if (!uid) return {};
    SchemeWriter writer;
    SerializeAll(writer, syncerId);
    SyncPacket_Spawn packet;
    packet.templatePath = templatePath;
    packet.uid = *uid;
    packet.data = writer.ToBinary();
    return packet;
}

std::optional<SyncPacket_Sync> SyncObject::GetSyncBehaviourPacket(SyncBehaviour& component, bool reliable, bool bypass,
                                                                  uint64_t syncerId, std::optional<SyncFilter> filter) {
    if (!uid) return {};
    SchemeWriter writer;
    component.OnSerialize(writer, false, syncerId, filter);
    SyncPacket_Sync packet;
    packet.uid = *uid;
    packet.reliable = reliable;
    packet.bypass = bypass;
    // Moved only now, because OnSerialize may have changed the filter.
    packet.filter = std::move(filter);
    auto place = std::ranges::find(syncBehaviours, &component, [](auto& one) { return one.Get(); });
    if (place == syncBehaviours.end()) throw std::logic_error("component is not listed by its SyncObject");
    // The third listed component gets index 2. The index is one byte, so it can tell positions 0
    // to 255 apart.
    packet.index = uint8_t(place - syncBehaviours.begin());
    packet.data = writer.ToBinary();
    return packet;
}

void SyncObject::SerializeAll(Scheme& scheme, uint64_t syncerId) {
    // The states follow one another without index or length, so the reading peer needs the same
    // components in the same order.
    for (auto& component : syncBehaviours) {
        // Each component gets an empty filter whose changes are dropped, since a spawn packet
        // carries none.
        std::optional<SyncFilter> none;
        if (component) component->OnSerialize(scheme, true, syncerId, none);
    }
}

SyncBehaviour& SyncObject::OnSerializeBehaviour(uint8_t index, Scheme& scheme, uint64_t syncerId,
                                                std::optional<SyncFilter>& filter) {
    // The index comes from a packet, so it may lie past the end or point to an empty slot.
    if (index >= syncBehaviours.size() || !syncBehaviours[index]) throw std::out_of_range("no such component");
    SyncBehaviour& component = *syncBehaviours[index];
    component.OnSerialize(scheme, false, syncerId, filter);
    return component;
}

void SyncObject::OnAfterReceiveSync(float delay) {
    for (auto& component : syncBehaviours) {
        if (component) component->OnReceivedSync(delay);
    }
}

void SyncObject::StartOnline(const Uid& newUid) {
    uid = newUid;
    for (auto& component : syncBehaviours) {
        if (component) component->OnStartOnline();
    }
}

void SyncObject::Discard() {
    // Take the object off the network now: its entity stays in the scene until the end of the frame.
    SyncManager::Current().Objects().Unregister(*this);
    // Unregister needs uid, so it is cleared only afterwards. OnDestroy then returns early and
    // sends no SyncPacket_Destroy of its own.
    uid.reset();
    discarted = true;
    Owner().Destroy();
}

void SyncObject::OnDestroy() {
    if (!uid) return;
    SyncManager& manager = SyncManager::Current();
    if (IsOwnedByLocalPeer()) {
        SyncPacket_Destroy packet;
        packet.uid = *uid;
        manager.Transmit(packet, true);
    } else {
        // No packet is sent here, so the other peers keep their copies.
        Harrowen::Logging::Logger::GetLogger()->LogWarning("Destroyed an object without authority");
    }
    manager.Objects().Unregister(*this);
}

void SyncObject::Describe(Engine::Fields& fields) {
    fields("spawnType", spawnType)("authorityType", authorityType)("templatePath", templatePath)("syncBehaviours",
                                                                                                 syncBehaviours);
}

}  // namespace SyncKit
