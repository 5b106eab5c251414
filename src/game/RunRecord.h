#pragma once

#include <string>

#include "engine/world/World.h"

namespace Stratolance {

/// What outlives a restart of the game. Everything else belongs to the world of one run and ends with it, so nothing of
/// an old run can answer, listen or leak. The program keeps it and lends it to each world.
struct RunRecord {
    /// Asked for by the game: the program ends this world and begins the next.
    bool restart = false;
    /// Who has never flown learns it first, and popups come by themselves. Programs that only want a picture of the
    /// hangar do without.
    bool teachesNewPlayers = false;
    /// Of the server that the game brings with it; empty for the usual one.
    std::string serverProfile;
    /// It lets the debug options change the player's account. Testers may also say who they are at the platform.
    bool serverForTesters = false;
    /// How often in a row a run has ended soon because the server refused something.
    int refusalsAtStart = 0;
    /// By which analytics know the events of one start of the program.
    std::string analyticsSession;
    /// The link that started the program, or came when it couldn't be followed, until it has been opened.
    std::string launchUrl;

    /// Of the current world, whose program has lent it. Worlds without one, as in tests, have an empty record of their
    /// own.
    static RunRecord& Current();
    static void Lend(Engine::World& world, RunRecord& record);
};

}  // namespace Stratolance
