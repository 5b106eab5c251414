/*
 * Declares the overlay that ends the lesson and the controller that drives it. The controller
 * takes the action for the continue button in Setup, holds a subscription for it, and passes Show
 * on to the view's Present.
 */
#pragma once

#include "engine/ui/Control.h"
#include "match/tutorial/views/UIAnswers.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Shown when the lesson is over. The continue button leads to the hangar.
class TutorialEndView final : public RegularView {
public:
    Engine::Event<> OnContinueClick;

    TutorialEndView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Present();

    void Describe(Engine::Fields& fields) override {
        fields("endViewContainer", endViewContainer)("continueButton", continueButton);
    }
    void OnCreate() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::Entity> endViewContainer;
    Engine::Ref<Engine::Button> continueButton;
    // Keeps its input subscriptions until Stop or the next Start clears them, so it has to be
    // stopped when the view is disabled.
    UIAnswers answers;
};

class TutorialEndViewController final : public ViewControllerImplementation<TutorialEndView> {
public:
    void Setup(std::function<void()> onContinue);
    void Show() { view->Present(); }

private:
    Engine::Subscription continued;
};

}  // namespace Stratolance::Match
