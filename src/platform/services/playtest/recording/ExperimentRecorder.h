#pragma once

#include "engine/world/Routine.h"
#include "platform/services/playtest/caching/CacheManager.h"
#include "platform/services/playtest/recording/screencapture/JPGEncoder.h"
#include "platform/services/playtest/recording/screencapture/ScreenCaptureRecorder.h"

namespace Harrowen::Platform::Playtest {

/// What one recording after the other uses.
struct RecordingPipeline {
    std::vector<std::unique_ptr<IDataRecorder>> DataRecorders;
    ScreenCaptureRecorder ScreenRecorder;
    JPGEncoder TextureEncoder;
    std::shared_ptr<CacheManager> Cache;
};

/// Makes one recording: so many times a second it takes the picture of the frame and what the data recorders know. It
/// ends when told to, or after its longest time.
class ExperimentRecorder {
public:
    ExperimentRecorder(std::shared_ptr<ExperimentMetadata> metadata, RecordingPipeline& pipeline)
        : metadata(std::move(metadata)), pipeline(pipeline) {}
    ExperimentRecorder(const ExperimentRecorder&) = delete;
    ExperimentRecorder& operator=(const ExperimentRecorder&) = delete;

    /// Once, when everything is written or cleared.
    Engine::Event<ExperimentResult> OnComplete;

    /// Throws when the recording can't be kept.
    void StartRecording();
    void StopRecording();
    /// Nothing of it is left.
    void AbortRecording();
    /// For the end of the game: stops it without the pictures that are still on their way, or does nothing.
    void FinishProcessing();

private:
    enum class RecordState {
        Idle,
        Recording,
        Processing,  // stopped; the last pictures are on their way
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
