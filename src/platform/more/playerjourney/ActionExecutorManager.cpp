#include "platform/more/playerjourney/ActionExecutorManager.h"

#include "platform/more/playerjourney/AnalyticsEvents.h"

namespace Harrowen::Platform::Journeys {

void ActionExecutorManager::Execute(const std::vector<PlayerJourneyAction>& actions) const {
    if (actions.empty()) logger.LogInfo("List of actions is empty");
    const Engine::Ref self = this;
    for (const PlayerJourneyAction& action : actions) {
        if (!self) return;
        if (action.Execute) Execute(action);
    }
}

void ActionExecutorManager::Execute(const PlayerJourneyAction& action) const {
    logger.LogDebug("[ActionExecutorManager.Execute] Processing action - ActionType: " + action.ActionType +
                    ", ActionId: " + action.ActionId + ", Payload: " + action.Payload);
    if (action.ActionType.empty()) {
        logger.LogError("Action type cannot be null");
        return analytics->SendEvent(AnalyticsEvents::ActionTypeNull, {}, false);
    }
    const AnalyticsParameters type{{"action-type", action.ActionType}};
    const auto found = executors.find(action.ActionType);
    if (found == executors.end()) {
        logger.LogInfo("Action type: " + action.ActionType + " not available");
        return analytics->SendEvent(AnalyticsEvents::ActionTypeNotOnList, type, false);
    }
    if (action.Payload.empty()) {
        logger.LogInfo("Action payload is null");
        return analytics->SendEvent(AnalyticsEvents::ActionPayloadNull, type, false);
    }
    found->second->Execute(action);
    onTriggered(action);
}

}  // namespace Harrowen::Platform::Journeys
