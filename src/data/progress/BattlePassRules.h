#pragma once

#include <string_view>

namespace Stratolance {

/// Types of battle passes, in the order in which they are shown.
inline constexpr std::string_view BattlePassTypes[]{"battlepass", "battlepassweekly", "battlepassweeklylegacyserver"};

/// Lanes of the battle pass. Each milestone has one reward in each lane.
namespace BattlePassLanes {
constexpr int Free = 1, Premium = 2;
}

/// The missions of a day have the slots 1 to 3. The last slot is only for players who have bought the pass.
namespace BattlePassMissions {
constexpr int PerDay = 3, PremiumSlot = PerDay;
}

}  // namespace Stratolance
