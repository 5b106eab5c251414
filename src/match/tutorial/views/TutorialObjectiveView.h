#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

enum class OnboardingProgressIndicatorState : int32_t {
    Active = 0,    // the step is done
    Inactive = 1,  // the step is still ahead
    Current = 2,
};

/// Mark that shows the state of one step in a section.
class LevelProgressIndicator final : public Engine::Component {
public:
    void SetActiveStep(OnboardingProgressIndicatorState state);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> imageActive, imageInactive, imageCurrent;
};

/// Shows the player's current task and their progress in the section.
class TutorialObjectiveView final : public RegularView {
public:
    TutorialObjectiveView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Sets the task by its localization key.
    void SetObjectiveText(const std::string& objective);
    void SetStepsProgression(int numberOfSteps);
    /// Sets the current step, starting at 0. A negative number hides the whole view.
    void SetCurrentStep(int currentStep);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::RectTransform> objectiveContainer, progressContainerRect;
    Engine::Ref<Engine::Text> objectiveLabel;
    Engine::Ref<Engine::Entity> levelProgressLayoutGroup;
    Engine::Ref<LevelProgressIndicator> levelProgressIndicatorTemplate;
    std::vector<Engine::Ref<LevelProgressIndicator>> levelProgressIndicators;
    bool hasObjective = false;
};

class TutorialObjectiveViewController final : public ViewControllerImplementation<TutorialObjectiveView> {
public:
    void SetObjectiveText(const std::string& objective) { view->SetObjectiveText(objective); }
    void SetNumberOfSteps(int numberOfSteps) { view->SetStepsProgression(numberOfSteps); }
    void SetCurrentStep(int currentStep) { view->SetCurrentStep(currentStep); }
};

}  // namespace Stratolance::Match
