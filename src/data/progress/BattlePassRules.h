#pragma once

namespace Stratolance {

/// Each milestone has one reward on each lane.
namespace BattlePassLanes {
constexpr int Free = 1, Premium = 2;
}

/// Those of a day have the slots 1 to 3; the last one is for players who paid for the pass.
namespace BattlePassMissions {
constexpr int PerDay = 3, PremiumSlot = PerDay;
}

}  // namespace Stratolance
