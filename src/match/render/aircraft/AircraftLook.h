#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/generate/JetModel.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// An aircraft's shape and paint, made once and shared by all who show it.
struct AircraftShape {
    Engine::JetRecipe recipe;
    Engine::JetModel model;
    std::shared_ptr<Engine::Material> skin;

    static const AircraftShape& Of(const std::string& aircraftId);
    explicit AircraftShape(const std::string& aircraftId);
    /// Where decals lie on the skin. Made when somebody first wears one.
    const std::shared_ptr<Engine::Texture>& DecalUvMap() const;

private:
    mutable std::shared_ptr<Engine::Texture> decalUvMap;
};

/// One level of detail of an aircraft's model, with the parts that move.
class LodJetParts {
public:
    struct RotatablePiece {
        Engine::JetPart::Kind kind;
        Engine::Ref<Engine::Entity> piece;
        Engine::Quaternion defaultRotation;
    };
    std::vector<Engine::Renderer*> renderers;
    std::vector<RotatablePiece> pieces;

    /// Null when that part doesn't move by itself.
    Engine::Entity* Find(Engine::JetPart::Kind kind) const;
};

/// Makes the model below parent, from the finest level to the coarsest. The parent gets an AircraftCustomization, for
/// paint jobs and decals.
std::vector<LodJetParts> ShowAircraft(const AircraftShape& shape, Engine::Entity& parent);

}  // namespace Stratolance::Match
