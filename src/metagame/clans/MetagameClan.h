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
    /// Among the configured roles; 0 is the lowest.
    int roleIndex = 0;
    Engine::DateTime joinedAt;

    MetagameClanMember() = default;
    explicit MetagameClanMember(const protos::ClanMember& message);
};

/// Of somebody who wants to become a member.
struct MetagameClanMemberApplication {
    std::string playerId, name, flagId;
    int64_t xp = 0;

    MetagameClanMemberApplication() = default;
    explicit MetagameClanMemberApplication(const protos::ClanMemberApplication& message);
};

struct MetagameClan {
    static constexpr const char* BronzeLeague = "bronze";

    std::string id, name, description;
    /// With its brackets: "[ACE]"; empty without one.
    std::string tag;
    /// A code.
    std::string language;
    /// Whoever asks is a member at once.
    bool autoJoin = false;
    bool allowApplication = false;
    /// The local player leads it.
    bool isOwnerPlayer = false;
    Engine::DateTime createdAt;
    /// As the server counts.
    int membershipCount = 0;
    protos::ClanBadge badge;
    std::vector<MetagameClanMember> members;
    std::vector<MetagameClanMemberApplication> membersApplications;
    int score = 0;
    std::string league;
    /// Until then it may take part in clan wars.
    Engine::DateTime eligibleUntil;
    /// A letter for each of the last wars: w for a won one, l for a lost one.
    std::string warRetrospective;

    MetagameClan() = default;
    explicit MetagameClan(const protos::Clan& message);

    /// For rich text.
    std::string NameAndTag() const;

    // Null when there is none

    const MetagameClanMember* GetMemberByPlayerId(std::string_view playerId) const;
    const MetagameClanMemberApplication* GetApplicationByPlayerId(std::string_view playerId) const;
};

}  // namespace Stratolance
