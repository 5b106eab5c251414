#pragma once

#include "engine/world/Entity.h"
#include "match/net/sync/SyncFilter.h"

namespace SyncKit {

class SyncObject;

/// Base of components whose state is shared with other peers. The entity also needs a SyncObject that lists the
/// component in its syncBehaviours.
class SyncBehaviour : public Engine::Component {
public:
    enum Options : uint8_t {
        None = 0,
        Unreliable = 1,
        IgnoreOwnership = 2,  // sends even if another peer owns the object
        BypassServer = 4,     // the server forwards the state before its own OnReceivedSync runs
    };

    /// Called when the object has joined the network.
    virtual void OnStartOnline() {}
    /// Writes or reads the state; all of it if isSpawning is true. syncerId is the peer that sends it. While writing,
    /// the component may change filter to choose who receives the state.
    virtual void OnSerialize(Scheme& scheme, bool isSpawning, uint64_t syncerId, std::optional<SyncFilter>& filter) = 0;
    /// Called after received state was applied. delay is the number of seconds since it was sent.
    virtual void OnReceivedSync(float delay) { (void)delay; }

    /// Sends the state. Does nothing if another peer owns the object, unless IgnoreOwnership is set.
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
