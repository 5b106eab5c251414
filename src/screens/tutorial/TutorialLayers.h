#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

/// Covers the whole screen while something behind it changes.
class FadeScreenView final : public RegularView {
public:
    FadeScreenView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void Setup(std::function<void()> onFadingComplete) { onFadingCompleteCallback = std::move(onFadingComplete); }
    /// Fades the cover out, so that the scene appears.
    void StartFadeInAnimation();
    /// Fades the cover in, runs the callback and fades the cover out.
    void StartFadingAnimation();

    void Describe(Engine::Fields& fields) override { fields("cover", canvasGroup); }

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    std::function<void()> onFadingCompleteCallback;
};

class FadeScreenViewController final : public ViewControllerImplementation<FadeScreenView> {
public:
    void SetCallback(std::function<void()> value) { callback = std::move(value); }
    void FadeIn() { view->StartFadeInAnimation(); }
    void StartFadingAnimation() { view->StartFadingAnimation(); }

private:
    void Present() override;
    std::function<void()> callback;
};

/// Button that lets players skip a section of the tutorial after they have failed it.
class TutorialSkipButtonView final : public RegularView {
public:
    Engine::Event<> OnSkipClicked;

    TutorialSkipButtonView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Setup();
    void SetActive(bool enabled) { Owner().SetActive(enabled); }
    void Describe(Engine::Fields& fields) override { fields("skipButton", skipButton); }

private:
    Engine::Ref<Engine::Button> skipButton;
    Engine::Subscription click;
};

class TutorialSkipButtonViewController final : public ViewControllerImplementation<TutorialSkipButtonView> {
public:
    void Setup() { view->Setup(); }
};

/// Warns the player that the jet is about to stall.
class TutorialSpeedWarningView final : public RegularView {
public:
    TutorialSpeedWarningView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void FadeIn();
    void FadeOut();
    void Describe(Engine::Fields& fields) override { fields("viewContainer", viewContainer); }

private:
    Engine::Ref<Engine::CanvasGroup> viewContainer;
    Engine::Tween currentTween;
};

class TutorialSpeedWarningViewController final : public ViewControllerImplementation<TutorialSpeedWarningView> {
public:
    void SetWarning(bool enable);
    bool Showing() const { return showing; }

private:
    bool showing = false;
};

}  // namespace Stratolance
