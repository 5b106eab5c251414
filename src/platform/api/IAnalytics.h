#pragma once

#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace google::protobuf {
class Message;
}

namespace Harrowen::Platform {

using AnalyticsParameters = Engine::OrderedMap<std::string, std::string>;

/// Hears of every analytics event, at once.
class IAnalyticsLogger {
public:
    virtual ~IAnalyticsLogger() = default;
    virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

/// Takes the analytics events of the platform's services. Those that keep events only for themselves need no more than
/// the first.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    /// oneTime: only the first of its name counts.
    virtual void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
    /// Named after the message's type, with its fields as parameters.
    virtual void SendMessage(const google::protobuf::Message&, bool /*oneTime*/) {}

    /// A text that goes with every event.
    virtual void SetIdentifier(const std::string& /*key*/, const std::string& /*value*/) {}
    /// Stays the caller's, who removes it before it ends.
    virtual void AddLogger(IAnalyticsLogger&) {}
    virtual void RemoveLogger(IAnalyticsLogger&) {}
    virtual void TriggerAllEventsUpload() {}
    /// Hears whether the player agreed to be tracked.
    virtual void AddTrackingConsentListener(std::function<void(bool granted)>) {}
};

}  // namespace Harrowen::Platform
