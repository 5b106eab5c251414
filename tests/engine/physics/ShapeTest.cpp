/*
 * Checks Cast and Sweep for single shapes by using Touch as the reference. Random shapes are put
 * in the way of a moving one, the path up to the reported distance is walked in small steps that
 * must not touch, and at its end the two must touch. The random numbers have fixed seeds, so a
 * failing case comes back in each run, and the trace message names it.
 */
#include "engine/physics/Shape.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"

using namespace Engine;
using namespace Engine::Detail;

namespace {
// Makes a square field of 40 by 40 around the origin. The index runs along x first: with 20
// samples, sample 23 is x = 3, z = 1. The modulo term adds up to 1.2 in an uneven pattern, so that
// neighbouring triangles have different slopes.
std::shared_ptr<const HeightField> Hills(int samples) {
    std::vector<float> heights;
    for (int i = 0; i < samples * samples; ++i) {
        float x = float(i % samples), z = float(i / samples);
        heights.push_back(3 * std::sin(x * 0.9f) * std::cos(z * 0.7f) + float(i * 7 % 5) * 0.3f);
    }
    return std::make_shared<HeightField>(Rect{-20, -20, 40, 40}, samples, samples, heights);
}

/// A closed octahedron, made of 8 triangles.
const CollisionMesh octahedron({{2, 0, 0}, {-2, 0, 0}, {0, 3, 0}, {0, -3, 0}, {0, 0, 1}, {0, 0, -1}},
                               {2, 4, 0, 2, 0, 5, 2, 5, 1, 2, 1, 4, 3, 0, 4, 3, 5, 0, 3, 1, 5, 3, 4, 1});

// Sets the fields that the kind may need and leaves the radius at 0 for the others. The comparison
// with Capsule relies on the round kinds coming first in ShapeKind. Both Hull and Mesh point to
// the shared octahedron.
Shape Placed(ShapeKind kind, Random& random) {
    Shape shape;
    shape.kind = kind;
    shape.center = random.InsideUnitSphere() * 5;
    Quaternion turn = Quaternion::Euler(random.InsideUnitSphere() * 360);
    shape.axes[0] = turn * Vector3::Right;
    shape.axes[1] = turn * Vector3::Up;
    shape.axes[2] = turn * Vector3::Forward;
    shape.size = {random.Range(0.5f, 2.0f), random.Range(0.5f, 2.0f), random.Range(0.5f, 2.0f)};
    shape.radius = kind <= ShapeKind::Capsule ? random.Range(0.3f, 2.0f) : 0;
    if (kind == ShapeKind::Hull || kind == ShapeKind::Mesh) shape.mesh = &octahedron;
    return shape;
}

// Takes over centre and size but not the axes, so the field isn't turned.
Shape Level(const Shape& turned, const HeightField* field) {
    Shape level;
    level.kind = ShapeKind::Field;
    level.center = turned.center;
    level.size = turned.size;
    level.field = field;
    return level;
}
}  // namespace

// If a cast reports a hit, the moving sphere must touch the shape there and nowhere before. If it reports none, the
// sphere must touch nothing on its whole path.
TEST(Shape, CastsAgreeWithTouches) {
    Random random(7);
    auto field = Hills(20);
    for (ShapeKind kind :
         {ShapeKind::Sphere, ShapeKind::Capsule, ShapeKind::Box, ShapeKind::Hull, ShapeKind::Mesh, ShapeKind::Field}) {
        int hits = 0;
        for (int i = 0; i < 400; ++i) {
            Shape shape = Placed(kind, random);
            // Every third case is a plain ray with radius 0, which takes part in the same checks
            // as the spheres.
            float radius = i % 3 == 0 ? 0 : random.Range(0.1f, 1.5f);
            Vector3 from = shape.center + Normalized(random.InsideUnitSphere()) * 12;
            if (kind == ShapeKind::Field) {
                // Starts above the field, because everything below it counts as ground.
                shape = Level(shape, field.get());
                from.y = shape.center.y + 12;
            }
            Vector3 aim = shape.center + random.InsideUnitSphere() * 4;
            // The start is 12 away or 12 above and lengths go from 5 to 25, so some paths end
            // before they reach the shape.
            Path path{from, Normalized(aim - from), random.Range(5.0f, 25.0f), radius};
            // A start that already touches has no free path before the hit, so the checks below
            // wouldn't apply.
            if (Touch(SphereAt(from, radius), shape)) continue;
            PathHit hit;
            bool found = Cast(path, shape, hit);
            hits += found;
            float end = found ? hit.distance : path.length;
            SCOPED_TRACE(testing::Message() << "kind " << int(kind) << ", case " << i << ", radius " << radius
                                            << ", hit " << found << " at " << end);
            // A ray is too thin to touch a surface, and passes through a mesh from behind.
            float reach = std::max(radius, 0.01f);
            // Stops 0.05 before the end and uses a sphere that is 0.01 smaller, so that rounding
            // near the contact doesn't count as an early touch.
            for (float at = 0; at < end - 0.05f; at += 0.1f) {
                ASSERT_FALSE(Touch(SphereAt(from + path.direction * at, std::max(radius - 0.01f, 0.0f)), shape))
                    << "at " << at;
            }
            if (!found) continue;
            // At the hit the sphere is made a little larger instead: 0.51 for a radius of 0.5, and
            // 0.02 for a ray.
            ASSERT_TRUE(Touch(SphereAt(from + path.direction * end, reach + 0.01f), shape));
            ASSERT_LT(Dot(hit.normal, path.direction), 0.01f);
            ASSERT_NEAR(Length(hit.normal), 1, 1e-3f);
            ASSERT_TRUE(Touch(SphereAt(hit.point, 0.02f), shape));
        }
        // The checks of the hits are skipped for misses, so this makes sure that they ran often
        // enough to mean something.
        EXPECT_GT(hits, 50) << int(kind);
    }
}

// The same check for every other shape that can move.
TEST(Shape, SweepsAgreeWithTouches) {
    Random random(11);
    auto field = Hills(20);
    for (ShapeKind kind : {ShapeKind::Capsule, ShapeKind::Box, ShapeKind::Hull}) {
        // Walks through the kinds as numbers, which needs ShapeKind to be contiguous from Sphere
        // to Field.
        for (int still = int(ShapeKind::Sphere); still <= int(ShapeKind::Field); ++still) {
            int hits = 0;
            for (int i = 0; i < 60; ++i) {
                Shape target = Placed(ShapeKind(still), random), moving = Placed(kind, random);
                Vector3 direction = Normalized(random.InsideUnitSphere());
                if (target.kind == ShapeKind::Field) {
                    target = Level(target, field.get());
                    // Makes the movement go down, so that stepping back 20 along it starts above
                    // the field: y = 0.3 becomes -0.8 before the vector is normalized again.
                    direction.y = -std::abs(direction.y) - 0.5f;
                    direction = Normalized(direction);
                }
                moving.center = target.center + random.InsideUnitSphere() * 2 - direction * 20;
                // Starts with the full length as distance, so that the walk below covers the whole
                // path when nothing is hit.
                PathHit hit{30, {}, {}};
                bool found = Sweep(moving, direction, 30, target, hit);
                hits += found;
                SCOPED_TRACE(testing::Message() << int(kind) << " against " << still << ", case " << i << ", hit "
                                                << found << " at " << hit.distance);
                Shape at = moving;
                for (float way = 0; way < hit.distance - 0.05f; way += 0.2f) {
                    at.center = moving.center + direction * way;
                    ASSERT_FALSE(Touch(at, target)) << way;
                }
                if (!found) continue;
                // Goes 0.02 past the contact, so that the shapes overlap slightly. The contact
                // point may then be that much off the moving shape, which is why it gets the
                // larger tolerance of 0.05 below.
                at.center = moving.center + direction * (hit.distance + 0.02f);
                ASSERT_TRUE(Touch(at, target));
                ASSERT_TRUE(Touch(SphereAt(hit.point, 0.02f), target));
                ASSERT_TRUE(Touch(SphereAt(hit.point, 0.05f), at));
            }
            EXPECT_GT(hits, 20) << int(kind) << " against " << still;
        }
    }
}

// Shapes with the same centre are compared in a quicker way.
TEST(Shape, HullsDontAlwaysContainTheirCenter) {
    // All corners have x of at least 1, so a sphere of radius 0.5 around the origin can't reach
    // this hull, although the origin is the centre of both shapes. The triangle list is empty
    // because Touch needs only the corners of a hull.
    const CollisionMesh beside({{1, 0, 0}, {3, 0, 0}, {2, 1, 0}, {2, 0, 1}}, {});
    Shape hull;
    hull.kind = ShapeKind::Hull;
    hull.size = Vector3::One;
    for (const CollisionMesh* mesh : {&octahedron, &beside}) {
        hull.mesh = mesh;
        EXPECT_EQ(Touch(SphereAt({}, 0.5f), hull), mesh == &octahedron);
    }
}
