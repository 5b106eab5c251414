#pragma once

#include <memory>
#include <string>
#include <vector>

#include "art/JetModel.h"
#include "engine/render/Renderer.h"
#include "match/render/aircraft/AircraftAlbedoBaker.h"

namespace Stratolance::Match {

/// An aircraft's shape and paint, made once and shared by all who show it.
struct AircraftShape : std::enable_shared_from_this<AircraftShape> {
    Art::JetRecipe recipe;
    Art::JetModel model;
    /// The bare paint. Opacity says how far a paint job may cover a place.
    std::shared_ptr<Engine::Texture> albedo;
    /// Where decals lie on it.
    std::shared_ptr<Engine::Texture> decalUvMap;
    /// What the places of decals show that the player left free; null for nothing.
    AircraftAlbedoBaker::DecalTextures defaultDecals;
    /// How it looks in nobody's colours.
    std::shared_ptr<Engine::Material> skin;

    static const AircraftShape& Of(const std::string& aircraftId);
    /// Frees the memory of those that nobody shows now.
    static void ForgetUnused();
    /// Begins on other threads with the pictures that Of will soon need.
    static void PaintAhead(const std::string& aircraftId);
    explicit AircraftShape(const std::string& aircraftId);
    /// An empty texture for paint that this aircraft wears, as fine as the level of quality allows.
    std::shared_ptr<Engine::Texture> MakeTarget() const;
};

/// One level of detail of an aircraft's model, with the parts that move.
class LodJetParts {
public:
    struct RotatablePiece {
        Art::JetPart::Kind kind;
        Engine::Ref<Engine::Entity> piece;
        Engine::Quaternion defaultRotation;
    };
    std::vector<Engine::Renderer*> renderers;
    std::vector<RotatablePiece> pieces;

    /// Null when that part doesn't move by itself.
    Engine::Entity* Find(Art::JetPart::Kind kind) const;
};

/// Makes the model below parent, from the finest level to the coarsest. The parent gets an AircraftCustomization, for
/// paint jobs and decals.
std::vector<LodJetParts> ShowAircraft(const AircraftShape& shape, Engine::Entity& parent);

}  // namespace Stratolance::Match
