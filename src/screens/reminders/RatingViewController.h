#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class RatingView final : public RegularView {
public:
    Engine::Event<> confirmAction, cancelAction;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::Button> okButton, cancelButton, closeButton, backdrop;
    Engine::Subscriptions clicks;
};

/// Asks whether the player wants to rate the game, and shows the store's own prompt for that.
class RatingViewController final : public ViewControllerImplementation<RatingView> {
public:
    /// Whether this device has such a prompt.
    static bool CanRate();

private:
    void Present() override;
    void Back() override { OnRatingRejected(); }
    void OnRatingAccepted();
    void OnRatingRejected() { SelfDismiss(); }
    Engine::Routine ShowReviewPrompt();
};

}  // namespace Stratolance
