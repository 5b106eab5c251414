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

/// One attack in a simulated battle.
struct TurnData {
    std::string attackerSlot, defenderSlot;
    /// Id of the attacking player. The defending aircraft belongs to the other squad.
    std::string playerId;
    int turnIndex = 0;
    bool isCritical = false, isDodge = false;
    /// Damage dealt. Ignore it if isDodge is true.
    int64_t damage = 0;

    explicit TurnData(const protos::TurnData& message);
};

/// Attributes with which the server simulated an aircraft in the battle.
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

/// A battle that the server has simulated and the game replays, with the state of the arena after it.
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
