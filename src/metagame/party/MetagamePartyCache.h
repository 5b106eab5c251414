#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/preferences/EnvPlayerPrefs.h"
#include "metagame/cache/MetagameCache.h"
#include "metagame/player/MetagameProfile.h"

namespace protos {
class Party;
}

namespace Stratolance {

/// A group of players who play matches together.
struct Party {
    struct Member {
        std::string playerId;
        Profile profile;
        /// The member's loadouts. Empty while they aren't ready.
        std::optional<ConsumableLoadouts> readyData;

        bool Ready() const { return readyData.has_value(); }
    };

    std::string gameMode, region;
    std::string leaderId;
    std::vector<Member> members;

    Party() = default;
    explicit Party(const protos::Party& message);
};

/// The local player's party.
class MetagamePartyCache final : public MetagameCache<MetagamePartyCache> {
public:
    /// Raised immediately when the player has lost their party without leaving it. The cache's observers are only
    /// called in a later frame.
    Engine::Event<> OnKicked;

    /// Id that other players need to join. Empty if the player has no party.
    const std::string& PartyId() const { return partyId; }
    /// Empty if the player has no party.
    const std::optional<Stratolance::Party>& Party() const { return party; }
    bool HasParty() const { return party.has_value(); }
    int PartySize() const { return party ? int(party->members.size()) : 0; }
    /// Returns true if the player joins another party when they accept an invitation to it. They stay in their own
    /// party if it has other members. If they are alone in it, they leave it, because a friend may be waiting in the
    /// other one.
    bool FollowsInvitationTo(const std::string& otherId) const { return PartySize() < 2 && partyId != otherId; }

    void UpdateParty(const std::string& newPartyId, std::optional<Stratolance::Party> newParty);

private:
    std::string partyId;
    std::optional<Stratolance::Party> party;
};

}  // namespace Stratolance
