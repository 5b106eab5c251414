#pragma once

#include <vector>

#include "engine/base/Log.h"
#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Hands an event to each logger, in their order. Where one throws, the others still get it. Loggers may come and go
/// meanwhile.
template <class Logger>
void DeliverEvent(const std::vector<Logger*>& loggers, const std::string& eventId,
                  const AnalyticsParameters& parameters, bool oneTime) {
    for (size_t i = 0; i < loggers.size(); ++i) {
        try {
            loggers[i]->LogEvent(eventId, parameters, oneTime);
        } catch (...) {
            Engine::LogCurrentException("in an analytics logger");
        }
    }
}

}  // namespace Dravo
