#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace Engine {

struct MeshVertex {
    Vector3 position;
    Vector3 normal;
    Vector2 uv;
    /// Red is in the lowest byte, opacity in the highest.
    uint32_t color = 0xFFFFFFFF;

    friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};

/// Triangles as plain data. The graphics device uploads them when they are first drawn; call Changed after later edits.
/// Front faces are clockwise.
class Mesh {
public:
    /// A range of the indices that is drawn with one material.
    struct Part {
        uint32_t firstIndex = 0, indexCount = 0;

        friend bool operator==(const Part&, const Part&) = default;
    };

    std::string name;
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;
    /// If empty, all indices form one part.
    std::vector<Part> parts;
    Bounds bounds;

    Mesh() = default;
    explicit Mesh(std::string name) : name(std::move(name)) {}
    /// Copies the data. The graphics device uploads the copy separately.
    Mesh(const Mesh& other)
        : name(other.name),
          vertices(other.vertices),
          indices(other.indices),
          parts(other.parts),
          bounds(other.bounds) {}
    Mesh& operator=(const Mesh&) = delete;

    int PartCount() const { return parts.empty() ? 1 : int(parts.size()); }
    Part PartAt(int index) const { return parts.empty() ? Part{0, uint32_t(indices.size())} : parts[size_t(index)]; }

    void ComputeBounds();
    /// Sets smooth normals: each vertex receives the average direction of the faces that share it.
    void ComputeNormals();
    /// Makes graphics devices upload the data again. Call it after editing a mesh that has been drawn.
    void Changed() { ++version; }

    static std::shared_ptr<Mesh> Cube(float side = 1);
    static std::shared_ptr<Mesh> Sphere(float radius = 0.5f, int segments = 24);
    /// Returns a square that faces backwards (-z), towards a viewer who looks forward.
    static std::shared_ptr<Mesh> Quad(float side = 1);

    /// The graphics device's copy of the mesh.
    struct Uploaded {
        virtual ~Uploaded() = default;
    };
    mutable std::shared_ptr<Uploaded> uploaded;
    uint32_t Version() const { return version; }

private:
    uint32_t version = 0;
};

/// Content files can name a "cube", "sphere" or "quad" with a size of 1. All other meshes are set in code.
template <>
struct JsonForm<std::shared_ptr<const Mesh>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<const Mesh>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const Mesh>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
