#pragma once

#include <map>

#include "match/net/sync/SyncObject.h"

namespace SyncKit {

/// All synchronised objects of this world, by id. Part of the SyncManager.
class SyncObjectManager {
public:
    Uid GenerateUid();
    void Register(SyncObject& object, const Uid& uid);
    /// Does nothing if another object has taken over the id.
    void Unregister(const SyncObject& object);
    SyncObject* GetSyncObject(const Uid& uid) const;
    /// Returns the objects sorted by owner, then by order of creation.
    std::vector<SyncObject*> EnumerateSyncObjects() const;
    int CountOwnedBy(uint64_t peerId) const;

    /// Destroys all objects in the world that this peer isn't allowed to create.
    void CheckSpawnPermissions();
    /// Destroys the objects of other peers and takes this peer's own objects offline. Call it after the connection has
    /// ended.
    void Cleanup();

    // Packets from other peers. syncerId is the sender; 0 is the server.
    /// Creates the object and returns it. Throws if the template is unsuitable or the state is invalid.
    SyncObject* Receive(const SyncPacket_Spawn& packet, uint64_t syncerId);
    /// Applies the state to its component and returns the component. Null if the sender may not change the object, or
    /// if this peer doesn't have the object.
    SyncBehaviour* Receive(SyncPacket_Sync& packet, uint64_t syncerId);
    void Receive(const SyncPacket_Destroy& packet);
    void Receive(const SyncPacket_DestroyPeer& packet);

private:
    std::map<Uid, Engine::Ref<SyncObject>> syncObjects;
    uint64_t nextRegistry = 0;
};

}  // namespace SyncKit
