/*
 * Marks the start and the end of the initialization in analytics, and joins them through a flow ID
 * and a start time kept in the handler.
 */
#include "platform/services/popups/PopupOffersAnalyticsHandler.h"

#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "platform/services/popups/AnalyticsEventNames.h"

namespace Harrowen::Platform::Popups {
namespace {

int64_t NowInMilliseconds() {
    return Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
}

}  // namespace

void PopupOffersAnalyticsHandler::SendStartInitEvent() {
    // Must run before SendFinishInitEvent(), which would otherwise report an empty flow ID and
    // count the elapsed time from 0.
    initFlowId = Engine::NewUuid();
    initStartTime = NowInMilliseconds();
    SendEvent(AnalyticsEventNames::InitStartEvent);
}

void PopupOffersAnalyticsHandler::SendFinishInitEvent(const std::string& errorMessage) const {
    // One reading serves both fields, so they agree: a start at 1000 and a finish at 3500 give
    // 2500.
    const int64_t now = NowInMilliseconds();
    SendEvent(AnalyticsEventNames::InitFinishEvent, {{"initFlowId", initFlowId},
                                                     {"initStartTime", std::to_string(initStartTime)},
                                                     {"initFinishTime", std::to_string(now)},
                                                     {"totalElapsedTime", std::to_string(now - initStartTime)},
                                                     {"errorMessage", errorMessage}});
}

}  // namespace Harrowen::Platform::Popups
