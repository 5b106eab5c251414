#pragma once

#include "engine/render/ReadBack.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/playtest/recording/screencapture/ICaptureReader.h"

namespace Harrowen::Platform::Playtest {

/// Reads the screen without delaying the match. Pixels arrive some frames later, and a slow device skips some pictures.
class AsyncGPUCaptureReader final : public ICaptureReader {
public:
    explicit AsyncGPUCaptureReader(const PlatformLogger& logger);

    void Setup(Resolution resolution) override;
    bool HasCaptureTexture() const override { return readBack != nullptr; }
    void ReadCaptureData(int frameNumber) override;
    void Update() override;
    bool IsReading() const override { return !pendingFrames.empty(); }
    void Release() override;

    /// Returns how many pictures may be read at the same time, depending on the memory of the graphics card and the
    /// main memory. Pass 0 for a size that is unknown.
    static int MaxPendingRequests(Resolution resolution, int graphicsMegabytes, int systemMegabytes);

private:
    const PlatformLogger logger;
    Resolution targetResolution;
    std::unique_ptr<Engine::ReadBack> readBack;
    std::vector<int> pendingFrames;
    size_t maxPendingRequests = 0;
    std::vector<std::byte> pixels;
};

/// Reads the screen and waits for the graphics card, so that the same frames always give the same recording.
class OpenGLCaptureReader final : public ICaptureReader {
public:
    void Setup(Resolution resolution) override;
    bool HasCaptureTexture() const override { return readBack != nullptr; }
    void ReadCaptureData(int frameNumber) override;
    void Release() override { readBack.reset(); }

private:
    Resolution targetResolution;
    std::unique_ptr<Engine::ReadBack> readBack;
    std::vector<std::byte> pixels;
};

/// Provides black pictures if the engine draws nothing.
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
