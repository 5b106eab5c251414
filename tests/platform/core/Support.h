/*
 * Supplies analytics and logging for the platform's tests. Events sent to RememberedAnalytics are
 * stored first and then take the same way to the registered loggers as in HeardAnalytics, while
 * QuietLogger keeps log output out of tests that don't examine it.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Support {

/// Passes every event on to its loggers.
struct HeardAnalytics : Harrowen::Platform::IAnalytics {
    void SendEvent(const std::string& eventId, const Harrowen::Platform::AnalyticsParameters& parameters,
                   bool oneTime) override {
        // Loops over a copy, so a logger may add or remove loggers while it handles the event
        // without invalidating the iteration.
        for (auto* logger : std::vector(loggers)) logger->LogEvent(eventId, parameters, oneTime);
    }
    void AddLogger(Harrowen::Platform::IAnalyticsLogger& logger) override { loggers.push_back(&logger); }
    void RemoveLogger(Harrowen::Platform::IAnalyticsLogger& logger) override { std::erase(loggers, &logger); }
    // These pointers aren't owned: a logger must be removed before it is destroyed if more events
    // follow.
    std::vector<Harrowen::Platform::IAnalyticsLogger*> loggers;
};

struct RememberedAnalytics final : HeardAnalytics {
    void SendEvent(const std::string& eventId, const Harrowen::Platform::AnalyticsParameters& parameters,
                   bool oneTime) override {
        events[eventId].push_back(parameters);
        HeardAnalytics::SendEvent(eventId, parameters, oneTime);
    }
    // Parameters of each event id in the order of sending; oneTime isn't kept.
    std::map<std::string, std::vector<Harrowen::Platform::AnalyticsParameters>> events;
};

inline Harrowen::Platform::PlatformLogger QuietLogger() {
    using namespace Harrowen::Platform;
    return {PlatformThreading(), {PlatformLogLevel::Suppress}, [] { return LogIdentity(); }};
}

}  // namespace Support
