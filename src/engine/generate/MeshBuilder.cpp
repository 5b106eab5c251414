/*
 * Builds meshes from loose triangles. The shape functions all end in Triangle, which stores three
 * corners and one colour per face, so corners must stay three times as long as faceColors. Finish
 * then finds corners that share a position, computes their normals from the faces around them and
 * merges equal vertices. Append works on finished meshes instead and keeps their normals, apart
 * from turning them.
 */
#include "engine/generate/MeshBuilder.h"

#include <algorithm>
#include <bit>

#include "engine/generate/StableMath.h"

namespace Engine {

// The meshes must be two different objects, because the loop reads one while the other grows. An
// empty mesh must leave early, since the bounds start at its first vertex.
void Append(Mesh& mesh, const Mesh& other, Vector3 position, Quaternion rotation, float scale) {
    if (other.vertices.empty()) return;
    uint32_t first = uint32_t(mesh.vertices.size());
    const auto lowest = [](Vector3 a, Vector3 b) {
        return Vector3{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
    };
    const auto highest = [](Vector3 a, Vector3 b) {
        return Vector3{std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
    };
    // Extends the bounds by the new vertices only, because whole forests are built by many such calls.
    Vector3 low = position + rotation * (other.vertices[0].position * scale), high = low;
    // Relies on correct bounds of what is already there. An empty mesh has none, so its bounds
    // start at the first new vertex instead of the origin.
    if (first > 0) {
        low = mesh.bounds.center - mesh.bounds.extents;
        high = mesh.bounds.center + mesh.bounds.extents;
    }
    for (MeshVertex vertex : other.vertices) {
        vertex.position = position + rotation * (vertex.position * scale);
        // The scale is the same along all axes, so normals need only the rotation.
        vertex.normal = rotation * vertex.normal;
        low = lowest(low, vertex.position);
        high = highest(high, vertex.position);
        mesh.vertices.push_back(vertex);
    }
    // Indices count from the start of their own mesh: after 100 existing vertices, index 3 becomes
    // 103.
    for (uint32_t index : other.indices) mesh.indices.push_back(first + index);
    mesh.bounds = {(low + high) * 0.5f, (high - low) * 0.5f};
}

std::vector<Vector3> RoundedRing(Vector3 center, float halfWidth, float halfHeight, float box, int count, float rake) {
    std::vector<Vector3> ring;
    // An exponent below 1 pushes points outwards to the corners. At 45° both coordinates are 0.707
    // for box 0 (power 1), but 0.91 for box 1 (power 0.28).
    float power = 1 - 0.72f * box;
    for (int i = 0; i < count; ++i) {
        // The half step puts points beside the axes rather than on them: with a count of 4 they
        // lie at 45°, 135° and so on, at the corners of a box.
        float turn = (float(i) + 0.5f) / float(count) * 2 * Pi, across = Stable::Sin(turn), along = Stable::Cos(turn);
        // The power is taken of the magnitude, and the sign is put back afterwards.
        float x = std::copysign(Stable::Pow(std::fabs(across), power), across);
        float y = std::copysign(Stable::Pow(std::fabs(along), power), along);
        ring.push_back(center + Vector3{halfWidth * x, halfHeight * y, rake * y});
    }
    return ring;
}

// Drops faces with two equal corners, along with their colour. Shapes may therefore collapse an
// edge to a point: a Quad with two equal neighbouring corners leaves one triangle.
void MeshBuilder::Triangle(Corner a, Corner b, Corner c) {
    if (a.position == b.position || b.position == c.position || c.position == a.position) return;
    corners.insert(corners.end(), {a, b, c});
    faceColors.push_back(faceColor);
}

void MeshBuilder::Quad(Corner a, Corner b, Corner c, Corner d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
}

// The last point connects to the first again: with 8 points, 7 is followed by 0.
void MeshBuilder::Band(std::span<const Vector3> from, std::span<const Vector3> to) {
    for (size_t i = 0, count = from.size(); i < count; ++i) {
        size_t next = (i + 1) % count;
        Quad(from[i], to[i], to[next], from[next]);
    }
}

// The fan starts at the average of the points, so the ring must be visible from there without
// crossing its own edge.
void MeshBuilder::Cap(std::span<const Vector3> ring) {
    Vector3 middle;
    for (Vector3 point : ring) middle += point;
    middle /= float(ring.size());
    for (size_t i = 0; i < ring.size(); ++i) Triangle(middle, ring[i], ring[(i + 1) % ring.size()]);
}

void MeshBuilder::Loft(const std::vector<std::vector<Vector3>>& rings, bool closeFirst, bool closeLast) {
    for (size_t i = 0; i + 1 < rings.size(); ++i) Band(rings[i], rings[i + 1]);
    if (closeFirst) Cap(rings.front());
    // The last ring is seen from the other side, so its order is reversed to make the cap face
    // outwards. Closing an end needs at least one ring.
    if (closeLast) Cap(std::vector(rings.back().rbegin(), rings.back().rend()));
}

// The faces are top, bottom, -z, +z, -x and +x, each clockwise as seen from outside.
void MeshBuilder::Box(Vector3 center, Vector3 size) {
    Vector3 h = size / 2;
    auto at = [&](float x, float y, float z) { return center + Vector3{x * h.x, y * h.y, z * h.z}; };
    Quad(at(-1, 1, -1), at(-1, 1, 1), at(1, 1, 1), at(1, 1, -1));
    Quad(at(-1, -1, 1), at(-1, -1, -1), at(1, -1, -1), at(1, -1, 1));
    Quad(at(-1, -1, -1), at(-1, 1, -1), at(1, 1, -1), at(1, -1, -1));
    Quad(at(1, -1, 1), at(1, 1, 1), at(-1, 1, 1), at(-1, -1, 1));
    Quad(at(-1, -1, 1), at(-1, 1, 1), at(-1, 1, -1), at(-1, -1, -1));
    Quad(at(1, -1, -1), at(1, 1, -1), at(1, 1, 1), at(1, -1, 1));
}

void MeshBuilder::Add(const MeshBuilder& other) {
    corners.insert(corners.end(), other.corners.begin(), other.corners.end());
    faceColors.insert(faceColors.end(), other.faceColors.begin(), other.faceColors.end());
}

void MeshBuilder::AddMirrored(const MeshBuilder& other) {
    for (size_t i = 0; i < other.corners.size(); i += 3) {
        // Mirroring turns clockwise into anticlockwise. Swapping the last two corners makes the
        // faces point outwards again.
        for (size_t k : {0, 2, 1}) {
            Corner corner = other.corners[i + k];
            corner.position.x = -corner.position.x;
            corners.push_back(corner);
        }
    }
    faceColors.insert(faceColors.end(), other.faceColors.begin(), other.faceColors.end());
}

namespace {
/// Sorts corners by x, y, z and index. Packs them into two integers, because sorting takes most of the time that a mesh
/// needs.
class PlacedCorner {
public:
    // The number fills the low bits, so that no two entries are equal and the sorted order is the
    // same with every implementation of std::sort.
    PlacedCorner(Vector3 place, uint32_t number)
        : xy(uint64_t(InOrder(place.x)) << 32 | InOrder(place.y)), zNumber(uint64_t(InOrder(place.z)) << 32 | number) {}

    uint32_t Corner() const { return uint32_t(zNumber); }
    bool IsBeside(const PlacedCorner& other) const { return xy == other.xy && zNumber >> 32 == other.zNumber >> 32; }
    bool operator<(const PlacedCorner& other) const { return xy != other.xy ? xy < other.xy : zNumber < other.zNumber; }

private:
    static uint32_t InOrder(float value) {
        const auto bits = std::bit_cast<uint32_t>(value + 0.0f);  // turns -0 into 0
        // Makes unsigned comparison follow the order of the floats. Positive values get the top
        // bit, negative ones are inverted: -2 becomes 0x3FFFFFFF, -1 becomes 0x407FFFFF and 1
        // becomes 0xBF800000.
        return bits >> 31 ? ~bits : bits | 1u << 31;
    }
    uint64_t xy, zNumber;
};
}  // namespace

std::shared_ptr<Mesh> MeshBuilder::Finish(float creaseDegrees) const {
    size_t faces = faceColors.size();
    std::vector<Vector3> faceNormals(faces);  // the length of each normal is twice the face's area
    for (size_t f = 0; f < faces; ++f) {
        Vector3 a = corners[f * 3].position;
        faceNormals[f] = Cross(corners[f * 3 + 1].position - a, corners[f * 3 + 2].position - a);
    }
    std::vector<PlacedCorner> order;
    order.reserve(corners.size());
    for (const Corner& corner : corners) order.emplace_back(corner.position, uint32_t(order.size()));
    std::sort(order.begin(), order.end());

    auto mesh = std::make_shared<Mesh>();
    mesh->indices.resize(corners.size());
    float limit = Stable::Cos(creaseDegrees * DegreesToRadians);
    // Each round handles the corners at one position, which the sort has put next to each other.
    for (size_t begin = 0, end; begin < order.size(); begin = end) {
        for (end = begin + 1; end < order.size() && order[end].IsBeside(order[begin]);) ++end;
        size_t firstVertex = mesh->vertices.size();
        for (size_t i = begin; i < end; ++i) {
            uint32_t corner = order[i].Corner();
            Vector3 own = faceNormals[corner / 3], sum;
            for (size_t j = begin; j < end; ++j) {
                Vector3 other = faceNormals[order[j].Corner() / 3];
                // Compares the cosine of the angle without normalizing. At 40° the limit is 0.766,
                // so faces that meet at 30° (0.866) are blended and those of a cube (0) are not.
                // Large faces weigh more, because the normals aren't normalized yet. A face
                // without area passes the test but adds nothing.
                if (Dot(own, other) >= limit * std::sqrt(LengthSquared(own) * LengthSquared(other))) sum += other;
            }
            float length = Length(sum);
            MeshVertex vertex{corners[corner].position, length > 0 ? sum / length : Vector3::Up, corners[corner].uv,
                              faceColors[corner / 3]};
            // Searches only the vertices of this position. Corners that differ in normal, uv or
            // colour keep separate vertices.
            size_t found = firstVertex;
            while (found < mesh->vertices.size() && !(mesh->vertices[found] == vertex)) ++found;
            if (found == mesh->vertices.size()) mesh->vertices.push_back(vertex);
            // Writes to the corner's original place, so the faces keep the order in which they
            // were added.
            mesh->indices[corner] = uint32_t(found);
        }
    }
    mesh->ComputeBounds();
    return mesh;
}

}  // namespace Engine
