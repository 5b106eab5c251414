/*
 * Replaces R16 height maps with 8-bit copies where the device can't filter them, and caches the
 * copies by source so that terrains with the same map share one. It also sets the material flag
 * that tells shaders how to read heights.
 */
#include "match/render/terrain/HarroTerrainHeightmap.h"

#include <cstring>
#include <map>

#include "engine/render/GraphicsDevice.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

/// Copies by their source texture. A copy lives as long as a terrain uses it.
static const Engine::WorldLocal<std::map<std::weak_ptr<Engine::Texture>, std::weak_ptr<Engine::Texture>,
                                         std::owner_less<std::weak_ptr<Engine::Texture>>>>
    TextureCache;

std::shared_ptr<Engine::Texture> HarroTerrainHeightmap::ResolveHeightmap16(
    const std::shared_ptr<Engine::Texture>& source) {
    auto& device = Engine::GraphicsDevice::Current();
    // Other formats, including the copies made here, pass through unchanged.
    if (device.Facts().filtersR16 || !source || source->Options().format != Engine::TextureFormat::R16) return source;
    if (auto known = TextureCache->find(source); known != TextureCache->end()) {
        if (auto copy = known->second.lock()) return copy;
        // The expired entry must go, because emplace below doesn't overwrite an existing key.
        TextureCache->erase(known);
    }
    const std::vector<std::byte> texels = device.Read(*source);
    // If the texture can't be read, the terrain keeps the original.
    if (texels.empty()) return source;
    std::vector<uint16_t> heights(texels.size() / 2);
    std::memcpy(heights.data(), texels.data(), heights.size() * 2);
    Engine::TextureOptions options = source->Options();
    options.format = Engine::TextureFormat::R8;
    auto copy = Engine::Texture::Create(options, To8Bits(heights));
    TextureCache->emplace(source, copy);
    return copy;
}

std::vector<std::byte> HarroTerrainHeightmap::To8Bits(std::span<const uint16_t> heights) {
    std::vector<std::byte> bytes;
    bytes.reserve(heights.size());
    // Rounds down: 65535 becomes 255 and 32768 becomes 127.
    for (uint16_t height : heights) bytes.push_back(std::byte(float(height) / 65535.0f * 255.0f));
    return bytes;
}

void HarroTerrainHeightmap::EnableRG16Decode(Engine::Material& material, bool enable) {
    static const Engine::ShaderName SettingsId = "_Settings";
    const int settings = material.GetInt(SettingsId);
    // Changes only this bit: 3 becomes 2 when disabled.
    material.Set(SettingsId, enable ? settings | R8G8EncodedHeight : settings & ~R8G8EncodedHeight);
}

}  // namespace Stratolance::Match
