/*
 * Forwards a component's network requests to the SyncObject on the same entity, which holds the
 * owner, the id and the online state. Each method goes through GetSyncObject and so throws
 * std::logic_error if there is none.
 */
#include "match/net/sync/SyncBehaviour.h"

#include "match/net/sync/SyncObject.h"

namespace SyncKit {

SyncObject& SyncBehaviour::GetSyncObject() const {
    // Looked up on first use and then kept; the member is mutable so that const getters can fill
    // it.
    if (!syncObject) syncObject = Get<SyncObject>();
    if (!syncObject) throw std::logic_error("no SyncObject beside " + Type().name);
    return *syncObject;
}

void SyncBehaviour::Sync(int options, std::optional<SyncFilter> filter) {
    GetSyncObject().Sync(*this, options, std::move(filter), nullptr, 0);
}

bool SyncBehaviour::IsOwnedByLocalPeer() const {
    return GetSyncObject().IsOwnedByLocalPeer();
}

uint64_t SyncBehaviour::OwnerPeerId() const {
    return GetSyncObject().OwnerPeerId();
}

bool SyncBehaviour::IsOnline() const {
    return GetSyncObject().IsOnline();
}

std::optional<Uid> SyncBehaviour::GetUid() const {
    return GetSyncObject().GetUid();
}

}  // namespace SyncKit
