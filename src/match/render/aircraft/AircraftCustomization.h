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

/// What a paint job changes of an aircraft's material besides its colours.
struct MaterialProperties {
    float smoothness = 0.5f;
    /// Null when nothing glows.
    std::shared_ptr<Engine::Texture> emissionMap;
    Engine::Color emissionColor = Engine::Color::Black;
};

/// The paint that one aircraft wears: its model shows the shared skin until it gets a paint job or decals. Stands on
/// the object below which ShowAircraft made the model.
class AircraftCustomization final : public Engine::Component {
public:
    void Initialize(const AircraftShape& shape, const std::vector<LodJetParts>& levels);

    /// Decals beyond the fourth don't fit; null ones leave their place free; places after the last one show what the
    /// aircraft has there by itself. Completes when the aircraft wears it all, or when a later call has taken over.
    Engine::Task<> ChangeCustomization(std::vector<const Decal*> decals, const PaintJob* paintJob);
    /// Lets another model of the same type wear what this one wears, also after the next change.
    void ShareWith(AircraftCustomization& other);
    /// The next change is for this one alone.
    void StopSharing();

    /// Gives the model a material of its own, once.
    void SetupCustomization();
    /// Of the skin, with what the paint job overrides. Null for none.
    MaterialProperties CalculateMaterialProperties(const PaintJob* paintJob) const;
    void SetMaterialProperties(const MaterialProperties& properties);
    /// Null while it wears the shared skin.
    const std::shared_ptr<Engine::Texture>& BakedAlbedo() const { return bakedAlbedo; }

private:
    std::shared_ptr<const AircraftShape> shape;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
    std::shared_ptr<Engine::Material> material;
    std::shared_ptr<Engine::Texture> bakedAlbedo, bakedEmission;
    int changes = 0;
};

}  // namespace Stratolance::Match
