#pragma once

#include <cstddef>
#include <vector>

#include "engine/base/Event.h"

namespace Harrowen::Platform::Playtest {

/// In pixels.
struct Resolution {
    int width = 0, height = 0;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

struct ScreenCaptureData {
    /// As in Engine::Picture. Whoever needs them longer than the call takes swaps them for other memory.
    std::vector<std::byte>& TextureData;
    int FrameNumber = 0;
    Resolution Size;
};

/// Gets the pixels of the screen, made smaller. Nothing of it is held between recordings.
class ICaptureReader {
public:
    virtual ~ICaptureReader() = default;
    Engine::Event<ScreenCaptureData&> OnReadTextureData;

    /// Before a recording.
    virtual void Setup(Resolution resolution) = 0;
    /// Of the picture that is complete at the end of this frame. May leave it out.
    virtual void ReadCaptureData(int frameNumber) = 0;
    /// Once a frame.
    virtual void Update() {}
    /// Whether pixels are still to come.
    virtual bool IsReading() const { return false; }
    virtual void Release() = 0;
};

}  // namespace Harrowen::Platform::Playtest
