#pragma once

#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace google::protobuf {
class Message;
}

namespace Dravo {

using AnalyticsParameters = Engine::OrderedMap<std::string, std::string>;

/// Receives all analytics events of the game and provides the ids and dates of this installation.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;

    virtual bool Initialized() const = 0;
    virtual bool IsEnabled() const = 0;
    /// The device's advertising id. Empty if it has none.
    virtual std::string AdId() const = 0;
    virtual std::string ActivationDate() const = 0;
    virtual bool IsFirstSession() const = 0;
    virtual std::string FirstInstallId() const = 0;
    /// The listener is called with the player's answer when they are asked for permission to be tracked.
    virtual void AddTrackingConsentListener(std::function<void(bool granted)> listener) = 0;

    virtual void Initialize() = 0;
    /// If `oneTime` is true, the event is sent only once per installation.
    virtual void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
    /// Sends an event with the name of the message's type and its fields as parameters.
    virtual void SendEvent(const google::protobuf::Message& message, bool oneTime) = 0;
};

/// Access to the current world's analytics without depending on their implementation. Until an implementation is
/// installed, events are dropped and the getters return false or empty texts.
class Analytics {
public:
    /// Doesn't take ownership. Pass null before the implementation is destroyed.
    static void Install(IAnalytics* implementation);
    static bool IsInstalled();

    static bool Initialized() { return Current().Initialized(); }
    static bool IsEnabled() { return Current().IsEnabled(); }
    static std::string AdId() { return Current().AdId(); }
    static std::string ActivationDate() { return Current().ActivationDate(); }
    static bool IsFirstSession() { return Current().IsFirstSession(); }
    static std::string FirstInstallId() { return Current().FirstInstallId(); }
    static void AddTrackingConsentListener(std::function<void(bool granted)> listener) {
        Current().AddTrackingConsentListener(std::move(listener));
    }
    /// Throws std::logic_error if no implementation is installed.
    static void Initialize() { Current().Initialize(); }
    static void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters = {},
                          bool oneTime = false) {
        Current().SendEvent(eventId, parameters, oneTime);
    }
    static void SendEvent(const google::protobuf::Message& message, bool oneTime = false) {
        Current().SendEvent(message, oneTime);
    }

private:
    static IAnalytics& Current();
};

}  // namespace Dravo
