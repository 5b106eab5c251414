#pragma once

#include <array>
#include <functional>

#include "engine/world/Routine.h"
#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// Resources that this process has used so far.
struct ProcessUsage {
    double ProcessorSeconds = 0;
    /// Memory that isn't shared with other processes.
    double MemoryMegabytes = 0;

    /// Empty if the system doesn't provide these values.
    static std::optional<ProcessUsage> Read();
};

/// Records the frame rate, and the processor and memory usage of the last second in percent.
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
    /// Average duration of a frame in each of the last samples, in seconds. Unused entries are 0.
    std::array<double, 10> frameTimes{};
    size_t nextFrameTime = 0;
    float cpuUsage = 0, memoryUsage = 0;
    std::string text;
};

}  // namespace Harrowen::Platform::Playtest
