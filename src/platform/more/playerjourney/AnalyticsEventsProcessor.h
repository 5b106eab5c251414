#pragma once

#include "platform/more/playerjourney/PlayerJourneyApi.h"

namespace Harrowen::Platform::Journeys {

/// Tells the service of the analytics events that move the player's journeys on. Main thread only.
class AnalyticsEventsProcessor final : public Engine::Object, private IAnalyticsLogger {
public:
    /// Gets what has become of the journeys.
    using OnEvaluated = std::function<void(const PlayerJourneys& journeys)>;
    /// The API outlives it.
    AnalyticsEventsProcessor(const PlayerJourneyApi& api, std::shared_ptr<IAnalytics> analytics,
                             const PlatformLogger& logger, OnEvaluated onEvaluated);
    ~AnalyticsEventsProcessor() override;

    /// From now on the service wants to hear of other events, if it says of which.
    void SyncComplete(const PlayerJourneys& journeys);

private:
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    Engine::Task<> Evaluate(TriggerEvent trigger);

    const PlayerJourneyApi& api;
    const std::shared_ptr<IAnalytics> analytics;
    const PlatformLogger logger;
    const OnEvaluated onEvaluated;
    std::vector<std::string> triggers;
};

}  // namespace Harrowen::Platform::Journeys
