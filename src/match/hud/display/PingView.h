#pragma once

#include "engine/ui/text/Text.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Shows connection quality and frame rate, for players who switch it on.
class PingView final : public RegularView {
public:
    PingView() { fadesIn = touchable = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    bool IsVisible() const { return viewContainer->ActiveSelf(); }
    void SetPing(float seconds);
    void SetFps(int fps);
    void SetDebugInfo(std::string text) { debugInfoLabel->SetText(std::move(text)); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> viewContainer;
    Engine::Ref<Engine::Text> pingLabel, fpsLabel, debugInfoLabel;
};

class PingViewController final : public ViewControllerImplementation<PingView> {
public:
    struct DebugInfo {
        int32_t tick = 0;
        /// Match time in seconds.
        float time = 0;
        // Milliseconds
        int rtt = 0, rttStdDev = 0;
        float skew = 0;
        float lossPercent = 0;
        int64_t bytesSent = 0, bytesReceived = 0;
        int rollbackCount = 0, fineCount = 0;
    };

    /// Shows both values. ping is in seconds.
    void UpdatePingAndFps(float ping, float fps);
    void UpdateDebugInfo(const DebugInfo& info);
};

}  // namespace Stratolance::Match
