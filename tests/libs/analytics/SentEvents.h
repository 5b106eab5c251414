#pragma once

#include <string>
#include <vector>

#include "libs/analytics/Analytics.h"
#include "support/MessageText.h"

namespace Support {

/// Records the analytics events of the current world.
class SentEvents : public Dravo::IAnalytics {
public:
    struct Event {
        std::string id;
        Dravo::AnalyticsParameters parameters;
        bool oneTime;
    };

    SentEvents() { Dravo::Analytics::Install(this); }
    // Removes the service, which was installed as a plain pointer to this object. It does not
    // bring back a service installed earlier, so nested instances would leave none.
    ~SentEvents() override { Dravo::Analytics::Install(nullptr); }

    bool Initialized() const override { return true; }
    bool IsEnabled() const override { return true; }
    std::string AdId() const override { return "ad"; }
    std::string ActivationDate() const override { return "today"; }
    bool IsFirstSession() const override { return true; }
    std::string FirstInstallId() const override { return "fiu"; }
    // Consent is granted at once, during the call, and the listener is not kept.
    void AddTrackingConsentListener(std::function<void(bool)> listener) override { listener(true); }
    void Initialize() override {}
    void SendEvent(const std::string& id, const Dravo::AnalyticsParameters& parameters, bool oneTime) override {
        all.push_back({id, parameters, oneTime});
    }
    void SendEvent(const google::protobuf::Message& message, bool) override {
        messages.push_back(MessageText(message));
    }

    std::vector<Event> all;
    /// Events that were sent as messages, such as `FreeItem amount: 3`.
    std::vector<std::string> messages;
};

}  // namespace Support
