#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/base/Picture.h"

namespace Engine {

/// Adds another mesh's triangles, scaled, turned and moved.
void Append(Mesh& mesh, const Mesh& other, Vector3 position = {}, Quaternion rotation = {}, float scale = 1);

/// Points around the z axis from the top, clockwise as seen from behind: between an ellipse (box 0) and a rectangle
/// (1). rake leans the upper edge forward.
std::vector<Vector3> RoundedRing(Vector3 center, float halfWidth, float halfHeight, float box, int count,
                                 float rake = 0);

/// Collects faces and then finds normals: faces that meet at a small angle share a smooth edge, others a sharp one.
class MeshBuilder {
public:
    struct Corner {
        Vector3 position;
        Vector2 uv;
    };

    /// The colour of the faces that follow.
    void SetColor(Color color) { faceColor = PackColor(color); }

    void Triangle(Corner a, Corner b, Corner c);
    /// Corners clockwise.
    void Quad(Corner a, Corner b, Corner c, Corner d);
    void Triangle(Vector3 a, Vector3 b, Vector3 c) { Triangle(Corner{a, {}}, Corner{b, {}}, Corner{c, {}}); }
    void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
        Quad(Corner{a, {}}, Corner{b, {}}, Corner{c, {}}, Corner{d, {}});
    }
    /// A skin between two rings with equally many points, both clockwise as seen from the first one's side.
    void Band(std::span<const Vector3> from, std::span<const Vector3> to);
    /// Closes a ring with a fan around its middle; clockwise as seen from outside.
    void Cap(std::span<const Vector3> ring);
    /// A skin over several rings, clockwise as seen from the first one's side, with lids or without.
    void Loft(const std::vector<std::vector<Vector3>>& rings, bool closeFirst, bool closeLast);
    void Box(Vector3 center, Vector3 size);

    void Add(const MeshBuilder& other);
    /// Adds the faces of another builder as a mirror shows them, left for right.
    void AddMirrored(const MeshBuilder& other);

    bool Empty() const { return corners.empty(); }
    std::shared_ptr<Mesh> Finish(float creaseDegrees = 40) const;

    /// Every three are a face.
    std::vector<Corner> corners;
    std::vector<uint32_t> faceColors;

private:
    uint32_t faceColor = 0xFFFFFFFF;
};

}  // namespace Engine
