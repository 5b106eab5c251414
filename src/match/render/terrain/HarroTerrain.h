#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Material.h"
#include "match/render/terrain/ShaderProps.h"

namespace Stratolance::Match {

/// One kind of ground.
struct TerrainLayer {
    /// Red and green are slopes, blue is what leads from the base to the top colour.
    std::shared_ptr<Engine::Texture> texture;
    /// Tiling, then offset.
    Engine::Vector4 scaleAndOffset{1, 1, 0, 0};
    Engine::Color colorBase{0, 0, 0, 1}, colorTop{1, 1, 1, 1};
    float colorBias = 0, colorContrast = 1, normalStrength = 1, roughness = 1;

    void SetupMaterial(Engine::Material& material, const LayerProps& props) const;
};

/// What grows on the land.
struct VegetationLayer {
    std::shared_ptr<const Engine::Material> material;
    /// How many levels coarser it is drawn than the land below it.
    int lodBias = 0;
};

enum class LayerMode { PBR, Color, Gradient };
/// Whether a picture of the whole terrain colours the layers or takes the place of their colours.
enum class ColorMapMode { Off, Tint, Replace };

/// The design of one terrain: a box, the maps that fill it, and the materials that are made of them. Whoever changes a
/// field calls UpdateMaterial.
class HarroTerrain {
public:
    static constexpr size_t MaxTerrainLayers = 4;

    std::string name;
    /// Of the box. The greatest height of the map is its Y.
    Engine::Vector3 size{100, 20, 100};
    std::shared_ptr<Engine::Texture> heightMap, normalMap;
    bool usePixelNormals = true;
    float normalScale = 1;
    /// How much there is of each layer.
    std::shared_ptr<Engine::Texture> controlMap;
    ColorMapMode colorMapMode = ColorMapMode::Off;
    std::shared_ptr<Engine::Texture> colorMap;
    LayerMode layerMode = LayerMode::PBR;
    std::vector<std::optional<TerrainLayer>> layers{std::nullopt};
    /// Lies over the others from a height on.
    bool useHeightLayer = false;
    TerrainLayer heightLayer;
    float heightLayerHeight = 10, heightLayerFade = 1;
    std::vector<VegetationLayer> vegetationLayers;
    std::shared_ptr<const Engine::Shader> shader;
    std::shared_ptr<const Engine::Mesh> colliderMesh;
    bool enableDepthBlend = false;
    float depthBlendRange = 0;

    /// Once the fields are set: makes the height map fit for the device, and the materials.
    void OnEnable();

    /// Null without a shader.
    const std::shared_ptr<Engine::Material>& Material();
    /// One for each vegetation layer; null where the layer has none.
    const std::vector<std::shared_ptr<Engine::Material>>& VegetationLayers() const { return vegetationMaterials; }
    const std::shared_ptr<const Engine::Mesh>& ColliderMesh() const { return colliderMesh; }
    void UpdateMaterial();
    void ValidateLayers();

    /// Samples along a side that the level of quality leaves of the height map.
    int Resolution() const;
    static float QualityResolutionMultiplier();
    int GetVegetationLodBias(size_t layer) const { return vegetationLayers.at(layer).lodBias; }

    void SetupQuality(bool receiveShadows, bool useEnvironmentReflections, bool useSpecularHighlights);

    // For the land and all that grows on it.
    void ToggleCommonKeyword(Engine::ShaderName keyword, bool enabled);
    void SetCommonVector(Engine::ShaderName nameId, Engine::Vector4 value) { SetCommon(nameId, value); }
    void SetCommonTexture(Engine::ShaderName nameId, const std::shared_ptr<Engine::Texture>& texture) {
        SetCommon(nameId, texture);
    }
    void SetCommonFloat(Engine::ShaderName nameId, float value) { SetCommon(nameId, value); }

    static void ToggleMaterialKeyword(Engine::Material* material, Engine::ShaderName keyword, bool enabled);
    void DisableAllMaterialKeywords();

private:
    void CheckAndCreateMaterial(bool recreate);
    void SetupDecodeSettings();
    template <class T>
    void SetCommon(Engine::ShaderName nameId, const T& value) {
        if (material) material->Set(nameId, value);
        for (auto& one : vegetationMaterials) {
            if (one) one->Set(nameId, value);
        }
    }

    std::shared_ptr<Engine::Material> material;
    std::vector<std::shared_ptr<Engine::Material>> vegetationMaterials;
    bool initialized = false;
};

}  // namespace Stratolance::Match
