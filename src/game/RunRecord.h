#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/world/World.h"

namespace Dravo {
struct NetMetricsSession;
}

namespace Stratolance {

/// Data that survives a restart of the game. Everything else belongs to the world of a single run and is destroyed with
/// it. Owned by the program, which lends it to each new world.
struct RunRecord {
    /// Set to request a restart. The program then destroys this world and creates the next one.
    bool restart = false;
    /// False once the game has restarted itself.
    bool isFirstRun = true;
    /// The operators' emergency message that the player has seen last. A restart doesn't repeat it.
    std::string emergencySeen;
    /// How many times each reminder was shown, by its name. See ReminderController.
    std::map<std::string, int, std::less<>> timesReminded;
    /// Whether new players begin with the tutorial, and popups open by themselves. False in programs that only take a
    /// screenshot of the hangar.
    bool teachesNewPlayers = false;
    /// Profile for the built-in server's configuration. Empty for the default.
    std::string serverProfile;
    /// Whether the built-in server lets the debug options change the player's account. Also lets testers log in to the
    /// platform with any e-mail address.
    bool serverForTesters = false;
    /// Number of runs in a row that ended soon after their start because the server refused a request.
    int refusalsAtStart = 0;
    /// Id of the analytics session. Kept when the game restarts itself.
    std::string analyticsSession;
    /// Reports about connections that couldn't be sent yet. Without them, operators would never learn of the worst
    /// ones: the game restarts after a match whose player has lost the connection.
    std::shared_ptr<Dravo::NetMetricsSession> connectionReports;
    /// Link that started the program or arrived when it couldn't be opened yet. Empty once it has been opened.
    std::string launchUrl;

    /// Returns the current world's record. Worlds to which no record was lent, such as those of tests, get their own.
    static RunRecord& Current();
    static void Lend(Engine::World& world, RunRecord& record);
};

}  // namespace Stratolance
