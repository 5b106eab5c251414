/*
 * Checks a cross-promotion action and reports it to analytics; an action that fails a check ends
 * early with a logged error.
 */
#include "platform/services/playerjourney/CrossPromoActionExecutor.h"

#include "platform/services/playerjourney/AnalyticsEvents.h"

namespace Harrowen::Platform::Journeys {

void CrossPromoActionExecutor::Execute(const PlayerJourneyAction& action) {
    CrossPromoPayload payload;
    try {
        payload = Engine::FromJson<CrossPromoPayload>(action.Payload);
    } catch (const Engine::JsonError& error) {
        return logger.LogError(std::string("Failed to convert action: ") + error.what());
    }
    // Checked before the popup id, because the messages and the event below name the action. No
    // event is sent without it.
    if (action.ActionId.empty()) return logger.LogError("Action ID is null or empty");
    if (payload.PopupId.empty()) {
        logger.LogError("Popup id is null or empty - ActionId: " + action.ActionId);
        // Unlike the failures above, this one also reaches analytics.
        return analytics->SendEvent(AnalyticsEvents::PopupIdNullOrEmpty, {}, false);
    }
    logger.LogDebug("Executing CrossPromo action - PopupId: " + payload.PopupId + ", Id: " + action.ActionId);
    analytics->SendEvent(
        AnalyticsEvents::ActionExecuted,
        {{"action-id", action.ActionId}, {"action-type", "cross-promo-executed"}, {"popup-id", payload.PopupId}},
        false);
}

}  // namespace Harrowen::Platform::Journeys
