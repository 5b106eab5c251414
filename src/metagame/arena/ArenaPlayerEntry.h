#pragma once

#include <string>
#include <vector>

#include "data/progress/RankData.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class ArenaPlayerEntry;
}

namespace Stratolance {

class FlagCollection;
class FlagData;

/// A player's row in the arena ranking or among the opponents.
struct ArenaPlayerEntry {
    std::string id, name, countryCode;
    /// Null until SetupRankAndFlag is called.
    const FlagData* flag = nullptr;
    /// Rank in the arena, starting at 1.
    int64_t position = 0;
    int64_t xp = 0;
    Stratolance::Rank rank;
    /// Clan tag without brackets. Empty if the player has no clan.
    std::string clanTag;
    int64_t squadPower = 0, trophies = 0;
    /// Whether to show the number of trophies.
    bool hasTrophies = false;

    ArenaPlayerEntry() = default;
    explicit ArenaPlayerEntry(const protos::ArenaPlayerEntry& message);
    /// Copies another entry but gives it a different rank.
    ArenaPlayerEntry(const ArenaPlayerEntry& other, int64_t position) : ArenaPlayerEntry(other) {
        this->position = position;
    }

    bool HasPower() const { return squadPower > 0; }
    void SetupRankAndFlag(const FlagCollection& flags, const RankData& ranks);

    /// Converts the messages and sorts them by rank, best first.
    static std::vector<ArenaPlayerEntry> FromProto(const MessageList<protos::ArenaPlayerEntry>& messages);
};

}  // namespace Stratolance
