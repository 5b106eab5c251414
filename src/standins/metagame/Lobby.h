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

/// Keeps track of who is connected, who is looking for a match, and which parties and online matches exist. Everything
/// is kept in memory only.
class Lobby {
public:
    struct Party {
        /// The code with which other players join the party.
        std::string id;
        protos::Party state;
        struct SentAway {
            /// The player's address. Empty if they weren't connected.
            std::string address;
            int64_t since = 0;  // by UnixNow(), like the time at which accounts are created
            int64_t until = 0;  // by SteadyUnixNow(): the player can join again from then on
        };
        /// Players whom the leader removed, by id.
        std::map<std::string, SentAway> sentAway = {};

        /// Returns true if the leader removed this player and they can't join again yet. Also returns true for accounts
        /// that were created afterwards at the same address, because they may belong to the removed player.
        bool HasSentAway(const std::string& playerId, int64_t createdAt, const std::string& address) const;
    };
    /// A player who is looking for a match.
    struct Seeker {
        std::string playerId;
        protos::FindMatchArgs wishes;
    };
    /// A player or a party looking for a match. A party stays in one team.
    struct Search {
        std::vector<Seeker> pilots;
        int64_t since = 0;  // by SteadyUnixNow(), like all times in this class

        const std::string& GameMode() const { return pilots.front().wishes.game_mode(); }
    };
    /// The secret with which each player identifies themselves to the match server, by player id.
    using Invitations = std::map<std::string, std::string>;
    struct Match {
        std::string id;  // a UUID; the players' invitations begin with it
        protos::MatchInfo info;
        Invitations invitations;
        /// The address from which each player connected, by player id.
        std::map<std::string, std::string> addresses;
        int port = 0;
        /// True once the match has begun: players who aren't there can no longer join.
        bool begun = false;
        /// Players who are in the match or about to join it. Once the match is decided, those who were in it then.
        std::set<std::string> pilots;
    };
    /// A match against bots, which the player's own game simulates.
    struct LocalMatch {
        int64_t begins = 0;
        int64_t overBy = 0;     // it counts as over from then on, even without a result
        bool hasBegun = false;  // the energy for it is paid
    };
    /// The largest number of players in a party, and in a team.
    static constexpr int MostPartyMembers = 3;

    /// Connected players, with the address from which each one connects.
    std::map<std::string, std::string> present;
    /// The host name or address by which each connected player reaches this server, by player id. The match servers are
    /// there, too.
    std::map<std::string, std::string> hosts;
    /// Party members who lost their connection, with the time when that happened. For those in an online match, it is
    /// set again when the match ends for them.
    std::map<std::string, int64_t> missing;
    /// The chat passwords of connected players, by player id.
    std::map<std::string, std::string> chatPasswords;
    std::vector<Search> searches;
    /// The last match against bots of each connected player, by player id. Removed when it is cancelled or reported, or
    /// when the player logs in again or looks for another match.
    std::map<std::string, LocalMatch> localMatches;
    /// Online matches that haven't ended, by id.
    std::map<std::string, Match> matches;
    /// Players who may still join each match or return to it, by match id. Those who look for another match are
    /// removed.
    std::map<std::string, std::set<std::string>> expected;
    /// Starts a match server; returns its UDP port, or 0 if it failed. Empty if this server has no online matches.
    std::function<int(const std::string& matchId, const Invitations& invitations)> openRoom;
    /// Called when no more players will join a match.
    std::function<void(const std::string& matchId)> closeRoom;
    /// Removes the player from a match server for good.
    std::function<void(const std::string& matchId, const std::string& playerId)> leaveRoom;

    /// Returns an empty text if the player isn't connected.
    std::string AddressOf(const std::string& playerId) const;
    /// Returns the host of the match servers for this player. Empty if they aren't connected.
    std::string HostFor(const std::string& playerId) const;
    /// Null if the player has no party.
    const Party* PartyOf(const std::string& playerId) const;
    Party* PartyOf(const std::string& playerId);
    /// Finds a party by its code, in upper or lower case. Null if there is none.
    const Party* FindParty(const std::string& partyId) const;
    Party* FindParty(const std::string& partyId);
    Party& AddParty(protos::Party state);
    /// If the leader leaves, the next member becomes the leader. A party without members is deleted.
    void LeaveParty(const std::string& playerId);

    /// Returns the match that the player was invited to and can still join. Null if there is none.
    const Match* MatchThatWaitsFor(const std::string& playerId) const;
    /// True if the player is in an online match or about to join it.
    bool IsInMatch(const std::string& playerId) const;
    /// True if the player is in a match, online or against bots.
    bool IsPlaying(const std::string& playerId) const;
    /// Replaces the list of players who are in the match.
    void SetPilots(const std::string& matchId, std::set<std::string> pilots);
    /// Ends the search of the player and of their party.
    void StopSearch(const std::string& playerId);
    /// Call it when the player looks for another match: they leave earlier ones and can't return. The match servers are
    /// told with the next TellRooms.
    void GiveUpMatches(const std::string& playerId);
    void ForgetMatch(const std::string& matchId);
    /// Tells the match servers which players have given up their matches since the last call.
    void TellRooms();
    /// Restores an earlier state, and closes the match servers that were started since.
    void GoBackTo(Lobby before);

private:
    std::vector<Party> parties;
    // What TellRooms has to tell: players who have left a match, and matches that no player will join any more
    std::vector<std::pair<std::string, std::string>> leavers;  // match id, player id
    std::vector<std::string> abandoned;
};

}  // namespace Stratolance::Local
