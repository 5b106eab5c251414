#pragma once

#include <optional>

#include "art/Blade.h"
#include "art/JetModel.h"

namespace Art {
using namespace Engine;

/// These functions return the surfaces of an aircraft. For pairs, such as the wings, they return the right one.
Blade JetWing(const JetRecipe& recipe);
Blade JetFin(const JetRecipe& recipe);
Blade JetTail(const JetRecipe& recipe);
Blade JetCanard(const JetRecipe& recipe);

/// The layout of an aircraft's texture: views from above, below, left and right, all upright and at the same scale, and
/// small areas for materials that aren't painted. Both the model and the paint use it.
class JetSkin {
public:
    enum View { Top, Bottom, Left, Right };
    enum Material { Glass, Dark, Metal, Hot, Store };
    static constexpr int Materials = 5;

    explicit JetSkin(const JetRecipe& recipe);

    /// Returns the view that best shows a face with this normal.
    static View ViewOf(Vector3 normal);
    Vector2 At(Vector3 point, View view) const;
    /// `share` selects a colour from the material's gradient, from 0 at its lower end to 1 at its upper end.
    Vector2 At(Material material, float share) const;

    /// What a point of the texture shows: either a material, or a point of the model, whose coordinate along the
    /// direction of view is 0.
    struct Place {
        View view = Top;
        Vector3 point;
        std::optional<Material> material;
        float share = 0;
    };
    Place PlaceOf(Vector2 uv) const;

    /// Texture coordinates per metre.
    float Scale() const { return scale; }

private:
    float halfWidth, halfLength, low, height, scale;
};

}  // namespace Art
