#pragma once

#include <optional>

#include "art/Blade.h"
#include "art/JetModel.h"

namespace Art {
using namespace Engine;

/// The right one of each pair.
Blade JetWing(const JetRecipe& recipe);
Blade JetFin(const JetRecipe& recipe);
Blade JetTail(const JetRecipe& recipe);
Blade JetCanard(const JetRecipe& recipe);

/// How an aircraft's texture is laid out: the views from above, below, left and right, all at one scale and upright as
/// seen from there, and small fields for what isn't painted. The model and the paint both follow it.
class JetSkin {
public:
    enum View { Top, Bottom, Left, Right };
    enum Material { Glass, Dark, Metal, Hot, Store };
    static constexpr int Materials = 5;

    explicit JetSkin(const JetRecipe& recipe);

    /// The view that shows a face best.
    static View ViewOf(Vector3 normal);
    Vector2 At(Vector3 point, View view) const;
    /// Share counts from the lower end of the material's colours to the upper.
    Vector2 At(Material material, float share) const;

    /// What a place of the texture shows: a point of the model, whose coordinate along the view is 0; or a material.
    struct Place {
        View view = Top;
        Vector3 point;
        std::optional<Material> material;
        float share = 0;
    };
    Place PlaceOf(Vector2 uv) const;

    /// Texture sides per metre.
    float Scale() const { return scale; }

private:
    float halfWidth, halfLength, low, height, scale;
};

}  // namespace Art
