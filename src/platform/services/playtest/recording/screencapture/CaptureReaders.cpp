/*
 * Reads the screen in three ways that all end in OnReadTextureData. The asynchronous reader starts
 * a request in ReadCaptureData() and delivers its pixels from a later Update(), while the other
 * two deliver within ReadCaptureData() itself. Each passes its own pixel vector by reference, and
 * the receiver may swap it for another, so a reader can't rely on its contents after the event.
 * Setup() has to come before the first read.
 */
#include "platform/services/playtest/recording/screencapture/CaptureReaders.h"

#include "engine/base/Format.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"

namespace Harrowen::Platform::Playtest {

AsyncGPUCaptureReader::AsyncGPUCaptureReader(const PlatformLogger& parent)
    : logger(parent.Extend("[AsyncGPUCaptureReader]")) {
    // Drivers need longer than a frame for the first picture. Read one now, so that it doesn't disturb a match later.
    const auto first = Engine::ReadBack::Make(1, 1, 1);
    if (first && first->Begin(Engine::GraphicsDevice::Current().Screen())) first->Take(pixels, true);
}

// The result is 1 or 2. A picture of 1280 x 720 takes about 3.5 megabytes, and 5 percent of 2048
// megabytes of graphics memory would hold 29 of them, so the cap of 2 applies. If not even one
// fits, or the size is unknown, half of the main memory decides. If that fails too, the pixel
// count does: 1920 x 1080 gives 2, and 3840 x 2160 gives 1.
int AsyncGPUCaptureReader::MaxPendingRequests(Resolution resolution, int graphicsMegabytes, int systemMegabytes) {
    const int64_t pixelCount = int64_t(resolution.width) * resolution.height;
    const float megabytes = float(pixelCount * 4) / 1048576;
    int estimate = graphicsMegabytes > 0 ? int(float(graphicsMegabytes) * 0.05f / megabytes) : 0;
    if (estimate < 1) estimate = int(float(systemMegabytes) * 0.5f / megabytes);
    if (estimate >= 1) return std::min(estimate, 2);
    return pixelCount <= 8'000'000 ? 2 : 1;
}

void AsyncGPUCaptureReader::Setup(Resolution resolution) {
    targetResolution = resolution;
    maxPendingRequests =
        size_t(MaxPendingRequests(resolution, Engine::GraphicsDevice::Current().Facts().memoryMegabytes,
                                  Engine::MachineInfo::Get().memoryMegabytes));
    pendingFrames.reserve(maxPendingRequests);
    readBack = Engine::ReadBack::Make(resolution.width, resolution.height, int(maxPendingRequests));
}

void AsyncGPUCaptureReader::ReadCaptureData(int frameNumber) {
    if (pendingFrames.size() >= maxPendingRequests) {
        return logger.LogWarning(Engine::Format("Too many pending requests ({0}/{1}). Skipping frame {2}.",
                                                pendingFrames.size(), maxPendingRequests, frameNumber));
    }
    // Queues the number only if the request has begun. Take() returns no frame number, so Update()
    // pairs each picture with the oldest number, and an extra entry would shift all later ones.
    if (readBack->Begin(Engine::GraphicsDevice::Current().Screen())) pendingFrames.push_back(frameNumber);
}

void AsyncGPUCaptureReader::Update() {
    while (!pendingFrames.empty() && readBack->Take(pixels)) {
        ScreenCaptureData capture{pixels, pendingFrames.front(), targetResolution};
        // Removes the number before the event, so that IsReading() no longer counts this picture
        // while handlers run.
        pendingFrames.erase(pendingFrames.begin());
        OnReadTextureData(capture);
    }
}

void AsyncGPUCaptureReader::Release() {
    readBack.reset();
    pendingFrames.clear();
}

void OpenGLCaptureReader::Setup(Resolution resolution) {
    targetResolution = resolution;
    readBack = Engine::ReadBack::Make(resolution.width, resolution.height, 1);
}

void OpenGLCaptureReader::ReadCaptureData(int frameNumber) {
    if (!readBack->Begin(Engine::GraphicsDevice::Current().Screen()) || !readBack->Take(pixels, true)) {
        return;
    }
    ScreenCaptureData capture{pixels, frameNumber, targetResolution};
    OnReadTextureData(capture);
}

void NullCaptureReader::Setup(Resolution resolution) {
    targetResolution = resolution;
    logger.LogWarning("[NullCaptureReader] Using null capture reader - no actual screen recording will occur.");
}

void NullCaptureReader::ReadCaptureData(int frameNumber) {
    logger.LogDebug(
        Engine::Format("[{0}] Returning null texture data for frame {1}.", "NullCaptureReader", frameNumber));
    // Fills the vector anew each time, because the receiver may have swapped in one of another
    // size or content.
    pixels.assign(size_t(targetResolution.width) * size_t(targetResolution.height) * 4, std::byte(0));
    ScreenCaptureData capture{pixels, frameNumber, targetResolution};
    OnReadTextureData(capture);
}

}  // namespace Harrowen::Platform::Playtest
