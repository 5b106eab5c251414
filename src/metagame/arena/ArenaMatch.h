#pragma once

#include <string>
#include <vector>

#include "metagame/arena/ArenaBattleHistory.h"
#include "metagame/arena/DailyMatchCountData.h"

namespace protos {
class ArenaAircraft;
class ArenaMatchResponse;
class ArenaSquadInfo;
class TurnData;
}  // namespace protos

namespace Stratolance {

/// One attack of a battle.
struct TurnData {
    std::string attackerSlot, defenderSlot;
    /// The attacker; the defender is of the other squad.
    std::string playerId;
    int turnIndex = 0;
    bool isCritical = false, isDodge = false;
    /// Counts only without a dodge.
    int64_t damage = 0;

    explicit TurnData(const protos::TurnData& message);
};

/// What the server fought with.
struct ArenaAircraftAttributes {
    int durability = 0;
    float speed = 0, maneuverability = 0, dodgeChance = 0;
    /// Seconds between two attacks.
    float fireRate = 0;
    int64_t power = 0;
};

struct ArenaAircraft {
    std::string slot, aircraftId, paintJobId;
    std::vector<std::string> decalIds;
    ArenaAircraftAttributes attributes;

    explicit ArenaAircraft(const protos::ArenaAircraft& message);
};

struct ArenaSquadInfo {
    std::string playerId;
    std::vector<ArenaAircraft> aircraft;

    explicit ArenaSquadInfo(const protos::ArenaSquadInfo& message);
};

/// A battle that the server has simulated, for the game to replay, and the arena after it.
struct ArenaMatch {
    std::string matchId;
    std::vector<ArenaSquadInfo> squads;
    std::vector<TurnData> turns;
    ArenaPlayerEntry winner, loser;
    std::vector<ArenaPlayerEntry> ranking, challengeLineup;
    DailyMatchCountData dailyMatchCount;
    BattleHistoryCollection battleHistory;

    explicit ArenaMatch(const protos::ArenaMatchResponse& message);
};

}  // namespace Stratolance
