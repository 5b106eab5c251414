#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/Overlays.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// A bar that never goes back and can be driven to its end.
class LoadingBarView final : public Engine::Component {
public:
    /// Whether it glides to a new value.
    bool Animate = false;

    void SetPercentage(float percentage) { SetValue(percentage / 100); }
    /// From 0 to 1.
    void SetValue(float value);
    /// From here on it takes no more values.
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
    /// The bar stands half full while nothing is known, and stops just before its end.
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
