#pragma once

#include <functional>

#include "match/jets/JetSystemsController.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// Handles the debug commands that developers send from their games to a running match. Created only if the settings
/// allow cheats.
class DebugCommands {
public:
    struct Targets {
        const ServerData& match;
        const std::vector<JetSystemsController*>& jets;
        Clock& clock;
        std::function<void(Team winner)> endMatch;
    };

    explicit DebugCommands(Targets targets);
    ~DebugCommands();
    DebugCommands(const DebugCommands&) = delete;
    DebugCommands& operator=(const DebugCommands&) = delete;

    /// True if the match goes on although a team has won.
    bool InfiniteTime() const { return infiniteTime; }

private:
    void EndMatch(const Peer& sender, Team winner);
    void ForceJetsOneHP(const Peer& sender);
    void SetInvulnerability(const Peer& sender);
    void SetInfiniteTime();

    Targets targets;
    bool infiniteTime = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
