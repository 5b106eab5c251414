#pragma once

#include <compare>
#include <cstdint>

#include "match/net/scheme/Scheme.h"

namespace SyncKit {

using SchemeSerialization::Scheme;
using SchemeSerialization::SchemeReader;
using SchemeSerialization::SchemeWriter;

/// Identifies a synchronised object on all peers.
struct Uid {
    uint64_t ownerPeerId = 0;  // peer that created the object; 0 is the server
    uint64_t serial = 0;       // number of the object among those of this peer

    /// A reference to a component of another synchronised object, as a field of packets. Defined in SyncObject.h.
    template <class T>
    class Reference;

    void OnSerialize(Scheme& scheme) {
        scheme.SetCompressed(ownerPeerId);
        scheme.SetCompressed(serial);
    }
    friend auto operator<=>(const Uid&, const Uid&) = default;
};

}  // namespace SyncKit
