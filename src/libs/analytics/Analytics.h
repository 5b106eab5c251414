#pragma once

#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace google::protobuf {
class Message;
}

namespace Dravo {

using AnalyticsParameters = Engine::OrderedMap<std::string, std::string>;

/// Takes every analytics event of the game and knows the facts of this installation.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;

    virtual bool Initialized() const = 0;
    virtual bool IsEnabled() const = 0;
    /// The device's advertising id; empty when there is none.
    virtual std::string AdId() const = 0;
    virtual std::string ActivationDate() const = 0;
    virtual bool IsFirstSession() const = 0;
    virtual std::string FirstInstallId() const = 0;
    /// Hears whether the player agreed to be tracked.
    virtual void AddTrackingConsentListener(std::function<void(bool granted)> listener) = 0;

    virtual void Initialize() = 0;
    /// oneTime: only the first of its name counts.
    virtual void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
    /// Named after the message's type, with its fields as parameters.
    virtual void SendEvent(const google::protobuf::Message& message, bool oneTime) = 0;
};

/// The world's analytics, for code that doesn't know who delivers them. Until somebody is installed, events are dropped
/// and the facts are empty.
class Analytics {
public:
    /// Stays the owner's; null takes it away again.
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
    /// Throws while nobody is installed.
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
