/*
 * Declares an overlay that owns one looping tween, and a controller that shows and hides it. The
 * controller switches the container and the tween together, so the loop runs only between its Show
 * and Hide.
 */
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Animation of a tilting phone, which asks the player to tilt theirs.
class TutorialGyroView final : public RegularView {
public:
    // The assignment chains, so both flags become false.
    TutorialGyroView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    Engine::Entity& ViewContainer() const { return *viewContainer; }
    void StartTween();
    void StopTween() { tween.Kill(); }
    void Describe(Engine::Fields& fields) override {
        fields("viewContainer", viewContainer)("tiltedPhoneImage", tiltedPhoneImage);
    }

private:
    Engine::Ref<Engine::Entity> viewContainer;
    Engine::Ref<Engine::Image> tiltedPhoneImage;
    // The loop has no end of its own, so StopTween needs this handle to kill it.
    Engine::Tween tween;
};

class TutorialGyroViewController final : public ViewControllerImplementation<TutorialGyroView> {
public:
    void Show();
    void Hide();
};

}  // namespace Stratolance::Match
