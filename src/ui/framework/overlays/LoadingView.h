#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/Overlays.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// A loading bar that never moves backwards.
class LoadingBarView final : public Engine::Component {
public:
    /// True if the bar moves smoothly to a new value.
    bool Animate = false;

    void SetPercentage(float percentage) { SetValue(percentage / 100); }
    /// Sets the progress from 0 to 1. Smaller values than before are ignored.
    void SetValue(float value);
    /// Fills the bar within the given time in seconds, then calls callback. From now on, SetValue does nothing.
    void ForceCompletion(std::function<void()> callback, float time);

    void Describe(Engine::Fields& fields) override { fields("slider", slider); }
    void OnStart() override;
    void OnDestroy() override;

private:
    Engine::Ref<Engine::Slider> slider;
    bool forceCompletion = false;
    float lastValue = 0;
};

class LoadingView final : public RegularView {
public:
    Engine::Ref<LoadingBarView> loadingBar;
    Engine::Ref<Engine::Text> loadingText;

    LoadingView() {
        fadesIn = false;
        sortingOrder = OverlayOrder::Loading;
    }
    /// Shows this progress in the second half of the bar. The bar is half full while the progress is unknown, and stops
    /// just before its end.
    void SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) { loadProgress = std::move(progress); }
    void SetupMessage(std::string text, std::shared_ptr<ILoadProgress> described);

    void Describe(Engine::Fields& fields) override { fields("loadingBar", loadingBar)("loadingText", loadingText); }
    void OnCreate() override { loadingBar->Animate = true; }
    void OnFrame() override;

private:
    std::shared_ptr<ILoadProgress> loadProgress, describedProgress;
    std::string message;
};

class LoadingViewController final : public ViewControllerImplementation<LoadingView, ILoadingViewController> {
public:
    LoadingViewController() { UseAutomaticSounds = false; }

    void SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) override;
    void SetupProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> progress) override;
    void ForceCompletion(std::function<void()> callback) override;
};

}  // namespace Stratolance
