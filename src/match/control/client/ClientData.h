#pragma once

#include "engine/world/Entity.h"
#include "match/control/records/MatchData.h"

namespace Stratolance {
class GameCollections;
class RemoteConfigCollection;
}  // namespace Stratolance

namespace Stratolance::Match {

/// Describes the match that this game plays next. Set it before the match's scene is loaded, and don't change it until
/// the match is over.
struct ClientData {
    MatchData matchData;
    /// Id of the local player.
    std::string playerId;
    // Owned by the application
    RemoteConfigCollection* configs = nullptr;
    const GameCollections* collections = nullptr;

    /// Returns the player's index in the match's list of players. 0 if they aren't in the list.
    int PlayerJetIndex() const;

    /// Returns the data of the current world.
    static ClientData& Current();
};

/// Passes ClientData to everything in the match's scene. In the scene file, list it after the MatchContext, on the same
/// entity.
class ClientContext : public Engine::Component {
public:
    void OnCreate() override;
};

}  // namespace Stratolance::Match
