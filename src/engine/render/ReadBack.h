#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/render/Texture.h"

namespace Engine {

/// Reads pictures of one size back from the current world's graphics device, again and again: it doesn't wait for the
/// drawing, and once its places were used it asks for no more memory. Main thread only.
class ReadBack {
public:
    /// So many pictures may be under way. Null when nothing is drawn.
    static std::unique_ptr<ReadBack> Make(int width, int height, int places);
    virtual ~ReadBack() = default;

    /// What the texture shows now, scaled. False when every place is taken.
    virtual bool Begin(const std::shared_ptr<Texture>& source) = 0;
    /// The oldest picture, with pixels as in Picture. False while it isn't there yet; with wait only when there is
    /// none.
    virtual bool Take(std::vector<std::byte>& pixels, bool wait = false) = 0;
};

}  // namespace Engine
