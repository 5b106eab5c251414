#pragma once

#include <array>
#include <memory>

#include "engine/render/Texture.h"

namespace Stratolance::Match {

/// Bakes an aircraft's texture on the GPU: its base colours, a repeating paint job over them, and four decals on top.
class AircraftAlbedoBaker {
public:
    static constexpr int AtlasSize = 512;
    static constexpr float DefaultPaintJobScale = 2;
    using DecalTextures = std::array<std::shared_ptr<Engine::Texture>, 4>;

    struct Params {
        /// Texture to paint. Its old content is lost.
        std::shared_ptr<Engine::Texture> target;
        std::shared_ptr<Engine::Texture> albedo;
        /// Repeating pattern. Null for an aircraft without a paint job.
        std::shared_ptr<Engine::Texture> paintJob;
        /// Number of repetitions of the pattern across the texture.
        float paintJobScale = DefaultPaintJobScale;
        /// Paints everything black except the paint job. Used for emission textures.
        bool paintJobOnly = false;
        /// Maps the aircraft's surface to the places of its decals. Null if the aircraft shows no decals.
        std::shared_ptr<Engine::Texture> uvMap;
        /// Null entries leave their place empty.
        DecalTextures decals;
    };
    /// Paints the target. Later draw calls see the result.
    static void BakeAlbedo(const Params& params);
};

}  // namespace Stratolance::Match
