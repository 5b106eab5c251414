#pragma once

#include <cstddef>
#include <vector>

#include "engine/base/Event.h"

namespace Harrowen::Platform::Playtest {

/// Size in pixels.
struct Resolution {
    int width = 0, height = 0;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

struct ScreenCaptureData {
    /// Pixels in the format of Engine::Picture. To use them after the call, swap them with another vector.
    std::vector<std::byte>& TextureData;
    int FrameNumber = 0;
    Resolution Size;
};

/// Reads the screen's pixels, scaled down. Holds no resources between recordings.
class ICaptureReader {
public:
    virtual ~ICaptureReader() = default;
    Engine::Event<ScreenCaptureData&> OnReadTextureData;

    /// Call this before a recording.
    virtual void Setup(Resolution resolution) = 0;
    /// False if the graphics card has no memory for the picture, so that no frame can be read.
    virtual bool HasCaptureTexture() const { return true; }
    /// Reads the picture that is complete at the end of this frame. May skip it.
    virtual void ReadCaptureData(int frameNumber) = 0;
    /// Call this once per frame.
    virtual void Update() {}
    /// Returns whether pixels are still being read.
    virtual bool IsReading() const { return false; }
    virtual void Release() = 0;
};

}  // namespace Harrowen::Platform::Playtest
