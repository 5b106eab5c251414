#pragma once

#include <optional>
#include <vector>

#include "match/net/sync/Connection.h"
#include "match/net/sync/Uid.h"

namespace SyncKit {

/// Selects the peers to which the server forwards a message. Excluded peers never get it, included peers always do. All
/// others need a group in common with bitmask and must be in range.
struct SyncFilter {
    static constexpr uint64_t AllGroups = ~uint64_t(0);

    uint64_t bitmask = 0;
    std::optional<Engine::Vector3> point;
    /// Distance from the point. If it is negative, only peers farther away than that get the message.
    float radius = 0;
    std::vector<uint64_t> includePeers, excludePeers;

    static SyncFilter ServerOnly() { return {}; }
    static SyncFilter Around(Engine::Vector3 point, float radius) { return {AllGroups, point, radius, {}, {}}; }

    /// True if the server forwards the message to nobody.
    bool IsServerOnly() const { return bitmask == 0 && includePeers.empty(); }
    bool Passes(const Connection& connection) const;
    void OnSerialize(Scheme& scheme);
};

}  // namespace SyncKit
