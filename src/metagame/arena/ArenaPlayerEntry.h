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

/// A player's row in the arena.
struct ArenaPlayerEntry {
    std::string id, name, countryCode;
    /// Null until SetupRankAndFlag.
    const FlagData* flag = nullptr;
    /// 1 is the top.
    int64_t position = 0;
    int64_t xp = 0;
    Stratolance::Rank rank;
    /// Without brackets; empty without a clan.
    std::string clanTag;
    int64_t squadPower = 0, trophies = 0;
    /// Whether the trophies are shown.
    bool hasTrophies = false;

    ArenaPlayerEntry() = default;
    explicit ArenaPlayerEntry(const protos::ArenaPlayerEntry& message);
    /// Another player's row at a place of its own.
    ArenaPlayerEntry(const ArenaPlayerEntry& other, int64_t position) : ArenaPlayerEntry(other) {
        this->position = position;
    }

    bool HasPower() const { return squadPower > 0; }
    void SetupRankAndFlag(const FlagCollection& flags, const RankData& ranks);

    /// The best first.
    static std::vector<ArenaPlayerEntry> FromProto(const MessageList<protos::ArenaPlayerEntry>& messages);
};

}  // namespace Stratolance
