#pragma once

#include <string>

#include "engine/base/Event.h"
#include "libs/analytics/Analytics.h"

namespace Stratolance {

class MetagameCacheCollection;
class MetagameRequestorCollection;
class RemoteConfigCollection;

/// Sends analytics events about everything except matches. While an object exists, it reports opened screens and
/// connected gamepads.
class GameReports {
public:
    GameReports();
    /// Reports the start of the game with the player's state. Call it after the login, when analytics are set up.
    void ReportStart(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                     MetagameRequestorCollection& requestors);

    // These report how many seconds the login and the configuration took. The configuration can't disable the events,
    // because it isn't loaded yet.
    static void ReportLogin(const std::string& playerId, bool isFirst, double seconds);
    static void ReportConfiguration(const std::string& playerId, double seconds);

    /// Reports a step on the way to the first screen, with data about the device.
    static void ReportMilestone(const std::string& id, const Dravo::AnalyticsParameters& parameters = {});
    static void ReportLowMemory();
    /// Reports the device's settings. Can be called before the game has connected to a server.
    static void ReportDevice(const std::string& playerId);

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
