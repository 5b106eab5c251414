#pragma once

#include <memory>
#include <string>
#include <vector>

#include "art/ShipModel.h"
#include "engine/physics/StaticShapes.h"

namespace Stratolance::Match {

/// Where a kind of ship can be hit. It never changes, so all matches of a process share it.
struct ShipShape {
    struct Part {
        /// In the ship's space.
        Engine::Vector3 position;
        /// Around the part and what turns on it, in the part's.
        Engine::Bounds bounds;
    };
    std::vector<Part> parts;
    /// Around the whole body of a round one; null for long ones, whose templates have a collider that fits.
    std::shared_ptr<const Engine::CollisionMesh> hull;

    static std::shared_ptr<const ShipShape> Of(const std::string& model);
    /// "freighter", "airship", "dreadnought" or "saucer".
    static Art::ShipRecipe RecipeOf(const std::string& model);
};

}  // namespace Stratolance::Match
