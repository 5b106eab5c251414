#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Texture.h"

namespace Engine {

class Material;

/// One corner of a flat shape. Positions are pixels of the target from its lower left corner, or units of the command's
/// matrix.
struct PaintVertex {
    Vector2 position;
    Vector2 uv;
    /// Red in the lowest byte, opacity in the highest; not premultiplied.
    uint32_t color = 0xFFFFFFFF;
};

/// Triangles that share their state.
struct PaintCommand {
    enum Mode : uint8_t {
        Picture,  // texture × colour; no texture means white
        Glyph     // the texture's red is the coverage
    };
    const Texture* texture = nullptr;
    /// Instead of the interface's own shader; gets the texture as "_MainTex".
    const Material* material = nullptr;
    Mode mode = Picture;
    uint32_t firstIndex = 0, indexCount = 0;
    /// In pixels of the target; nothing outside is drawn.
    Rect clip;
    /// Into clip space, for canvases that stand in the world; -1 means pixels.
    int matrix = -1;
};

/// What an interface wants drawn, from back to front. Kept and refilled, so that drawing allocates nothing.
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
