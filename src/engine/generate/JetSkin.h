#pragma once

#include <optional>

#include "engine/generate/JetModel.h"

namespace Engine {

/// A wing, tail or fin on the right side: its leading edge at the root and at the tip, and the length of the chord
/// there.
struct JetBlade {
    Vector3 root, tip;
    float rootChord = 1, tipChord = 1;
    /// In chords.
    float thickness = 0.05f;

    /// along counts from the root (0) to the tip (1), across from the leading edge (0) to the trailing one (1), side
    /// from the lower face (-1) to the upper one (1).
    Vector3 At(float along, float across, float side = 0) const;

    static JetBlade Wing(const JetRecipe& recipe);
    static JetBlade Fin(const JetRecipe& recipe);
    static JetBlade Tail(const JetRecipe& recipe);
    static JetBlade Canard(const JetRecipe& recipe);
};

/// How an aircraft's texture is laid out: the views from above, below, left and right, all at one scale and upright as
/// seen from there, and small fields for what isn't painted. The model and the paint both follow it.
class JetSkin {
public:
    enum View { Top, Bottom, Left, Right };
    enum Material { Glass, Dark, Metal, Hot };
    static constexpr int Materials = 4;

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

}  // namespace Engine
