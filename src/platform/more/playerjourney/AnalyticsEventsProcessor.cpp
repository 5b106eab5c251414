#include "platform/more/playerjourney/AnalyticsEventsProcessor.h"

#include <algorithm>

#include "platform/more/playerjourney/AnalyticsEvents.h"

namespace Harrowen::Platform::Journeys {

AnalyticsEventsProcessor::AnalyticsEventsProcessor(const PlayerJourneyApi& api, std::shared_ptr<IAnalytics> analytics,
                                                   const PlatformLogger& logger, OnEvaluated onEvaluated)
    : api(api),
      analytics(std::move(analytics)),
      logger(logger.Extend("[AnalyticsEventsProcessor]")),
      onEvaluated(std::move(onEvaluated)) {
    this->analytics->AddLogger(*this);
}

AnalyticsEventsProcessor::~AnalyticsEventsProcessor() {
    analytics->RemoveLogger(*this);
}

void AnalyticsEventsProcessor::SyncComplete(const PlayerJourneys& journeys) {
    if (!journeys.Events || journeys.Events->empty()) logger.LogWarning("The triggers list is null or empty");
    if (journeys.Events) triggers = *journeys.Events;
}

void AnalyticsEventsProcessor::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) {
    if (std::ranges::find(triggers, eventId) != triggers.end()) Evaluate({eventId, parameters});
}

Engine::Task<> AnalyticsEventsProcessor::Evaluate(TriggerEvent trigger) {
    const Reply<PlayerJourneys, ApiError> journeys = co_await api.Evaluate(trigger);
    if (!journeys) {
        logger.LogWarning("Failed to evaluate trigger parameters");
        analytics->SendEvent(AnalyticsEvents::EvaluateRequestFailed, journeys.error->Parameters(), false);
        co_return;
    }
    const bool hasActions = journeys->Actions && !journeys->Actions->empty();
    analytics->SendEvent(AnalyticsEvents::EvaluateRequestSuccess,
                         {{"has-actions-to-execute", hasActions ? "true" : "false"}}, false);
    logger.LogInfo("State updated by evaluate success");
    onEvaluated(*journeys);
}

}  // namespace Harrowen::Platform::Journeys
