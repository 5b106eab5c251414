#pragma once

#include <span>
#include <vector>

#include "engine/render/Material.h"

namespace Stratolance::Match {

/// Converts 16-bit height maps for devices that can't filter such textures.
class HarroTerrainHeightmap {
public:
    /// Bits of the shader parameter "_Settings".
    enum ShaderSettingFlags { R8G8EncodedHeight = 1 };

    /// Returns the texture itself if the device can filter it. Otherwise returns an 8-bit copy, which all terrains
    /// share.
    static std::shared_ptr<Engine::Texture> ResolveHeightmap16(const std::shared_ptr<Engine::Texture>& source);
    static std::vector<std::byte> To8Bits(std::span<const uint16_t> heights);
    /// Sets whether shaders combine the height from two 8-bit channels.
    static void EnableRG16Decode(Engine::Material& material, bool enable);
};

}  // namespace Stratolance::Match
