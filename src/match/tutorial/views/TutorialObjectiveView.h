#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

enum class OnboardingProgressIndicatorState : int32_t {
    Active = 0,    // done
    Inactive = 1,  // to come
    Current = 2,
};

/// One step of a section, as a mark.
class LevelProgressIndicator final : public Engine::Component {
public:
    void SetActiveStep(OnboardingProgressIndicatorState state);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> imageActive, imageInactive, imageCurrent;
};

/// What the player is to do now, and how far he has come in this section.
class TutorialObjectiveView final : public RegularView {
public:
    TutorialObjectiveView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// The key of a text.
    void SetObjectiveText(const std::string& objective);
    void SetStepsProgression(int numberOfSteps);
    /// Negative hides it all.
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
