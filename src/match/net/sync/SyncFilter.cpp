/*
 * Decides from a connection's attributes whether its peer gets a message, and writes or reads the
 * filter in a compact form that leaves out parts with default values.
 */
#include "match/net/sync/SyncFilter.h"

#include <algorithm>

namespace SyncKit {

bool SyncFilter::Passes(const Connection& connection) const {
    const uint64_t peer = connection.Get<uint64_t>("PeerId", 0);
    // Checked first, so a peer on both lists is excluded.
    if (std::ranges::count(excludePeers, peer) > 0) return false;
    if (std::ranges::count(includePeers, peer) > 0) return true;
    if ((connection.Get<uint64_t>("Bitmask", 0) & bitmask) == 0) return false;
    if (!point) return true;
    const bool inside = radius >= 0;
    // A peer with unknown position passes a filter for nearby peers but not one for distant peers.
    if (!connection.IsDefined("Position")) return inside;
    const float distance = Engine::Distance(connection.Get("Position", Engine::Vector3()), *point);
    // Radius 10 passes distance 10; radius -10 starts just beyond it.
    return inside ? distance <= radius : distance > -radius;
}

void SyncFilter::OnSerialize(Scheme& scheme) {
    bool someGroups = bitmask != AllGroups, atPlace = point.has_value();
    bool includes = !includePeers.empty(), excludes = !excludePeers.empty();
    // When reading, this replaces the flags computed above, so both sides take the same branches
    // below.
    scheme.SetAll(someGroups, atPlace, includes, excludes);
    if (someGroups) {
        scheme.SetCompressed(bitmask);
    } else {
        bitmask = AllGroups;
    }
    if (atPlace) {
        if (!point) point.emplace();
        scheme.SetAll(*point, radius);
    }
    auto compressed = [](Scheme& scheme, uint64_t& peer) { scheme.SetCompressed(peer); };
    if (includes) scheme.Set(includePeers, compressed);
    if (excludes) scheme.Set(excludePeers, compressed);
}

}  // namespace SyncKit
