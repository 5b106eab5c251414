#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "match/tutorial/views/UIAnswers.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Explains how missiles lock on: the ring turns during the lock-on and jumps when it is complete.
class TutorialLockMissileView final : public RegularView {
public:
    Engine::Event<> OnConfirmClicked;

    TutorialLockMissileView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Show();
    void Hide();

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    Engine::Routine ShowLocking();

    Engine::Ref<Engine::Entity> container, aimingChargeContainer, aimedChargeContainer;
    Engine::Ref<Engine::Button> confirmButton;
    Engine::Ref<Engine::Image> aimingCharge, aimedCharge;
    Engine::Color chargingColor{1, 0.69f, 0.4f, 1}, chargedColor{1, 0.349f, 0.4666f, 1};
    bool showingPopup = false;
    Engine::RoutineHandle lockedAimCoroutine;
    Engine::Subscription click;
    UIAnswers answers;
};

class TutorialLockMissileViewController final : public ViewControllerImplementation<TutorialLockMissileView> {
public:
    /// Shows the explanation. The callback is called when the player confirms it, and replaces any earlier callback.
    void Show(std::function<void()> callback);
    void Hide();

private:
    Engine::Subscription callback;
};

}  // namespace Stratolance::Match
