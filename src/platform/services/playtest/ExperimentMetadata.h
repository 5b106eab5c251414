#pragma once

#include "platform/services/playtest/DeviceInformation.h"
#include "platform/services/playtest/ExperimentRecords.h"

namespace Harrowen::Platform::Playtest {

/// How a recording ended.
enum class ExperimentResult { Completed, Discarded, Aborted };

/// One recording of an experiment: the settings that the service requests, the device, and how it ended. Times are Unix
/// milliseconds of the device's clock.
struct ExperimentMetadata {
    static constexpr int DefaultChunkSize = 512000, DefaultFrameRate = 5, DefaultTargetResolution = 144;

    std::string ExperimentId, RecordingId;
    /// Length of the recording in seconds. It is discarded if it is shorter than the minimum, and stops at the maximum.
    float MinDuration = 0, MaxDuration = 0;
    /// Length of the pictures' shorter side, in pixels.
    int TargetResolution = 0;
    /// Number of bytes of pictures after which a new archive begins.
    int ChunkSize = 0;
    int FrameRate = 0;
    bool DiscardOnMaxDuration = false, DiscardOnBackground = false, UploadWithoutWiFi = false;

    DeviceInformation DeviceInfo;
    /// Reason why the recording was discarded. Unset if it wasn't.
    std::optional<std::string> Interrupted;
    int64_t StartTime = 0, FinishTime = 0;
    bool Rejected = false, Finished = false;

    // These constructors throw std::invalid_argument if an id can't be the name of a folder
    /// Creates a new recording.
    explicit ExperimentMetadata(const RawActiveExperiment& experiment);
    /// Restores a recording that was found on the device, with its stored state if there is one.
    ExperimentMetadata(std::string experimentId, std::string recordingId);
    ExperimentMetadata(std::string experimentId, std::string recordingId, const Engine::Json& state);

    void SetStartTime();
    void SetFinishTime();
    void CompleteExperiment(ExperimentResult result);
    /// Returns whether the recording was neither aborted nor discarded.
    bool IsWanted() const { return !Rejected && !Interrupted; }
    /// Replaces the state with the service's record.
    void UpdateFromRecording(const RawRecording& recording);

    /// Returns the state to store on the device. The constructor can restore it.
    Engine::Json ToState() const;
    /// Returns the record for the service, with the current size of the screen.
    RawRecording ToRawRecording() const;
    /// Returns the factor by which pictures of the screen are scaled down, rounded down to two decimals.
    static float CalculateRescalingFactor(int width, int height, int targetResolution);

private:
    void CheckIds() const;
};

}  // namespace Harrowen::Platform::Playtest
