#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

namespace Detail {
struct FieldWalk;
struct MeshParts;
}  // namespace Detail

/// Terrain as a grid of heights over a rectangle of the xz plane. Immutable, so worlds on different threads can share
/// one.
class HeightField {
public:
    /// Takes the heights in rows of samplesX values, starting at the lowest x and z. The y of `area` is the world's z.
    /// Throws if the area is empty, if there are fewer than 2 × 2 samples, or if their number isn't samplesX ×
    /// samplesZ.
    HeightField(Rect area, int samplesX, int samplesZ, std::vector<float> heights);

    const Rect& Area() const { return area; }
    int SamplesX() const { return samplesX; }
    int SamplesZ() const { return samplesZ; }
    const std::vector<float>& Heights() const { return heights; }
    float Lowest() const { return lowest; }
    float Highest() const { return highest; }
    /// Returns the height of the surface. Outside the area, returns the height at its nearest edge. Each cell consists
    /// of two triangles, split along the diagonal between the corners of its highest x and its highest z. Terrain is
    /// drawn with the same triangles.
    float HeightAt(float x, float z) const;

private:
    friend struct Detail::FieldWalk;
    /// One level of a pyramid of maximum heights, which lets queries skip terrain that is too low. Each cell covers
    /// four cells of the level before it or, in the first level, of the field. `highest` contains the cells in groups
    /// of four; the last level has a single group.
    struct Level {
        int groupsX, groupsZ;
        std::vector<std::array<float, 4>> highest;
    };

    Rect area;
    int samplesX, samplesZ;
    Vector2 cellSize;
    std::vector<float> heights;
    std::vector<Level> levels;
    float lowest, highest;
};

/// A triangle mesh together with its convex hull. Immutable, so worlds on different threads can share one.
class CollisionMesh {
public:
    /// Takes three vertex indexes for each triangle, clockwise as seen from the front. Without triangles, the mesh can
    /// only be used as a convex hull. Throws if there are no vertices or an index is out of range.
    CollisionMesh(std::vector<Vector3> vertices, std::vector<uint32_t> triangles = {});
    ~CollisionMesh();

    const std::vector<Vector3>& Vertices() const { return vertices; }
    const std::vector<uint32_t>& Triangles() const { return triangles; }
    Vector3 Low() const { return low; }
    Vector3 High() const { return high; }

    const Detail::MeshParts& Parts() const { return *parts; }

private:
    std::vector<Vector3> vertices;
    std::vector<uint32_t> triangles;
    Vector3 low, high;
    std::unique_ptr<Detail::MeshParts> parts;
};

/// JSON form: {"vertices": [[x, y, z], …], "triangles": [0, 1, 2, …]}
template <>
struct JsonForm<std::shared_ptr<const CollisionMesh>> {
    static void Read(const Json& json, std::shared_ptr<const CollisionMesh>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const CollisionMesh>& value, const JsonWriter& writer);
};
/// JSON form: {"x": 0, "z": 0, "width": 10, "depth": 10, "samplesX": 2, "samplesZ": 2, "heights": [0, 0, 1, 0]}
template <>
struct JsonForm<std::shared_ptr<const HeightField>> {
    static void Read(const Json& json, std::shared_ptr<const HeightField>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const HeightField>& value, const JsonWriter& writer);
};

}  // namespace Engine
