/*
 * Builds the bounds, normals and basic shapes of triangle meshes, and picks a shape by its name in
 * JSON. Each shape fills a new mesh with vertices and clockwise indices, then computes its bounds
 * last, since these come from the finished vertices. Normals are set directly for shapes; other
 * meshes can derive them from their triangles.
 */
#include "engine/base/Mesh.h"

namespace Engine {

void Mesh::ComputeBounds() {
    if (vertices.empty()) {
        bounds = {};
        return;
    }
    // Starting from a vertex, not from zero, keeps the origin out of boxes that don't reach it: x
    // from 2 to 6 gives centre 4 and extent 2.
    Vector3 low = vertices[0].position, high = low;
    for (auto& vertex : vertices) {
        Vector3 p = vertex.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    bounds = {(low + high) * 0.5f, (high - low) * 0.5f};
}

void Mesh::ComputeNormals() {
    for (auto& vertex : vertices) vertex.normal = {};
    // Comparing i + 2 skips an incomplete last triangle and avoids the unsigned wrap of size() - 2
    // on an empty list.
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        MeshVertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
        // The cross product is twice as long as the triangle's area, so large faces weigh more in
        // the sum. Clockwise corners make it point outwards.
        Vector3 face = Cross(b.position - a.position, c.position - a.position);
        a.normal += face;
        b.normal += face;
        c.normal += face;
    }
    for (auto& vertex : vertices) vertex.normal = Normalized(vertex.normal);
}

namespace {
// right and up reach from the centre to the edges, so they are half a side long.
void AddQuad(Mesh& mesh, Vector3 center, Vector3 right, Vector3 up, Vector3 normal) {
    auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.push_back({center - right - up, normal, {0, 0}});
    mesh.vertices.push_back({center - right + up, normal, {0, 1}});
    mesh.vertices.push_back({center + right + up, normal, {1, 1}});
    mesh.vertices.push_back({center + right - up, normal, {1, 0}});
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}
}  // namespace

std::shared_ptr<Mesh> Mesh::Cube(float side) {
    auto mesh = std::make_shared<Mesh>("Cube");
    float half = side / 2;
    for (Vector3 normal : {Vector3{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}}) {
        // The top and bottom faces can't use y as up, because it is parallel to their normal and
        // the cross product would be zero.
        Vector3 up = normal.y == 0 ? Vector3{0, 1, 0} : Vector3{0, 0, normal.y};
        AddQuad(*mesh, normal * half, Cross(up, -normal) * half, up * half, normal);
    }
    mesh->ComputeBounds();
    return mesh;
}

std::shared_ptr<Mesh> Mesh::Quad(float side) {
    auto mesh = std::make_shared<Mesh>("Quad");
    AddQuad(*mesh, {}, {side / 2, 0, 0}, {0, side / 2, 0}, {0, 0, -1});
    mesh->ComputeBounds();
    return mesh;
}

std::shared_ptr<Mesh> Mesh::Sphere(float radius, int segments) {
    auto mesh = std::make_shared<Mesh>("Sphere");
    int rings = segments / 2;
    for (int ring = 0; ring <= rings; ++ring) {
        float latitude = Pi * (float(ring) / float(rings) - 0.5f);
        // The last column repeats the first one's positions with u = 1 instead of 0, so the
        // texture doesn't run backwards across the seam. 24 segments give 13 rows of 25 vertices.
        for (int i = 0; i <= segments; ++i) {
            float longitude = 2 * Pi * float(i) / float(segments);
            Vector3 normal{std::cos(latitude) * std::sin(longitude), std::sin(latitude),
                           std::cos(latitude) * std::cos(longitude)};
            mesh->vertices.push_back(
                {normal * radius, normal, {float(i) / float(segments), float(ring) / float(rings)}});
        }
    }
    for (int ring = 0; ring < rings; ++ring) {
        for (int i = 0; i < segments; ++i) {
            // b lies one row above a.
            auto a = uint32_t(ring * (segments + 1) + i), b = a + uint32_t(segments) + 1;
            // Seen from outside, longitude increases to the left.
            for (uint32_t index : {a + 1, b + 1, b, a + 1, b, a}) mesh->indices.push_back(index);
        }
    }
    mesh->ComputeBounds();
    return mesh;
}

void JsonForm<std::shared_ptr<const Mesh>>::Read(const Json& json, std::shared_ptr<const Mesh>& value,
                                                 JsonReader& reader) {
    std::string name = Detail::ReadText(json, reader);
    if (name == "cube")
        value = Mesh::Cube();
    else if (name == "sphere")
        value = Mesh::Sphere();
    else if (name == "quad")
        value = Mesh::Quad();
    else
        reader.Fail("there is no mesh " + name);
}

}  // namespace Engine
