#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Harrowen::Platform::Leaderboards {

/// The names are part of the keys in stored caches.
enum class QueryKind { MemberScoreAndRank, MultipleMembersScoreAndRank, MembersAroundMember, TopNMembers };

/// What a game wants to know of a leaderboard.
struct LeaderboardQuery {
    QueryKind kind = QueryKind::TopNMembers;
    std::string leaderboardId;
    /// The name of the type that the game reads the metadata as.
    std::string metadataType;
    /// None for the top of the list.
    std::vector<std::string> entityIds;
    /// Of the last two kinds.
    int pageSize = 0;

    bool HasPages() const { return kind == QueryKind::MembersAroundMember || kind == QueryKind::TopNMembers; }
    /// The same in every run of every version; the order of the ids makes no difference.
    int32_t CacheKey() const;
};

}  // namespace Harrowen::Platform::Leaderboards
