/*
 * Declares one function for each thing the lesson reports; the step's name is passed in, so
 * callers must choose it before they move on to another step.
 */
#pragma once

#include <string>

#include "match/tutorial/TutorialStateMachine.h"

/// Analytics events of the flying lesson.
namespace Stratolance::Match::TutorialEvents {

void OfflineOnboardingSetup();
void OfflineOnboardingSetState(const std::string& stepName, TutorialStates state);
void OfflineOnboardingStepBegin(const std::string& stepName);
void OfflineOnboardingStepCompleted(const std::string& stepName);
// The controller passes the number of failures in the whole lesson so far, not in this step.
void OfflineOnboardingSanityCheckFailed(const std::string& stepName, int failCount);
void OfflineOnboardingPlayerDied(const std::string& stepName, int playerDiedCount);
void OfflineOnboardingDestroyedTarget(const std::string& stepName);
void OfflineOnboardingSkipStep(const std::string& stepName);

void OfflineOnboardingControlOrientationSelected(const std::string& stepName, bool isInverted);
void OfflineOnboardingControlTypeSelected(const std::string& stepName, bool isAdvanced);
void OfflineOnboardingAimLockPopupDismissed(const std::string& stepName);

}  // namespace Stratolance::Match::TutorialEvents
