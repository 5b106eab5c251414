#pragma once

#include "libs/analytics/Analytics.h"

namespace Dravo {

/// A module's reports of its own work and failures, for those who run the game. The device's class "MonitoringWrapper"
/// takes them; where there is none, the game's log does.
class Monitor {
public:
    explicit Monitor(std::string id, AnalyticsParameters defaultParameters = {})
        : id(std::move(id)), defaultParameters(std::move(defaultParameters)) {}

    const std::string& Id() const { return id; }
    /// Goes out as "Id.eventId", with the default parameters where these have no value of their own.
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters = {}) const;

private:
    std::string id;
    AnalyticsParameters defaultParameters;
};

}  // namespace Dravo
