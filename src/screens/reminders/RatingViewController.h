#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class RatingView final : public RegularView {
public:
    Engine::Ref<Engine::Button> okButton, cancelButton, closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Asks whether the player wants to rate the game. If so, shows the store's own prompt for that.
class RatingViewController final : public ViewControllerImplementation<RatingView> {
public:
    /// True if this device can show the store's rating prompt.
    static bool CanRate();

private:
    void Present() override;
    void OnRatingAccepted();
    Engine::Routine ShowReviewPrompt();
};

}  // namespace Stratolance
