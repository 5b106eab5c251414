#pragma once

#include "engine/base/Log.h"
#include "libs/analytics/Analytics.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Records each step of the support functions: in the log for developers, and as an analytics event.
struct CustomerSupportLogger {
    static void LogToConsole(const std::string& text) {
        Engine::Log(Engine::LogLevel::Info, "[CustomerSupport] " + text);
    }
    static void LogErrorToConsole(const std::string& text) {
        Engine::Log(Engine::LogLevel::Error, "[CustomerSupport] " + text);
    }
    static void SendAnalyticsEvent(const std::string& eventId, const AnalyticsParameters& parameters) {
        Analytics::SendEvent(eventId, parameters);
    }
};

}  // namespace Dravo::Modules::CustomerSupportModule
