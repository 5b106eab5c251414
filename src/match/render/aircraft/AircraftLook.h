#pragma once

#include <memory>
#include <string>
#include <vector>

#include "art/JetModel.h"
#include "engine/render/Renderer.h"
#include "match/render/aircraft/AircraftAlbedoBaker.h"

namespace Stratolance::Match {

/// Shape and textures of an aircraft type, created once and shared by all models of it.
struct AircraftShape : std::enable_shared_from_this<AircraftShape> {
    Art::JetRecipe recipe;
    Art::JetModel model;
    /// Base colours. Alpha says how much a paint job may cover.
    std::shared_ptr<Engine::Texture> albedo;
    /// Maps the surface to the places of decals.
    std::shared_ptr<Engine::Texture> decalUvMap;
    /// Decals for places that the player hasn't changed. Null where the aircraft has none.
    AircraftAlbedoBaker::DecalTextures defaultDecals;
    /// Shared material of all models without a customization.
    std::shared_ptr<Engine::Material> skin;

    static const AircraftShape& Of(const std::string& aircraftId);
    /// Deletes the shapes that no model uses. Call it to free memory.
    static void ForgetUnused();
    /// Starts painting the textures on other threads, so that a later call of Of doesn't have to wait.
    static void PaintAhead(const std::string& aircraftId);
    explicit AircraftShape(const std::string& aircraftId);
    /// Creates an empty texture for this aircraft's paint. Its size depends on the quality level.
    std::shared_ptr<Engine::Texture> MakeTarget() const;
};

/// One level of detail of an aircraft model, with its moving parts.
class LodJetParts {
public:
    struct RotatablePiece {
        Art::JetPart::Kind kind;
        Engine::Ref<Engine::Entity> piece;
        Engine::Quaternion defaultRotation;
    };
    std::vector<Engine::Renderer*> renderers;
    std::vector<RotatablePiece> pieces;

    /// Null if the model has no such moving part.
    Engine::Entity* Find(Art::JetPart::Kind kind) const;
};

/// Creates a single level of detail below parent, which is visible at any distance.
LodJetParts ShowLevel(const std::vector<Art::JetPart>& parts, const AircraftShape& shape, Engine::Entity& parent);

/// Creates the model below parent and returns its levels of detail, finest first. Adds an AircraftCustomization to
/// parent, which applies paint jobs and decals.
std::vector<LodJetParts> ShowAircraft(const AircraftShape& shape, Engine::Entity& parent);

}  // namespace Stratolance::Match
