/*
 * Derives the surfaces of an aircraft and the layout of its texture from a recipe. The JetSkin
 * constructor measures the surfaces to find how much room the views need and picks one scale for
 * all. At turns points and materials into texture coordinates and PlaceOf turns them back, so a
 * change to one needs the matching change to the other. The side views and the strip of materials
 * lie at small v, the views from above and below after them.
 */
#include "art/JetSkin.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/StableMath.h"

namespace Art {

Blade JetWing(const JetRecipe& r) {
    Vector3 root{r.bodyWidth * 0.3f, 0.08f * r.bodyHeight, r.length * (0.5f - r.wingPlace)};
    float span = r.wingSpan / 2 - root.x;
    return {root,
            root + Vector3{span, span * Stable::Tan(r.wingDihedral * DegreesToRadians),
                           -span * Stable::Tan(r.wingSweep * DegreesToRadians)},
            r.wingChord, r.wingTip};
}

Blade JetFin(const JetRecipe& r) {
    bool pair = r.fins > 1;
    float cant = pair ? r.finCant * DegreesToRadians : 0;
    Vector3 root{pair ? r.finSpacing / 2 : 0, pair ? r.engineSize * 0.3f : r.bodyHeight * 0.3f, r.length * -0.24f};
    return {root, root + Vector3{Stable::Sin(cant), Stable::Cos(cant), -0.8f} * r.finHeight, r.finChord,
            r.finChord * 0.42f};
}

namespace {
/// Returns a small wing that rotates as a whole.
Blade Elevator(const JetRecipe& r, Vector3 root, float span, float chord) {
    // At least 30 degrees, so that the small wing is swept back even if the main wing is straight
    // or swept forwards.
    float length = span / 2 - root.x, sweep = length * Stable::Tan(std::max(r.wingSweep, 30.0f) * DegreesToRadians);
    return {root, root + Vector3{length, 0, -sweep}, chord, chord * 0.36f, 0.04f};
}
}  // namespace

Blade JetTail(const JetRecipe& r) {
    if (r.tailHeight > 0) {
        // Only the height and z come from the fin; x stays near 0, where both halves of the tail
        // meet.
        const Vector3 onFin = JetFin(r).At(r.tailHeight, 0.15f);
        return Elevator(r, {0.04f, onFin.y, onFin.z}, r.tailSpan, r.tailChord);
    }
    float engines = r.engineSpacing / 2 * float(r.engines > 1) + r.engineSize * 0.4f;
    return Elevator(r, {std::max(engines, r.bodyWidth * 0.3f), -0.02f, r.length * -0.33f}, r.tailSpan, r.tailChord);
}

Blade JetCanard(const JetRecipe& r) {
    return Elevator(r, {r.bodyWidth * 0.36f, r.bodyHeight * 0.2f, r.length * (0.5f - r.canardPlace)}, r.canardSpan,
                    1.9f);
}

JetSkin::JetSkin(const JetRecipe& recipe) {
    constexpr float Margin = 0.25f;
    halfWidth = std::max({recipe.wingSpan, recipe.tailSpan, recipe.canardSpan}) / 2 + Margin;
    halfLength = recipe.length / 2;
    for (const Blade& blade : {JetWing(recipe), JetTail(recipe), JetFin(recipe)}) {
        // Trailing edges can reach behind the body, whose rear end is at -length / 2.
        halfLength = std::max({halfLength, -blade.At(0, 1).z, -blade.At(1, 1).z});
    }
    halfLength += Margin;
    low = -recipe.bodyHeight / 2 - recipe.engineSize - recipe.intakeDrop - Margin;
    height = recipe.bodyHeight / 2 + std::max(recipe.finHeight, recipe.canopyHeight) + 0.6f + Margin - low;
    // The first two limits fit the top and bottom views (4 * halfWidth) into the width and all
    // rows into the height. The third keeps the side views within 90% of the width, which leaves
    // at least 10% for the materials.
    scale = std::min({0.25f / halfWidth, 0.5f / (halfLength + height), 0.45f / halfLength});
}

JetSkin::View JetSkin::ViewOf(Vector3 normal) {
    // Comparing with the length means that the normal needn't have length 1.
    if (std::fabs(normal.y) > 0.6f * Length(normal)) return normal.y > 0 ? Top : Bottom;
    return normal.x < 0 ? Left : Right;
}

Vector2 JetSkin::At(Vector3 p, View view) const {
    float sides = 2 * height * scale;
    switch (view) {
        case Top:
            return {(p.x + halfWidth) * scale, sides + (p.z + halfLength) * scale};
        case Bottom:
            // Mirrored, as seen from below: x = halfWidth lands at 2 * halfWidth, where the top
            // view ends.
            return {(3 * halfWidth - p.x) * scale, sides + (p.z + halfLength) * scale};
        case Left:
            return {(halfLength - p.z) * scale, (p.y - low) * scale};
        default:
            return {(halfLength + p.z) * scale, (p.y - low + height) * scale};
    }
}

Vector2 JetSkin::At(Material material, float share) const {
    float left = 2 * halfLength * scale, width = (1 - left) / Materials;
    // Keeps to the middle of the column and to 10% to 90% of its height, away from neighbouring
    // areas.
    return {left + width * (float(material) + 0.5f), (0.1f + 0.8f * Clamp01(share)) * 2 * height * scale};
}

JetSkin::Place JetSkin::PlaceOf(Vector2 uv) const {
    float sides = 2 * height * scale, left = 2 * halfLength * scale;
    if (uv.y >= sides) {
        float z = (uv.y - sides) / scale - halfLength;
        if (uv.x < 2 * halfWidth * scale) return {Top, {uv.x / scale - halfWidth, 0, z}};
        return {Bottom, {3 * halfWidth - uv.x / scale, 0, z}};
    }
    if (uv.x >= left) {
        // At uv.x = 1 the index would be 5, so it's clamped to the last material.
        int material = Clamp(int((uv.x - left) / (1 - left) * Materials), 0, int(Materials) - 1);
        return {Top, {}, Material(material), Clamp01((uv.y / sides - 0.1f) / 0.8f)};
    }
    if (uv.y < height * scale) return {Left, {0, uv.y / scale + low, halfLength - uv.x / scale}};
    return {Right, {0, uv.y / scale - height + low, uv.x / scale - halfLength}};
}

}  // namespace Art
