#pragma once

#include <string>
#include <vector>

#include "data/progress/RankData.h"
#include "engine/base/Time.h"
#include "protocol/social/clan.pb.h"

namespace protos {
class ClanEntry;
class ClanLeaderboard;
class PlayerEntry;
class PlayerLeaderboard;
}  // namespace protos

namespace Stratolance {

class FlagCollection;
class FlagData;

enum class LeaderboardType { Global, Regional, League, Clans, StratoCup, ArmsRace, Power };

/// A player's row on a leaderboard.
struct PlayerEntry {
    std::string id, name;
    const FlagData* flag = nullptr;
    /// Rank on the leaderboard, starting at 1.
    int64_t position = 0;
    int64_t score = 0;
    Stratolance::Rank rank;
    /// Clan tag without brackets. Empty if the player has no clan.
    std::string clanTag;
    bool hasDivAduzPass = false;

    PlayerEntry() = default;
    PlayerEntry(const protos::PlayerEntry& message, const FlagCollection& flags, const RankData& ranks);
};

struct PlayerLeaderboard {
    /// Top players, sorted by rank.
    std::vector<PlayerEntry> leaders;
    /// The local player, even if they aren't among the leaders.
    PlayerEntry player;

    PlayerLeaderboard() = default;
    PlayerLeaderboard(const protos::PlayerLeaderboard& message, const FlagCollection& flags, const RankData& ranks);
    int64_t GetLeaderScore() const { return leaders.empty() ? 0 : leaders.front().score; }
};

/// A clan's row on the clan leaderboard.
struct ClanEntry {
    std::string id, name, tag, league;
    int64_t position = 0, score = 0;
    protos::ClanBadge badge;

    ClanEntry() = default;
    explicit ClanEntry(const protos::ClanEntry& message);
};

struct ClanLeaderboard {
    /// Top clans, sorted by rank. Clans without points are left out.
    std::vector<ClanEntry> leaders;
    /// The local player's clan.
    ClanEntry clan;

    ClanLeaderboard() = default;
    explicit ClanLeaderboard(const protos::ClanLeaderboard& message);
};

}  // namespace Stratolance
