#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Passes an event to all loggers in order, even if some of them throw. Loggers may be added or removed during the
/// call: removed ones are skipped, added ones only get later events.
template <class Logger>
void DeliverEvent(const std::vector<Logger*>& loggers, const std::string& eventId,
                  const AnalyticsParameters& parameters, bool oneTime) {
    for (Logger* logger : std::vector<Logger*>(loggers)) {
        if (!std::ranges::count(loggers, logger)) continue;
        try {
            logger->LogEvent(eventId, parameters, oneTime);
        } catch (...) {
            Engine::LogCurrentException("in an analytics logger");
        }
    }
}

}  // namespace Dravo
