/*
 * Sends the analytics events that follow one initialization of the purchases from its start to
 * success or failure. SendStartInitEvent() stores a new flow id and start time, which the two
 * closing events repeat, so it has to run before them; another start overwrites both.
 */
#include "platform/Runtime/Services/Purchases/PurchasesAnalytics.h"

#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

int64_t NowInMilliseconds() {
    return Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
}

}  // namespace

void PurchasesAnalytics::SendStartInitEvent() {
    flowId = Engine::NewUuid();
    startTime = NowInMilliseconds();
    Dravo::Analytics::SendEvent("purchases:FlowStart_InitializationStarted",
                                {{"purchasesFlowId", flowId}, {"initStartTime", std::to_string(startTime)}});
}

// Measures up to the moment of the call: a start at 1000 and a finish at 1250 give a
// totalElapsedTime of "250".
Dravo::AnalyticsParameters PurchasesAnalytics::Finished() const {
    const int64_t now = NowInMilliseconds();
    return {{"purchasesFlowId", flowId},
            {"initStartTime", std::to_string(startTime)},
            {"initFinishTime", std::to_string(now)},
            {"totalElapsedTime", std::to_string(now - startTime)}};
}

void PurchasesAnalytics::SendSuccessInitEvent() {
    Dravo::Analytics::SendEvent("purchases:FlowEnd_InitializationSucceeded", Finished());
}
void PurchasesAnalytics::SendFailedInitEvent(const PurchaseError& error) {
    auto parameters = Finished();
    parameters["errorCode"] = Engine::EnumName(error.error);
    parameters["errorReason"] = error.reason;
    Dravo::Analytics::SendEvent("purchases:FlowEnd_InitializationFailed", parameters);
}
// Carries no flow id. The start time is "0" if SendStartInitEvent() was never called.
void PurchasesAnalytics::SendNotInitEvent(const std::string& method) {
    Dravo::Analytics::SendEvent("purchases:FlowStart_NotInitialized",
                                {{"initStartTime", std::to_string(startTime)}, {"method", method}});
}

}  // namespace Harrowen::Platform
