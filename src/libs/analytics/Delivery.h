#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Hands an event to each logger, in their order. Where one throws, the others still get it. Loggers may come and go
/// meanwhile: who went gets nothing any more, who came gets the next event.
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
