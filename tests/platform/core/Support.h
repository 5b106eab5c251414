#pragma once

#include <map>
#include <string>

#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Support {

struct RememberedAnalytics final : Harrowen::Platform::IAnalytics {
    void SendEvent(const std::string& eventId, const Harrowen::Platform::AnalyticsParameters& parameters,
                   bool) override {
        events[eventId].push_back(parameters);
    }
    std::map<std::string, std::vector<Harrowen::Platform::AnalyticsParameters>> events;
};

inline Harrowen::Platform::PlatformLogger QuietLogger() {
    using namespace Harrowen::Platform;
    return {PlatformThreading(), {PlatformLogLevel::Suppress}, [] { return LogIdentity(); }};
}

}  // namespace Support
