#pragma once

#include "engine/world/Routine.h"
#include "platform/services/playtest/caching/CacheManager.h"
#include "platform/services/playtest/recording/screencapture/JPGEncoder.h"
#include "platform/services/playtest/recording/screencapture/ScreenCaptureRecorder.h"

namespace Harrowen::Platform::Playtest {

/// The objects that make a recording. They are reused for later recordings.
struct RecordingPipeline {
    std::vector<std::unique_ptr<IDataRecorder>> DataRecorders;
    ScreenCaptureRecorder ScreenRecorder;
    JPGEncoder TextureEncoder;
    std::shared_ptr<CacheManager> Cache;
};

/// Makes a single recording. Captures the screen and the values of the data recorders at the experiment's frame rate,
/// until it is stopped or reaches its maximum duration.
class ExperimentRecorder {
public:
    ExperimentRecorder(std::shared_ptr<ExperimentMetadata> metadata, RecordingPipeline& pipeline)
        : metadata(std::move(metadata)), pipeline(pipeline) {}
    ExperimentRecorder(const ExperimentRecorder&) = delete;
    ExperimentRecorder& operator=(const ExperimentRecorder&) = delete;

    /// Raised once, when all files are written or deleted.
    Engine::Event<ExperimentResult> OnComplete;

    /// Throws if the recording can't be stored.
    void StartRecording();
    void StopRecording();
    /// Ends the recording and deletes it.
    void AbortRecording();
    /// Call this when the game ends. If the recording was stopped, completes it without the pictures that are still
    /// being processed.
    void FinishProcessing();

private:
    enum class RecordState {
        Idle,
        Recording,
        Processing,  // stopped, but the last pictures are still being processed
        Done,
        Aborted,
        Discarded
    };
    Engine::Routine RecordAsync();
    void OnEndOfFrame();
    void RecordFrame();
    bool HasFramesInFlight() const;
    void FinishRecording();
    void StopListeners(ExperimentResult result);

    const std::shared_ptr<ExperimentMetadata> metadata;
    RecordingPipeline& pipeline;
    RecordState state = RecordState::Idle;
    double startTime = 0, stopTime = 0;
    int currentFrame = 1;
    float sinceLastFrame = 0;
    std::vector<DataPayload> frameData;
    Engine::Subscriptions subscriptions;
    Engine::RoutineList recording;
};

}  // namespace Harrowen::Platform::Playtest
