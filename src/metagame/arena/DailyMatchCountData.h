#pragma once

#include "engine/base/Time.h"

namespace protos {
class DailyMatchCountData;
}

namespace Stratolance {

/// How often the player may still fight in the arena today.
struct DailyMatchCountData {
    /// Left of the day's own and of those he has bought.
    int freeMatchCount = 0, paidMatchCount = 0;
    // Today

    int totalPaidDailyMatchCounter = 0, totalDailyMatchCounter = 0;
    /// When there are free ones again.
    Engine::DateTime expirationTime;
    /// Of the next one, in hard currency.
    int paidAttemptCost = 0;

    DailyMatchCountData() = default;
    explicit DailyMatchCountData(const protos::DailyMatchCountData& message);

    int AttemptsCount() const { return freeMatchCount + paidMatchCount; }
    bool CanPlay() const { return AttemptsCount() > 0; }
};

}  // namespace Stratolance
