#pragma once

#include <memory>
#include <vector>

#include "engine/base/Picture.h"
#include "engine/render/Texture.h"

namespace Engine {

/// The quads that a Graphic draws, with four vertices each, in the units of its rectangle. Cached until the graphic
/// changes.
struct BrushMesh {
    struct Vertex {
        Vector2 position;
        /// Texture coordinates: in texels if the part uses the atlas, otherwise from 0 to 1.
        Vector2 uv;
        uint32_t color;
    };
    struct Part {
        std::shared_ptr<Texture> texture;  // null for the atlas
        /// Moves the vertices to whole screen pixels.
        bool snaps;
        uint32_t vertexCount;
    };
    std::vector<Vertex> vertices;
    std::vector<Part> parts;
    Vector2 low, high;
    /// Rectangle of the graphic when the mesh was made.
    Rect area;
    /// Pixels per unit and Atlas::Generation() when the mesh was made. A scale of 0 marks the mesh as outdated.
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
