/*
 * Derives the measures of the cloud box, bakes sunlight into a 3D texture, and passes shared
 * parameters to cloud materials. UpdateLighting combines the distance field with the sun's
 * direction and draws the result slice by slice into the texture that VolumeData returns. The
 * box's bounds must be set before that, because both the bake and SetupMaterial read the derived
 * values.
 */
#include "match/render/clouds/CloudVolume.h"

#include "engine/render/CommandList.h"
#include "engine/render/Lighting.h"

namespace Stratolance::Match {

using Engine::Vector3, Engine::Vector4, Engine::ShaderName;

const Engine::RegisterComponents<CloudVolume> registered;
static const ShaderName CloudSDFId = "_CloudSDF";

// Lets a vector and a scalar share one shader parameter.
static Vector4 Join(Vector3 v, float w) {
    return {v.x, v.y, v.z, w};
}

void CloudData::Lighting::Describe(Engine::Fields& fields) {
    fields("lightDensity", lightDensity)("fwdScatEccentricity", fwdScatEccentricity);
    fields("fwdScatMainIntensity", fwdScatMainIntensity)("fwdScatSilverIntensity", fwdScatSilverIntensity);
    fields("fwdScatSilverSpread", fwdScatSilverSpread)("inScattering", inScattering);
    fields("energyMultiplier", energyMultiplier)("ambientColor", ambientColor);
}

// Set textureSize first, because voxel2World depends on it. No extent may be 0, as the size is
// inverted. A box of 1280 x 320 x 1280 metres at the default resolution has voxels of 10 metres
// and a voxel2World of about 17.3.
void CloudData::VolumeDimensions::SetBounds(Engine::Bounds value) {
    bounds = value;
    const Vector3 size = value.extents * 2;
    inverseBoundSize = {1 / size.x, 1 / size.y, 1 / size.z};
    extentLength = Length(value.extents);
    voxel2World =
        Length(Vector3{size.x / float(textureSize[0]), size.y / float(textureSize[1]), size.z / float(textureSize[2])});
}

void CloudVolume::UpdateLighting() {
    if (!data || !data->distanceField) return;
    const Engine::TextureOptions& field = data->distanceField->Options();
    if (!volume) {
        Engine::TextureOptions options;
        options.width = field.width;
        options.height = field.height;
        options.depth = field.depth;
        // A floating-point format can hold the negative distances inside clouds.
        options.format = Engine::TextureFormat::Rg16F;
        options.target = true;
        volume = Engine::Texture::Create(options);
    }
    if (!bake) bake = Engine::Material::Create("Hidden/Stratolance/CloudLightingBake");
    if (!bake) return;

    const Vector3 size{float(field.width), float(field.height), float(field.depth)};
    const Engine::Light* sun = Engine::Light::Sun();
    const Vector3 light = sun ? sun->Owner().Forward() : Vector3{};
    // Converts the direction to texture coordinates, which run from 0 to 1 on each axis. One voxel
    // is a larger share of a short axis: with 128 x 32 x 128 voxels, (0.6, -0.8, 0) becomes about
    // (0.0047, -0.025, 0).
    const Vector3 throughVoxels{light.x / size.x, light.y / size.y, light.z / size.z};
    // Without a sun the vector is zero and can't be normalized, so the shader gets a zero
    // direction.
    const bool lit = Length(throughVoxels) > 1e-5f;
    bake->Set(CloudSDFId, data->distanceField);
    bake->Set("_VolumeSize", Join(size, 0));
    bake->Set("_InvBoundSize", Join(data->volumeDimensions.inverseBoundSize, data->volumeDimensions.voxel2World));
    // Negated, so that it points from the clouds towards the sun.
    bake->Set("_LightDirection", Join(lit ? -Normalized(throughVoxels) : Vector3{}, 0));

    static const ShaderName SliceIndexId = "_SliceIndex";
    auto list = Engine::CommandList::Take("Cloud Lighting Bake");
    // Each draw fills one depth slice of the volume, so a depth of 128 takes 128 draws.
    for (int slice = 0; slice < field.depth; ++slice) {
        list->SetTarget({volume, slice});
        // Recorded in the list between the draws, so that each draw gets its own index.
        list->SetGlobal(SliceIndexId, slice);
        list->DrawProcedural({}, bake, 0, 3);
    }
    list->Run();
}

void CloudRaymarchCommon::SetupMaterial(Engine::Material& material, const CloudData& data,
                                        std::shared_ptr<Engine::Texture> sdf, float fixedStepSize) {
    static const ShaderName BoundsCenterId = "_BoundsCenter", BoundsExtentId = "_BoundsExtent",
                            InvBoundSizeId = "_InvBoundSize", RaymarchParamsId = "_RaymarchParams",
                            NoiseParamsId = "_NoiseParams";
    const CloudData::VolumeDimensions& box = data.volumeDimensions;
    material.Set(BoundsCenterId, Join(box.bounds.center, 0));
    material.Set(BoundsExtentId, Join(box.bounds.extents, box.extentLength));
    material.Set(InvBoundSizeId, Join(box.inverseBoundSize, box.voxel2World));
    material.Set(RaymarchParamsId, Vector4{fixedStepSize, data.density, data.lighting.lightDensity, 0});
    material.Set(NoiseParamsId,
                 Vector4{data.noiseCarveDepth, data.sdfWeight, data.noiseCarveStrength, data.noiseTiling});
    // The caller chooses the texture, so it can pass the lit volume instead of the plain distance
    // field, as CloudShadows does.
    material.Set(CloudSDFId, std::move(sdf));
}

}  // namespace Stratolance::Match
