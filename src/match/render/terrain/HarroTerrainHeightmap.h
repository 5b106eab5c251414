#pragma once

#include <span>
#include <vector>

#include "engine/render/Material.h"

namespace Stratolance::Match {

/// Makes height maps of 16 bits fit for devices that can't smooth such pictures.
class HarroTerrainHeightmap {
public:
    /// Bits of the shaders' "_Settings".
    enum ShaderSettingFlags { R8G8EncodedHeight = 1 };

    /// The map itself where it can be used as it is, otherwise a copy of 8 bits that all terrains share.
    static std::shared_ptr<Engine::Texture> ResolveHeightmap16(const std::shared_ptr<Engine::Texture>& source);
    static std::vector<std::byte> To8Bits(std::span<const uint16_t> heights);
    /// Whether shaders put the height together from two channels.
    static void EnableRG16Decode(Engine::Material& material, bool enable);
};

}  // namespace Stratolance::Match
