#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "protocol/account_match/find_match.pb.h"
#include "protocol/account_match/get_match_info.pb.h"
#include "protocol/social/party.pb.h"

namespace Stratolance::Local {

/// Who is here, who wants to fly with whom, and the online matches that go on. Forgotten when the server ends.
class Lobby {
public:
    struct Party {
        std::string id;
        protos::Party state;
    };
    struct Seeker {
        std::string playerId;
        protos::FindMatchArgs wishes;
        int64_t since = 0;  // Unix seconds
    };

    /// Those with a connection.
    std::set<std::string> present;
    std::vector<Seeker> seekers;
    /// By the id that players tell the room.
    std::map<std::string, protos::MatchInfo> matches;
    /// Makes a room for a match; returns its UDP port. Empty where there are no rooms: then nobody meets anybody.
    std::function<int(const std::string& matchId)> openRoom;

    /// Null for a player without one.
    Party* PartyOf(const std::string& playerId);
    /// Null when there is none. Letter case doesn't count.
    Party* FindParty(const std::string& partyId);
    Party& AddParty(protos::Party state);
    /// The first of those who stay leads it then.
    void LeaveParty(const std::string& playerId);

    std::optional<Seeker> TakeSeeker(const std::string& playerId);

private:
    std::vector<Party> parties;
};

}  // namespace Stratolance::Local
