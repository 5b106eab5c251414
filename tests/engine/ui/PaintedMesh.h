/*
 * Draws a brush mesh into a picture on the processor, quad by quad in mesh order, so that later
 * quads cover earlier ones.
 */
#pragma once

#include "engine/base/Picture.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/BrushMesh.h"

namespace Engine {

/// Paints upright quads that use the atlas, without a graphics device. A unit of the mesh is a pixel.
inline void PaintMesh(Picture& on, const BrushMesh& mesh, const Atlas& atlas, float scale = 1) {
    const Picture& texels = atlas.GetPixels();
    // Four vertices form a quad, and vertices 0 and 2 are opposite corners, which is enough for
    // upright quads.
    for (size_t i = 0; i < mesh.vertices.size(); i += 4) {
        const BrushMesh::Vertex &low = mesh.vertices[i], &high = mesh.vertices[i + 2];
        Vector2 from = low.position * scale, to = high.position * scale;
        Color color = UnpackColor(low.color);
        for (int y = std::max(0, int(std::lround(from.y))); y < std::min(on.height, int(std::lround(to.y))); ++y) {
            for (int x = std::max(0, int(std::lround(from.x))); x < std::min(on.width, int(std::lround(to.x))); ++x) {
                auto at = [](float p, float a, float b, float u, float v) { return u + (v - u) * (p - a) / (b - a); };
                // Samples at the pixel's centre: from 10 to 14 with u from 0 to 4, pixel 11 gives
                // 1.5, hence texel 1.
                float u = at(float(x) + 0.5f, from.x, to.x, low.uv.x, high.uv.x);
                float v = at(float(y) + 0.5f, from.y, to.y, low.uv.y, high.uv.y);
                Color texel = UnpackColor(texels.At(int(u), int(v))) * color;
                Color below = UnpackColor(on.At(x, y));
                // Blending towards an opaque colour keeps an opaque picture opaque.
                on.At(x, y) = PackColor(Lerp(below, texel.WithAlpha(1), texel.a));
            }
        }
    }
}

}  // namespace Engine
