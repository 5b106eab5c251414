#pragma once

#include "libs/analytics/Analytics.h"

namespace Dravo {

/// Reports events and failures of a module to the game's operators, through the phone's class "MonitoringWrapper" (see
/// Engine::Device). If the device has no such class, writes them to the game's log.
class Monitor {
public:
    explicit Monitor(std::string id, AnalyticsParameters defaultParameters = {})
        : id(std::move(id)), defaultParameters(std::move(defaultParameters)) {}

    const std::string& Id() const { return id; }
    /// Sends the event as "Id.eventId". Default parameters are added unless `parameters` has a value with the same
    /// name.
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters = {}) const;

private:
    std::string id;
    AnalyticsParameters defaultParameters;
};

}  // namespace Dravo
