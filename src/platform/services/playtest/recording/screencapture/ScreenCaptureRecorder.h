#pragma once

#include "platform/services/playtest/recording/IDataRecorder.h"
#include "platform/services/playtest/recording/screencapture/ICaptureReader.h"

namespace Harrowen::Platform::Playtest {

/// Records what the screen shows, in the way that suits the device's graphics.
class ScreenCaptureRecorder final : public IRecordingListener {
public:
    ScreenCaptureRecorder(IAnalytics& analytics, const PlatformLogger& logger, const PlatformDeviceInfo& device);

    /// In the same frame or later, or never.
    Engine::Event<ScreenCaptureData&>& OnRecordScreenTexture() { return reader->OnReadTextureData; }
    /// At the end of a frame, when its picture is complete.
    void RecordScreen(int frameNumber) { reader->ReadCaptureData(frameNumber); }
    /// Once a frame.
    void Update() { reader->Update(); }
    bool IsBusy() const { return reader->IsReading(); }

    void StartRecording(const ExperimentMetadata& metadata) override;
    void StopRecording(ExperimentResult) override { reader->Release(); }

    /// Of the pictures: their shorter side is the target, or the screen's if that is smaller.
    static Resolution RecordingResolution(Resolution screen, int target);

private:
    std::unique_ptr<ICaptureReader> reader;
};

}  // namespace Harrowen::Platform::Playtest
