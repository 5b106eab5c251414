/*
 * Turns a terrain's fields into one material for the land and one for each vegetation layer.
 * UpdateMaterial does the work: it creates missing materials, clears the land's keywords, sets the
 * values that land and plants share, and then those that only the land has. Material calls it on
 * demand, and OnEnable calls it after replacing the height map with one the device can filter.
 * Materials can be null, so the setters skip those.
 */
#include "match/render/terrain/HarroTerrain.h"

#include <cmath>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/render/Quality.h"
#include "match/render/terrain/HarroTerrainHeightmap.h"

namespace Stratolance::Match {

using Engine::Vector4;

const std::array<LayerProps, 4>& LayerProps::Layers() {
    // Built on first use. The index is that of the layer in HarroTerrain::layers.
    static const std::array<LayerProps, 4> layers{LayerProps("_Layer1"), LayerProps("_Layer2"), LayerProps("_Layer3"),
                                                  LayerProps("_Layer4")};
    return layers;
}

const LayerProps& LayerProps::HeightLayer() {
    static const LayerProps layer("_HeightLayer");
    return layer;
}

void TerrainLayer::SetupMaterial(Engine::Material& material, const LayerProps& props) const {
    material.Set(props.Texture, texture);
    material.Set(props.TextureST, scaleAndOffset);
    material.Set(props.ColorBase, colorBase);
    material.Set(props.ColorTop, colorTop);
    material.Set(props.Bias, colorBias);
    material.Set(props.Contrast, colorContrast);
    material.Set(props.NormalStrength, normalStrength);
    material.Set(props.Roughness, roughness);
}

void HarroTerrain::OnEnable() {
    // Must precede UpdateMaterial, which binds the map. Enabling again is harmless, since a
    // converted map is no longer R16 and comes back unchanged.
    heightMap = HarroTerrainHeightmap::ResolveHeightmap16(heightMap);
    UpdateMaterial();
}

const std::shared_ptr<Engine::Material>& HarroTerrain::Material() {
    // Without a shader the material stays null, so each call tries again to find one.
    if (!initialized || !material) UpdateMaterial();
    return material;
}

void HarroTerrain::CheckAndCreateMaterial(bool recreate) {
    if (!shader) shader = Engine::Shader::Find("Harro RP/Harro Terrain");
    if (shader && (recreate || !material || material->SharedShader() != shader)) {
        material = std::make_shared<Engine::Material>(shader);
    }
    if (vegetationMaterials.size() != vegetationLayers.size()) {
        // A changed number of layers discards all copies, and the loop below makes new ones.
        vegetationMaterials.assign(vegetationLayers.size(), nullptr);
    }
    for (size_t i = 0; i < vegetationLayers.size(); ++i) {
        const auto& authored = vegetationLayers[i].material;
        auto& slot = vegetationMaterials[i];
        if (!authored) {
            slot = nullptr;
            Engine::Log(Engine::LogLevel::Warning,
                        Engine::Format("No material set for vegetation layer {0} in {1}", i, name));
            continue;
        }
        // Each layer gets its own copy, so that the terrain's values don't end up in the authored
        // material.
        if (!slot) slot = std::make_shared<Engine::Material>(*authored);
        slot->CopyValues(*authored);
        // Set after CopyValues, which could overwrite it. The factor gives each layer a different
        // seed.
        slot->Set(ShaderProps::RandomSeed, float(i) * 3.1415927f);
    }
}

void HarroTerrain::UpdateMaterial() {
    // The renderer has set this keyword and sets it again only when its own settings change, so keep it.
    const bool procedural = material && material->HasKeyword(ShaderProps::ProceduralKeyword);
    // Can replace the material, which is why the keyword is read before this call.
    CheckAndCreateMaterial(false);
    DisableAllMaterialKeywords();
    if (procedural) ToggleCommonKeyword(ShaderProps::ProceduralKeyword, true);

    const auto resolution = float(Resolution());
    SetCommonVector(ShaderProps::BoxSize, {size.x, size.y, size.z, 0});
    SetCommonTexture(ShaderProps::HeightMap, heightMap);
    // Uses the resolution after the quality reduction: a map 1024 wide at half resolution gives
    // (1/512, 1/512, 512, 512).
    SetCommonVector(ShaderProps::TexelSize, {1 / resolution, 1 / resolution, resolution, resolution});
    SetCommonTexture(ShaderProps::NormalMap, normalMap);
    SetCommonFloat(ShaderProps::NormalScale, normalScale);
    ToggleCommonKeyword(ShaderProps::ReconstructNormalsKeyword, !normalMap);
    ToggleCommonKeyword(ShaderProps::PerPixelNormalsKeyword, usePixelNormals);
    SetCommonTexture(ShaderProps::ControlMap, controlMap);
    ToggleCommonKeyword(ShaderProps::ControlMapKeyword, controlMap != nullptr);

    if (material) {
        material->Set(ShaderProps::ColorMap, colorMap);
        // Visits all modes so that the previous one is switched off. The keywords must be in the
        // order of the enum's values, as must those of LayerMode below.
        for (size_t i = 0; i < ShaderProps::ColorMapModeKeywords.size(); ++i) {
            material->SetKeyword(ShaderProps::ColorMapModeKeywords[i], i == size_t(colorMapMode));
        }
        for (size_t i = 0; i < ShaderProps::LayerModeKeywords.size(); ++i) {
            material->SetKeyword(ShaderProps::LayerModeKeywords[i], i == size_t(layerMode));
        }
        for (size_t k = 0; k < MaxTerrainLayers; ++k) {
            // Three layers switch on only the keyword at index 2. Without layers, or with more
            // than four, none is on; ValidateLayers prevents both.
            material->SetKeyword(ShaderProps::LayerCountKeywords[k], k + 1 == layers.size());
            // An empty layer leaves the values already in the material.
            if (k < layers.size() && layers[k]) layers[k]->SetupMaterial(*material, LayerProps::Layers()[k]);
        }
        material->SetKeyword(ShaderProps::HeightLayerKeyword, useHeightLayer);
        if (useHeightLayer) {
            heightLayer.SetupMaterial(*material, LayerProps::HeightLayer());
            material->Set(ShaderProps::HeightLayerHeight, heightLayerHeight);
            material->Set(ShaderProps::HeightLayerFade, heightLayerFade);
        }
        material->SetKeyword(ShaderProps::DepthBlendKeyword, enableDepthBlend);
        material->Set(ShaderProps::DepthBlendRange, depthBlendRange);
    }
    initialized = true;
    SetupDecodeSettings();
}

void HarroTerrain::SetupDecodeSettings() {
    // Height maps are already converted to a format that shaders can read directly.
    if (material) HarroTerrainHeightmap::EnableRG16Decode(*material, false);
    for (auto& one : vegetationMaterials) {
        if (one) HarroTerrainHeightmap::EnableRG16Decode(*one, false);
    }
}

void HarroTerrain::ValidateLayers() {
    // An empty list gets one unset layer, and layers after the fourth are dropped.
    layers.resize(Engine::Clamp(layers.size(), size_t(1), MaxTerrainLayers));
}

int HarroTerrain::Resolution() const {
    return heightMap ? int(float(heightMap->Width()) * QualityResolutionMultiplier()) : 1024;
}

float HarroTerrain::QualityResolutionMultiplier() {
    // Two to the power of minus textureLimit: 0 gives 1, 1 gives 0.5 and 2 gives 0.25.
    return std::ldexp(1.0f, -Engine::Clamp(Engine::Quality::Current().Now().textureLimit, 0, 31));
}

// The keywords switch features off, hence the negations. UpdateMaterial clears them on the land's
// material, so call this after it.
void HarroTerrain::SetupQuality(bool receiveShadows, bool useEnvironmentReflections, bool useSpecularHighlights) {
    ToggleCommonKeyword(ShaderProps::ReceiveShadowsOffKeyword, !receiveShadows);
    ToggleCommonKeyword(ShaderProps::EnvReflectionsOffKeyword, !useEnvironmentReflections);
    ToggleCommonKeyword(ShaderProps::SpecularOffKeyword, !useSpecularHighlights);
}

void HarroTerrain::ToggleCommonKeyword(Engine::ShaderName keyword, bool enabled) {
    ToggleMaterialKeyword(material.get(), keyword, enabled);
    for (auto& one : vegetationMaterials) ToggleMaterialKeyword(one.get(), keyword, enabled);
}

void HarroTerrain::ToggleMaterialKeyword(Engine::Material* material, Engine::ShaderName keyword, bool enabled) {
    if (material) material->SetKeyword(keyword, enabled);
}

// Affects only the land. Plants keep the keywords of their authored materials.
void HarroTerrain::DisableAllMaterialKeywords() {
    if (!material) return;
    // A copy, because switching keywords off could change the list during the loop.
    const std::vector<Engine::ShaderName> enabled = material->Keywords();
    for (Engine::ShaderName keyword : enabled) material->SetKeyword(keyword, false);
}

}  // namespace Stratolance::Match
