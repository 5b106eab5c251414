/*
 * Builds the analytics events of the lesson and sends each at once, keeping no state. Most
 * functions go through StepEvent, which puts the step both into the event's name and into a field,
 * and then add their own values.
 */
#include "match/tutorial/TutorialEvents.h"

#include "analytics/AnalyticsEvent.h"
#include "engine/base/EnumNames.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance::Match::TutorialEvents {

/// Creates an event whose name ends with the step's name.
static AnalyticsEvent StepEvent(const char* name, const std::string& stepName) {
    // The name "OfflineOnboardingStepBegin" and a step called "lever" give
    // "OfflineOnboardingStepBegin-lever".
    AnalyticsEvent event(std::string(name) + "-" + stepName);
    event("StepName", stepName)("OnboardingType", "offline-gameplay");
    return event;
}

void OfflineOnboardingSetup() {
    AnalyticsEvent("OfflineOnboardingSetup")("OnboardingType", "offline-gameplay").Send();
}
void OfflineOnboardingSetState(const std::string& stepName, TutorialStates state) {
    // The step is only in the event's name here, not in a StepName field. The state is sent as the
    // name of its enumerator, so renaming one changes the data.
    AnalyticsEvent("OfflineOnboardingSetState-" + stepName)("OnboardingType", "offline-gameplay")(
        "StateName", std::string(Engine::EnumName(state)))
        .Send();
}
void OfflineOnboardingStepBegin(const std::string& stepName) {
    StepEvent("OfflineOnboardingStepBegin", stepName).Send();
}
void OfflineOnboardingStepCompleted(const std::string& stepName) {
    // Read once before the loop, so that both events carry the same time and can be matched.
    const int64_t now = DateTimeExtensions::ToMillis(AppDateTime::UtcNow());
    // One completion is reported under two names, with the same fields.
    for (const char* name : {"OnboardingStep", "OfflineOnboardingStepCompleted"}) {
        StepEvent(name, stepName)("UTCTimestampMs", now).Send();
    }
}
void OfflineOnboardingSanityCheckFailed(const std::string& stepName, int failCount) {
    StepEvent("OfflineOnboardingSanityCheckFailed", stepName)("FailCount", failCount).Send();
}
void OfflineOnboardingPlayerDied(const std::string& stepName, int playerDiedCount) {
    StepEvent("OfflineOnboardingPlayerDied", stepName)("PlayerDiedCount", playerDiedCount).Send();
}
void OfflineOnboardingDestroyedTarget(const std::string& stepName) {
    StepEvent("OfflineOnboardingDestroyedTarget", stepName).Send();
}
void OfflineOnboardingSkipStep(const std::string& stepName) {
    StepEvent("OfflineOnboardingSkipStep", stepName).Send();
}
void OfflineOnboardingControlOrientationSelected(const std::string& stepName, bool isInverted) {
    StepEvent("OfflineOnboardingControlOrientationSelected", stepName)("InvertedControl", isInverted).Send();
}
void OfflineOnboardingControlTypeSelected(const std::string& stepName, bool isAdvanced) {
    StepEvent("OfflineOnboardingControlTypeSelected", stepName)("AdvancedControls", isAdvanced).Send();
}
void OfflineOnboardingAimLockPopupDismissed(const std::string& stepName) {
    StepEvent("OfflineOnboardingAimLockPopupDismissed", stepName).Send();
}

}  // namespace Stratolance::Match::TutorialEvents
