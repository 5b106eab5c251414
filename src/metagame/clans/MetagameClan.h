#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Time.h"
#include "protocol/social/clan.pb.h"

namespace Stratolance {

struct MetagameClanMember {
    std::string playerId, name, flagId;
    int64_t xp = 0;
    /// Index of the member's role in the configured roles. 0 is the lowest.
    int roleIndex = 0;
    Engine::DateTime joinedAt;

    MetagameClanMember() = default;
    explicit MetagameClanMember(const protos::ClanMember& message);
};

/// A player's application to join the clan.
struct MetagameClanMemberApplication {
    std::string playerId, name, flagId;
    int64_t xp = 0;

    MetagameClanMemberApplication() = default;
    explicit MetagameClanMemberApplication(const protos::ClanMemberApplication& message);
};

struct MetagameClan {
    static constexpr const char* BronzeLeague = "bronze";

    std::string id, name, description;
    /// Clan tag with its brackets, such as "[ACE]". Empty if the clan has no tag.
    std::string tag;
    /// Language code.
    std::string language;
    /// Whether players who ask to join become members at once, without a leader's approval.
    bool autoJoin = false;
    bool allowApplication = false;
    /// Whether the local player is the clan's leader.
    bool isOwnerPlayer = false;
    Engine::DateTime createdAt;
    /// Number of members according to the server.
    int membershipCount = 0;
    protos::ClanBadge badge;
    std::vector<MetagameClanMember> members;
    std::vector<MetagameClanMemberApplication> membersApplications;
    int score = 0;
    std::string league;
    /// Time until which the clan can take part in clan wars.
    Engine::DateTime eligibleUntil;
    /// Results of the last wars, one letter each: w for won, l for lost.
    std::string warRetrospective;

    MetagameClan() = default;
    explicit MetagameClan(const protos::Clan& message);

    /// Returns the tag and the name as rich text.
    std::string NameAndTag() const;

    // The following functions return null if there is no such member or applicant.

    const MetagameClanMember* GetMemberByPlayerId(std::string_view playerId) const;
    const MetagameClanMemberApplication* GetApplicationByPlayerId(std::string_view playerId) const;
};

}  // namespace Stratolance
