#pragma once

#include <memory>
#include <vector>

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"

namespace Engine {

/// What a graphic draws, in the units of its rectangle: four corners for each quad. Kept until the graphic changes.
struct BrushMesh {
    struct Vertex {
        Vector2 position;
        /// Texels of the atlas, or shares of the part's own texture.
        Vector2 uv;
        uint32_t color;
    };
    struct Part {
        std::shared_ptr<Texture> texture;  // null means the atlas
        /// Its corners belong on whole pixels.
        bool snaps;
        uint32_t vertexCount;
    };
    std::vector<Vertex> vertices;
    std::vector<Part> parts;
    Vector2 low, high;
    /// The graphic's rectangle that it was made for.
    Rect area;
    /// Pixels per unit that it was made for, and the state of the atlas.
    float scale = 0;
    uint32_t atlas = 0;

    void Clear() {
        vertices.clear();
        parts.clear();
    }
    Vertex* AddQuad(const std::shared_ptr<Texture>& texture, bool snaps) {
        if (parts.empty() || parts.back().texture != texture || parts.back().snaps != snaps) {
            parts.push_back({texture, snaps, 0});
        }
        parts.back().vertexCount += 4;
        vertices.resize(vertices.size() + 4);
        return &vertices[vertices.size() - 4];
    }
};

}  // namespace Engine
