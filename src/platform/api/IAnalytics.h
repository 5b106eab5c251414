#pragma once

#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace google::protobuf {
class Message;
}

namespace Harrowen::Platform {

using AnalyticsParameters = Engine::OrderedMap<std::string, std::string>;

/// Receives a copy of every analytics event as soon as it is sent.
class IAnalyticsLogger {
public:
    virtual ~IAnalyticsLogger() = default;
    virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

/// Receives the analytics events of the platform's services. Only SendEvent() must be implemented; the other functions
/// are optional.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    /// If oneTime is true, the event is sent only once per installation.
    virtual void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
    /// Sends an event named after the message's type, with the message's fields as parameters.
    virtual void SendMessage(const google::protobuf::Message&, bool /*oneTime*/) {}

    /// Sets a value that is sent with every event.
    virtual void SetIdentifier(const std::string& /*key*/, const std::string& /*value*/) {}
    /// The caller keeps ownership of the logger, and must remove it before destroying it.
    virtual void AddLogger(IAnalyticsLogger&) {}
    virtual void RemoveLogger(IAnalyticsLogger&) {}
    virtual void TriggerAllEventsUpload() {}
    /// Calls the listener when it is known whether the player agrees to be tracked.
    virtual void AddTrackingConsentListener(std::function<void(bool granted)>) {}
};

}  // namespace Harrowen::Platform
