#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"
#include "match/render/clouds/CloudsRenderFeature.h"

namespace Stratolance::Match {

/// The shape of a map's clouds and how light goes through them.
struct CloudData {
    struct Lighting {
        /// How fast clouds swallow the sun's light.
        float lightDensity = 1;
        /// How much more light goes on ahead than to the sides: 0 to 1, and its strength; then a narrow shine around
        /// the sun, and its width.
        float fwdScatEccentricity = 0.125f, fwdScatMainIntensity = 1;
        float fwdScatSilverIntensity = 0, fwdScatSilverSpread = 0;
        /// Light that was scattered often enough to come from everywhere.
        float inScattering = 1;
        float energyMultiplier = 0.6f;
        Engine::Color ambientColor{0.5f, 0.5f, 0.5f, 1};

        void Describe(Engine::Fields& fields);
    };

    /// The box of air that holds all clouds, and its voxels.
    struct VolumeDimensions {
        std::array<int, 3> textureSize{128, 32, 128};
        Engine::Bounds bounds;
        // These follow from the bounds: one over the size; half the diagonals of the box and the whole one of a voxel.
        Engine::Vector3 inverseBoundSize;
        float extentLength = 0, voxel2World = 0;

        void SetBounds(Engine::Bounds value);
    };

    /// Metres to the nearest cloud's surface, negative inside.
    std::shared_ptr<Engine::Texture> distanceField;
    float density = 1;
    /// Noise that makes the surface uneven: its repetitions across the box, its strength, and how deep it reaches.
    float noiseTiling = 10, noiseCarveStrength = 0, noiseCarveDepth = 0.5f;
    /// How fast a cloud thickens below its surface, per metre.
    float sdfWeight = 0.001f;
    float lowEndEnergyMultiplier = 1;
    /// Of the noise, in its repetitions per second.
    float windSpeed = 0.15f;
    Lighting lighting;
    VolumeDimensions volumeDimensions;
};

/// The clouds of a scene. They appear with the first UpdateLighting.
class CloudVolume : public Engine::Component {
public:
    std::shared_ptr<CloudData> data;
    /// The wind blows along its forward direction.
    Engine::Ref<Engine::Entity> wind;

    /// Computes how the sun's light reaches every part of the clouds. Call it when the sun or the data changed.
    void UpdateLighting();
    /// What it computed; null before.
    const std::shared_ptr<Engine::Texture>& VolumeData() const { return volume; }

    void Describe(Engine::Fields& fields) override { fields("wind", wind); }
    void OnEnable() override { feature.emplace(*this); }
    void OnDisable() override { feature.reset(); }

private:
    std::shared_ptr<Engine::Texture> volume;
    std::shared_ptr<Engine::Material> bake;
    std::optional<CloudsRenderFeature> feature;
};

struct CloudRaymarchCommon {
    /// The parameters that all cloud shaders share.
    static void SetupMaterial(Engine::Material& material, const CloudData& data, std::shared_ptr<Engine::Texture> sdf,
                              float fixedStepSize);
};

}  // namespace Stratolance::Match
