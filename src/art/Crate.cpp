/*
 * Builds the crate from plain boxes in two meshes, so that the lid can turn on its own. The same
 * lambda makes the framed body of both, then glowing strips and a lock are added. The lid is
 * modelled around its hinge, not around its centre.
 */
#include "art/Crate.h"

#include "engine/generate/MeshBuilder.h"

namespace Art {

Crate MakeCrate(Color panels, Color glow) {
    constexpr Color Frame = Color::Rgb(0x2A3138);
    /// Adds a box of panels with a frame along all edges.
    auto box = [&](MeshBuilder& b, Vector3 center, Vector3 size, float rim) {
        b.SetColor(panels);
        // The panels lie 0.35 of the rim behind the frame on each side, which is 0.049 for a rim
        // of 0.14.
        b.Box(center, size - Vector3{rim, rim, rim} * 0.7f);
        b.SetColor(Frame);
        for (float u : {-1.0f, 1.0f}) {
            for (float v : {-1.0f, 1.0f}) {
                Vector3 half = (size - Vector3{rim, rim, rim}) / 2;
                b.Box(center + Vector3{0, u * half.y, v * half.z}, {size.x, rim, rim});
                b.Box(center + Vector3{u * half.x, 0, v * half.z}, {rim, size.y, rim});
                b.Box(center + Vector3{u * half.x, v * half.y, 0}, {rim, rim, size.z});
            }
        }
    };
    MeshBuilder base, lid;
    box(base, {0, 0.5f, 0}, {2, 1, 1.3f}, 0.14f);
    base.SetColor(glow);
    for (float x : {-0.5f, 0.5f}) base.Box({x, 0.5f, 0}, {0.1f, 0.74f, 1.26f});
    // Its top at 1.01 is just above the rim, but below the lid's panels, which start at 1.049.
    base.Box({0, 0.96f, 0}, {1.7f, 0.1f, 1.0f});
    box(lid, {0, 0.21f, 0.65f}, {2.04f, 0.42f, 1.34f}, 0.14f);
    lid.SetColor(glow);
    for (float x : {-0.5f, 0.5f}) lid.Box({x, 0.21f, 0.65f}, {0.1f, 0.36f, 1.3f});
    lid.SetColor(Frame);
    lid.Box({0, 0.04f, 1.34f}, {0.44f, 0.4f, 0.12f});
    lid.SetColor(glow);
    lid.Box({0, 0.04f, 1.4f}, {0.2f, 0.2f, 0.06f});
    return {base.Finish(20), lid.Finish(20), {0, 1, -0.65f}};
}

}  // namespace Art
