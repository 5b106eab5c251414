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

/// Ground as a grid of heights over a rectangle of the xz plane. It never changes, so any number of worlds on any
/// threads can share one.
class HeightField {
public:
    /// Rows of samplesX heights from the rectangle's lowest z to its highest (Rect's y is z here). Throws when there
    /// are fewer than 2 × 2 or their number is not samplesX × samplesZ.
    HeightField(Rect area, int samplesX, int samplesZ, std::vector<float> heights);

    const Rect& Area() const { return area; }
    int SamplesX() const { return samplesX; }
    int SamplesZ() const { return samplesZ; }
    const std::vector<float>& Heights() const { return heights; }
    float Lowest() const { return lowest; }
    float Highest() const { return highest; }
    /// Of the triangles (a cell's two share the edge from its lowest x and z to its highest); beyond the rectangle that
    /// of its edge.
    float HeightAt(float x, float z) const;

private:
    friend struct Detail::FieldWalk;
    /// The highest point of each cell, in groups of 2 × 2. A group is one cell of the next level; the last has one
    /// group. The first level's cells are groups of 2 × 2 of the field's, whose heights tell the same.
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

/// Triangles, or the hull around them. It never changes, so any number of worlds on any threads can share one.
class CollisionMesh {
public:
    /// Three indexes a triangle; its front is where the corners run clockwise. Without triangles it serves only as a
    /// hull. Throws when an index is out of range.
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

/// {"vertices": [[x, y, z], …], "triangles": [0, 1, 2, …]}
template <>
struct JsonForm<std::shared_ptr<const CollisionMesh>> {
    static void Read(const Json& json, std::shared_ptr<const CollisionMesh>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const CollisionMesh>& value, const JsonWriter& writer);
};
/// {"x": 0, "z": 0, "width": 10, "depth": 10, "samplesX": 2, "samplesZ": 2, "heights": [0, 0, 1, 0]}
template <>
struct JsonForm<std::shared_ptr<const HeightField>> {
    static void Read(const Json& json, std::shared_ptr<const HeightField>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const HeightField>& value, const JsonWriter& writer);
};

}  // namespace Engine
