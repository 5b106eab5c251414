#pragma once

#include "engine/base/Event.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// Reports the life of the game outside its matches: with what it began, and then every screen and every gamepad.
class GameReports {
public:
    /// The player is logged in and the analytics are set up.
    GameReports(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);

    /// Also for games that never see a server.
    static void ReportDevice(const std::string& playerId);

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
