#pragma once

#include "engine/render/Texture.h"

namespace Stratolance::Match {

/// Creates a tileable 3D noise texture of cloud shapes: 1 at their centres, 0 between them.
std::shared_ptr<Engine::Texture> MakeCloudNoise();

/// Creates a tileable blue-noise texture, in which neighbouring pixels have very different values. Offsetting rays by
/// it avoids visible patterns. Each seed gives a different texture.
std::shared_ptr<Engine::Texture> MakeBlueNoise(uint32_t seed);

}  // namespace Stratolance::Match
