#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Texture.h"

namespace Engine {

class Material;

/// A corner of a triangle. The position is in pixels from the lower left corner of the target or, if the command has a
/// matrix, in that matrix's units.
struct PaintVertex {
    Vector2 position;
    Vector2 uv;
    /// Red is the lowest byte, opacity the highest. Not premultiplied.
    uint32_t color = 0xFFFFFFFF;
};

/// A range of triangles that are drawn with the same settings.
struct PaintCommand {
    enum Mode : uint8_t {
        Picture,  // texture × colour; without a texture, just the colour
        Glyph     // text: the texture's red channel is the opacity
    };
    const Texture* texture = nullptr;
    /// Replaces the UI's default material. Its shader reads the texture as "_MainTex".
    const Material* material = nullptr;
    Mode mode = Picture;
    uint32_t firstIndex = 0, indexCount = 0;
    /// Visible area in pixels of the target.
    Rect clip;
    /// Index of a matrix that converts positions to clip space, for UIs that are part of the 3D scene. -1 if positions
    /// are in pixels.
    int matrix = -1;
};

/// The triangles of a UI, from back to front. Reuse the list in each frame, so that drawing allocates nothing.
struct PaintList {
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<PaintCommand> commands;
    std::vector<Matrix4> matrices;

    void Clear() {
        vertices.clear();
        indices.clear();
        commands.clear();
        matrices.clear();
    }
};

}  // namespace Engine
