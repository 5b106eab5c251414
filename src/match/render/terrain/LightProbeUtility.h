#pragma once

#include <memory>

#include "engine/render/Block.h"

namespace Stratolance::Match {

/// Provides the scene's light for surfaces that aren't scene objects.
struct LightProbeUtility {
    /// Returns the scene's reflection texture. Null if it has none.
    static std::shared_ptr<Engine::Texture> GetSceneCubemap();
    /// Writes the ambient light at a position into the shader parameters of a draw call or a material.
    static void SetSHCoefficients(Engine::Vector3 position, Engine::Block& block);
};

}  // namespace Stratolance::Match
