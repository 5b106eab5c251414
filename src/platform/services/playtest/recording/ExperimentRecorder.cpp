/*
 * Drives one recording from its start to its result. A routine calls OnEndOfFrame() while the
 * state is Recording or Processing. Pictures go from the screen recorder through the encoder to
 * the cache, whereas the values of the data recorders go to the cache directly. Stopping enters
 * Processing, so that pictures under way can still arrive, and FinishRecording() then keeps or
 * discards the recording. Aborting doesn't wait for them.
 */
#include "platform/services/playtest/recording/ExperimentRecorder.h"

namespace Harrowen::Platform::Playtest {
namespace {

double RealTime() {
    return Engine::World::Current().Time().RealSinceStart();
}

}  // namespace

void ExperimentRecorder::StartRecording() {
    // Start the cache first, because it is the only one that may throw.
    pipeline.Cache->StartRecording(*metadata);
    for (auto& recorder : pipeline.DataRecorders) recorder->StartRecording(*metadata);
    pipeline.ScreenRecorder.StartRecording(*metadata);
    subscriptions += pipeline.ScreenRecorder.OnRecordScreenTexture().Subscribe(
        [this](ScreenCaptureData& capture) { pipeline.TextureEncoder.EncodeAsync(capture); });
    subscriptions += pipeline.TextureEncoder.OnEncodingComplete.Subscribe([this](const EncodedTextureData& picture) {
        pipeline.Cache->CacheScreenRecording(picture.FrameNumber, JPGEncoder::FileExtension, picture.TextureBytes);
    });
    state = RecordState::Recording;
    startTime = RealTime();
    metadata->SetStartTime();
    sinceLastFrame = 1 / float(metadata->FrameRate);  // records the first frame immediately
    recording.Start(RecordAsync());
}

Engine::Routine ExperimentRecorder::RecordAsync() {
    while (state == RecordState::Recording || state == RecordState::Processing) {
        co_await Engine::EndOfFrame{};
        OnEndOfFrame();
    }
}

void ExperimentRecorder::OnEndOfFrame() {
    pipeline.ScreenRecorder.Update();
    pipeline.TextureEncoder.Update();
    if (state == RecordState::Recording) {
        sinceLastFrame += Engine::World::Current().Time().UnscaledDelta();
        // A MaxDuration of 0 sets no limit here. The frame that reaches the limit stops the
        // recording and isn't recorded itself.
        if (metadata->MaxDuration > 0 && RealTime() - startTime >= double(metadata->MaxDuration)) {
            StopRecording();
        } else if (sinceLastFrame >= 1 / float(metadata->FrameRate)) {
            RecordFrame();
        }
    } else if (state == RecordState::Processing && !HasFramesInFlight()) {
        FinishRecording();
    }
}

void ExperimentRecorder::RecordFrame() {
    // Restarts at 0 instead of carrying over the remainder, so the rate can stay below FrameRate.
    // With a FrameRate of 30 and game frames of 20 ms, every second frame is recorded, which gives
    // 25 per second.
    sinceLastFrame = 0;
    pipeline.ScreenRecorder.RecordScreen(currentFrame++);
    // The payloads are views into the recorders' buffers, so this list is only meaningful until
    // the next frame is recorded.
    frameData.clear();
    for (auto& recorder : pipeline.DataRecorders) {
        const DataPayload payload = recorder->RecordData();
        if (!payload.Data.empty()) frameData.push_back(payload);
    }
    pipeline.Cache->CacheDataRecording(frameData);
}

/// Returns whether pictures are still being read or encoded. Comparing frame numbers wouldn't work, because skipped
/// pictures never arrive.
bool ExperimentRecorder::HasFramesInFlight() const {
    return pipeline.ScreenRecorder.IsBusy() || pipeline.TextureEncoder.IsBusy();
}

void ExperimentRecorder::StopRecording() {
    if (state != RecordState::Recording) return;
    stopTime = RealTime();
    metadata->SetFinishTime();
    state = RecordState::Processing;
    // With nothing in flight, OnComplete is raised before this call returns. Otherwise a later
    // OnEndOfFrame() or FinishProcessing() completes the recording.
    if (!HasFramesInFlight()) FinishRecording();
}

void ExperimentRecorder::FinishProcessing() {
    if (state == RecordState::Processing) FinishRecording();
}

void ExperimentRecorder::FinishRecording() {
    // Counts up to the call of StopRecording(), so waiting for the last pictures doesn't help to
    // reach MinDuration. A recording stopped after 4 seconds is discarded if the minimum is 5.
    const double elapsed = stopTime - startTime;
    const bool isTooLong = metadata->DiscardOnMaxDuration && elapsed > double(metadata->MaxDuration);
    const bool isDiscarded = isTooLong || elapsed < double(metadata->MinDuration);
    state = isDiscarded ? RecordState::Discarded : RecordState::Done;
    const ExperimentResult result = isDiscarded ? ExperimentResult::Discarded : ExperimentResult::Completed;
    StopListeners(result);
    if (isDiscarded) pipeline.Cache->ClearCache();
    metadata->CompleteExperiment(result);
    OnComplete(result);
}

void ExperimentRecorder::AbortRecording() {
    stopTime = RealTime();
    state = RecordState::Aborted;
    StopListeners(ExperimentResult::Aborted);
    metadata->SetFinishTime();
    metadata->CompleteExperiment(ExperimentResult::Aborted);
    pipeline.Cache->ClearCache();
    OnComplete(ExperimentResult::Aborted);
}

void ExperimentRecorder::StopListeners(ExperimentResult result) {
    // Unsubscribes first, so that no late picture reaches the cache after it is stopped or
    // cleared. The pipeline is reused, so DropAll() keeps leftover pictures out of the next
    // recording.
    subscriptions.End();
    for (auto& recorder : pipeline.DataRecorders) recorder->StopRecording(result);
    pipeline.ScreenRecorder.StopRecording(result);
    pipeline.TextureEncoder.DropAll();
    pipeline.Cache->StopRecording(result);
}

}  // namespace Harrowen::Platform::Playtest
