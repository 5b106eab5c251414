#pragma once

#include <memory>

#include "engine/render/Block.h"

namespace Stratolance::Match {

/// The light around a place, for what is drawn without being an object of the scene.
struct LightProbeUtility {
    /// What the scene mirrors; null when there is nothing.
    static std::shared_ptr<Engine::Texture> GetSceneCubemap();
    /// For a draw or, as materials are blocks too, for all that a material draws.
    static void SetSHCoefficients(Engine::Vector3 position, Engine::Block& block);
};

}  // namespace Stratolance::Match
