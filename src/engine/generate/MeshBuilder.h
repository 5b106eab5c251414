#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Mesh.h"
#include "engine/base/Picture.h"

namespace Engine {

/// Adds the triangles of another mesh, first scaled, then rotated, then moved.
void Append(Mesh& mesh, const Mesh& other, Vector3 position = {}, Quaternion rotation = {}, float scale = 1);

/// Returns points of a ring around the z axis, starting at the top, clockwise as seen from behind. The shape is an
/// ellipse if box is 0, a rectangle if it is 1, and something in between for other values. A positive rake leans the
/// upper edge forward.
std::vector<Vector3> RoundedRing(Vector3 center, float halfWidth, float halfHeight, float box, int count,
                                 float rake = 0);

/// Collects faces for a mesh and computes its normals. An edge is smooth if its faces meet at a small angle, and sharp
/// otherwise.
class MeshBuilder {
public:
    struct Corner {
        Vector3 position;
        Vector2 uv;
    };

    /// Sets the colour of faces that are added later.
    void SetColor(Color color) { faceColor = PackColor(color); }

    void Triangle(Corner a, Corner b, Corner c);
    /// Adds two triangles. The corners must be clockwise as seen from the front, as for Triangle.
    void Quad(Corner a, Corner b, Corner c, Corner d);
    void Triangle(Vector3 a, Vector3 b, Vector3 c) { Triangle(Corner{a, {}}, Corner{b, {}}, Corner{c, {}}); }
    void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
        Quad(Corner{a, {}}, Corner{b, {}}, Corner{c, {}}, Corner{d, {}});
    }
    /// Connects two rings with the same number of points. Both must be clockwise as seen from the side of the first
    /// one.
    void Band(std::span<const Vector3> from, std::span<const Vector3> to);
    /// Fills a ring with triangles around its centre. It must be clockwise as seen from outside.
    void Cap(std::span<const Vector3> ring);
    /// Connects several rings to a hull, which can be closed at both ends. The rings must be clockwise as seen from the
    /// side of the first one.
    void Loft(const std::vector<std::vector<Vector3>>& rings, bool closeFirst, bool closeLast);
    void Box(Vector3 center, Vector3 size);

    void Add(const MeshBuilder& other);
    /// Adds the faces of another builder, mirrored along the x axis.
    void AddMirrored(const MeshBuilder& other);

    bool Empty() const { return corners.empty(); }
    /// Returns the mesh. Edges are sharp if their faces meet at more than creaseDegrees.
    std::shared_ptr<Mesh> Finish(float creaseDegrees = 40) const;

    /// Every three corners form a face.
    std::vector<Corner> corners;
    std::vector<uint32_t> faceColors;

private:
    uint32_t faceColor = 0xFFFFFFFF;
};

}  // namespace Engine
