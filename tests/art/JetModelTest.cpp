/*
 * Checks the geometry, moving parts and paint of the generated jets. A jet has several levels of
 * detail, each a list of parts that may hang on other parts of the same list. PoseOf follows these
 * parents up to the model's space, and TrailingEdge uses it to tell where the rear of a part goes
 * when it turns. The tests compare such points before and after a turn, so they find a control
 * surface that moves the wrong way.
 */
#include "art/JetModel.h"

#include <gtest/gtest.h>

#include <set>

using namespace Art;
using namespace Engine;

namespace {

/// Position and rotation of a part in the model's space, after the part was turned about one of its own axes.
struct Pose {
    Vector3 position;
    Quaternion rotation;
};
// Climbs from the part to the root and applies each parent's pose on the way. The turn comes
// first, on the right of the part's own rotation, so it happens about the part's own axes. The
// index of a parent refers to the same list, and a negative one ends the climb.
Pose PoseOf(const std::vector<JetPart>& parts, const JetPart& part, Quaternion turn = {}) {
    Pose pose{part.position, part.rotation * turn};
    for (int parent = part.parent; parent >= 0; parent = parts[size_t(parent)].parent) {
        const JetPart& carrier = parts[size_t(parent)];
        pose = {carrier.position + carrier.rotation * pose.position, carrier.rotation * pose.rotation};
    }
    return pose;
}
/// Returns the part's rearmost point after the turn.
Vector3 TrailingEdge(const std::vector<JetPart>& parts, const JetPart& part, Quaternion turn = {}) {
    Pose rest = PoseOf(parts, part), turned = PoseOf(parts, part, turn);
    auto& vertices = part.mesh->vertices;
    // The rearmost vertex has the smallest z, as jets point along positive z. It is chosen in the
    // resting pose even if a turn is given, so that two calls follow the same vertex and their
    // difference is its movement.
    auto rear = std::min_element(vertices.begin(), vertices.end(), [&](auto& a, auto& b) {
        return (rest.rotation * a.position).z < (rest.rotation * b.position).z;
    });
    return turned.position + turned.rotation * rear->position;
}
// Returns the first part of this kind, or null if the jet has none, as not every jet has each
// kind. The pointer is valid only as long as the list.
const JetPart* Find(const std::vector<JetPart>& parts, JetPart::Kind kind) {
    for (auto& part : parts) {
        if (part.kind == kind) return &part;
    }
    return nullptr;
}

}  // namespace

TEST(JetModel, EveryAircraftHasAllItsParts) {
    for (auto& [name, recipe] : JetRecipe::Presets()) {
        SCOPED_TRACE(name);
        JetModel jet(recipe);
        // Lets the first level pass with any number of triangles. Each later one must have fewer
        // than the level before it.
        size_t before = SIZE_MAX;
        for (auto& parts : jet.levels) {
            size_t triangles = 0;
            for (auto& part : parts) {
                triangles += part.mesh->indices.size() / 3;
                for (const MeshVertex& vertex : part.mesh->vertices) {
                    ASSERT_TRUE(IsFinite(vertex.position) && IsFinite(vertex.normal));
                    ASSERT_NEAR(Length(vertex.normal), 1, 1e-3f);
                    ASSERT_TRUE(vertex.uv.x >= 0 && vertex.uv.x <= 1 && vertex.uv.y >= 0 && vertex.uv.y <= 1);
                }
                for (uint32_t index : part.mesh->indices) ASSERT_LT(index, part.mesh->vertices.size());
            }
            EXPECT_LT(triangles, before);
            before = triangles;
        }
        EXPECT_EQ(jet.afterburners.size(), size_t(recipe.engines));
        EXPECT_GE(jet.missilePorts.size(), 2u);
        ASSERT_EQ(jet.trails.size(), 2u);
        // The order matters: the trail with the smaller x comes first.
        EXPECT_LT(jet.trails[0].x, jet.trails[1].x);
    }
}

TEST(JetModel, TheCollisionHullCoversNearlyTheWholeModel) {
    JetModel jet(JetRecipe::For("titan"));
    EXPECT_LE(jet.hull.size(), 32u);
    for (int i = 0; i < 200; ++i) {
        // Spreads 200 directions over a sphere. The height climbs from -1 to 0.99 while each step
        // turns by 2.4 radians, about 137.5 degrees, so neighbours don't line up. For i = 100 the
        // height is 0 and the direction lies level.
        float turn = float(i) * 2.4f, height = float(i) / 100 - 1, around = std::sqrt(1 - height * height);
        Vector3 direction{around * std::cos(turn), height, around * std::sin(turn)};
        // The greatest dot product tells how far a shape reaches in this direction. Comparing both
        // reaches finds places where the hull is too tight or too wide.
        float hull = -1e9f, model = -1e9f;
        for (Vector3 corner : jet.hull) hull = std::max(hull, Dot(direction, corner));
        for (auto& part : jet.levels[0]) {
            Pose pose = PoseOf(jet.levels[0], part);
            for (auto& vertex : part.mesh->vertices) {
                model = std::max(model, Dot(direction, pose.position + pose.rotation * vertex.position));
            }
        }
        EXPECT_GT(hull, model - 1.1f);  // the probe on the nose and missiles on the wings' tips may stick out
        EXPECT_LT(hull, model + 0.5f);
    }
}

TEST(JetModel, ControlSurfacesTurnInTheRightDirection) {
    for (const char* name : {"shadow", "delta", "swallow"}) {
        SCOPED_TRACE(name);
        JetModel jet(JetRecipe::For(name));
        auto& parts = jet.levels[0];
        // Tells how the trailing edge moves when the part turns by 20 about the axis. A missing
        // part is reported here and gives a zero vector, which then fails the caller's comparison
        // too. ASSERT_TRUE can't be used in a lambda that returns a value.
        auto rise = [&](JetPart::Kind kind, Vector3 axis) {
            const JetPart* part = Find(parts, kind);
            EXPECT_TRUE(part) << kind;
            return part ? TrailingEdge(parts, *part, Quaternion::AngleAxis(20, axis)) - TrailingEdge(parts, *part)
                        : Vector3{};
        };
        // Turns the trailing edges up.
        EXPECT_GT(rise(JetPart::FlapLeft, Vector3::Right).y, 0.05f);
        EXPECT_GT(rise(JetPart::FlapRight, Vector3::Right).y, 0.05f);
        // Behind the jet's centre, a raised trailing edge pushes the tail down; in front of it (canards), the nose has
        // to be lifted instead.
        const JetPart* elevator = Find(parts, JetPart::ElevatorLeft);
        ASSERT_TRUE(elevator);
        // An elevator with z = -5 has to raise its trailing edge. For a canard with z = 3 the
        // factor is -1, so the same check demands that the edge goes down.
        float behind = elevator->position.z < 0 ? 1.0f : -1.0f;
        EXPECT_GT(rise(JetPart::ElevatorLeft, Vector3::Right).y * behind, 0.005f);
        EXPECT_LT(rise(JetPart::RudderRight, Vector3::Forward).x, -0.05f);
    }
    JetModel swing(JetRecipe::For("swallow"));
    auto& parts = swing.levels[0];
    // The wings mirror each other, so they sweep back by turning about opposite axes.
    for (auto [kind, axis] : {std::pair{JetPart::WingLeft, -1.0f}, {JetPart::WingRight, 1.0f}}) {
        const JetPart* wing = Find(parts, kind);
        ASSERT_TRUE(wing);
        Vector3 swept = TrailingEdge(parts, *wing, Quaternion::AngleAxis(40, Vector3::Forward * axis));
        EXPECT_LT(swept.z, TrailingEdge(parts, *wing).z - 1);
    }
    // The flap has to hang on the wing, or it would stay behind when the wing sweeps.
    EXPECT_EQ(parts[size_t(Find(parts, JetPart::FlapLeft)->parent)].kind, JetPart::WingLeft);
}

TEST(JetRecipe, ShowsADefaultAircraftForAnUnknownId) {
    EXPECT_NE(JetRecipe::For("titan"), JetRecipe::For("delta"));
    // The first preset stands in for an unknown or empty id. The line above makes sure that known
    // ids don't all end there as well.
    for (const char* id : {"not yet invented", ""}) EXPECT_EQ(JetRecipe::For(id), JetRecipe::Presets().front().second);
}

TEST(JetPaint, LeavesGlassUnpaintedAndPlacesFourDecals) {
    JetRecipe recipe = JetRecipe::For("titan");
    JetModel jet(recipe);
    Picture paint = PaintJet(recipe, 256), decals = PaintJetDecals(recipe, 256);
    size_t painted = 0, plain = 0;
    for (auto& vertex : jet.levels[0][0].mesh->vertices) {
        // A coordinate of 1 would give pixel 256, one past the edge, so it is limited to 255.
        uint32_t pixel = paint.At(std::min(int(vertex.uv.x * 256), 255), std::min(int(vertex.uv.y * 256), 255));
        (pixel >> 24 ? painted : plain)++;
    }
    EXPECT_GT(painted, plain);
    EXPECT_GT(plain, 50u);

    std::set<int> slots;
    for (uint32_t pixel : decals.pixels) {
        // A pixel belongs to a decal if its third byte isn't 0. The lowest byte tells the half in
        // one direction and the second byte the half in the other: 200 and 50 give 1 + 2 = slot 3.
        // All of the slots 0 to 3 must occur.
        if (pixel >> 16 & 255) slots.insert(int((pixel & 255) >= 128) + int((pixel >> 8 & 255) < 128) * 2);
    }
    EXPECT_EQ(slots.size(), 4u);
}
