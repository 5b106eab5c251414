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

/// A group that flies together.
struct Party {
    struct Member {
        std::string playerId;
        Profile profile;
        /// What he takes along; none while he isn't ready.
        std::optional<ConsumableLoadouts> readyData;
        bool inBattle = false;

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
    /// He is in no party any more, without having left it. At once.
    Engine::Event<> OnKicked;

    /// By which others join; empty without a party.
    const std::string& PartyId() const { return partyId; }
    /// None without a party.
    const std::optional<Stratolance::Party>& Party() const { return party; }
    bool HasParty() const { return party.has_value(); }
    int PartySize() const { return party ? int(party->members.size()) : 0; }

    void UpdateParty(const std::string& newPartyId, std::optional<Stratolance::Party> newParty);

private:
    std::string partyId;
    std::optional<Stratolance::Party> party;
};

}  // namespace Stratolance
