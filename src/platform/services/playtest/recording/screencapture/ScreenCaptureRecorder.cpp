/*
 * Chooses one reader for the lifetime of the object: the null reader if the device draws nothing,
 * the asynchronous one in real time, and the waiting one otherwise. StartRecording() sets it up
 * with the reduced size, and RecordScreen() asks it for a picture, which reaches subscribers
 * through the reader's own event. StopRecording() releases it, so each recording needs a new
 * start.
 */
#include "platform/services/playtest/recording/screencapture/ScreenCaptureRecorder.h"

#include <cmath>

#include "engine/render/GraphicsDevice.h"
#include "platform/services/playtest/recording/screencapture/CaptureReaders.h"

namespace Harrowen::Platform::Playtest {

ScreenCaptureRecorder::ScreenCaptureRecorder(IAnalytics& analytics, const PlatformLogger& logger,
                                             const PlatformDeviceInfo& device)
    : logger(logger) {
    const Engine::GraphicsDevice& graphics = Engine::GraphicsDevice::Current();
    if (!graphics.Draws()) {
        reader = std::make_unique<NullCaptureReader>(logger);
        analytics.SendEvent("Playtest:UnsupportedGraphicsDevice",
                            {{"graphics_device_type", graphics.Facts().interface},
                             {"graphics_device_name", graphics.Facts().name},
                             {"platform", std::string(Engine::EnumName(device.System().Platform))}},
                            false);
    } else if (Engine::World::Current().Options().realTime) {
        reader = std::make_unique<AsyncGPUCaptureReader>(logger);
    } else {
        reader = std::make_unique<OpenGLCaptureReader>();
    }
}

void ScreenCaptureRecorder::StartRecording(const ExperimentMetadata& metadata) {
    const Engine::DisplayFacts& screen = Engine::GraphicsDevice::Current().Display();
    reader->Setup(RecordingResolution({screen.width, screen.height}, metadata.TargetResolution));
}

void ScreenCaptureRecorder::RecordScreen(int frameNumber) {
    // The readers use their read-back object without checking it, so this test has to come first.
    if (!reader->HasCaptureTexture()) return logger.LogWarning("[ScreenCaptureRecorder] CaptureTexture is null.");
    reader->ReadCaptureData(frameNumber);
}

Resolution ScreenCaptureRecorder::RecordingResolution(Resolution screen, int target) {
    // Use float: with more precision, most pictures would be one column wider.
    const float ratio = float(screen.width) / float(screen.height);
    // A screen of 1920 x 1080 with a target of 720 gives 1280 x 720, and a target of 2000 keeps
    // 1080 as the shorter side. Upright and square screens take the other branch, where the width
    // is the shorter side.
    if (screen.width > screen.height) {
        const int shorter = std::min(target, screen.height);
        return {int(std::ceil(ratio * float(shorter))), shorter};
    }
    const int shorter = std::min(target, screen.width);
    return {shorter, int(std::ceil(float(shorter) / ratio))};
}

}  // namespace Harrowen::Platform::Playtest
