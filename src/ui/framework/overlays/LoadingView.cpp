/*
 * Shows loading progress as a bar with a message. The controller hands progress sources to the
 * view, which asks them again every frame and passes the result to the bar. The bar accepts only
 * rising values until ForceCompletion takes over and fills it. Controller calls do nothing while
 * there is no view.
 */
#include "ui/framework/overlays/LoadingView.h"

#include "engine/ui/Tween.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
constexpr float StepSeconds = 1.5f;
constexpr float CompletionSeconds = 0.5f;

/// The tolerance grows with the numbers, as their rounding errors do.
bool NearlyEqual(float a, float b) {
    // The lower limit keeps the tolerance above zero, so that 0 and 0 count as equal under the
    // strict comparison.
    float tolerance =
        std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(a - b) < tolerance;
}

const Engine::RegisterComponents<LoadingBarView, LoadingView> registered;
}  // namespace

void LoadingBarView::OnStart() {
    slider->SetValue(0);
}

void LoadingBarView::OnDestroy() {
    if (slider) Engine::KillTweens(*slider);
}

void LoadingBarView::SetValue(float value) {
    // Compares with the last target, not with the slider's position, which may still be on its
    // way. Since the view calls this every frame, skipping equal values also keeps the animation
    // from restarting each time.
    if (forceCompletion || value < lastValue || NearlyEqual(value, lastValue)) return;
    Engine::KillTweens(*slider);
    if (Animate) {
        Engine::Slide(*slider, value, StepSeconds).SetEase(Engine::Ease::OutExpo);
    } else {
        slider->SetValue(value);
    }
    lastValue = value;
}

void LoadingBarView::ForceCompletion(std::function<void()> callback, float time) {
    forceCompletion = true;
    // Ends a running step first, so that two animations don't move the slider at once.
    Engine::KillTweens(*slider);
    // Slightly beyond the end, to make sure that the bar is full.
    auto tween = Engine::Slide(*slider, 1.01f, time).SetEase(Engine::Ease::Linear);
    if (callback) tween.OnComplete(std::move(callback));
}

void LoadingView::SetupMessage(std::string text, std::shared_ptr<ILoadProgress> described) {
    message = std::move(text);
    describedProgress = std::move(described);
}

void LoadingView::OnFrame() {
    float progress = loadProgress ? loadProgress->LoadProgress() : 0;
    // Unknown (negative) progress and 0 both give 0.5. A progress of 0.4 gives 0.5 + 0.49 * 0.4 =
    // 0.696, and anything from 1 up gives 0.99.
    loadingBar->SetValue(progress < 0 ? 0.5f : 0.5f + 0.49f * std::min(progress, 1.0f));
    std::string description = describedProgress ? describedProgress->GetDescription() : "";
    // The message "Loading" with the description "3/10" becomes "Loading (3/10)".
    loadingText->SetText(description.empty() ? message : message + " (" + description + ")");
}

void LoadingViewController::SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) {
    if (view) view->SetupLoadProgress(std::move(progress));
}

void LoadingViewController::SetupProgressMessage(const std::string& messageKey,
                                                 std::shared_ptr<ILoadProgress> progress) {
    if (view) view->SetupMessage(LocalizationManager::GetLocalizedString(messageKey), std::move(progress));
}

void LoadingViewController::ForceCompletion(std::function<void()> callback) {
    if (view) view->loadingBar->ForceCompletion(std::move(callback), CompletionSeconds);
}

}  // namespace Stratolance
