#pragma once

#include <map>

#include "match/net/sync/SyncObject.h"

namespace SyncKit {

/// All synchronised objects of this peer's world, by identifier. Part of the SyncManager.
class SyncObjectManager {
public:
    Uid GenerateUid();
    void Register(SyncObject& object, const Uid& uid);
    /// Leaves alone whoever has taken over the object's identifier.
    void Unregister(const SyncObject& object);
    SyncObject* GetSyncObject(const Uid& uid) const;
    /// By owner, and in the order in which each made them.
    std::vector<SyncObject*> EnumerateSyncObjects() const;
    int CountOwnedBy(uint64_t peerId) const;

    /// Removes those that must not come from this side, in the whole world.
    void CheckSpawnPermissions();
    /// The connection has ended: what others own is destroyed, what we own goes offline.
    void Cleanup();

    // What others send; syncerId is the peer that it comes from, 0 the server.
    /// Null when it is refused.
    SyncObject* Receive(const SyncPacket_Spawn& packet, uint64_t syncerId);
    /// The component that has new state; null when it is refused or its object isn't here.
    SyncBehaviour* Receive(SyncPacket_Sync& packet, uint64_t syncerId);
    void Receive(const SyncPacket_Destroy& packet);
    void Receive(const SyncPacket_DestroyPeer& packet);

private:
    std::map<Uid, Engine::Ref<SyncObject>> syncObjects;
    uint64_t nextRegistry = 0;
};

}  // namespace SyncKit
