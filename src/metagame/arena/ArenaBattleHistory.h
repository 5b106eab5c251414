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

/// Damage dealt, evaded and taken by one aircraft in a battle, and its power.
struct AircraftStatistics {
    std::string aircraftId;
    int64_t damageInflicted = 0, damageEvaded = 0, damageTaken = 0, power = 0;

    explicit AircraftStatistics(const protos::AircraftStatistics& message);
};

struct BattleStatistics {
    ArenaPlayerEntry winner, loser;
    /// Duration as minutes, seconds and hundredths of a second, such as "01:15:45".
    std::string matchDurationFormatted;
    /// Statistics of each player's aircraft, by player id.
    Engine::OrderedMap<std::string, std::vector<AircraftStatistics>> aircraftStatistics;

    explicit BattleStatistics(const protos::BattleStatistics& message);
};

struct ArenaBattleHistory {
    std::string seasonId;
    Engine::DateTime matchDate;
    BattleStatistics statistics;

    explicit ArenaBattleHistory(const protos::ArenaBattleHistory& message);
};

/// The player's latest arena battles, newest first.
struct BattleHistoryCollection {
    std::vector<ArenaBattleHistory> battles;
    /// 0 if the server doesn't limit the number of battles.
    int maxSize = 0;

    BattleHistoryCollection() = default;
    explicit BattleHistoryCollection(const protos::BattleHistoryCollection& message);
    /// Adds the newest battle. Removes the oldest ones if there are more than maxSize.
    void AddInFirstPosition(ArenaBattleHistory battle);
};

}  // namespace Stratolance
