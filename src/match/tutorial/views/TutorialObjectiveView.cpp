/*
 * Shows the current task and a row of marks, one for each step of the section. SetStepsProgression
 * builds the marks and SetCurrentStep gives them their states. SetCurrentStep also decides whether
 * the row is visible, from the text and the number of marks, so both have to be set before it is
 * called.
 */
#include "match/tutorial/views/TutorialObjectiveView.h"

#include "match/hud/controls/ControlNames.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<LevelProgressIndicator, TutorialObjectiveView> registered;

void LevelProgressIndicator::Describe(Engine::Fields& fields) {
    fields("imageActive", imageActive)("imageInactive", imageInactive)("imageCurrent", imageCurrent);
}

void LevelProgressIndicator::SetActiveStep(OnboardingProgressIndicatorState state) {
    // Exactly one of the three images stays on for each of the named states.
    imageActive->Owner().SetActive(state == OnboardingProgressIndicatorState::Active);
    imageInactive->Owner().SetActive(state == OnboardingProgressIndicatorState::Inactive);
    imageCurrent->Owner().SetActive(state == OnboardingProgressIndicatorState::Current);
}

void TutorialObjectiveView::Describe(Engine::Fields& fields) {
    fields("objectiveContainer", objectiveContainer)("objectiveLabel", objectiveLabel);
    fields("progressContainerRect", progressContainerRect)("levelProgressLayoutGroup", levelProgressLayoutGroup);
    fields("levelProgressIndicatorTemplate", levelProgressIndicatorTemplate);
}

void TutorialObjectiveView::SetObjectiveText(const std::string& objective) {
    hasObjective = !objective.empty();
    objectiveContainer->Owner().SetActive(hasObjective);
    // With an empty key the label keeps its old text, which is hidden along with the container.
    if (hasObjective) ControlsText::Show(*objectiveLabel, objective);
}

void TutorialObjectiveView::SetStepsProgression(int numberOfSteps) {
    // The marks of the previous section go first, or the new ones would be added behind them.
    for (auto& mark : levelProgressIndicators) mark->Owner().DestroyNow();
    levelProgressIndicators.clear();
    for (int i = 0; i < numberOfSteps; ++i) {
        levelProgressIndicators.push_back(&AddRow(*levelProgressIndicatorTemplate, *levelProgressLayoutGroup));
    }
}

void TutorialObjectiveView::SetCurrentStep(int currentStep) {
    using State = OnboardingProgressIndicatorState;
    Owner().SetActive(currentStep >= 0);
    // Hide the progress if the section has only one step, or if there is no text beside it.
    progressContainerRect->Owner().SetActive(hasObjective && levelProgressIndicators.size() > 1);
    for (int i = 0; i < int(levelProgressIndicators.size()); ++i) {
        // With three marks and currentStep 1, the states are Active, Current, Inactive. With
        // currentStep 3 all are Active, and with a negative number all are Inactive.
        levelProgressIndicators[size_t(i)]->SetActiveStep(i < currentStep    ? State::Active
                                                          : i == currentStep ? State::Current
                                                                             : State::Inactive);
    }
}

}  // namespace Stratolance::Match
