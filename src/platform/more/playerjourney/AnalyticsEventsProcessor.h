#pragma once

#include "platform/more/playerjourney/PlayerJourneyApi.h"

namespace Harrowen::Platform::Journeys {

/// Reports analytics events to the journey service if they can advance the player's journeys. Use it only on the main
/// thread.
class AnalyticsEventsProcessor final : public Engine::Object, private IAnalyticsLogger {
public:
    /// Called with the new state of the journeys after each reported event.
    using OnEvaluated = std::function<void(const PlayerJourneys& journeys)>;
    /// api must outlive this object.
    AnalyticsEventsProcessor(const PlayerJourneyApi& api, std::shared_ptr<IAnalytics> analytics,
                             const PlatformLogger& logger, OnEvaluated onEvaluated);
    ~AnalyticsEventsProcessor() override;

    /// Updates the list of events to report. Keeps the previous list if journeys doesn't contain one.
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
