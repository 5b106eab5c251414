#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "metagame/arena/ArenaPlayerEntry.h"

namespace protos {
class AircraftStatistics;
class ArenaBattleHistory;
class BattleHistoryCollection;
class BattleStatistics;
}  // namespace protos

namespace Stratolance {

/// What an aircraft did in a battle.
struct AircraftStatistics {
    std::string aircraftId;
    int64_t damageInflicted = 0, damageEvaded = 0, damageTaken = 0, power = 0;

    explicit AircraftStatistics(const protos::AircraftStatistics& message);
};

struct BattleStatistics {
    ArenaPlayerEntry winner, loser;
    /// Minutes, seconds and hundredths: "01:15:45".
    std::string matchDurationFormatted;
    /// By player.
    Engine::OrderedMap<std::string, std::vector<AircraftStatistics>> aircraftStatistics;

    explicit BattleStatistics(const protos::BattleStatistics& message);
};

struct ArenaBattleHistory {
    std::string seasonId;
    Engine::DateTime matchDate;
    BattleStatistics statistics;

    explicit ArenaBattleHistory(const protos::ArenaBattleHistory& message);
};

/// The last battles, the newest first.
struct BattleHistoryCollection {
    std::vector<ArenaBattleHistory> battles;
    int maxSize = 0;

    BattleHistoryCollection() = default;
    explicit BattleHistoryCollection(const protos::BattleHistoryCollection& message);
    /// The oldest makes room for it.
    void AddInFirstPosition(ArenaBattleHistory battle);
};

}  // namespace Stratolance
