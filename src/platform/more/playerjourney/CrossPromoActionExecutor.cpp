#include "platform/more/playerjourney/CrossPromoActionExecutor.h"

#include "platform/more/playerjourney/AnalyticsEvents.h"

namespace Harrowen::Platform::Journeys {

std::optional<CrossPromoPayload> CrossPromoActionExecutor::Convert(const PlayerJourneyAction& action) const {
    if (action.ActionId.empty()) {
        logger.LogError("Action ID is null or empty");
        return std::nullopt;
    }
    try {
        auto payload = Engine::FromJson<CrossPromoPayload>(action.Payload);
        if (!payload.PopupId.empty()) return payload;
        logger.LogError("PopupId is null or empty after deserialization - Payload: " + action.Payload);
    } catch (const Engine::JsonError& error) {
        logger.LogError(std::string("Failed to convert action: ") + error.what());
    }
    return std::nullopt;
}

void CrossPromoActionExecutor::Execute(const PlayerJourneyAction& action) {
    const std::optional<CrossPromoPayload> payload = Convert(action);
    if (!payload) return logger.LogWarning("CrossPromo action is null");
    logger.LogDebug("Executing CrossPromo action - PopupId: " + payload->PopupId + ", Id: " + action.ActionId);
    analytics->SendEvent(
        AnalyticsEvents::ActionExecuted,
        {{"action-id", action.ActionId}, {"action-type", "cross-promo-executed"}, {"popup-id", payload->PopupId}},
        false);
}

}  // namespace Harrowen::Platform::Journeys
