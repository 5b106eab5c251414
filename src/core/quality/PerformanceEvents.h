#pragma once

#include <memory>
#include <utility>

#include "core/quality/QualitySystem.h"
#include "engine/base/Json.h"
#include "engine/world/Routine.h"

namespace Stratolance::Performance {

/// Where the device collects how long frames and loading take.
struct IMonitor {
    virtual ~IMonitor() = default;
    virtual Engine::Routine Init() = 0;
    virtual bool isReady() const = 0;
    virtual void PushLoadingState() = 0;
    virtual void PopLoadingState() = 0;
    virtual void SetQuality(QualityLevel level, float renderScale) = 0;
    virtual void SetContext(QualityContext ctx, int targetFps) = 0;
};

/// The service that phones have, reached as the device class "PerformanceTelemetry". What was reported before it
/// started is handed over then.
class AndroidMonitor final : public IMonitor {
public:
    Engine::Routine Init() override;
    bool isReady() const override { return tuner; }
    void PushLoadingState() override;
    /// Phases may lie in each other; the service hears of the outermost.
    void PopLoadingState() override;
    void SetQuality(QualityLevel level, float renderScale) override;
    void SetContext(QualityContext ctx, int targetFps) override;

private:
    void StartLoading();

    bool tuner = false;
    /// Null until they are known.
    Engine::Json annotation, fidelity;
    /// 0 while no phase is recorded.
    int64_t loadingToken = 0;
    int loadingCount = 0;
};

/// Ends a phase of loading.
class [[nodiscard]] ScopedLoadState {
public:
    ScopedLoadState() = default;
    ScopedLoadState(ScopedLoadState&& other) noexcept : open(std::exchange(other.open, false)) {}
    ~ScopedLoadState() { Dispose(); }
    void Dispose();

private:
    bool open = true;
};

/// Tells the device's monitor what the game does. Without one nothing happens.
class Events {
public:
    static Engine::Routine InitPlatformMonitor();
    static void PushLoadState();
    static void PopLoadState();
    static ScopedLoadState PushScopedLoadState();
    static void SetQuality(QualityLevel level, float renderScale);
    static void SetContext(QualityContext ctx, int targetFps);
};

}  // namespace Stratolance::Performance
