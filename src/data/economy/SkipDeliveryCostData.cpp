/*
 * Calculates the price of skipping a delivery by splitting the remaining time at the configured
 * steps.
 */
#include "data/economy/SkipDeliveryCostData.h"

#include <cmath>

namespace Stratolance {

int64_t SkipDeliveryCostData::CalculateCost(float secondsRemaining) const {
    float sum = 0;
    // Each step charges the time above its timeSec and leaves the rest to the next. With steps
    // {60, 0.5} and {0, 1}, 100 seconds cost 40 * 0.5 + 60 * 1 = 80. Ascending steps would charge
    // everything at the first rate.
    for (const SkipDeliveryCost& step : SkipDeliveryCostsList()) {
        float from = float(step.timeSec);
        if (secondsRemaining <= from) continue;
        sum += (secondsRemaining - from) * step.costSeconds;
        secondsRemaining = from;
    }
    return Engine::Saturate<int64_t>(std::ceil(sum));
}

}  // namespace Stratolance
