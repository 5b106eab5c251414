#include "engine/render/GraphicsDevice.h"
#include "engine/render/ReadBack.h"
#include "platform/core/Support.h"
#include "platform/services/playtest/recording/ExperimentRecorder.h"
#include "platform/services/playtest/recording/FrameRecorders.h"
#include "platform/services/playtest/recording/MetricsRecorder.h"
#include "support/Allocations.h"

using namespace Harrowen::Platform;
using namespace Harrowen::Platform::Playtest;

namespace {

struct NoAnalytics final : IAnalytics {
    void SendEvent(const std::string&, const AnalyticsParameters&, bool) override {}
};

std::vector<std::unique_ptr<IDataRecorder>> DataRecorders() {
    std::vector<std::unique_ptr<IDataRecorder>> recorders;
    recorders.push_back(std::make_unique<TimestampRecorder>());
    recorders.push_back(std::make_unique<MetricsRecorder>());
    recorders.push_back(std::make_unique<TouchRecorder>());
    return recorders;
}

double Microseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) * 1e-3;
}

/// Measures what recording five pictures a second adds to frames at 60 per second. The argument is the shorter side of
/// the pictures in pixels; 0 switches the recording off. "average_us" is the time of the main thread including waits,
/// "worst_us" its longest work without waits, and "allocations" counts all threads.
void RecordFrames(benchmark::State& state) {
    Engine::World world({.content = "content", .realTime = true});
    Engine::GraphicsDevice::OpenOffscreen(world, 1280, 720);
    double whole = 0, worst = 0;
    int frames = 0;
    auto& step = Engine::FindSystem(world.Loop(), typeid(Engine::Phase::RunEndOfFrameRoutines))->update;
    const auto drawing = Engine::ReadBack::Make(1, 1, 1);
    std::vector<std::byte> pixel;
    step = [&, run = step] {
        // Draw the frame itself first, because it isn't part of the recording's time.
        drawing->Begin(Engine::GraphicsDevice::Current().Screen());
        drawing->Take(pixel, true);
        const double start = Microseconds(CLOCK_MONOTONIC), work = Microseconds(CLOCK_THREAD_CPUTIME_ID);
        run();
        whole += Microseconds(CLOCK_MONOTONIC) - start;
        worst = std::max(worst, Microseconds(CLOCK_THREAD_CPUTIME_ID) - work);
        ++frames;
    };

    const PlatformLogger logger = Support::QuietLogger();
    PlatformApplicationEvents application(logger);
    const PlatformDeviceInfo device(application);
    NoAnalytics analytics;
    RecordingPipeline pipeline{DataRecorders(),
                               {analytics, logger, device},
                               {75, logger},
                               std::make_shared<CacheManager>(world.Options().data / "recordings", logger)};
    const auto metadata = std::make_shared<ExperimentMetadata>("bench", "recording");
    metadata->FrameRate = 5;
    metadata->ChunkSize = ExperimentMetadata::DefaultChunkSize;
    metadata->TargetResolution = int(state.range(0));
    ExperimentRecorder recorder(metadata, pipeline);
    if (state.range(0) > 0) recorder.StartRecording();

    Run(state, [&] {
        if (frames == 100) whole = worst = frames = 0;  // skip the first frames, in which buffers grow
        const auto end = std::chrono::steady_clock::now() + std::chrono::microseconds(16'667);
        world.RunFrame(1.0 / 60);
        std::this_thread::sleep_until(end);
    });
    state.counters["average_us"] = whole / frames;
    state.counters["worst_us"] = worst;
}
BENCHMARK(RecordFrames)->Arg(0)->Arg(144)->Arg(360)->Arg(720)->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
