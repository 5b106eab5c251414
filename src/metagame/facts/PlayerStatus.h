#pragma once

#include <string>

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// Sends the analytics event "PlayerStatus", with the player's progress and possessions. Called when the game starts.
void ReportPlayerStatus(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);

/// Returns the owned consumables and paint jobs as text, such as "flare_1:3|camouflage:1".
std::string GetInventoryAnalytics(const MetagameCacheCollection& caches);

}  // namespace Stratolance
