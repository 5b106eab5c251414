#pragma once

#include "platform/services/playtest/recording/IDataRecorder.h"
#include "platform/services/playtest/recording/screencapture/ICaptureReader.h"

namespace Harrowen::Platform::Playtest {

/// Records the screen, with the capture reader that suits the device.
class ScreenCaptureRecorder final : public IRecordingListener {
public:
    ScreenCaptureRecorder(IAnalytics& analytics, const PlatformLogger& logger, const PlatformDeviceInfo& device);

    /// Raised when a recorded picture is available. That may be in the same frame, later, or never.
    Engine::Event<ScreenCaptureData&>& OnRecordScreenTexture() { return reader->OnReadTextureData; }
    /// Call this at the end of a frame, when its picture is complete.
    void RecordScreen(int frameNumber);
    /// Call this once per frame.
    void Update() { reader->Update(); }
    bool IsBusy() const { return reader->IsReading(); }

    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult) override { reader->Release(); }

    /// Returns the size of the pictures. Their shorter side is `target`, or the screen's if that is smaller.
    static Resolution RecordingResolution(Resolution screen, int target);

private:
    const PlatformLogger logger;
    std::unique_ptr<ICaptureReader> reader;
};

}  // namespace Harrowen::Platform::Playtest
