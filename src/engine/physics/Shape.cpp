/*
 * Answers three kinds of question about collision shapes in world space: where a moving point or
 * sphere first hits a shape, whether two shapes overlap, and where one moving shape first hits
 * another. Cast and Touch handle simple pairs with direct formulas, and pass other pairs to the
 * Convex class or to a search through the triangles of a mesh or height field. Cast and Sweep call
 * each other: Cast gives hulls to Sweep, and Sweep gives spheres back to Cast unless the target is
 * a hull. Widening either condition could make them recurse without end.
 */
#include "engine/physics/Shape.h"

#include "engine/physics/Convex.h"
#include "engine/physics/FieldWalk.h"
#include "engine/physics/MeshParts.h"

namespace Engine::Detail {
namespace {
/// Returns half the size of the axis-aligned box around a rotated box.
Vector3 TurnedHalf(const Shape& shape, Vector3 half) {
    // Each axis adds its absolute share of every direction. A cube with half size 1, turned by 45°
    // around y, gets 0.707 + 0.707 = 1.414 in x and z.
    return Absolute(shape.axes[0]) * half.x + Absolute(shape.axes[1]) * half.y + Absolute(shape.axes[2]) * half.z;
}

// Returns an end of the core line, without the round cap. Callers add the radius themselves.
Vector3 CapsuleEnd(const Shape& capsule, float sign) {
    return capsule.center + capsule.axes[1] * (capsule.size.y * sign);
}

// Cuts the path with the three pairs of planes of a box enlarged by the path's radius, in the
// box's axes. The enlarged box is exact at the faces but too big at edges and corners, so hits
// there are repeated against the edges as capsules.
bool CastAtBox(const Path& path, const Shape& box, PathHit& hit) {
    Vector3 start = box.TurnIn(path.start - box.center), direction = box.TurnIn(path.direction);
    Vector3 half = box.size + Vector3::One * path.radius;
    const float *from = &start.x, *step = &direction.x, *reach = &half.x;
    // The path is inside the enlarged box between enter and leave. Starting at minus infinity lets
    // a negative enter reveal a start inside it.
    float enter = -std::numeric_limits<float>::infinity(), leave = path.length;
    int side = 0;
    for (int i = 0; i < 3; ++i) {
        // A path parallel to these planes never crosses them. It misses if it runs outside them,
        // and otherwise they set no limit; dividing by 0 must be avoided here.
        if (step[i] == 0) {
            if (std::abs(from[i]) > reach[i]) return false;
            continue;
        }
        float nearer = (step[i] > 0 ? -reach[i] - from[i] : reach[i] - from[i]) / step[i];
        float farther = (step[i] > 0 ? reach[i] - from[i] : -reach[i] - from[i]) / step[i];
        if (nearer > enter) {
            enter = nearer;
            // The last plane entered is the face that is hit, and it gives the normal.
            side = i;
        }
        leave = std::min(leave, farther);
    }
    if (enter > leave || leave < 0) return false;
    Vector3 place = start + direction * std::max(enter, 0.0f);
    // Counts the axes in which the sphere's centre lies beyond the real box on entering the
    // enlarged one: up to 1 means it meets a face, 2 an edge and 3 a corner.
    int outside = 0;
    for (int i = 0; i < 3; ++i) outside += std::abs(place[i]) > box.size[i];
    if (path.radius == 0 || outside <= 1) {
        // The path begins in contact, which isn't a hit.
        if (enter < 0) return false;
        hit = {enter, box.axes[side] * (step[side] > 0 ? -1.0f : 1.0f), {}};
        return true;
    }
    // Near an edge or corner, a moving sphere hits the box later than it would hit the enlarged box, or misses it.
    if (LengthSquared(start - Least(Greatest(start, -box.size), box.size)) <= path.radius * path.radius) return false;
    // The radius moves from the path to the capsules around the edges, so a point now travels in
    // the box's axes.
    Path inner{start, direction, path.length, 0};
    bool found = false;
    for (int edge = 0; edge < 12; ++edge) {
        // The upper bits choose the edge's axis, the lower two its side in the other axes. Edge 6
        // is binary 01 10: it runs along y, at the lowest z (bit 1 is clear) and the highest x
        // (bit 2 is set).
        int along = edge >> 2;
        Vector3 a, b;
        a[along] = -box.size[along];
        b[along] = box.size[along];
        for (int i = 1; i < 3; ++i) {
            int other = (along + i) % 3;
            a[other] = b[other] = box.size[other] * (edge & i ? 1.0f : -1.0f);
        }
        if (CastAtCapsule(inner, a, b, path.radius, hit)) {
            // Shortening the path lets a later edge win only with a nearer hit.
            inner.length = hit.distance;
            found = true;
        }
    }
    if (found) hit.normal = box.TurnOut(hit.normal);
    return found;
}

bool TouchTriangle(Vector3 center, float radius, const Triangle& triangle) {
    return LengthSquared(center - NearestOnTriangle(center, triangle)) <= radius * radius;
}

// Triangle meshes. Positions in this section are in the mesh's local axes, with its scale applied.

template <class Visit>
class VisitTriangles final : public btNodeOverlapCallback {
public:
    // Keeps a reference to the shape, which must outlive the visitor.
    VisitTriangles(const Shape& shape, Visit visit) : shape(shape), visit(std::move(visit)) {}
    void processNode(int, int index) override {
        // The index counts triangles of the mesh's only part, and each has three entries in the
        // list.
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
    // The tree holds unscaled vertices, so the path and its radius are divided by the scale. With
    // scale (2, 1, 1), radius 1 becomes a box with half size (0.5, 1, 1).
    btVector3 from = ToBullet(Divide(path.start, shape.size));
    btVector3 to = ToBullet(Divide(path.start + path.direction * path.length, shape.size));
    btVector3 reach = ToBullet(Divide(Vector3::One * path.radius, shape.size));
    tree->getOptimizedBvh()->reportBoxCastOverlappingNodex(&visitor, from, to, -reach, reach);
    return found;
}

template <class Visit>
void VisitMeshWithin(const Shape& shape, const Box& box, Visit visit) {
    auto tree = shape.mesh->Parts().tree.get();
    // A mesh without triangles has no tree and therefore no surface.
    if (!tree) return;
    VisitTriangles visitor(shape, std::move(visit));
    btVector3 low = ToBullet(Divide(box.low, shape.size)), high = ToBullet(Divide(box.high, shape.size));
    tree->getOptimizedBvh()->reportAabbOverlappingNodex(&visitor, low, high);
}

// These kinds consist of triangles and can't be the moving shape in Sweep. They come last in
// ShapeKind, and Touch relies on that.
bool IsSurface(const Shape& shape) {
    return shape.kind == ShapeKind::Mesh || shape.kind == ShapeKind::Field;
}

/// Visits the triangles of a mesh or height field that may overlap a box in world space.
template <class Visit>
void VisitSurfaceWithin(const Shape& surface, const Box& box, Visit visit) {
    // The box is replaced by a larger one along the surface's own axes that encloses it. This can
    // add triangles outside the original box, so visitors must test each one exactly.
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
        // A centre below the terrain counts as touching even if the shape is too deep to reach any
        // triangle.
        if (walk.IsAbove(center) && center.y <= walk.HeightAt(center)) return true;
    }
    bool touches = false;
    if (convex.kind == ShapeKind::Sphere) {
        VisitSurfaceWithin(surface, convex.Bounds(), [&](const Triangle& triangle) {
            touches = touches || TouchTriangle(center, convex.radius, triangle);
        });
        return touches;
    }
    // Both Convex objects must take their positions relative to the same point, here the centre of
    // the convex shape.
    Convex shape(convex, convex.center);
    VisitSurfaceWithin(surface, convex.Bounds(), [&](const Triangle& triangle) {
        // Once one triangle touches, the rest are still visited but no longer tested.
        touches = touches || shape.Touches(Convex(triangle, surface, convex.center));
    });
    return touches;
}

bool CastAtSurface(const Path& path, const Shape& surface, PathHit& hit) {
    // Only position and rotation are removed. The surface's scale stays applied, so distances
    // along the path remain world distances.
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
    // A sphere that begins in contact doesn't count as a hit. By now `hit` has been written, so
    // callers must not use it when the result is false.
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
    /// Depth below its lowest point to which a height field still counts as touched.
    constexpr float Underground = 10000;
    Vector3 middle = center, half;
    // Takes unscaled local corners. The middle moves too, because the local origin needn't be the
    // centre: from 0 to 10 with scale 2, it moves by 10 and the half size is 10.
    auto between = [&](Vector3 low, Vector3 high) {
        middle += TurnOut(Scale((low + high) * 0.5f, size));
        half = TurnedHalf(*this, Scale((high - low) * 0.5f, size));
    };
    switch (kind) {
        case ShapeKind::None:
            // Gives a box with low above high. Including it in another box changes nothing.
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
            // The rectangle's y is the field's z. The bottom is lowered to match TouchSurface,
            // which accepts centres below the terrain.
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
                // Two spheres meet when their centres are as far apart as both radii together, so
                // the path's radius is added to the shape's. Capsules work the same way.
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
    // Goes from the sphere's centre at the hit back to the surface. A sphere of radius 1 that
    // falls from y = 5 onto a box with its top at 0 stops after 4, at y = 1, and the point is at y
    // = 0.
    hit.point = path.start + path.direction * hit.distance - hit.normal * path.radius;
    return true;
}

bool MayTouch(const Box& box, const Shape& shape) {
    // Rotated height fields are rare, so the quick test doesn't support them.
    if (shape.kind != ShapeKind::Field || shape.axes[1] != Vector3::Up || shape.axes[0] != Vector3::Right) return true;
    // With these axes unrotated, subtracting the centre is enough to bring the box into the
    // field's axes.
    return !FieldWalk(shape).IsBelow({box.low - shape.center, box.high - shape.center});
}

bool Touch(const Shape& a, const Shape& b) {
    // Ordering the kinds halves the pairs to handle. From here on, None can only be in `a` if it
    // occurs at all, and a surface in `a` means that both are surfaces.
    if (a.kind > b.kind) return Touch(b, a);
    if (a.kind == ShapeKind::None || IsSurface(a)) return false;
    if (IsSurface(b)) return TouchSurface(a, b);
    if (a.kind == ShapeKind::Sphere && b.kind != ShapeKind::Hull) {
        // Finds the point of b's centre, core line or box nearest to the sphere's centre. A box
        // has radius 0, so the same comparison fits all three.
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
    // Positions relative to a's centre keep the numbers small far from the world's origin, where
    // floats are coarse.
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
        // Encloses the shape at the start, at the end and everywhere between, so no triangle on
        // the way is left out.
        Box way = moving.Bounds();
        way.Include({way.low + direction * length, way.high + direction * length});
        VisitSurfaceWithin(still, way, [&](const Triangle& triangle) {
            Vector3 front = still.TurnOut(Cross(triangle.b - triangle.a, triangle.c - triangle.a));
            // Skips triangles that face along the movement or are parallel to it. Only front sides
            // stop a shape.
            if (Dot(front, direction) >= 0) return;
            if (!shape.Sweep(direction, length, Convex(triangle, still, moving.center), hit)) return;
            // Later triangles must be nearer to replace this hit, whatever order they are visited
            // in.
            length = hit.distance;
            found = true;
        });
    }
    // Convex worked relative to the moving shape's centre. The normal is a direction and needs no
    // shift.
    if (found) hit.point += moving.center;
    return found;
}

}  // namespace Engine::Detail
