/*
 * Holds the player's attribution and the sender of the analytics events about it.
 * SingularAnalytics turns each step into an event with text parameters, and SingularAttribution
 * calls it after a received report has been stored or a report couldn't be read. The attribution
 * starts empty and is filled first by LoadFromPrefs and then by OnDataReceived, which announces
 * differences through AttributionChanged.
 */
#pragma once

#include "engine/base/Format.h"
#include "engine/base/TypeName.h"
#include "platform/services/singular/SingularWrapper.h"

namespace Harrowen::Platform {

/// Sends analytics events about each step of the attribution. Does nothing if `analytics` is null.
class SingularAnalytics {
public:
    explicit SingularAnalytics(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    void SendInitializeEvent() const { Send("singular:Initialize", {}); }
    // The ids may be empty
    void SendConfigureFBAnonEvent(const std::string& anonId) const {
        Send("singular:ConfigureFBAnon", {{"anonId", anonId}, {"init", "automatic"}});
    }
    void SendConfigureFirebaseAppInstanceIdEvent(const std::string& appInstanceId) const {
        Send("singular:ConfigureFirebaseAppInstanceId", {{"appInstanceId", appInstanceId}, {"init", "automatic"}});
    }
    void SendSingularEvent(const std::string& eventName) const { Send("singular:Event", {{"name", eventName}}); }
    void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount) const {
        Send("singular:CustomRevenueEvent",
             {{"name", eventName}, {"currency", currency}, {"amount", Engine::Format("{0}", amount)}});
    }
    void SendAttributionFailedEvent(const std::exception& exception, const char* type) const {
        // For a reference to a polymorphic class, typeid gives the type of the actual object, so
        // analytics gets the name of the derived class and not that of std::exception.
        Send("singular:AttributionFailed",
             {{"error", exception.what()}, {"type", type}, {"exception", Engine::TypeName(typeid(exception))}});
    }
    void SendAttributionReceivedEvent(const std::string& campaign, const std::string& source,
                                      const std::string& creative, const std::string& rawData) const {
        Send("singular:AttributionReceived",
             {{"campaign", campaign}, {"source", source}, {"creative", creative}, {"rawData", rawData}});
    }

private:
    void Send(const std::string& eventId, const AnalyticsParameters& parameters) const {
        // The one place that checks for null, so the methods above needn't.
        if (analytics) analytics->SendEvent(eventId, parameters, false);
    }

    // Shared, so copies of this object send to the same analytics.
    std::shared_ptr<IAnalytics> analytics;
};

/// The advertisement through which this player found the game, as reported by the attribution service. Stored for later
/// runs.
class SingularAttribution {
public:
    SingularAttribution(const PlatformLogger& logger, SingularAnalytics analytics)
        : logger(logger), analytics(std::move(analytics)) {}

    // Empty if unknown
    const std::string& Campaign() const { return attribution.campaign; }
    // Refers to the current attribution, so the text may change with the next report. Copy it to
    // keep it.
    const std::string& Source() const { return attribution.source; }
    const std::string& Creative() const { return attribution.creative; }
    /// The complete report as JSON text.
    const std::string& RawData() const { return attribution.raw; }
    // Raised when a received report differs from the attribution held before, but not by
    // LoadFromPrefs.
    Engine::Event<> AttributionChanged;

    void LoadFromPrefs();
    void OnDataReceived(const Engine::Json& report);

private:
    struct Attribution {
        // Parse fills these by position, so a change of their order must be made there too.
        std::string source, campaign, creative, raw;
        friend bool operator==(const Attribution&, const Attribution&) = default;
    };
    /// Throws Engine::JsonError if the report isn't an object.
    static Attribution Parse(const Engine::Json& report);
    void Fail(const char* what, const char* type, const std::exception& error) const;

    const PlatformLogger logger;
    const SingularAnalytics analytics;
    Attribution attribution;
};

}  // namespace Harrowen::Platform
