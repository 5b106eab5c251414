#pragma once

#include "engine/render/ReadBack.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/playtest/recording/screencapture/ICaptureReader.h"

namespace Harrowen::Platform::Playtest {

/// Leaves the match its time: pixels arrive some frames later, and a slow device leaves pictures out.
class AsyncGPUCaptureReader final : public ICaptureReader {
public:
    explicit AsyncGPUCaptureReader(const PlatformLogger& logger);

    void Setup(Resolution resolution) override;
    void ReadCaptureData(int frameNumber) override;
    void Update() override;
    bool IsReading() const override { return !pendingFrames.empty(); }
    void Release() override;

    /// How many pictures may be on their way, by the memory of the graphics and of the machine; 0 when unknown.
    static int MaxPendingRequests(Resolution resolution, int graphicsMegabytes, int systemMegabytes);

private:
    const PlatformLogger logger;
    Resolution targetResolution;
    std::unique_ptr<Engine::ReadBack> readBack;
    std::vector<int> pendingFrames;
    size_t maxPendingRequests = 0;
    std::vector<std::byte> pixels;
};

/// Waits for the drawing, so that the same frames give the same recording every time.
class OpenGLCaptureReader final : public ICaptureReader {
public:
    void Setup(Resolution resolution) override;
    void ReadCaptureData(int frameNumber) override;
    void Release() override { readBack.reset(); }

private:
    Resolution targetResolution;
    std::unique_ptr<Engine::ReadBack> readBack;
    std::vector<std::byte> pixels;
};

/// Black pictures, where nothing is drawn.
class NullCaptureReader final : public ICaptureReader {
public:
    explicit NullCaptureReader(const PlatformLogger& logger) : logger(logger) {}

    void Setup(Resolution resolution) override;
    void ReadCaptureData(int frameNumber) override;
    void Release() override {}

private:
    const PlatformLogger logger;
    Resolution targetResolution;
    std::vector<std::byte> pixels;
};

}  // namespace Harrowen::Platform::Playtest
