/*
 * Gives an aircraft its own painted look in place of the shared skin. ChangeCustomization loads
 * the textures, then SetupCustomization creates a material and a target once, and
 * AircraftAlbedoBaker paints into that target. Other aircraft can use the same material through
 * ShareWith, so a later bake shows on them too. Initialize must come first, because the rest
 * relies on the shape and the renderers.
 */
#include "match/render/aircraft/AircraftCustomization.h"

#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "libs/assets/AddressableAssetHandle.h"

namespace Stratolance::Match {

using TextureHandle = AddressableAssetHandle<Engine::Texture>;

const Engine::RegisterComponents<AircraftCustomization> registered;
static const Engine::ShaderName BaseMapId = "_BaseMap", SmoothnessId = "_Smoothness", EmissionMapId = "_EmissionMap",
                                EmissionColorId = "_EmissionColor", EmissionKeyword = "_EMISSION";

void AircraftCustomization::Initialize(const AircraftShape& aircraft, const std::vector<LodJetParts>& levels) {
    shape = aircraft.shared_from_this();
    for (const LodJetParts& level : levels)
        renderers.insert(renderers.end(), level.renderers.begin(), level.renderers.end());
}

// Runs once; later calls keep the material and target, so repainting needs no change to the
// renderers. The material is a copy, which leaves the skin of other aircraft untouched.
void AircraftCustomization::SetupCustomization() {
    if (bakedAlbedo) return;
    bakedAlbedo = shape->MakeTarget();
    material = std::make_shared<Engine::Material>(*shape->skin);
    material->Set(BaseMapId, bakedAlbedo);
    for (auto& renderer : renderers) {
        if (renderer) renderer->SetSharedMaterial(material);
    }
}

void AircraftCustomization::ShareWith(AircraftCustomization& other) {
    if (!bakedAlbedo) {
        // No change was ever requested here, so the other aircraft can stay with its present skin.
        if (changes == 0) return;
        // The paint of this aircraft is still loading. Show its plain colours until then.
        SetupCustomization();
        AircraftAlbedoBaker::BakeAlbedo({.target = bakedAlbedo, .albedo = shape->albedo});
    }
    other.material = material;
    other.bakedAlbedo = bakedAlbedo;
    for (auto& renderer : other.renderers) {
        if (renderer) renderer->SetSharedMaterial(material);
    }
}

// Only drops the references. The renderers keep their material until SetupCustomization, which now
// starts afresh, gives them a new one.
void AircraftCustomization::StopSharing() {
    material = nullptr;
    bakedAlbedo = bakedEmission = nullptr;
}

MaterialProperties AircraftCustomization::CalculateMaterialProperties(const PaintJob* paintJob) const {
    // Starts from the skin's value, so a paint job needs to override only what differs.
    MaterialProperties properties{.smoothness = shape->skin->GetFloat(SmoothnessId)};
    if (paintJob) paintJob->MaterialOverrides().Apply(properties);
    return properties;
}

void AircraftCustomization::SetMaterialProperties(const MaterialProperties& properties) {
    SetupCustomization();
    const bool glows = properties.emissionMap != nullptr;
    material->Set(SmoothnessId, properties.smoothness);
    material->SetKeyword(EmissionKeyword, glows);
    material->Set(EmissionMapId, properties.emissionMap);
    material->Set(EmissionColorId, glows ? properties.emissionColor : Engine::Color::Black);
}

// The paint job is read again after the downloads, so it must stay alive until the task ends. The
// decals are read only before the first wait.
Engine::Task<> AircraftCustomization::ChangeCustomization(std::vector<const Decal*> decals, const PaintJob* paintJob) {
    // Counted before the early return, so that even a request for the plain look cancels older
    // ones that are still loading.
    const int change = ++changes;
    if (!bakedAlbedo && decals.empty() && !paintJob) co_return;  // the shared skin already looks like that

    // Starts all downloads before waiting for the first. The handles are released when this call ends; the loaded
    // textures live as long as they are used.
    AircraftAlbedoBaker::Params params;
    // With four decal places, handles 0 to 3 are decals, 4 is the paint job and 5 its emission
    // texture.
    std::vector<TextureHandle> handles(params.decals.size() + 2);
    for (size_t i = 0; i < std::min(decals.size(), params.decals.size()); ++i) {
        if (decals[i]) handles[i] = TextureHandle(decals[i]->Icon());
    }
    if (paintJob) {
        handles[params.decals.size()] = TextureHandle(paintJob->TextureReference());
        if (paintJob->HasEmissionTexture()) handles.back() = TextureHandle(paintJob->EmissionReference());
    }
    std::vector<std::shared_ptr<Engine::Texture>> textures;
    for (TextureHandle& handle : handles) {
        // Adds an entry even without a download, so that textures and handles keep the same
        // indices.
        textures.emplace_back();
        if (!handle.IsValid()) continue;
        textures.back() = co_await handle.Task();
        // A newer call has started during the wait. If call 1 resumes after call 2 began, it
        // compares 1 with 2 and leaves the painting to call 2.
        if (change != changes) co_return;
    }
    SetupCustomization();
    params.decals = shape->defaultDecals;
    // Given decals replace the defaults from the front. With two given, places 2 and 3 keep their
    // defaults; a null among the given ones empties its place.
    std::copy_n(textures.begin(), std::min(decals.size(), params.decals.size()), params.decals.begin());
    params.target = bakedAlbedo;
    params.albedo = shape->albedo;
    params.uvMap = shape->decalUvMap;
    params.paintJob = textures[params.decals.size()];
    MaterialProperties properties = CalculateMaterialProperties(paintJob);
    if (paintJob) {
        params.paintJobScale = paintJob->Scale();
    }
    if (textures.back()) {
        // Bakes a separate texture in which only the paint job glows, not glass and metal.
        if (!bakedEmission) bakedEmission = shape->MakeTarget();
        properties.emissionMap = bakedEmission;
        AircraftAlbedoBaker::BakeAlbedo({.target = bakedEmission,
                                         .albedo = params.albedo,
                                         .paintJob = textures.back(),
                                         .paintJobScale = params.paintJobScale,
                                         .paintJobOnly = true});
    }
    SetMaterialProperties(properties);
    AircraftAlbedoBaker::BakeAlbedo(params);
}

}  // namespace Stratolance::Match
