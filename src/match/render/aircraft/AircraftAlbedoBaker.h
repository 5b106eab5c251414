#pragma once

#include <array>
#include <memory>

#include "engine/render/Texture.h"

namespace Stratolance::Match {

/// Paints an aircraft's texture on the graphics device: its own colours, a pattern over them, and four decals on top.
class AircraftAlbedoBaker {
public:
    static constexpr int AtlasSize = 512;
    static constexpr float DefaultPaintJobScale = 2;
    using DecalTextures = std::array<std::shared_ptr<Engine::Texture>, 4>;

    struct Params {
        /// Painted anew.
        std::shared_ptr<Engine::Texture> target;
        std::shared_ptr<Engine::Texture> albedo;
        /// A pattern that repeats. Null for none.
        std::shared_ptr<Engine::Texture> paintJob;
        /// How often the pattern fits into the texture.
        float paintJobScale = DefaultPaintJobScale;
        /// All else is black, for what glows.
        bool paintJobOnly = false;
        /// Where the decals lie. Null for nowhere.
        std::shared_ptr<Engine::Texture> uvMap;
        /// Null where there is none.
        DecalTextures decals;
    };
    /// Done when the call returns, as far as later drawing can tell.
    static void BakeAlbedo(const Params& params);
};

}  // namespace Stratolance::Match
