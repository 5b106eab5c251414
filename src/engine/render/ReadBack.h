#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/render/Texture.h"

namespace Engine {

/// Reads images of a fixed size back from the current world's graphics device, frame after frame. Never blocks unless
/// asked to, and reuses its memory. Main thread only.
class ReadBack {
public:
    /// `places` is the number of images that can be in progress at the same time. Returns null if the world is
    /// headless.
    static std::unique_ptr<ReadBack> Make(int width, int height, int places);
    virtual ~ReadBack() = default;

    /// Starts to read the texture's current content, scaled to this object's size. Returns false if too many images are
    /// in progress.
    virtual bool Begin(const std::shared_ptr<Texture>& source) = 0;
    /// Writes the oldest image in progress to `pixels`, in the format of Picture. Returns false if it isn't ready yet.
    /// With `wait`, blocks until it is, and returns false only if none is in progress.
    virtual bool Take(std::vector<std::byte>& pixels, bool wait = false) = 0;
};

}  // namespace Engine
