#pragma once

#include <memory>
#include <string>
#include <vector>

#include "art/ShipModel.h"
#include "engine/physics/StaticShapes.h"

namespace Stratolance::Match {

/// Where ships of one model can be hit. Never changes, so all matches of a process share it.
struct ShipShape {
    struct Part {
        /// Position in the ship's space.
        Engine::Vector3 position;
        /// Box around the part and its rotating piece, in the part's space.
        Engine::Bounds bounds;
    };
    std::vector<Part> parts;
    /// Hull of a round ship. Null for long ships, whose templates have a suitable collider.
    std::shared_ptr<const Engine::CollisionMesh> hull;

    static std::shared_ptr<const ShipShape> Of(const std::string& model);
    /// model is "freighter", "airship", "dreadnought" or "saucer".
    static Art::ShipRecipe RecipeOf(const std::string& model);
};

}  // namespace Stratolance::Match
