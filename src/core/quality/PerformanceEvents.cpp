/*
 * Reports loading phases, quality and context to a telemetry class on the device, if it has one.
 * Events forwards calls to the world's monitor and ignores them while there is none. The monitor
 * remembers what it is told before the telemetry has started, and Init then sends it. If the start
 * fails, the monitor is removed.
 */
#include "core/quality/PerformanceEvents.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace Stratolance::Performance {

static constexpr const char* Telemetry = "PerformanceTelemetry";
static const Engine::WorldLocal<std::unique_ptr<IMonitor>> platformMonitor;

Engine::Routine AndroidMonitor::Init() {
    co_await Engine::EndOfFrame();
    auto& device = Engine::Device::Current();
    if (!device.HasClass(Telemetry)) co_return;
    const auto error = device.Get<std::string>(Telemetry, "start");
    if (!error.empty()) {
        Engine::Log(Engine::LogLevel::Error,
                    Engine::Format("AndroidMonitor: APT failed to start with code: {0}", error));
        co_return;
    }
    tuner = true;
    // Sends what was set while Init waited. The annotation goes first, as StartLoading passes it
    // along too.
    if (!annotation.is_null()) device.Call(Telemetry, "setAnnotation", {annotation});
    if (!fidelity.is_null()) device.Call(Telemetry, "setFidelityParameters", {fidelity});
    if (loadingCount > 0) StartLoading();
}

void AndroidMonitor::StartLoading() {
    const Engine::Json loadingData{{"state", "InterLevel"}, {"source", "DeviceStorage"}};
    loadingToken = Engine::Device::Current().Get<int64_t>(Telemetry, "startLoading", {loadingData, annotation});
}

void AndroidMonitor::PushLoadingState() {
    ++loadingCount;
    // Nested loads are reported as one. A token of 0 means that no load has been reported.
    if (tuner && loadingToken == 0) StartLoading();
}

void AndroidMonitor::PopLoadingState() {
    // With a count of 2, one load remains and nothing is sent. With 1, the last load ends. With 0,
    // the count would become -1, so it is reset below to keep later pushes balanced.
    if (loadingCount-- > 1) return;
    loadingCount = 0;
    const int64_t ended = std::exchange(loadingToken, 0);
    if (tuner && ended != 0) Engine::Device::Current().Call(Telemetry, "stopLoading", {ended});
}

void AndroidMonitor::SetQuality(QualityLevel level, float renderScale) {
    const int number = int(level);
    // Levels 0 to 2 are sent as 1 to 3, and others as 0.
    fidelity = {{"level", number >= 0 && number <= 2 ? number + 1 : 0}, {"renderScale", renderScale}};
    if (tuner) Engine::Device::Current().Call(Telemetry, "setFidelityParameters", {fidelity});
}

void AndroidMonitor::SetContext(QualityContext ctx, int targetFps) {
    // A rate of 60 is sent as 2, and one that isn't listed, such as 45, as 0.
    const int rate = targetFps == 30 ? 1 : targetFps == 60 ? 2 : targetFps == 120 ? 3 : 0;
    annotation = {{"context", ctx == QualityContext::Game ? 2 : 1}, {"targetFramerate", rate}};
    if (tuner) Engine::Device::Current().Call(Telemetry, "setAnnotation", {annotation});
}

void ScopedLoadState::Dispose() {
    // Clearing the flag first makes a second Dispose do nothing, so each scope pops once.
    if (std::exchange(open, false)) Events::PopLoadState();
}

Engine::Routine Events::InitPlatformMonitor() {
    *platformMonitor = std::make_unique<AndroidMonitor>();
    // The monitor is already in place during this wait, so it can remember calls made meanwhile.
    co_await (*platformMonitor)->Init();
    if (!(*platformMonitor)->isReady()) platformMonitor->reset();
}
void Events::PushLoadState() {
    if (*platformMonitor) (*platformMonitor)->PushLoadingState();
}
void Events::PopLoadState() {
    if (*platformMonitor) (*platformMonitor)->PopLoadingState();
}
ScopedLoadState Events::PushScopedLoadState() {
    PushLoadState();
    return {};
}
void Events::SetQuality(QualityLevel level, float renderScale) {
    if (*platformMonitor) (*platformMonitor)->SetQuality(level, renderScale);
}
void Events::SetContext(QualityContext ctx, int targetFps) {
    if (*platformMonitor) (*platformMonitor)->SetContext(ctx, targetFps);
}

}  // namespace Stratolance::Performance
