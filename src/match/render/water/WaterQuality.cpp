/*
 * Maps the current quality level to shader keywords, globally for all water or on the material of
 * one renderer, and does nothing until the level changes.
 */
#include "match/render/water/WaterQuality.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<WaterQuality, WaterQualityGraph> registered;
static const Engine::ShaderName LowWater = "_WATER_QUALITY_LOW", MediumWater = "_WATER_QUALITY_MEDIUM";

void WaterQuality::UdpateWaterQuality() {
    const int level = Engine::Quality::Current().LevelIndex();
    if (std::exchange(currentQuality, level) == level) return;
    auto& device = Engine::GraphicsDevice::Current();
    // Levels 0 and 1 are low, 2 and 3 medium; from 4 on both keywords are off.
    device.SetGlobalKeyword(LowWater, level < 2);
    device.SetGlobalKeyword(MediumWater, level == 2 || level == 3);
}

void WaterQualityGraph::UdpateWaterQuality() {
    const Engine::Quality& quality = Engine::Quality::Current();
    const int level = quality.LevelIndex();
    if (std::exchange(currentQuality, level) == level) return;
    auto* renderer = Get<Engine::MeshRenderer>();
    // The product is divided as an integer: with 5 levels, 10 / 3 gives 3, so levels 0 to 2 are
    // low.
    if (const auto material = renderer ? renderer->SharedMaterial() : nullptr)
        material->SetKeyword(LowWater, level < 2 * int(quality.Levels().size()) / 3);
}

}  // namespace Stratolance::Match
