#pragma once

#include "platform/services/playtest/DeviceInformation.h"
#include "platform/services/playtest/ExperimentRecords.h"

namespace Harrowen::Platform::Playtest {

/// How a recording ended.
enum class ExperimentResult { Completed, Discarded, Aborted };

/// One recording of one experiment: what the service wants of it, the device, and what became of it. Times are Unix
/// milliseconds of the device's clock.
struct ExperimentMetadata {
    static constexpr int DefaultChunkSize = 512000, DefaultFrameRate = 5, DefaultTargetResolution = 144;

    std::string ExperimentId, RecordingId;
    /// The shortest and the longest recording that is kept, in seconds.
    float MinDuration = 0, MaxDuration = 0;
    /// The shorter side of the pictures.
    int TargetResolution = 0;
    /// Bytes of pictures in one archive.
    int ChunkSize = 0;
    int FrameRate = 0;
    bool DiscardOnMaxDuration = false, DiscardOnBackground = false, UploadWithoutWiFi = false;

    DeviceInformation DeviceInfo;
    /// Why it was discarded.
    std::optional<std::string> Interrupted;
    int64_t StartTime = 0, FinishTime = 0;
    bool Rejected = false, Finished = false;

    // The ids become names of folders: these throw std::invalid_argument for those that can't be that.
    /// One that is to begin now.
    explicit ExperimentMetadata(const RawActiveExperiment& experiment);
    /// One that was found on the device, with the state that was saved, if any.
    ExperimentMetadata(std::string experimentId, std::string recordingId);
    ExperimentMetadata(std::string experimentId, std::string recordingId, const Engine::Json& state);

    void SetStartTime();
    void SetFinishTime();
    void CompleteExperiment(ExperimentResult result);
    /// Neither aborted nor discarded.
    bool IsWanted() const { return !Rejected && !Interrupted; }
    /// Takes over what the service knows of it.
    void UpdateFromRecording(const RawRecording& recording);

    /// For the constructor.
    Engine::Json ToState() const;
    /// For the service, with the screen as it is now.
    RawRecording ToRawRecording() const;
    /// By how much a screen is made smaller, rounded down to hundredths.
    static float CalculateRescalingFactor(int width, int height, int targetResolution);

private:
    void CheckIds() const;
};

}  // namespace Harrowen::Platform::Playtest
