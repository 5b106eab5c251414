#pragma once

#include "engine/world/Entity.h"
#include "match/control/records/MatchData.h"

namespace Stratolance {
class GameCollections;
class RemoteConfigCollection;
}  // namespace Stratolance

namespace Stratolance::Match {

/// What the next match on this machine is made of. Set before its scene is loaded, and left alone until it is over.
struct ClientData {
    MatchData matchData;
    /// Of the one who plays here.
    std::string playerId;
    // Belong to the application
    RemoteConfigCollection* configs = nullptr;
    const GameCollections* collections = nullptr;

    /// The player's place in the list of players; 0 for who has none.
    int PlayerJetIndex() const;

    /// Of the current world.
    static ClientData& Current();
};

/// Hands that to everything in the match scene. Stands beside the scene's MatchContext and after it.
class ClientContext : public Engine::Component {
public:
    void OnCreate() override;
};

}  // namespace Stratolance::Match
