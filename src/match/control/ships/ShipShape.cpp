/*
 * Derives the places where a ship can be hit from its art model, so that they match what is drawn
 * from the same recipe. Of builds the model, boxes each part and adds a hull for saucers. It does
 * this once per model name and then hands out the same shared result.
 */
#include "match/control/ships/ShipShape.h"

#include <map>
#include <mutex>

namespace Stratolance::Match {

using Engine::Vector3;

/// Half the minimum size of a part's box, in metres. Smaller parts would be hard to hit from a fast jet.
static constexpr float SmallestExtent = 6;

static Engine::Bounds BoundsOf(const Art::ShipModel::Part& part) {
    Vector3 low = part.mesh->bounds.Min(), high = part.mesh->bounds.Max();
    auto include = [&](Vector3 point) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
    };
    if (part.spinner) {
        include(part.spinnerPosition + part.spinner->bounds.Min());
        include(part.spinnerPosition + part.spinner->bounds.Max());
    }
    // Grows the box evenly around its centre up to the minimum size. A side from 0 to 4 has its
    // centre at 2 and becomes -4 to 8, while a side of 12 or more stays as it is.
    const Vector3 center = (low + high) / 2, smallest = Vector3::One * SmallestExtent;
    include(center - smallest);
    include(center + smallest);
    return {(low + high) / 2, (high - low) / 2};
}

// Passes on only the vertex positions, without triangles. Ship::MakeHull uses the result as a
// convex collider.
static std::shared_ptr<const Engine::CollisionMesh> HullOf(const Art::ShipModel& ship) {
    std::vector<Vector3> corners;
    for (auto& vertex : ship.body.back()->vertices) corners.push_back(vertex.position);
    return std::make_shared<Engine::CollisionMesh>(std::move(corners));
}

Art::ShipRecipe ShipShape::RecipeOf(const std::string& model) {
    using Engine::Color;
    if (model == "dreadnought") {
        Art::ShipRecipe recipe = Art::ShipRecipe::Preset("airship");
        // Changes the hit boxes too, because Of builds its model from this recipe.
        recipe.length = 240;
        recipe.hull = Color::Rgb(0x5A636B);
        recipe.deck = Color::Rgb(0x2F353B);
        recipe.accent = Color::Rgb(0xC8A23A);
        return recipe;
    }
    Art::ShipRecipe recipe = Art::ShipRecipe::Preset(model);
    if (model == "saucer") recipe.length = 150;  // no smaller than the airships that it replaces
    return recipe;
}

std::shared_ptr<const ShipShape> ShipShape::Of(const std::string& model) {
    static std::mutex lock;
    static std::map<std::string, std::shared_ptr<const ShipShape>> shapes;
    // Held while a shape is built, so a second caller waits for the result instead of building it
    // again or changing the map at the same time.
    std::lock_guard guard(lock);
    auto& shape = shapes[model];
    if (!shape) {
        auto made = std::make_shared<ShipShape>();
        const Art::ShipRecipe recipe = RecipeOf(model);
        const Art::ShipModel ship(recipe);
        for (auto& part : ship.parts) made->parts.push_back({part.position, BoundsOf(part)});
        if (recipe.kind == Art::ShipRecipe::Kind::Saucer) made->hull = HullOf(ship);
        shape = made;
    }
    return shape;
}

}  // namespace Stratolance::Match
