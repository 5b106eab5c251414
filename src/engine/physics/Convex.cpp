/*
 * Measures the gap between two convex shapes and sweeps one of them towards the other, using the
 * GJK algorithm on the shapes' cores without their margins. Gap asks both shapes for farthest
 * points, feeds the differences into a Simplex until its nearest point to the origin settles, and
 * subtracts the margins at the end. Touches needs one such gap, while Sweep measures it again
 * after each step along the path. The search runs in doubles, although the shapes supply their
 * points as floats.
 */
#include "engine/physics/Convex.h"

#include <glm/glm.hpp>

#include "engine/physics/MeshParts.h"

namespace Engine::Detail {
namespace {
using Exact = glm::dvec3;

Exact ToExact(Vector3 v) {
    return {v.x, v.y, v.z};
}
Vector3 FromExact(Exact v) {
    return {float(v.x), float(v.y), float(v.z)};
}

/// Up to four points of the Minkowski difference of two shapes, as in the GJK algorithm. The distance between the
/// shapes is that from the origin to the nearest point between the corners.
class Simplex {
public:
    // `onOther` is the other shape's part of the difference. Summed with the same weights as the
    // differences, it gives the closest point on that shape's core.
    struct Corner {
        Exact difference, onOther;
        double weight = 1;
    };

    bool Has(Exact difference) const {
        return std::any_of(corners, corners + count, [&](auto& corner) { return corner.difference == difference; });
    }
    /// Adds a corner and keeps only those nearest to the origin. Returns false if the origin is inside the four
    /// corners, which means that the shapes overlap.
    bool Add(const Corner& corner) {
        // There is room for this corner because a call that returns true leaves at most three, and
        // Gap stops at the first false.
        corners[count++] = corner;
        if (count == 2) *this = NearestOf(corners[0], corners[1]);
        if (count == 3) *this = NearestOf(corners[0], corners[1], corners[2]);
        return count < 4 || LeaveInside();
    }
    Exact Nearest() const { return Sum(&Corner::difference); }
    Exact OnOther() const { return Sum(&Corner::onOther); }

private:
    Exact Sum(Exact Corner::* member) const {
        Exact sum(0);
        for (int i = 0; i < count; ++i) sum += corners[i].*member * corners[i].weight;
        return sum;
    }

    static Simplex Of(Corner a) {
        a.weight = 1;
        Simplex simplex;
        simplex.corners[0] = a;
        simplex.count = 1;
        return simplex;
    }
    static Simplex Of(Corner a, Corner b, double towardsB) {
        a.weight = 1 - towardsB;
        b.weight = towardsB;
        Simplex simplex;
        simplex.corners[0] = a;
        simplex.corners[1] = b;
        simplex.count = 2;
        return simplex;
    }
    // Projects the origin onto the line. With corners at x = -1 and x = 3 on the x axis, along is
    // 4 and square is 16, so b gets the weight 0.25 and a gets 0.75. Two equal corners return a
    // before the division by zero.
    static Simplex NearestOf(const Corner& a, const Corner& b) {
        Exact line = b.difference - a.difference;
        double along = -glm::dot(a.difference, line), square = glm::dot(line, line);
        if (along <= 0) return Of(a);
        return along >= square ? Of(b) : Of(a, b, along / square);
    }
    // Tests the corners and edges by the signs of dot products and uses the face last. Each share
    // is proportional to the area opposite its corner. For (-1, -1, 1), (3, -1, 1) and (-1, 3, 1)
    // the shares are 128, 64 and 64, so the weights are 0.5, 0.25 and 0.25 and the nearest point
    // is (0, 0, 1).
    static Simplex NearestOf(Corner a, Corner b, Corner c) {
        Exact ab = b.difference - a.difference, ac = c.difference - a.difference;
        double abA = -glm::dot(ab, a.difference), acA = -glm::dot(ac, a.difference);
        if (abA <= 0 && acA <= 0) return Of(a);
        double abB = -glm::dot(ab, b.difference), acB = -glm::dot(ac, b.difference);
        if (abB >= 0 && acB <= abB) return Of(b);
        double shareC = abA * acB - abB * acA;
        if (shareC <= 0 && abA >= 0 && abB <= 0) return Of(a, b, abA / (abA - abB));
        double abC = -glm::dot(ab, c.difference), acC = -glm::dot(ac, c.difference);
        if (acC >= 0 && abC <= acC) return Of(c);
        double shareB = abC * acA - abA * acC;
        if (shareB <= 0 && acA >= 0 && acC <= 0) return Of(a, c, acA / (acA - acC));
        double shareA = abB * acC - abC * acB, awayB = acB - abB, awayC = abC - acC;
        if (shareA <= 0 && awayB >= 0 && awayC >= 0) return Of(b, c, awayB / (awayB + awayC));
        double all = shareA + shareB + shareC;
        a.weight = shareA / all;
        b.weight = shareB / all;
        c.weight = shareC / all;
        Simplex simplex;
        simplex.corners[0] = a;
        simplex.corners[1] = b;
        simplex.corners[2] = c;
        simplex.count = 3;
        return simplex;
    }
    /// Reduces four corners to the face nearest to the origin. Returns false if the origin is inside.
    bool LeaveInside() {
        Simplex nearest;
        double least = std::numeric_limits<double>::max();
        for (int i = 0; i < 4; ++i) {
            const Corner &a = corners[i], &b = corners[(i + 1) % 4], &c = corners[(i + 2) % 4],
                         &d = corners[(i + 3) % 4];
            Exact normal = glm::cross(b.difference - a.difference, c.difference - a.difference);
            // Skips a face if the origin is on the same side of it as the opposite corner d. A
            // product of 0 keeps the face, so four corners in one plane don't count as surrounding
            // the origin.
            if (-glm::dot(normal, a.difference) * glm::dot(normal, d.difference - a.difference) > 0) continue;
            Simplex side = NearestOf(a, b, c);
            Exact point = side.Nearest();
            double square = glm::dot(point, point);
            if (square >= least) continue;
            least = square;
            nearest = side;
        }
        if (nearest.count == 0) return false;
        *this = nearest;
        return true;
    }

    Corner corners[4];
    int count = 0;
};
}  // namespace

Convex::Convex(const Shape& shape, Vector3 origin)
    : shape(&shape), center(shape.center - origin), margin(shape.radius) {}

// The corners already include the centre, so Farthest returns them unchanged. The centre is the
// owner's, not the triangle's; Gap uses it to choose its first direction.
Convex::Convex(const Triangle& triangle, const Shape& owner, Vector3 origin) {
    center = owner.center - origin;
    corners[0] = owner.TurnOut(triangle.a) + center;
    corners[1] = owner.TurnOut(triangle.b) + center;
    corners[2] = owner.TurnOut(triangle.c) + center;
}

Vector3 Convex::Farthest(Vector3 direction) const {
    if (!shape) {
        return *std::max_element(corners, corners + 3,
                                 [&](Vector3 a, Vector3 b) { return Dot(a, direction) < Dot(b, direction); });
    }
    // In the shape's own axes, the signs alone select a box corner: size (2, 1, 3) and direction
    // (-0.5, 0.2, 0) give (-2, 1, 3).
    Vector3 own = shape->TurnIn(direction), size = shape->size;
    auto towards = [](float size, float direction) { return direction < 0 ? -size : size; };
    switch (shape->kind) {
        case ShapeKind::Capsule:
            return center + shape->axes[1] * towards(size.y, own.y);
        case ShapeKind::Box:
            return center + shape->TurnOut({towards(size.x, own.x), towards(size.y, own.y), towards(size.z, own.z)});
        case ShapeKind::Hull: {
            // Scaling the direction once gives the same dot products as scaling every corner, so
            // the loop can compare the stored corners directly.
            btVector3 scaled = ToBullet(Scale(own, size));
            const btVector3* farthest = nullptr;
            float most = -std::numeric_limits<float>::infinity();
            for (const btVector3& corner : shape->mesh->Parts().hull) {
                float along = corner.dot(scaled);
                if (along <= most) continue;
                most = along;
                farthest = &corner;
            }
            return farthest ? center + shape->TurnOut(Scale(FromBullet(*farthest), size)) : center;
        }
        default:
            return center;
    }
}

// Gap treats coinciding centres as an overlap if this is true for both shapes. A triangle returns
// false because its centre is that of its owner and may lie far from it.
bool Convex::ContainsCenter() const {
    return shape && (shape->kind != ShapeKind::Hull || shape->mesh->Parts().hullContainsOrigin);
}

float Convex::Gap(Vector3 moved, const Convex& other, PathHit& nearest) const {
    // Bots look ahead from the middle of their own jet. The search below would take long to find out that it is inside.
    if (center + moved == other.center && ContainsCenter() && other.ContainsCenter()) return -margin - other.margin;
    constexpr double Tiny = 1e-12, Accuracy = 1e-7;
    // Returns the corner of the difference that is farthest against the direction: this shape's
    // farthest point backwards minus the other's farthest point forwards. The direction must not
    // be zero, as it is normalized.
    auto farthest = [&](Exact direction) {
        Vector3 towards = FromExact(glm::normalize(direction));
        Exact onOther = ToExact(other.Farthest(towards));
        return Simplex::Corner{ToExact(Farthest(-towards)) + ToExact(moved) - onOther, onOther};
    };
    Exact between = ToExact(center) + ToExact(moved) - ToExact(other.center);
    Simplex simplex;
    // Centres that nearly coincide give no usable direction, so the search starts along x instead.
    simplex.Add(farthest(glm::dot(between, between) > Tiny ? between : Exact(1, 0, 0)));
    Exact point = simplex.Nearest();
    for (int i = 0; i < 64; ++i) {
        double square = glm::dot(point, point);
        // The cores touch, so no normal can be derived and `nearest` stays as it was. Radii of 1
        // and 2 return -3; without margins the result is 0, which callers also count as touching.
        if (square < Tiny) return -margin - other.margin;
        // No point of the difference is nearer along `point` than this corner, which gives a lower
        // bound for the distance. For two spheres it repeats the first corner, so the loop ends in
        // its first round.
        Simplex::Corner next = farthest(point);
        // Stop if the new corner is hardly nearer to the origin than the point already found.
        if (square - glm::dot(point, next.difference) <= Accuracy * square || simplex.Has(next.difference)) break;
        if (!simplex.Add(next)) return -margin - other.margin;
        point = simplex.Nearest();
    }
    double distance = glm::length(point);
    // Points from the other shape to this one. `nearest.distance` is left alone because Sweep adds
    // it up across calls.
    Exact normal = point / distance;
    nearest.normal = FromExact(normal);
    nearest.point = FromExact(simplex.OnOther() + normal * double(other.margin));
    // Spheres with centres 5 apart and radii of 1 and 2 have a gap of 5 - 1 - 2 = 2.
    return float(distance) - margin - other.margin;
}

bool Convex::Touches(const Convex& other) const {
    PathHit nearest;
    return Gap({}, other, nearest) <= 0;
}

bool Convex::Sweep(Vector3 direction, float length, const Convex& other, PathHit& hit) const {
    constexpr float Near = 1e-3f;
    // The distance must start at 0, as Gap doesn't set it. If the first gap is at most Near, the
    // loop is skipped and the hit is at distance 0.
    PathHit nearest{};
    float gap = Gap({}, other, nearest);
    if (gap <= 0) return false;
    // Conservative advancement: moves as far as the remaining gap allows without passing the other shape. It stops just
    // before contact, where the nearest points are still well defined.
    for (int i = 0; i < 64 && gap > Near; ++i) {
        float closing = -Dot(nearest.normal, direction);
        // Moving away from the plane between two convex shapes, or along it, can't bring them
        // together later.
        if (closing <= 0) return false;
        // Aims to leave half of Near along the normal. A gap of 2 that closes by 0.5 per unit
        // gives a step of 1.9995 / 0.5 = 3.999.
        nearest.distance += (gap - Near / 2) / closing;
        if (nearest.distance > length) return false;
        gap = Gap(direction * nearest.distance, other, nearest);
    }
    hit = nearest;
    return true;
}

}  // namespace Engine::Detail
