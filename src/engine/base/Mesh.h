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
    /// Red in the lowest byte, opacity in the highest.
    uint32_t color = 0xFFFFFFFF;

    friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};

/// Triangles as plain data. The graphics device gets them when they are first drawn; call Changed after a later edit.
/// Front faces are clockwise. Every index is a vertex, 65535 too.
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
    /// None means one part of all indices.
    std::vector<Part> parts;
    Bounds bounds;

    Mesh() = default;
    explicit Mesh(std::string name) : name(std::move(name)) {}
    /// The copy is uploaded on its own.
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
    /// Smooth ones, from the faces around each vertex.
    void ComputeNormals();
    /// Makes a device that has an older state of the data take it again.
    void Changed() { ++version; }

    static std::shared_ptr<Mesh> Cube(float side = 1);
    static std::shared_ptr<Mesh> Sphere(float radius = 0.5f, int segments = 24);
    /// Faces back, towards a viewer who looks forward.
    static std::shared_ptr<Mesh> Quad(float side = 1);

    /// What a device keeps of the mesh.
    struct Uploaded {
        virtual ~Uploaded() = default;
    };
    mutable std::shared_ptr<Uploaded> uploaded;
    uint32_t Version() const { return version; }

private:
    uint32_t version = 0;
};

/// In content files: "cube", "sphere" or "quad", of one unit each. Others come from code.
template <>
struct JsonForm<std::shared_ptr<const Mesh>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<const Mesh>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<const Mesh>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
