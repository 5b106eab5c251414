#pragma once

#include <string>

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// Reports who the player is and what he has, at the start of the game.
void ReportPlayerStatus(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);

/// "flare_1:3|camouflage:1"
std::string GetInventoryAnalytics(const MetagameCacheCollection& caches);

}  // namespace Stratolance
