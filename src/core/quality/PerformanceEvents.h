#pragma once

#include <memory>
#include <utility>

#include "core/quality/QualitySystem.h"
#include "engine/base/Json.h"
#include "engine/world/Routine.h"

namespace Stratolance::Performance {

/// A service of the device that records frame and loading times.
struct IMonitor {
    virtual ~IMonitor() = default;
    virtual Engine::Routine Init() = 0;
    virtual bool isReady() const = 0;
    virtual void PushLoadingState() = 0;
    virtual void PopLoadingState() = 0;
    virtual void SetQuality(QualityLevel level, float renderScale) = 0;
    virtual void SetContext(QualityContext ctx, int targetFps) = 0;
};

/// Records through a service of Android phones, the device class "PerformanceTelemetry" (see Engine::Device). Calls
/// made before the service has started are kept and sent when it starts.
class AndroidMonitor final : public IMonitor {
public:
    Engine::Routine Init() override;
    bool isReady() const override { return tuner; }
    void PushLoadingState() override;
    /// Loading states can be nested. Only the outermost one is reported.
    void PopLoadingState() override;
    void SetQuality(QualityLevel level, float renderScale) override;
    void SetContext(QualityContext ctx, int targetFps) override;

private:
    void StartLoading();

    bool tuner = false;
    /// Null until SetContext and SetQuality have been called.
    Engine::Json annotation, fidelity;
    /// Identifies the loading state that is being recorded. 0 if there is none.
    int64_t loadingToken = 0;
    int loadingCount = 0;
};

/// Ends a loading state when it is destroyed.
class [[nodiscard]] ScopedLoadState {
public:
    ScopedLoadState() = default;
    ScopedLoadState(ScopedLoadState&& other) noexcept : open(std::exchange(other.open, false)) {}
    ~ScopedLoadState() { Dispose(); }
    void Dispose();

private:
    bool open = true;
};

/// Reports the game's loading states, quality and frame rate to the device's monitor. Does nothing on devices without
/// one.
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
