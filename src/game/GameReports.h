#pragma once

#include <string>

#include "engine/base/Event.h"
#include "libs/analytics/Analytics.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// Reports the life of the game outside its matches: every screen and every gamepad, from the loading screen on.
class GameReports {
public:
    GameReports();
    /// With whom and what the game begins. The player is logged in and the analytics are set up.
    void ReportStart(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);

    /// How long the server takes to let the player in. It is reported whatever the configuration, which isn't there
    /// yet, switches off.
    class Login {
    public:
        explicit Login(bool isFirst);
        void Authenticated(const std::string& playerId);
        void ConfigsLoaded(const std::string& playerId);

    private:
        /// Since the last call.
        std::string Seconds();
        bool isFirst;
        double begun;
    };

    /// On the way to the first screen, with what the device is made of.
    static void ReportMilestone(const std::string& id, const Dravo::AnalyticsParameters& parameters = {});
    static void ReportLowMemory();
    /// Also for games that never see a server.
    static void ReportDevice(const std::string& playerId);

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
