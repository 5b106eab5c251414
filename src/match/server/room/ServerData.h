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

/// What the room passes to a match before it loads the match's scene.
struct ServerData {
    Engine::Ref<Router> router;
    Engine::Ref<QuenzaServer> quenzaServer;
    /// The configuration that came with the match. Owned by the room.
    RemoteConfigCollection* configs = nullptr;
    GameCollections* collections = nullptr;

    std::string matchId;  // the metagame's id of the match; empty if players have invitations
    std::string name;     // name of the match in the log
    protos::MatchInfo matchInfo;
    /// The players' connections, by jet index. Empty for bots and for players who didn't come.
    std::vector<std::optional<Peer>> peers;
    /// When the match starts, in Unix milliseconds.
    int64_t matchStartTimestamp = 0;
    /// True if the match has ended with a result that counts, which is reported to the metagame.
    bool hasResult = false;
    /// Disconnects everybody. Called if the match can't be played.
    std::function<void()> abort = [] {};
    /// Ends the match with its current score. Returns false if it hasn't lasted long enough to count, or is already
    /// over. Set by the match.
    std::function<bool()> settle = [] { return false; };

    /// Empty if the peer has no jet.
    std::optional<int> GetJetIndex(const Peer& peer) const;

    /// Returns the data of the current world.
    static ServerData& Current();
};

}  // namespace Stratolance::Match
