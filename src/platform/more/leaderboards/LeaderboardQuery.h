#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Harrowen::Platform::Leaderboards {

/// The names are part of the keys in stored caches, so they must not change.
enum class QueryKind { MemberScoreAndRank, MultipleMembersScoreAndRank, MembersAroundMember, TopNMembers };

/// Parameters of a request to a leaderboard, and key of its cached answer.
struct LeaderboardQuery {
    QueryKind kind = QueryKind::TopNMembers;
    std::string leaderboardId;
    /// Name of the type that the game converts the metadata to.
    std::string metadataType;
    /// Empty for TopNMembers.
    std::vector<std::string> entityIds;
    /// Used only by MembersAroundMember and TopNMembers.
    int pageSize = 0;

    bool HasPages() const { return kind == QueryKind::MembersAroundMember || kind == QueryKind::TopNMembers; }
    /// Returns the same key in every run and every version of the game. The order of the ids doesn't matter.
    int32_t CacheKey() const;
};

}  // namespace Harrowen::Platform::Leaderboards
