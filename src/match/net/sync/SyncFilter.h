#pragma once

#include <optional>
#include <vector>

#include "match/net/sync/Connection.h"
#include "match/net/sync/Uid.h"

namespace SyncKit {

/// Which peers the server passes a message on to. Being excluded comes first, then being included; the others need a
/// group in common and have to be at the right place.
struct SyncFilter {
    static constexpr uint64_t AllGroups = ~uint64_t(0);

    uint64_t bitmask = 0;
    std::optional<Engine::Vector3> point;
    /// Around the point; a negative one lets those pass who are farther away than that.
    float radius = 0;
    std::vector<uint64_t> includePeers, excludePeers;

    static SyncFilter ServerOnly() { return {}; }
    static SyncFilter Around(Engine::Vector3 point, float radius) { return {AllGroups, point, radius, {}, {}}; }

    /// The server passes it on to nobody.
    bool IsServerOnly() const { return bitmask == 0 && includePeers.empty(); }
    bool Passes(const Connection& connection) const;
    void OnSerialize(Scheme& scheme);
};

}  // namespace SyncKit
