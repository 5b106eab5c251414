#pragma once

#include <compare>
#include <cstdint>

#include "match/net/scheme/Scheme.h"

namespace SyncKit {

using SchemeSerialization::Scheme;
using SchemeSerialization::SchemeReader;
using SchemeSerialization::SchemeWriter;

/// Names a synchronised object in the whole network.
struct Uid {
    uint64_t ownerPeerId = 0;  // who made the object; 0 is the server
    uint64_t serial = 0;       // a counter of that peer

    /// A component of another synchronised object, in data that travels. See SyncObject.h.
    template <class T>
    class Reference;

    void OnSerialize(Scheme& scheme) {
        scheme.SetCompressed(ownerPeerId);
        scheme.SetCompressed(serial);
    }
    friend auto operator<=>(const Uid&, const Uid&) = default;
};

}  // namespace SyncKit
