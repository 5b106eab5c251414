/*
 * Prepares terrain and triangle meshes for collision queries and converts both from and to JSON.
 * The constructors check their input and then compute everything derived from it: a pyramid of
 * maximum heights for terrain, and bounds, a convex hull and a Bullet tree for meshes. JSON holds
 * only the source data, so reading it runs the same constructors, and Make turns their exceptions
 * into reader errors.
 */
#include "engine/physics/StaticShapes.h"

#include <LinearMath/btConvexHullComputer.h>

#include "engine/physics/MeshParts.h"

namespace Engine {

HeightField::HeightField(Rect area, int samplesX, int samplesZ, std::vector<float> given)
    : area(area), samplesX(samplesX), samplesZ(samplesZ), heights(std::move(given)) {
    // Uses `heights`, since `given` has been moved from. Writing !(width > 0) instead of width <=
    // 0 also rejects NaN.
    if (samplesX < 2 || samplesZ < 2 || heights.size() != size_t(samplesX) * size_t(samplesZ) || !(area.width > 0) ||
        !(area.height > 0)) {
        throw std::invalid_argument("a height field needs an area and samplesX × samplesZ heights, at least 2 × 2");
    }
    // A row of n samples has n - 1 cells: a width of 10 with 3 samples gives cells of 5.
    cellSize = {area.width / float(samplesX - 1), area.height / float(samplesZ - 1)};
    lowest = *std::min_element(heights.begin(), heights.end());
    highest = *std::max_element(heights.begin(), heights.end());

    // Half the number of field cells, rounded up: 6 samples make 5 cells, which need 3 cells in
    // the first level.
    int cellsX = samplesX / 2, cellsZ = samplesZ / 2;
    // Returns the maximum for one cell of the level being built. The first level reads samples;
    // later ones read the group with the same position in the level before.
    auto highestOf = [&](int x, int z) {
        if (levels.empty()) {
            // Two field cells span three samples, so neighbours share their border samples. With 6
            // samples, x = 2 covers 4 to 5, because the end is limited to the last sample.
            const int lastX = std::min(2 * x + 2, samplesX - 1), lastZ = std::min(2 * z + 2, samplesZ - 1);
            float result = -std::numeric_limits<float>::max();
            for (int row = 2 * z; row <= lastZ; ++row) {
                const float* start = &heights[size_t(row) * size_t(samplesX)];
                result = std::max(result, *std::max_element(start + 2 * x, start + lastX + 1));
            }
            return result;
        }
        const auto& group = levels.back().highest[size_t(z * levels.back().groupsX + x)];
        return *std::max_element(group.begin(), group.end());
    };
    do {
        Level level{(cellsX + 1) / 2, (cellsZ + 1) / 2, {}};
        // Fills places in a group beyond the edge of an odd level, so that they never raise a
        // maximum.
        constexpr float None = -std::numeric_limits<float>::max();
        level.highest.assign(size_t(level.groupsX) * size_t(level.groupsZ), {None, None, None, None});
        for (int z = 0; z < cellsZ; ++z) {
            for (int x = 0; x < cellsX; ++x) {
                // The cell at x = 3, z = 1 goes into group 1 of the first row, at place 1 * 2 + 1
                // = 3.
                level.highest[size_t(z / 2 * level.groupsX + x / 2)][size_t(z % 2 * 2 + x % 2)] = highestOf(x, z);
            }
        }
        cellsX = level.groupsX;
        cellsZ = level.groupsZ;
        // Must come after the loops, because highestOf takes the last level in the list as the
        // previous one.
        levels.push_back(std::move(level));
    } while (cellsX > 1 || cellsZ > 1);
}

float HeightField::HeightAt(float x, float z) const {
    // NaN counts as 0.
    auto limit = [](float along, int samples) { return along > 0 ? std::min(along, float(samples - 1)) : 0; };
    float alongX = limit((x - area.x) / cellSize.x, samplesX), alongZ = limit((z - area.y) / cellSize.y, samplesZ);
    // The far edge belongs to the last cell: with 3 samples, position 2 becomes cell 1 with a
    // remainder of 1.
    int cellX = std::min(int(alongX), samplesX - 2), cellZ = std::min(int(alongZ), samplesZ - 2);
    alongX -= float(cellX);
    alongZ -= float(cellZ);
    const float* low = &heights[size_t(cellZ) * size_t(samplesX) + size_t(cellX)];
    const float* high = low + samplesX;
    // Starts at the corner with the lowest x and z, while the other triangle starts at the
    // opposite corner. Both give the same height on the diagonal. For heights 0, 0 and 1, 0, the
    // point (0.75, 0.75) gets 0 + 1 * 0.25 + 0 = 0.25.
    if (alongX + alongZ <= 1) return low[0] + (low[1] - low[0]) * alongX + (high[0] - low[0]) * alongZ;
    return high[1] + (high[0] - high[1]) * (1 - alongX) + (low[1] - high[1]) * (1 - alongZ);
}

/// Returns whether the origin is inside a hull, by the distance of all faces from it.
static bool ContainsOrigin(const btConvexHullComputer& hull) {
    constexpr float Margin = 1e-3f;
    btVector3 middle(0, 0, 0);
    // The average of the vertices lies within the hull, which tells the outer side of each face.
    for (int i = 0; i < hull.vertices.size(); ++i) middle += hull.vertices[i] / float(hull.vertices.size());
    for (int i = 0; i < hull.faces.size(); ++i) {
        const btConvexHullComputer::Edge* const first = &hull.edges[hull.faces[i]];
        const btVector3& corner = hull.vertices[first->getSourceVertex()];
        btVector3 normal(0, 0, 0);
        // Adds the cross products of a fan of triangles around one corner, so faces with more than
        // three corners work too.
        for (auto edge = first->getNextEdgeOfFace(); edge != first; edge = edge->getNextEdgeOfFace()) {
            normal += (hull.vertices[edge->getSourceVertex()] - corner)
                          .cross(hull.vertices[edge->getTargetVertex()] - corner);
        }
        if (normal.dot(middle - corner) > 0) normal = -normal;
        // Compares the distance of the face's plane from the origin with the margin, without
        // dividing by the length. A face without area fails as well.
        if (normal.dot(corner) <= Margin * normal.length()) return false;
    }
    // A hull with no faces passes the loop, and fewer than four can't enclose a volume.
    return hull.faces.size() >= 4;
}

CollisionMesh::CollisionMesh(std::vector<Vector3> givenVertices, std::vector<uint32_t> givenTriangles)
    : vertices(std::move(givenVertices)),
      triangles(std::move(givenTriangles)),
      parts(std::make_unique<Detail::MeshParts>()) {
    if (vertices.empty() || triangles.size() % 3 != 0 ||
        std::any_of(triangles.begin(), triangles.end(), [&](uint32_t index) { return index >= vertices.size(); })) {
        throw std::invalid_argument("a collision mesh needs vertices and three valid indexes for each triangle");
    }
    low = high = vertices[0];
    for (Vector3 v : vertices) {
        low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
        high = {std::max(high.x, v.x), std::max(high.y, v.y), std::max(high.z, v.z)};
    }

    btConvexHullComputer hull;
    // The two zeros mean that the hull isn't shrunk.
    hull.compute(&vertices[0].x, sizeof(Vector3), int(vertices.size()), 0, 0);
    for (int i = 0; i < hull.vertices.size(); ++i) parts->hull.push_back(hull.vertices[i]);
    parts->hullContainsOrigin = ContainsOrigin(hull);
    // The tree stays null, which the queries take as a mesh without a surface.
    if (triangles.empty()) return;

    // Bullet keeps these pointers instead of copying the data, so both vectors must stay unchanged
    // as long as the tree exists.
    btIndexedMesh mesh;
    mesh.m_numTriangles = int(triangles.size() / 3);
    mesh.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(triangles.data());
    mesh.m_triangleIndexStride = 3 * sizeof(uint32_t);
    mesh.m_numVertices = int(vertices.size());
    mesh.m_vertexBase = reinterpret_cast<const unsigned char*>(vertices.data());
    mesh.m_vertexStride = sizeof(Vector3);
    parts->triangles.addIndexedMesh(mesh, PHY_INTEGER);
    // The tree refers to parts->triangles, which therefore has to outlive it.
    parts->tree = std::make_unique<btBvhTriangleMeshShape>(&parts->triangles, true);
}

// Defined here because the header only declares MeshParts, and unique_ptr needs the full type to
// delete it.
CollisionMesh::~CollisionMesh() = default;

namespace {
// Leaves the value as it was if the constructor rejects the parts.
template <class T, class... Parts>
void Make(std::shared_ptr<const T>& value, JsonReader& reader, Parts&&... parts) {
    try {
        value = std::make_shared<T>(std::forward<Parts>(parts)...);
    } catch (const std::invalid_argument& error) {
        reader.Fail(error.what());
    }
}
}  // namespace

void JsonForm<std::shared_ptr<const CollisionMesh>>::Read(const Json& json, std::shared_ptr<const CollisionMesh>& value,
                                                          JsonReader& reader) {
    std::vector<Vector3> vertices;
    std::vector<uint32_t> triangles;
    reader.ReadObject(json, [&](Fields& fields) { fields("vertices", vertices)("triangles", triangles); });
    Make(value, reader, std::move(vertices), std::move(triangles));
}

Json JsonForm<std::shared_ptr<const CollisionMesh>>::Write(const std::shared_ptr<const CollisionMesh>& value,
                                                           const JsonWriter& writer) {
    if (!value) return {};
    return {{"vertices", writer.Write(value->Vertices())}, {"triangles", writer.Write(value->Triangles())}};
}

void JsonForm<std::shared_ptr<const HeightField>>::Read(const Json& json, std::shared_ptr<const HeightField>& value,
                                                        JsonReader& reader) {
    Rect area;
    int samplesX = 0, samplesZ = 0;
    std::vector<float> heights;
    reader.ReadObject(json, [&](Fields& fields) {
        // The rectangle lies in the xz plane, so its y and height are called z and depth in JSON.
        fields("x", area.x)("z", area.y)("width", area.width)("depth", area.height);
        fields("samplesX", samplesX)("samplesZ", samplesZ)("heights", heights);
    });
    Make(value, reader, area, samplesX, samplesZ, std::move(heights));
}

Json JsonForm<std::shared_ptr<const HeightField>>::Write(const std::shared_ptr<const HeightField>& value,
                                                         const JsonWriter& writer) {
    // A null pointer becomes JSON null.
    if (!value) return {};
    const Rect& area = value->Area();
    return {{"x", area.x},
            {"z", area.y},
            {"width", area.width},
            {"depth", area.height},
            {"samplesX", value->SamplesX()},
            {"samplesZ", value->SamplesZ()},
            {"heights", writer.Write(value->Heights())}};
}

}  // namespace Engine
