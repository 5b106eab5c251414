#pragma once

#include <vector>

#include "engine/world/Task.h"
#include "match/render/aircraft/AircraftAlbedoBaker.h"
#include "match/render/aircraft/AircraftLook.h"

namespace Stratolance {
class Decal;
class PaintJob;
}  // namespace Stratolance

namespace Stratolance::Match {

/// Material properties of an aircraft that a paint job can change, besides its colours.
struct MaterialProperties {
    float smoothness = 0.5f;
    /// Null if nothing glows.
    std::shared_ptr<Engine::Texture> emissionMap;
    Engine::Color emissionColor = Engine::Color::Black;
};

/// Applies paint jobs and decals to one aircraft model. Until then, the model uses the skin shared by all aircraft of
/// its type. ShowAircraft adds this component to the model's parent entity.
class AircraftCustomization final : public Engine::Component {
public:
    void Initialize(const AircraftShape& shape, const std::vector<LodJetParts>& levels);

    /// Loads and applies up to four decals and a paint job. A null decal leaves its place empty; places beyond the end
    /// of the list show the aircraft's default decals. Without a paint job, the aircraft keeps its own colours.
    /// Completes when the paint is visible or a later call has replaced this one.
    Engine::Task<> ChangeCustomization(std::vector<const Decal*> decals, const PaintJob* paintJob);
    /// Makes another model of the same type use this model's paint, including later changes.
    void ShareWith(AircraftCustomization& other);
    /// Ends ShareWith: the next change gives this model its own textures, and the other models keep the shared ones.
    void StopSharing();

    /// Replaces the shared skin with a material of the model's own. Does nothing if it has one.
    void SetupCustomization();
    /// Returns the skin's properties with the paint job's changes. paintJob may be null.
    MaterialProperties CalculateMaterialProperties(const PaintJob* paintJob) const;
    void SetMaterialProperties(const MaterialProperties& properties);
    /// Null while the model uses the shared skin.
    const std::shared_ptr<Engine::Texture>& BakedAlbedo() const { return bakedAlbedo; }

private:
    std::shared_ptr<const AircraftShape> shape;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    std::shared_ptr<Engine::Material> material;
    std::shared_ptr<Engine::Texture> bakedAlbedo, bakedEmission;
    int changes = 0;
};

}  // namespace Stratolance::Match
