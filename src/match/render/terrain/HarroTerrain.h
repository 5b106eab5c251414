#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/render/Material.h"
#include "match/render/terrain/ShaderProps.h"

namespace Stratolance::Match {

/// One type of ground, such as sand or rock.
struct TerrainLayer {
    /// Red and green are slopes; blue blends from the base colour to the top colour.
    std::shared_ptr<Engine::Texture> texture;
    /// Tiling in x and y, offset in z and w.
    Engine::Vector4 scaleAndOffset{1, 1, 0, 0};
    Engine::Color colorBase{0, 0, 0, 1}, colorTop{1, 1, 1, 1};
    float colorBias = 0, colorContrast = 1, normalStrength = 1, roughness = 1;

    void SetupMaterial(Engine::Material& material, const LayerProps& props) const;
};

/// Plants on the terrain.
struct VegetationLayer {
    std::shared_ptr<const Engine::Material> material;
    /// Number of levels of detail by which plants are coarser than the land below them.
    int lodBias = 0;
};

enum class LayerMode { PBR, Color, Gradient };
/// Whether the colour map is unused, tints the layers, or replaces their colours.
enum class ColorMapMode { Off, Tint, Replace };

/// Data of one terrain: a box, the maps that describe the land inside it, and the materials made of them. Call
/// UpdateMaterial after changing a field.
class HarroTerrain {
public:
    static constexpr size_t MaxTerrainLayers = 4;

    std::string name;
    /// Size of the box in metres. The height map's highest possible value corresponds to size.y.
    Engine::Vector3 size{100, 20, 100};
    std::shared_ptr<Engine::Texture> heightMap, normalMap;
    bool usePixelNormals = true;
    float normalScale = 1;
    /// Texture with the weights of the layers at each point.
    std::shared_ptr<Engine::Texture> controlMap;
    ColorMapMode colorMapMode = ColorMapMode::Off;
    std::shared_ptr<Engine::Texture> colorMap;
    LayerMode layerMode = LayerMode::PBR;
    std::vector<std::optional<TerrainLayer>> layers{std::nullopt};
    /// If true, heightLayer covers the other layers above heightLayerHeight.
    bool useHeightLayer = false;
    TerrainLayer heightLayer;
    float heightLayerHeight = 10, heightLayerFade = 1;
    std::vector<VegetationLayer> vegetationLayers;
    std::shared_ptr<const Engine::Shader> shader;
    std::shared_ptr<const Engine::Mesh> colliderMesh;
    bool enableDepthBlend = false;
    float depthBlendRange = 0;

    /// Call it once the fields are set. Converts the height map to a format that the device supports, and creates the
    /// materials.
    void OnEnable();

    /// Null if the shader can't be found.
    const std::shared_ptr<Engine::Material>& Material();
    /// One material for each vegetation layer. Null for layers without a material.
    const std::vector<std::shared_ptr<Engine::Material>>& VegetationLayers() const { return vegetationMaterials; }
    const std::shared_ptr<const Engine::Mesh>& ColliderMesh() const { return colliderMesh; }
    void UpdateMaterial();
    void ValidateLayers();

    /// Returns the number of height samples along each side that the quality level uses.
    int Resolution() const;
    static float QualityResolutionMultiplier();
    int GetVegetationLodBias(size_t layer) const { return vegetationLayers.at(layer).lodBias; }

    void SetupQuality(bool receiveShadows, bool useEnvironmentReflections, bool useSpecularHighlights);

    // These functions change the materials of the land and of all plants.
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
