#pragma once

#include "engine/world/Entity.h"
#include "match/net/sync/SyncFilter.h"

namespace SyncKit {

class SyncObject;

/// A part of a synchronised object that has state to share. The SyncObject beside it lists it.
class SyncBehaviour : public Engine::Component {
public:
    enum Options : uint8_t {
        None = 0,
        Unreliable = 1,
        IgnoreOwnership = 2,  // also when the object belongs to someone else
        BypassServer = 4,     // the server passes the state on as it came, before it acts on it
    };

    /// The object has joined the network.
    virtual void OnStartOnline() {}
    /// Writes or reads the state: all of it when isSpawning. syncerId is the peer that it comes from, or for whom it is
    /// written. While writing, the component may change whom it reaches.
    virtual void OnSerialize(Scheme& scheme, bool isSpawning, uint64_t syncerId, std::optional<SyncFilter>& filter) = 0;
    /// State was received and is in place. delay: seconds since it was sent.
    virtual void OnReceivedSync(float delay) { (void)delay; }

    /// Sends the state.
    void Sync(int options = None, std::optional<SyncFilter> filter = {});

    SyncObject& GetSyncObject() const;
    bool IsOwnedByLocalPeer() const;
    uint64_t OwnerPeerId() const;
    bool IsOnline() const;
    std::optional<Uid> GetUid() const;

private:
    mutable Engine::Ref<SyncObject> syncObject;
};

}  // namespace SyncKit
