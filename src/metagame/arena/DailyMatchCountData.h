#pragma once

#include "engine/base/Time.h"

namespace protos {
class DailyMatchCountData;
}

namespace Stratolance {

/// The player's arena matches of today: how many they have left, and how many they have fought.
struct DailyMatchCountData {
    /// Remaining free and bought matches.
    int freeMatchCount = 0, paidMatchCount = 0;
    // Number of matches that the player has bought today, and number that they have fought.

    int totalPaidDailyMatchCounter = 0, totalDailyMatchCounter = 0;
    /// Time in UTC at which the free matches are refilled.
    Engine::DateTime expirationTime;
    /// Price of the next extra match, in hard currency.
    int paidAttemptCost = 0;

    DailyMatchCountData() = default;
    explicit DailyMatchCountData(const protos::DailyMatchCountData& message);

    int AttemptsCount() const { return freeMatchCount + paidMatchCount; }
    bool CanPlay() const { return AttemptsCount() > 0; }
};

}  // namespace Stratolance
