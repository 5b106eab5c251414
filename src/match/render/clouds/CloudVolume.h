#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/render/Material.h"
#include "engine/world/Entity.h"
#include "match/render/clouds/CloudsRenderFeature.h"

namespace Stratolance::Match {

/// Shape of a map's clouds, and how light passes through them.
struct CloudData {
    struct Lighting {
        /// How quickly clouds absorb sunlight.
        float lightDensity = 1;
        /// Forward scattering: its focus on the sun's direction (0 to 1) and strength; then strength and width of the
        /// bright rim around the sun.
        float fwdScatEccentricity = 0.125f, fwdScatMainIntensity = 1;
        float fwdScatSilverIntensity = 0, fwdScatSilverSpread = 0;
        /// Light from all directions, after being scattered many times.
        float inScattering = 1;
        float energyMultiplier = 0.6f;
        Engine::Color ambientColor{0.5f, 0.5f, 0.5f, 1};

        void Describe(Engine::Fields& fields);
    };

    /// The box that contains all clouds, and its resolution.
    struct VolumeDimensions {
        std::array<int, 3> textureSize{128, 32, 128};
        Engine::Bounds bounds;
        // Derived from the bounds: 1 / size, half the box's diagonal, and the diagonal of a voxel.
        Engine::Vector3 inverseBoundSize;
        float extentLength = 0, voxel2World = 0;

        void SetBounds(Engine::Bounds value);
    };

    /// Distance in metres to the nearest cloud surface. Negative inside clouds.
    std::shared_ptr<Engine::Texture> distanceField;
    float density = 1;
    /// Noise that roughens the surface: repetitions across the box, strength, and depth.
    float noiseTiling = 10, noiseCarveStrength = 0, noiseCarveDepth = 0.5f;
    /// Increase of density per metre below the surface.
    float sdfWeight = 0.001f;
    float lowEndEnergyMultiplier = 1;
    /// Speed of the surface noise, in repetitions per second.
    float windSpeed = 0.15f;
    Lighting lighting;
    VolumeDimensions volumeDimensions;
};

/// The clouds of a scene. Invisible until the first call of UpdateLighting.
class CloudVolume : public Engine::Component {
public:
    std::shared_ptr<CloudData> data;
    /// Entity whose forward direction is the direction of the wind.
    Engine::Ref<Engine::Entity> wind;

    /// Computes how much sunlight reaches each part of the clouds. Call it when the sun or the data has changed.
    void UpdateLighting();
    /// Distance field with lighting, as computed by UpdateLighting. Null before that.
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
    /// Sets the parameters that all cloud shaders share.
    static void SetupMaterial(Engine::Material& material, const CloudData& data, std::shared_ptr<Engine::Texture> sdf,
                              float fixedStepSize);
};

}  // namespace Stratolance::Match
