#pragma once

#include "engine/render/Texture.h"

namespace Stratolance::Match {

/// A cube of billows that can be laid side by side: 1 in their hearts, 0 between them.
std::shared_ptr<Engine::Texture> MakeCloudNoise();

/// Evenly strewn values for neighbouring pixels, so that rays that begin at them leave no pattern. Can be laid side by
/// side; every seed gives another one.
std::shared_ptr<Engine::Texture> MakeBlueNoise(uint32_t seed);

}  // namespace Stratolance::Match
