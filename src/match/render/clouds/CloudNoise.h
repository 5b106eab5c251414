#pragma once

#include "engine/render/Texture.h"

namespace Stratolance::Match {

/// A cube of billows that can be laid side by side: 1 in their hearts, 0 between them.
std::shared_ptr<Engine::Texture> MakeCloudNoise();

}  // namespace Stratolance::Match
