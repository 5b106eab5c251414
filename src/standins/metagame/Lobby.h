#pragma once

#include <functional>
#include <map>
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
        /// By their ids: they don't come in again.
        std::set<std::string> sentAway = {};
    };
    struct Seeker {
        std::string playerId;
        protos::FindMatchArgs wishes;
    };
    /// Of one player, or of a party, which stays together.
    struct Search {
        std::vector<Seeker> pilots;
        int64_t since = 0;  // by SteadyUnixNow(), as all times here

        const std::string& GameMode() const { return pilots.front().wishes.game_mode(); }
    };
    /// What each player proves himself with in a room, by player id.
    using Invitations = std::map<std::string, std::string>;
    struct Match {
        std::string id;  // that players tell the room
        protos::MatchInfo info;
        Invitations invitations;
        /// From where the players came, by player id.
        std::map<std::string, std::string> addresses;
        int port = 0;
        /// The room waits for nobody any more.
        bool begun = false;
        /// Who is there, or on the way.
        std::set<std::string> pilots;
    };
    /// Also a team.
    static constexpr int MostPartyMembers = 3;

    /// Those with a connection, and the address from which they come.
    std::map<std::string, std::string> present;
    /// Members of parties whose connection has ended, and when.
    std::map<std::string, int64_t> missing;
    /// Of those who have logged in, by player id.
    std::map<std::string, std::string> chatPasswords;
    std::vector<Search> searches;
    /// When those who are about to fly at home will be in the air, by player id.
    std::map<std::string, int64_t> takeOffs;
    /// Those that go on, by id.
    std::map<std::string, Match> matches;
    /// Who hasn't given up a match yet, by its id.
    std::map<std::string, std::set<std::string>> expected;
    /// Players who came to the last match that they were given with others, and their addresses.
    std::map<std::string, std::string> punctual;
    /// Makes a room for a match; returns its UDP port, or 0. Empty where there are no rooms: then nobody meets anybody.
    std::function<int(const std::string& matchId, const Invitations& invitations)> openRoom;
    /// Nobody will come any more.
    std::function<void(const std::string& matchId)> closeRoom;
    /// He leaves whichever room he is in, and doesn't come back.
    std::function<void(const std::string& playerId)> leaveRooms;
    /// Where players find the rooms.
    std::string host = "127.0.0.1";

    /// Empty for who isn't here.
    std::string AddressOf(const std::string& playerId) const;
    /// Null for a player without one.
    Party* PartyOf(const std::string& playerId);
    /// Null when there is none. Letter case doesn't count.
    Party* FindParty(const std::string& partyId);
    Party& AddParty(protos::Party state);
    /// Nobody can join with the old one any more.
    static void ChangeCode(Party& party);
    /// The first of those who stay leads it then.
    void LeaveParty(const std::string& playerId);

    bool IsInBattle(const std::string& playerId) const;
    /// Null unless one that he was given with others still waits for him.
    const Match* MatchThatWaitsFor(const std::string& playerId) const;
    /// For him and his party.
    void StopSearch(const std::string& playerId);
    /// He looks for another match than those that he was given.
    void GiveUpMatches(const std::string& playerId);
    void ForgetMatch(const std::string& matchId);

private:
    std::vector<Party> parties;
};

}  // namespace Stratolance::Local
