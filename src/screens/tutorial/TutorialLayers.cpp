/*
 * Animates the layers that lie above the tutorial: a cover for scene changes, a skip button and a
 * warning about low speed. The controllers pass calls on to their views, and the views run the
 * tweens. Each new fade first stops the one before it, so that two don't work on the same group.
 */
#include "screens/tutorial/TutorialLayers.h"

#include "core/audio/AudioManager.h"

namespace Stratolance {

const Engine::RegisterComponents<FadeScreenView, TutorialSkipButtonView, TutorialSpeedWarningView> registered;

// FadeScreenView

void FadeScreenView::StartFadeInAnimation() {
    constexpr float Duration = 2;
    Engine::KillTweens(*canvasGroup);
    Engine::Fade(*canvasGroup, 0, Duration);
}

void FadeScreenView::StartFadingAnimation() {
    constexpr float Duration = 0.3f;
    Engine::KillTweens(*canvasGroup);
    // The callback runs while the cover is opaque, 0.3 seconds after the start, so its changes to
    // the scene stay hidden.
    Engine::Fade(*canvasGroup, 1, Duration).OnComplete([this] {
        if (onFadingCompleteCallback) onFadingCompleteCallback();
        Engine::Fade(*canvasGroup, 0, Duration);
    });
}

void FadeScreenViewController::Present() {
    // The callback is looked up when the fade completes, so SetCallback may replace it after
    // Present.
    view->Setup([this] {
        if (callback) callback();
    });
}

// TutorialSkipButtonView

void TutorialSkipButtonView::Setup() {
    click = skipButton->OnClick.Subscribe([this] { OnSkipClicked(); });
}

// TutorialSpeedWarningView

static constexpr float WarningFadeSeconds = 0.2f;

void TutorialSpeedWarningView::FadeIn() {
    // A fade-out left running would switch the container off after it has been shown again.
    currentTween.Kill();
    viewContainer->Owner().SetActive(true);
    currentTween = Engine::Fade(*viewContainer, 1, WarningFadeSeconds);
}

void TutorialSpeedWarningView::FadeOut() {
    currentTween.Kill();
    currentTween = Engine::Fade(*viewContainer, 0, WarningFadeSeconds);
    currentTween.OnComplete([this] { viewContainer->Owner().SetActive(false); });
}

void TutorialSpeedWarningViewController::SetWarning(bool enable) {
    // Repeated calls with the same value end here, so the voice speaks once each time the warning
    // appears.
    if (std::exchange(showing, enable) == enable) return;
    enable ? view->FadeIn() : view->FadeOut();
    if (!enable) return;
    AudioManager::SetSwitchForEvent("aircraft_vo", "engine");  // "Speed low."
    AudioManager::SendAudioEvent(AudioEvents::VoiceAircraftWarning);
}

}  // namespace Stratolance
