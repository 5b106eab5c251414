/*
 * Declares three questions for the player, each split into a view that collects the answer and a
 * controller that hands it on. The orientation question has its own view with two buttons and
 * delivers its answer through a callback. The other two share TwoChoicesView, whose subclasses
 * translate the state of the basic toggle into their own answer type and raise it as an event.
 * Their controllers offer the answer as an event as well. Confirming does not close a question;
 * whoever asked has to call Hide.
 */
#pragma once

#include "core/preferences/Settings.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "match/tutorial/views/UIAnswers.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Asks whether pulling the stick back or pushing it forward should raise the nose.
class ControlOrientationSelectionView final : public RegularView {
public:
    // Raised when the selection changes to that answer, not when it is clicked again.
    Engine::Event<> OnConventionalClicked, OnInvertedClicked;
    /// Raised with two flags: conventional was chosen, inverted was chosen. Exactly one is true.
    Engine::Event<bool, bool> OnConfirmClicked;

    ControlOrientationSelectionView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    /// Resets the selection.
    void Setup();
    void Show() { container->SetActive(true); }
    void Hide() { container->SetActive(false); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void SelectConventional();
    void SelectInverted();
    void Confirm();
    void ShowSelection();

    // Show and Hide switch this entity, and input from answers is ignored while it is inactive.
    Engine::Ref<Engine::Entity> container;
    Engine::Ref<Engine::Button> conventionalControlsButton, invertedControlsButton, confirmButton;
    Engine::Ref<Engine::CanvasGroup> conventionalCanvasGroup, invertedCanvasGroup;
    Engine::Ref<Engine::Text> conventionalText, invertedText;
    Engine::Color selectedTextColor = Engine::Color::White, notSelectedTextColor{0.85f, 0.89f, 0.96f, 1};
    float selectedAlpha = 1, notSelectedAlpha = 0.8f;
    // At most one of these is true. Both are false after Setup, until the player selects an
    // answer.
    bool conventionalSelected = false, invertedSelected = false;
    // Filled in OnEnable and cleared in OnDisable, so enabling the view again does not make a
    // click count twice.
    Engine::Subscriptions clicks;
    UIAnswers answers;
};

class ControlOrientationSelectionViewController final
    : public ViewControllerImplementation<ControlOrientationSelectionView> {
public:
    // Has to run before the question is answered, because it subscribes to the view; without it a
    // confirmation does not reach the callback.
    void Setup();
    /// Asks the question. callback is called with the answer.
    void Show(std::function<void(bool isInverted)> callback);
    void Hide() { view->Hide(); }

private:
    void HandleControlsClicked(bool isConventional, bool isInverted);

    // Kept after an answer, so confirming again calls it again until the next Show replaces it.
    std::function<void(bool)> onSelectedControls;
    Engine::Subscription confirmed;
};

/// A question with two toggles as answers.
class TwoChoicesView : public RegularView {
public:
    TwoChoicesView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    Engine::Entity& ViewContainer() const { return *viewContainer; }
    /// Called when the player touches one of the toggles.
    void OnControlSelected() { confirmButton->Owner().SetActive(true); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    // Receives true if the basic toggle is on at the moment of confirming, and false otherwise.
    virtual void Confirm(bool isBasic) = 0;

private:
    // The names come from the control scheme question, but the experience question uses them too:
    // there basic stands for Beginner and advanced for Experienced.
    Engine::Ref<Engine::Toggle> basicControlsSetting, advancedControlsSetting;
    Engine::Ref<Engine::Button> confirmButton;
    Engine::Ref<Engine::Entity> viewContainer;
    Engine::Subscriptions clicks;
    UIAnswers answers;
};

/// Asks for the control scheme.
class ControlTypeSelectionView final : public TwoChoicesView {
public:
    Engine::Event<ControlScheme> OnConfirmControlsClicked;

private:
    void Confirm(bool isBasic) override {
        OnConfirmControlsClicked(isBasic ? ControlScheme::Basic : ControlScheme::Advanced);
    }
};

class ControlTypeSelectionViewController final : public ViewControllerImplementation<ControlTypeSelectionView> {
public:
    Engine::Event<ControlScheme> OnSelectedControlScheme;

    // Subscribes to the view right away, so this controller needs no Setup call, unlike the one
    // for the orientation.
    ControlTypeSelectionViewController();
    void Show() { view->ViewContainer().SetActive(true); }
    void Hide() { view->ViewContainer().SetActive(false); }

private:
    void HandleControlsClicked(ControlScheme controlScheme);
    // Declared after the event its handler raises, so it is destroyed before that event.
    Engine::Subscription confirmed;
};

enum class TutorialPlayerType : int32_t { Beginner = 0, Experienced = 1 };

/// Asks whether the player is a beginner.
class PlayerExperienceSelectionView final : public TwoChoicesView {
public:
    Engine::Event<TutorialPlayerType> OnConfirmPlayerTypeClicked;

private:
    void Confirm(bool isBasic) override {
        OnConfirmPlayerTypeClicked(isBasic ? TutorialPlayerType::Beginner : TutorialPlayerType::Experienced);
    }
};

class PlayerExperienceSelectionViewController final
    : public ViewControllerImplementation<PlayerExperienceSelectionView> {
public:
    Engine::Event<TutorialPlayerType> OnSelectedPlayerType;

    PlayerExperienceSelectionViewController();
    void Show() { view->ViewContainer().SetActive(true); }
    void Hide() { view->ViewContainer().SetActive(false); }

private:
    Engine::Subscription confirmed;
};

}  // namespace Stratolance::Match
