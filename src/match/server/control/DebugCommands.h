#pragma once

#include <functional>

#include "match/jets/JetSystemsController.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// What developers may do to a running match from their games, where the settings allow cheats. Listens for as long as
/// it lives.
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

    /// A winner doesn't end the match.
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
