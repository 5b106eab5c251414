#pragma once

#include <array>
#include <functional>

#include "engine/world/Routine.h"
#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// What this program has used so far.
struct ProcessUsage {
    double ProcessorSeconds = 0;
    /// That no other program shares.
    double MemoryMegabytes = 0;

    /// None where the system doesn't tell.
    static std::optional<ProcessUsage> Read();
};

/// How fast the frames are, and how busy the device was in the last second, in percent.
class MetricsRecorder final : public IDataRecorder {
public:
    explicit MetricsRecorder(std::function<std::optional<ProcessUsage>()> read = ProcessUsage::Read);

    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult) override { sampling.StopAll(); }
    DataPayload RecordData() override;

private:
    struct Reading {
        std::optional<ProcessUsage> process;
        double time = 0;
        int frames = 0;
    };
    Reading ReadNow() const;
    Engine::Routine SampleEverySecond();
    void Sample();
    float LoadOfFrames(double secondsPerFrame);

    const std::function<std::optional<ProcessUsage>()> read;
    Engine::RoutineList sampling;
    Reading last;
    /// Seconds of a frame in the last samples; 0 for none.
    std::array<double, 10> frameTimes{};
    size_t nextFrameTime = 0;
    float cpuUsage = 0, memoryUsage = 0;
    std::string text;
};

}  // namespace Harrowen::Platform::Playtest
