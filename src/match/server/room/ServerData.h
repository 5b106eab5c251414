#pragma once

#include <optional>
#include <vector>

#include "engine/world/Ref.h"
#include "match/net/Router.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance {
class GameCollections;
class RemoteConfigCollection;
}  // namespace Stratolance

namespace Stratolance::Match {

class QuenzaServer;

/// What the room hands to its match before it loads the match's scene.
struct ServerData {
    Engine::Ref<Router> router;
    Engine::Ref<QuenzaServer> quenzaServer;
    /// With the configuration that came with the match. Belong to the room.
    RemoteConfigCollection* configs = nullptr;
    GameCollections* collections = nullptr;

    std::string matchId;  // as the metagame knows it; empty where players have invitations instead
    std::string name;     // of the match in the log
    protos::MatchInfo matchInfo;
    /// By jet index; none for bots and for players who did not come.
    std::vector<std::optional<Peer>> peers;
    /// Unix milliseconds.
    int64_t matchStartTimestamp = 0;
    /// The match has ended after it began to count, and the metagame hears of it.
    bool hasResult = false;
    /// Sends everybody home, for a match that can't be played.
    std::function<void()> abort = [] {};
    /// The match's own: ends it as it stands. False when it hasn't lasted long enough to count, or is over.
    std::function<bool()> settle = [] { return false; };

    /// None for who has no jet.
    std::optional<int> GetJetIndex(const Peer& peer) const;

    /// Of the current world.
    static ServerData& Current();
};

}  // namespace Stratolance::Match
