#pragma once

#include <cstdint>
#include <functional>

namespace Stratolance {

class MetagameCacheCollection;
class MetagameRequestorCollection;
class MetagameStratoCupCache;
struct MetagameBattlePass;

/// Points for battle passes and the Strato Cup that a match has brought.
struct MatchPoints {
    using Show = std::function<void(int64_t points)>;

    /// Call it after a match that this device has run and reported. The server's reply doesn't name these points, so
    /// this fetches the passes and the cup, and compares them with the cached ones. Passes the points on,
    /// unless there are none. The points of all battle passes are added up.
    static void Fetch(MetagameCacheCollection& caches, MetagameRequestorCollection& requestors, Show showBattlePass,
                      Show showCup);

    // These functions send the analytics events for points that a match server has sent.

    /// The pass must include the points already.
    static void ReportBattlePass(const MetagameBattlePass& pass, int64_t points);
    static void ReportCup(const MetagameStratoCupCache& cup, int64_t points);
};

}  // namespace Stratolance
