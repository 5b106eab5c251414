#include "engine/physics/Shape.h"

#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <bit>
#include <cstring>
#include <variant>

#include "engine/physics/Lanes.h"
#include "engine/physics/MeshParts.h"

namespace Engine::Detail {
namespace {
struct Triangle {
    Vector3 a, b, c;
};

Vector3 Least(Vector3 a, Vector3 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
Vector3 Greatest(Vector3 a, Vector3 b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}
Vector3 Absolute(Vector3 v) {
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}
Vector3 Divide(Vector3 v, Vector3 by) {
    return {v.x / by.x, v.y / by.y, v.z / by.z};
}
/// Half the size of the box around a turned box.
Vector3 TurnedHalf(const Shape& shape, Vector3 half) {
    return Absolute(shape.axes[0]) * half.x + Absolute(shape.axes[1]) * half.y + Absolute(shape.axes[2]) * half.z;
}

// Nearest points

Vector3 NearestOnLine(Vector3 point, Vector3 a, Vector3 b) {
    Vector3 line = b - a;
    float square = LengthSquared(line);
    return square > 0 ? a + line * Clamp01(Dot(point - a, line) / square) : a;
}

Vector3 NearestOnTriangle(Vector3 point, const Triangle& t) {
    Vector3 ab = t.b - t.a, ac = t.c - t.a, ap = point - t.a;
    float d1 = Dot(ab, ap), d2 = Dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) return t.a;
    Vector3 bp = point - t.b;
    float d3 = Dot(ab, bp), d4 = Dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) return t.b;
    float vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return t.a + ab * (d1 / (d1 - d3));
    Vector3 cp = point - t.c;
    float d5 = Dot(ab, cp), d6 = Dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) return t.c;
    float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return t.a + ac * (d2 / (d2 - d6));
    float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return t.b + (t.c - t.b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    float scale = 1 / (va + vb + vc);
    return t.a + ab * (vb * scale) + ac * (vc * scale);
}

float DistanceOfLinesSquared(Vector3 a, Vector3 a2, Vector3 b, Vector3 b2) {
    Vector3 along = a2 - a, alongB = b2 - b, between = a - b;
    float lengthA = LengthSquared(along), lengthB = LengthSquared(alongB), f = Dot(alongB, between);
    float s = 0, t = 0;
    if (lengthA > 0) {
        float c = Dot(along, between);
        if (lengthB > 0) {
            float both = Dot(along, alongB), scale = lengthA * lengthB - both * both;
            if (scale > 0) s = Clamp01((both * f - c * lengthB) / scale);
            t = (both * s + f) / lengthB;
            if (t < 0 || t > 1) {
                t = Clamp01(t);
                s = Clamp01((both * t - c) / lengthA);
            }
        } else {
            s = Clamp01(-c / lengthA);
        }
    } else if (lengthB > 0) {
        t = Clamp01(f / lengthB);
    }
    return LengthSquared(between + along * s - alongB * t);
}

Vector3 CapsuleEnd(const Shape& capsule, float sign) {
    return capsule.center + capsule.axes[1] * (capsule.size.y * sign);
}

// Rays and moving spheres against round things: the radius is that of both together.

bool CastAtSphere(const Path& path, Vector3 center, float radius, PathHit& hit) {
    // Seen from the nearest point of the line, which stays exact over long distances.
    Vector3 toStart = path.start - center;
    float along = -Dot(toStart, path.direction);
    if (along <= 0 || LengthSquared(toStart) <= radius * radius) return false;
    Vector3 nearest = toStart + path.direction * along;
    float depth = radius * radius - LengthSquared(nearest);
    if (depth < 0) return false;
    float distance = along - std::sqrt(depth);
    if (distance > path.length) return false;
    hit = {std::max(distance, 0.0f), (nearest - path.direction * (along - distance)) / radius, {}};
    return true;
}

bool CastAtCapsule(const Path& path, Vector3 a, Vector3 b, float radius, PathHit& hit) {
    if (LengthSquared(path.start - NearestOnLine(path.start, a, b)) <= radius * radius) return false;
    Vector3 line = b - a;
    float lineSquare = LengthSquared(line), turned = Dot(line, path.direction);
    float across = lineSquare - turned * turned;
    if (across > 1e-6f * lineSquare) {
        // The endless cylinder, seen from near its middle.
        float shift = Dot((a + b) * 0.5f - path.start, path.direction);
        Vector3 from = path.start + path.direction * shift - a;
        float alongLine = Dot(line, from), alongPath = Dot(path.direction, from);
        float half = lineSquare * alongPath - alongLine * turned;
        float rest = lineSquare * (LengthSquared(from) - radius * radius) - alongLine * alongLine;
        float depth = half * half - across * rest;
        if (depth < 0) return false;
        float distance = (-half - std::sqrt(depth)) / across;
        float place = alongLine + distance * turned;
        if (place > 0 && place < lineSquare) {
            distance += shift;
            if (distance < 0 || distance > path.length) return false;
            Vector3 center = path.start + path.direction * distance;
            hit = {distance, (center - a - line * (place / lineSquare)) / radius, {}};
            return true;
        }
        return CastAtSphere(path, place <= 0 ? a : b, radius, hit);
    }
    return CastAtSphere(path, turned > 0 ? a : b, radius, hit);
}

bool CastAtBox(const Path& path, const Shape& box, PathHit& hit) {
    Vector3 start = box.TurnIn(path.start - box.center), direction = box.TurnIn(path.direction);
    Vector3 half = box.size + Vector3::One * path.radius;
    const float *from = &start.x, *step = &direction.x, *reach = &half.x;
    float enter = -std::numeric_limits<float>::infinity(), leave = path.length;
    int side = 0;
    for (int i = 0; i < 3; ++i) {
        if (step[i] == 0) {
            if (std::abs(from[i]) > reach[i]) return false;
            continue;
        }
        float nearer = (step[i] > 0 ? -reach[i] - from[i] : reach[i] - from[i]) / step[i];
        float farther = (step[i] > 0 ? reach[i] - from[i] : -reach[i] - from[i]) / step[i];
        if (nearer > enter) {
            enter = nearer;
            side = i;
        }
        leave = std::min(leave, farther);
    }
    if (enter > leave || leave < 0) return false;
    Vector3 place = start + direction * std::max(enter, 0.0f);
    int outside = 0;
    for (int i = 0; i < 3; ++i) outside += std::abs((&place.x)[i]) > (&box.size.x)[i];
    if (path.radius == 0 || outside <= 1) {
        if (enter < 0) return false;
        hit = {enter, box.axes[side] * (step[side] > 0 ? -1.0f : 1.0f), {}};
        return true;
    }
    // Near an edge or a corner a moving sphere meets the box later than the enlarged box, or misses it.
    if (LengthSquared(start - Least(Greatest(start, -box.size), box.size)) <= path.radius * path.radius) return false;
    Path inner{start, direction, path.length, 0};
    bool found = false;
    for (int edge = 0; edge < 12; ++edge) {
        int along = edge >> 2;
        Vector3 a, b;
        (&a.x)[along] = -(&box.size.x)[along];
        (&b.x)[along] = (&box.size.x)[along];
        for (int i = 1; i < 3; ++i) {
            int other = (along + i) % 3;
            (&a.x)[other] = (&b.x)[other] = (&box.size.x)[other] * (edge & i ? 1.0f : -1.0f);
        }
        if (CastAtCapsule(inner, a, b, path.radius, hit)) {
            inner.length = hit.distance;
            found = true;
        }
    }
    if (found) hit.normal = box.TurnOut(hit.normal);
    return found;
}

/// Shortens the path to the hit. Only fronts are hit.
bool CastAtTriangle(Path& path, const Triangle& triangle, PathHit& hit) {
    Vector3 normal = Cross(triangle.b - triangle.a, triangle.c - triangle.a);
    float square = LengthSquared(normal);
    if (square == 0) return false;
    normal = normal / std::sqrt(square);
    float towards = -Dot(path.direction, normal);
    if (towards <= 0) return false;
    float above = Dot(path.start - triangle.a, normal) - path.radius;
    if (above >= 0) {
        float distance = above / towards;
        if (distance > path.length) return false;
        Vector3 point = path.start + path.direction * distance - normal * path.radius;
        // A little wider than it is, so that nothing slips through between two triangles.
        auto inside = [&](Vector3 from, Vector3 to) {
            Vector3 edge = to - from;
            return Dot(Cross(edge, point - from), normal) >= -1e-5f * LengthSquared(edge);
        };
        if (inside(triangle.a, triangle.b) && inside(triangle.b, triangle.c) && inside(triangle.c, triangle.a)) {
            path.length = distance;
            hit = {distance, normal, {}};
            return true;
        }
    }
    if (path.radius == 0) return false;
    bool found = false;
    const Vector3 corners[] = {triangle.a, triangle.b, triangle.c, triangle.a};
    for (int i = 0; i < 3; ++i) {
        if (CastAtCapsule(path, corners[i], corners[i + 1], path.radius, hit)) {
            path.length = hit.distance;
            found = true;
        }
    }
    return found;
}

bool TouchTriangle(Vector3 center, float radius, const Triangle& triangle) {
    return LengthSquared(center - NearestOnTriangle(center, triangle)) <= radius * radius;
}

// Triangles of meshes. Positions here are turned and moved into the mesh's own frame, but not scaled.

template <class Visit>
class VisitTriangles final : public btNodeOverlapCallback {
public:
    VisitTriangles(const Shape& shape, Visit visit) : shape(shape), visit(std::move(visit)) {}
    void processNode(int, int index) override {
        const uint32_t* corners = &shape.mesh->Triangles()[size_t(index) * 3];
        auto corner = [&](int i) { return Scale(shape.mesh->Vertices()[corners[i]], shape.size); };
        visit(Triangle{corner(0), corner(1), corner(2)});
    }

private:
    const Shape& shape;
    Visit visit;
};

bool CastAtMesh(Path path, const Shape& shape, PathHit& hit) {
    auto tree = shape.mesh->Parts().tree.get();
    if (!tree) return false;
    bool found = false;
    VisitTriangles visitor(shape, [&](const Triangle& triangle) { found |= CastAtTriangle(path, triangle, hit); });
    btVector3 from = ToBullet(Divide(path.start, shape.size));
    btVector3 to = ToBullet(Divide(path.start + path.direction * path.length, shape.size));
    btVector3 reach = ToBullet(Divide(Vector3::One * path.radius, shape.size));
    tree->getOptimizedBvh()->reportBoxCastOverlappingNodex(&visitor, from, to, -reach, reach);
    return found;
}

template <class Visit>
void VisitMeshWithin(const Shape& shape, const Box& box, Visit visit) {
    auto tree = shape.mesh->Parts().tree.get();
    if (!tree) return;
    VisitTriangles visitor(shape, std::move(visit));
    btVector3 low = ToBullet(Divide(box.low, shape.size)), high = ToBullet(Divide(box.high, shape.size));
    tree->getOptimizedBvh()->reportAabbOverlappingNodex(&visitor, low, high);
}
}  // namespace

/// Walks the cells of a height field, from coarse to fine, and skips what lies below. Positions are in the field's own
/// frame, but not scaled.
struct FieldWalk {
    const HeightField& field;
    /// The corner of the first cell, and the size of each.
    float x0, z0, cellX, cellZ;
    float scaleY;

    explicit FieldWalk(const Shape& shape)
        : field(*shape.field),
          x0(field.area.x * shape.size.x),
          z0(field.area.y * shape.size.z),
          cellX(field.cellSize.x * shape.size.x),
          cellZ(field.cellSize.y * shape.size.z),
          scaleY(shape.size.y) {}

    float HeightAt(Vector3 point) const {
        return field.HeightAt(field.area.x + (point.x - x0) / cellX * field.cellSize.x,
                              field.area.y + (point.z - z0) / cellZ * field.cellSize.y) *
               scaleY;
    }
    bool IsAbove(Vector3 point) const {
        return point.x >= x0 && point.x <= x0 + float(field.samplesX - 1) * cellX && point.z >= z0 &&
               point.z <= z0 + float(field.samplesZ - 1) * cellZ;
    }

    /// The triangles near a path, in nearer cells first. The visitor may shorten the path.
    template <class Visit>
    void Along(const Path& path, Visit visit) const {
        Vector3 end = path.start + path.direction * path.length, reach = Vector3::One * path.radius;
        Group group = Around(Least(path.start, end) - reach, Greatest(path.start, end) + reach);
        if (group.depth < 0) return;
        constexpr float AlmostNothing = 1e-20f;
        auto axis = [&](float start, float step, float zero, float cell) {
            float inverse = cell / (std::abs(step) < AlmostNothing ? AlmostNothing : step);
            float place = (start - zero) / cell, wide = inverse < 0 ? -path.radius / cell : path.radius / cell;
            return Axis{place + wide, place - wide, inverse};
        };
        Along(path, axis(path.start.x, path.direction.x, x0, cellX), axis(path.start.z, path.direction.z, z0, cellZ),
              group, visit);
    }
    /// The triangles that reach into a box from below.
    template <class Visit>
    void Within(const Box& box, Visit visit) const {
        Group group = Around(box.low, box.high);
        if (group.depth >= 0) Within(box, group, visit);
    }
    /// Whether the ground below a box is nowhere as high as its lowest side. May say no when it is.
    bool IsBelow(const Box& box) const {
        Group group = Around(box.low, box.high);
        return group.depth < 0 || !Any(Highest(group) * scaleY >= box.low.y);
    }

private:
    /// 2 × 2 cells of one level.
    struct Group {
        int depth, x, z;
    };
    /// A path along x or z, in units of cells: where it begins to meet a side and to leave one, and its steps per cell.
    struct Axis {
        float meets, leaves, inverse;
    };

    Lanes Highest(const Group& group) const {
        const HeightField::Level& level = field.levels[size_t(group.depth)];
        Lanes highest;
        std::memcpy(&highest, &level.highest[size_t(group.z * level.groupsX + group.x)], sizeof highest);
        return highest;
    }

    /// The smallest group around a rectangle; none, with a negative depth, when it lies outside.
    Group Around(Vector3 low, Vector3 high) const {
        float lastX = float(field.samplesX - 2), lastZ = float(field.samplesZ - 2);
        float lowX = (low.x - x0) / cellX, highX = (high.x - x0) / cellX;
        float lowZ = (low.z - z0) / cellZ, highZ = (high.z - z0) / cellZ;
        if (!(highX >= 0 && highZ >= 0 && lowX <= lastX + 1 && lowZ <= lastZ + 1)) return {-1, 0, 0};
        int x = int(Clamp(lowX, 0.0f, lastX)), z = int(Clamp(lowZ, 0.0f, lastZ));
        int differentX = x ^ int(Clamp(highX, 0.0f, lastX)), differentZ = z ^ int(Clamp(highZ, 0.0f, lastZ));
        int depth = std::max(int(std::bit_width(unsigned(differentX | differentZ))) - 1, 0);
        return {depth, x >> (depth + 1), z >> (depth + 1)};
    }

    template <class Visit>
    void Along(const Path& path, Axis alongX, Axis alongZ, Group group, Visit& visit) const {
        float size = float(1 << group.depth), x = float(group.x) * 2 * size, z = float(group.z) * 2 * size;
        Lanes lowX{x, x + size, x, x + size}, lowZ{z, z, z + size, z + size};
        auto narrow = [size](Lanes low, const Axis& along, Lanes& enter, Lanes& leave) {
            Lanes first = along.inverse < 0 ? low + size : low, last = along.inverse < 0 ? low : low + size;
            enter = Greatest(enter, (first - along.meets) * along.inverse);
            leave = Least(leave, (last - along.leaves) * along.inverse);
        };
        Lanes enter{}, leave = Lanes{} + path.length;
        narrow(lowX, alongX, enter, leave);
        narrow(lowZ, alongZ, enter, leave);
        Lanes lowest = (path.direction.y < 0 ? leave : enter) * path.direction.y + (path.start.y - path.radius);
        LaneMask near = (enter <= leave) & (lowest <= Highest(group) * scaleY);
        if (!Any(near)) return;
        int nearest = (alongX.inverse < 0 ? 1 : 0) + (alongZ.inverse < 0 ? 2 : 0);
        for (int i = 0; i < 4; ++i) {
            int lane = i ^ nearest;
            if (!near[lane] || enter[lane] > path.length) continue;
            int cellX = group.x * 2 + (lane & 1), cellZ = group.z * 2 + (lane >> 1);
            if (group.depth == 0) {
                VisitCell(cellX, cellZ, visit);
            } else {
                Along(path, alongX, alongZ, {group.depth - 1, cellX, cellZ}, visit);
            }
        }
    }

    template <class Visit>
    void Within(const Box& box, Group group, Visit& visit) const {
        Lanes highest = Highest(group) * scaleY;
        for (int lane = 0; lane < 4; ++lane) {
            if (highest[lane] < box.low.y) continue;
            int x = group.x * 2 + (lane & 1), z = group.z * 2 + (lane >> 1);
            if (x0 + float(x << group.depth) * cellX > box.high.x ||
                x0 + float((x + 1) << group.depth) * cellX < box.low.x ||
                z0 + float(z << group.depth) * cellZ > box.high.z ||
                z0 + float((z + 1) << group.depth) * cellZ < box.low.z) {
                continue;
            }
            if (group.depth == 0) {
                VisitCell(x, z, visit);
            } else {
                Within(box, {group.depth - 1, x, z}, visit);
            }
        }
    }

    template <class Visit>
    void VisitCell(int x, int z, Visit& visit) const {
        const float* low = &field.heights[size_t(z) * size_t(field.samplesX) + size_t(x)];
        const float* high = low + field.samplesX;
        Vector3 a{x0 + float(x) * cellX, low[0] * scaleY, z0 + float(z) * cellZ};
        Vector3 d{x0 + float(x + 1) * cellX, high[1] * scaleY, z0 + float(z + 1) * cellZ};
        visit(Triangle{a, {a.x, high[0] * scaleY, d.z}, d});
        visit(Triangle{a, d, {d.x, low[1] * scaleY, a.z}});
    }
};

namespace {
// Convex shapes of every kind, by Bullet

/// Stands on the stack. Positions are relative to an origin nearby, which keeps them exact.
class Convex {
public:
    Convex(const Shape& s, Vector3 origin) {
        const Vector3* axes = s.axes;
        place.getBasis().setValue(axes[0].x, axes[1].x, axes[2].x, axes[0].y, axes[1].y, axes[2].y, axes[0].z,
                                  axes[1].z, axes[2].z);
        place.setOrigin(ToBullet(s.center - origin));
        if (s.kind == ShapeKind::Sphere) {
            shape = &storage.emplace<btSphereShape>(s.radius);
        } else if (s.kind == ShapeKind::Capsule) {
            shape = &storage.emplace<btCapsuleShape>(s.radius, s.size.y * 2);
        } else if (s.kind == ShapeKind::Box) {
            shape = &storage.emplace<btBoxShape>(ToBullet(s.size));
            shape->setMargin(0);
        } else {
            auto& hull = s.mesh->Parts().hull;
            shape = &storage.emplace<btConvexPointCloudShape>(const_cast<btVector3*>(hull.data()), int(hull.size()),
                                                              ToBullet(s.size), false);
            shape->setMargin(0);
        }
    }
    Convex(const Triangle& t, const Shape& owner, Vector3 origin) {
        auto corner = [&](Vector3 v) { return ToBullet(owner.TurnOut(v) + (owner.center - origin)); };
        place.setIdentity();
        shape = &storage.emplace<btTriangleShape>(corner(t.a), corner(t.b), corner(t.c));
        shape->setMargin(0);
    }

    bool Touches(const Convex& other) const {
        PathHit nearest;
        return Gap(other, place, nearest) <= 0;
    }

    /// Goes on by the gap that is left, as far as that can't lead past the other one.
    bool Sweep(Vector3 direction, float length, const Convex& other, PathHit& hit) const {
        constexpr float Near = 1e-3f;
        btTransform at = place;
        PathHit nearest{};
        float gap = Gap(other, at, nearest);
        if (gap <= 0) return false;
        for (int i = 0; i < 64 && gap > Near; ++i) {
            float closing = -Dot(nearest.normal, direction);
            if (closing <= 0) return false;
            nearest.distance += gap / closing;
            if (nearest.distance > length) return false;
            at.setOrigin(place.getOrigin() + ToBullet(direction * nearest.distance));
            gap = Gap(other, at, nearest);
        }
        hit = nearest;
        return true;
    }

private:
    /// Between this one, were it at a place, and the other; 0 or less when they touch. Tells the other's nearest point
    /// and the normal there; both stay as they are when they touch.
    float Gap(const Convex& other, const btTransform& at, PathHit& nearest) const {
        btGjkEpaSolver2::sResults result;
        btVector3 guess = at.getOrigin() - other.place.getOrigin();
        if (!btGjkEpaSolver2::Distance(shape, at, other.shape, other.place, guess, result)) return 0;
        float gap = result.distance - shape->getMargin() - other.shape->getMargin();
        if (gap <= 0) return gap;
        nearest.normal = FromBullet(result.normal);
        nearest.point = FromBullet(result.witnesses[1] + result.normal * other.shape->getMargin());
        return gap;
    }

    std::variant<std::monostate, btSphereShape, btCapsuleShape, btBoxShape, btConvexPointCloudShape, btTriangleShape>
        storage;
    btConvexShape* shape;
    btTransform place;
};

bool IsSurface(const Shape& shape) {
    return shape.kind == ShapeKind::Mesh || shape.kind == ShapeKind::Field;
}

/// The triangles of a mesh or height field that reach into a box of the world.
template <class Visit>
void VisitSurfaceWithin(const Shape& surface, const Box& box, Visit visit) {
    Vector3 center = surface.TurnIn((box.low + box.high) * 0.5f - surface.center), half = (box.high - box.low) * 0.5f;
    Vector3 reach{Dot(Absolute(surface.axes[0]), half), Dot(Absolute(surface.axes[1]), half),
                  Dot(Absolute(surface.axes[2]), half)};
    Box own{center - reach, center + reach};
    if (surface.kind == ShapeKind::Mesh) {
        VisitMeshWithin(surface, own, visit);
    } else {
        FieldWalk(surface).Within(own, visit);
    }
}

bool TouchSurface(const Shape& convex, const Shape& surface) {
    Vector3 center = surface.TurnIn(convex.center - surface.center);
    if (surface.kind == ShapeKind::Field) {
        FieldWalk walk(surface);
        if (walk.IsAbove(center) && center.y <= walk.HeightAt(center)) return true;
    }
    bool touches = false;
    if (convex.kind == ShapeKind::Sphere) {
        VisitSurfaceWithin(surface, convex.Bounds(), [&](const Triangle& triangle) {
            touches = touches || TouchTriangle(center, convex.radius, triangle);
        });
        return touches;
    }
    Convex shape(convex, convex.center);
    VisitSurfaceWithin(surface, convex.Bounds(), [&](const Triangle& triangle) {
        touches = touches || shape.Touches(Convex(triangle, surface, convex.center));
    });
    return touches;
}

bool CastAtSurface(const Path& path, const Shape& surface, PathHit& hit) {
    Path own{surface.TurnIn(path.start - surface.center), surface.TurnIn(path.direction), path.length, path.radius};
    bool found = false;
    if (surface.kind == ShapeKind::Mesh) {
        found = CastAtMesh(own, surface, hit);
    } else {
        FieldWalk(surface).Along(own, [&](const Triangle& triangle) { found |= CastAtTriangle(own, triangle, hit); });
    }
    if (!found) return false;
    hit.normal = surface.TurnOut(hit.normal);
    if (path.radius == 0) return true;
    return !TouchSurface(SphereAt(path.start, path.radius), surface);
}
}  // namespace

Shape SphereAt(Vector3 center, float radius) {
    Shape sphere;
    sphere.kind = ShapeKind::Sphere;
    sphere.center = center;
    sphere.radius = radius;
    return sphere;
}

void Box::Include(const Box& other) {
    low = Least(low, other.low);
    high = Greatest(high, other.high);
}

Box Shape::Bounds() const {
    /// What lies deep below the ground still touches it.
    constexpr float Underground = 10000;
    Vector3 middle = center, half;
    auto between = [&](Vector3 low, Vector3 high) {
        middle += TurnOut(Scale((low + high) * 0.5f, size));
        half = TurnedHalf(*this, Scale((high - low) * 0.5f, size));
    };
    switch (kind) {
        case ShapeKind::None:
            half = Vector3::One * -std::numeric_limits<float>::max();
            break;
        case ShapeKind::Sphere:
            half = Vector3::One * radius;
            break;
        case ShapeKind::Capsule:
            half = Absolute(axes[1]) * size.y + Vector3::One * radius;
            break;
        case ShapeKind::Box:
            half = TurnedHalf(*this, size);
            break;
        case ShapeKind::Hull:
        case ShapeKind::Mesh:
            between(mesh->Low(), mesh->High());
            break;
        case ShapeKind::Field: {
            const Rect& area = field->Area();
            between({area.x, field->Lowest() - Underground, area.y}, {area.Right(), field->Highest(), area.Top()});
            break;
        }
    }
    return {middle - half, middle + half};
}

bool Cast(const Path& path, const Shape& shape, PathHit& hit) {
    auto cast = [&] {
        switch (shape.kind) {
            case ShapeKind::None:
                return false;
            case ShapeKind::Sphere:
                return CastAtSphere(path, shape.center, shape.radius + path.radius, hit);
            case ShapeKind::Capsule:
                return CastAtCapsule(path, CapsuleEnd(shape, -1), CapsuleEnd(shape, 1), shape.radius + path.radius,
                                     hit);
            case ShapeKind::Box:
                return CastAtBox(path, shape, hit);
            case ShapeKind::Hull:
                return Sweep(SphereAt(path.start, path.radius), path.direction, path.length, shape, hit);
            default:
                return CastAtSurface(path, shape, hit);
        }
    };
    if (!cast()) return false;
    hit.point = path.start + path.direction * hit.distance - hit.normal * path.radius;
    return true;
}

bool MayTouch(const Box& box, const Shape& shape) {
    // Turned ground is rare and not worth the trouble.
    if (shape.kind != ShapeKind::Field || shape.axes[1] != Vector3::Up || shape.axes[0] != Vector3::Right) return true;
    return !FieldWalk(shape).IsBelow({box.low - shape.center, box.high - shape.center});
}

bool Touch(const Shape& a, const Shape& b) {
    if (a.kind > b.kind) return Touch(b, a);
    if (a.kind == ShapeKind::None || IsSurface(a)) return false;
    if (IsSurface(b)) return TouchSurface(a, b);
    if (a.kind == ShapeKind::Sphere && b.kind != ShapeKind::Hull) {
        Vector3 nearest = b.center;
        float radius = a.radius + b.radius;
        if (b.kind == ShapeKind::Capsule) nearest = NearestOnLine(a.center, CapsuleEnd(b, -1), CapsuleEnd(b, 1));
        if (b.kind == ShapeKind::Box) {
            nearest += b.TurnOut(Least(Greatest(b.TurnIn(a.center - b.center), -b.size), b.size));
        }
        return LengthSquared(a.center - nearest) <= radius * radius;
    }
    if (a.kind == ShapeKind::Capsule && b.kind == ShapeKind::Capsule) {
        float radius = a.radius + b.radius;
        return DistanceOfLinesSquared(CapsuleEnd(a, -1), CapsuleEnd(a, 1), CapsuleEnd(b, -1), CapsuleEnd(b, 1)) <=
               radius * radius;
    }
    return Convex(a, a.center).Touches(Convex(b, a.center));
}

bool Sweep(const Shape& moving, Vector3 direction, float length, const Shape& still, PathHit& hit) {
    if (moving.kind == ShapeKind::None || still.kind == ShapeKind::None || IsSurface(moving)) return false;
    if (moving.kind == ShapeKind::Sphere && still.kind != ShapeKind::Hull) {
        return Cast({moving.center, direction, length, moving.radius}, still, hit);
    }
    Convex shape(moving, moving.center);
    bool found = false;
    if (!IsSurface(still)) {
        found = shape.Sweep(direction, length, Convex(still, moving.center), hit);
    } else if (!TouchSurface(moving, still)) {
        Box way = moving.Bounds();
        way.Include({way.low + direction * length, way.high + direction * length});
        VisitSurfaceWithin(still, way, [&](const Triangle& triangle) {
            Vector3 front = still.TurnOut(Cross(triangle.b - triangle.a, triangle.c - triangle.a));
            if (Dot(front, direction) >= 0) return;
            if (!shape.Sweep(direction, length, Convex(triangle, still, moving.center), hit)) return;
            length = hit.distance;
            found = true;
        });
    }
    if (found) hit.point += moving.center;
    return found;
}

}  // namespace Engine::Detail
