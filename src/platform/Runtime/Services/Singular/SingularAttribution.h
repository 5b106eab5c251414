#pragma once

#include "platform/Runtime/Services/Singular/SingularWrapper.h"

namespace Harrowen::Platform {

/// Reports every step of the attribution service; without analytics it does nothing.
class SingularAnalytics {
public:
    explicit SingularAnalytics(std::shared_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}
    /// Goes out as "singular:NAME".
    void Send(const std::string& name, const AnalyticsParameters& parameters = {}) const {
        if (analytics) analytics->SendEvent("singular:" + name, parameters, false);
    }

private:
    std::shared_ptr<IAnalytics> analytics;
};

/// Which advertisement brought this player, as the attribution service tells it; known again after the next start.
class SingularAttribution {
public:
    SingularAttribution(const PlatformLogger& logger, SingularAnalytics analytics)
        : logger(logger), analytics(std::move(analytics)) {}

    // Empty when unknown
    const std::string& Campaign() const { return told.campaign; }
    const std::string& Source() const { return told.source; }
    const std::string& Creative() const { return told.creative; }
    /// The whole report as JSON.
    const std::string& RawData() const { return told.raw; }
    Engine::Event<> AttributionChanged;

    void LoadFromPrefs();
    void OnDataReceived(const Engine::Json& report);

private:
    struct Told {
        std::string source, campaign, creative, raw;
        friend bool operator==(const Told&, const Told&) = default;
    };
    /// Throws Engine::JsonError for what is no report.
    static Told Parse(const Engine::Json& report);
    void Fail(const char* what, const char* type, const std::exception& error) const;

    const PlatformLogger logger;
    const SingularAnalytics analytics;
    Told told;
};

}  // namespace Harrowen::Platform
