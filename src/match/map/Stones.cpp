/*
 * Merges the solid props of a terrain into one list of points and one of triangle indices. Rocks
 * and arches are prepared once per shape number and copied to each of their places, while sea
 * stacks are each built separately. Rocks become rough hulls, whereas arches and sea stacks keep
 * their exact faces.
 */
#include "match/map/Stones.h"

#include <algorithm>
#include <array>
#include <map>

#include "art/Props.h"
#include "engine/generate/ParallelRows.h"

namespace Stratolance::Match {

using Engine::Vector3;

namespace {

struct StoneShape {
    std::vector<Vector3> points;
    std::vector<uint32_t> triangles;

    // Appends a copy that is scaled first, then turned around the vertical axis, then moved to its
    // place.
    void Add(const StoneShape& other, const Art::PropPlace& place) {
        // Must be read before the points are appended. The other shape counts its points from 0,
        // so with 14 points already here its index 3 becomes 17.
        const auto first = uint32_t(points.size());
        const auto turn = Engine::Quaternion::AngleAxis(place.heading, Vector3::Up);
        for (Vector3 point : other.points) points.push_back(place.position + turn * (point * place.size));
        for (uint32_t index : other.triangles) triangles.push_back(first + index);
    }
};

StoneShape ExactShape(const Engine::Mesh& mesh) {
    StoneShape shape;
    // Faces that share a corner often have separate vertices for the lighting. Merge them.
    std::map<std::array<float, 3>, uint32_t> corners;
    for (uint32_t index : mesh.indices) {
        const Vector3 place = mesh.vertices[index].position;
        // Only exactly equal coordinates count as the same corner. A known corner keeps its first
        // index, and vertices that no triangle uses are left out.
        const auto [corner, isNew] = corners.try_emplace({place.x, place.y, place.z}, uint32_t(shape.points.size()));
        if (isNew) shape.points.push_back(place);
        shape.triangles.push_back(corner->second);
    }
    return shape;
}

/// Returns a hull of 24 faces around a mesh. There are thousands of rocks, and jets need only their rough shape.
StoneShape RoughHull(const Engine::Mesh& mesh) {
    StoneShape wrap;
    // Appends the vertex that lies farthest in this direction and returns its index. The mesh
    // needs at least one vertex, and the same vertex may be added several times.
    auto addFarthest = [&](Vector3 way) {
        auto nearer = [&](auto& a, auto& b) { return Dot(a.position, way) < Dot(b.position, way); };
        wrap.points.push_back(std::max_element(mesh.vertices.begin(), mesh.vertices.end(), nearer)->position);
        return uint32_t(wrap.points.size() - 1);
    };
    // The order fixes the indices used below: 0 and 1 for right and left, 2 and 3 for up and down,
    // 4 and 5 for forward and back.
    for (Vector3 axis : {Vector3::Right, Vector3::Up, Vector3::Forward}) addFarthest(axis), addFarthest(-axis);
    for (uint32_t octant = 0; octant < 8; ++octant) {
        // The three bits pick one side per axis. Octant 5 is left, up and back, so it joins points
        // 1, 2 and 5.
        const uint32_t left = octant & 1, down = octant >> 1 & 1, back = octant >> 2;
        uint32_t x = left, y = 2 + down, z = 4 + back;
        // Mirroring an odd number of axes reverses the order of the corners. The swap undoes this,
        // so that the faces of all octants wind the same way.
        if ((left + down + back) % 2) std::swap(x, y);
        const uint32_t tip = addFarthest({left ? -1.0f : 1.0f, down ? -1.0f : 1.0f, back ? -1.0f : 1.0f});
        wrap.triangles.insert(wrap.triangles.end(), {x, y, tip, y, z, tip, z, x, tip});
    }
    return wrap;
}

}  // namespace

std::shared_ptr<const Engine::CollisionMesh> MakeStones(const Art::Terrain& terrain) {
    using Art::PropKind, Art::PropPlace;
    std::vector<StoneShape> rocks, arches;
    for (int shape = 0; shape < PropPlace::PropShapes; ++shape) {
        rocks.push_back(RoughHull(*MakeProp(PropKind::Rock, shape)));
        arches.push_back(ExactShape(*MakeProp(PropKind::Arch, shape)));
    }
    StoneShape all;
    std::vector<PropPlace> stacks;
    for (const PropPlace& place : PlaceProps(terrain)) {
        if (place.kind == PropKind::Rock) all.Add(rocks[size_t(place.shape)], place);
        if (place.kind == PropKind::Arch) all.Add(arches[size_t(place.shape)], place);
        if (place.kind == PropKind::SeaStack) stacks.push_back(place);
    }
    // Every sea stack has its own shape, so they take longest and are made in parallel.
    std::vector<StoneShape> shapes(stacks.size());
    // Each step writes only its own element of a vector that already has its full size, so the
    // threads need no lock.
    Engine::ParallelRows(int(stacks.size()), [&](int begin, int end) {
        for (auto i = size_t(begin); i < size_t(end); ++i) {
            shapes[i] = ExactShape(*MakeProp(PropKind::SeaStack, stacks[i].shape));
        }
    });
    // Add changes the shared lists, so this part runs on one thread. It also keeps the order of
    // the points independent of which thread finished first.
    for (size_t i = 0; i < stacks.size(); ++i) all.Add(shapes[i], stacks[i]);
    all.points.shrink_to_fit();
    all.triangles.shrink_to_fit();
    return std::make_shared<Engine::CollisionMesh>(std::move(all.points), std::move(all.triangles));
}

}  // namespace Stratolance::Match
