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

    /// Measures and reports how long the login takes. These events can't be disabled by the configuration, which isn't
    /// loaded yet.
    class Login {
    public:
        explicit Login(bool isFirst);
        void Authenticated(const std::string& playerId);
        void ConfigsLoaded(const std::string& playerId);

    private:
        /// Returns the seconds since the last call, as text.
        std::string Seconds();
        bool isFirst;
        double begun;
    };

    /// Reports a step on the way to the first screen, with data about the device.
    static void ReportMilestone(const std::string& id, const Dravo::AnalyticsParameters& parameters = {});
    static void ReportLowMemory();
    /// Reports the device's settings. Can be called before the game has connected to a server.
    static void ReportDevice(const std::string& playerId);

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
