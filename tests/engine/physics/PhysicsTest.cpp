/*
 * Checks casts, overlaps, sweeps, trigger events and body motion by building small scenes and
 * comparing the results with geometry that can be worked out by hand. Each scene starts with a
 * World, which Physics::Current() and the entities made after it belong to. Casts and overlaps are
 * asked right after a change, without running a frame. Trigger events and motion from forces are
 * checked after RunFrame or RunFor, and Listener gathers the events in one string so that their
 * order can be compared too.
 */
#include "engine/physics/Physics.h"

#include <thread>

#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"

using namespace Engine;

namespace {
enum Layers { Default = 0, Jets = 2, Cloud = 3, Bullet = 4 };

// Returns the component and not the entity, so a test can configure it in the same expression and
// reach the entity through Owner().
template <class T>
T& Make(const char* name, Vector3 position, int layer = Default) {
    Entity& entity = Entity::Create(name);
    entity.SetPosition(position);
    entity.SetLayer(layer);
    return entity.Add<T>();
}

/// Records what starts and stops touching its entity.
class Listener : public Component, public TriggerListener {
public:
    // Holds "+name" for an entry and "-name" for an exit, in the order of the calls, until Take()
    // empties it.
    std::string heard;
    // Runs after an entry has been recorded, so a test can change the scene from inside the
    // notification. Exits don't call it.
    std::function<void()> then = [] {};

    void OnTriggerEnter(Collider& other) override {
        heard += "+" + other.Name();
        then();
    }
    void OnTriggerExit(Collider& other) override { heard += "-" + other.Name(); }
    std::string Take() { return std::exchange(heard, ""); }
};

}  // namespace

TEST(Physics, CastsFindCollidersByLayerAndDistance) {
    World world;
    Physics& physics = Physics::Current();
    Make<SphereCollider>("a", {0, 0, 10});
    Make<BoxCollider>("b", {0, 0, 20}, Jets);
    Make<CapsuleCollider>("c", {0, 0, 5}, Cloud).SetTrigger(true);
    // Contains the origin, where most rays below start. None of them reports it, so a ray that
    // starts inside a sphere doesn't hit that sphere.
    Make<SphereCollider>("around", {0, 0, 0}).SetRadius(2);
    RayHit hit;
    // The direction has length 3 on purpose: the range of 100 and the reported distances are in
    // world units, not in multiples of the direction.
    auto nearest = [&](LayerMask mask, Triggers triggers = Triggers::Hit) {
        return physics.Raycast({}, {0, 0, 3}, 100, mask, hit, triggers) ? hit.collider->Name() : "";
    };
    EXPECT_EQ(nearest(AllLayers), "c");
    EXPECT_EQ(nearest(AllLayers, Triggers::Ignore), "a");
    EXPECT_EQ(nearest(MaskOf(Jets)), "b");

    ASSERT_TRUE(physics.Raycast({}, {0, 0, 1}, 100, MaskOf(Default, Jets), hit));
    EXPECT_EQ(hit.collider->Name(), "a");
    // The sphere has its default radius of 0.5, so its near side lies at 10 - 0.5 = 9.5. A range
    // of 9, as used below, ends just before it.
    EXPECT_FLOAT_EQ(hit.distance, 9.5f);
    EXPECT_EQ(hit.point, Vector3(0, 0, 9.5f));
    EXPECT_EQ(hit.normal, Vector3(0, 0, -1));
    EXPECT_FALSE(physics.Raycast({}, {0, 0, 1}, 9, MaskOf(Default), hit));
    // A zero direction finds nothing instead of failing.
    EXPECT_FALSE(physics.Raycast({}, {}, 9, AllLayers, hit));

    // At x = 1 the ray passes the capsule "c", whose radius is 0.5. A sphere of radius 0.75 on the
    // same line does hit it, because 0.75 + 0.5 is more than 1.
    EXPECT_FALSE(physics.Raycast({1, 0, 3}, {0, 0, 1}, 100, AllLayers, hit));
    ASSERT_TRUE(physics.SphereCast({1, 0, 3}, 0.75f, {0, 0, 1}, 100, AllLayers, hit));
    EXPECT_EQ(hit.collider->Name(), "c");
    // The box "b" begins at z = 19.5, so a line from 12 to 30 meets it and one that ends at 19
    // doesn't.
    EXPECT_TRUE(physics.Blocked({0, 0, 12}, {0, 0, 30}, AllLayers));
    EXPECT_FALSE(physics.Blocked({0, 0, 12}, {0, 0, 19}, AllLayers));

    Collider* found[4];
    // A radius of 0 asks for the colliders that contain the point: 10.2 is within 0.5 of the
    // centre of "a", 11 isn't.
    EXPECT_EQ(physics.OverlapSphere({0, 0, 10.2f}, 0, AllLayers, found), 1);
    EXPECT_EQ(found[0]->Name(), "a");
    EXPECT_EQ(physics.OverlapSphere({0, 0, 11}, 0, AllLayers, found), 0);
    // Finds all four colliders, the trigger among them, which just fills the array.
    EXPECT_EQ(physics.OverlapSphere({0, 0, 10}, 20, AllLayers, found), 4);
}

TEST(Physics, QueriesUseTheCurrentPositionsOfEntities) {
    World world;
    Physics& physics = Physics::Current();
    Entity& parent = Entity::Create("parent");
    Entity& child = Entity::Create("child", &parent);
    child.SetLocalPosition({0, 0, 10});
    auto& box = child.Add<BoxCollider>();
    auto& second = child.Add<SphereCollider>();
    second.SetCenter({0, 5, 0});
    // Looks along z for 20 units, so it passes the child at z = 10. The x and y of the start
    // choose which of its two colliders lies in the way.
    auto hits = [&](Vector3 from, LayerMask mask = AllLayers) {
        return physics.Blocked(from, from + Vector3{0, 0, 20}, mask);
    };

    EXPECT_TRUE(hits({0, 0, 0}));
    EXPECT_TRUE(hits({0, 5, 0}));
    parent.SetPosition({50, 0, 0});
    EXPECT_FALSE(hits({0, 0, 0}));
    EXPECT_TRUE(hits({50, 0, 0}));
    EXPECT_TRUE(hits({50, 5, 0}));
    // The scale of the parent reaches both size and offset of the child's colliders: the box now
    // extends 0.5 * 3 = 1.5 upwards, and the sphere's centre moves from y = 5 to 15.
    parent.SetLocalScale({1, 3, 1});
    EXPECT_TRUE(hits({50, 1.4f, 0}));
    EXPECT_TRUE(hits({50, 15, 0}));
    parent.SetLocalScale({1, 1, 1});
    box.SetSize({1, 4, 1});
    EXPECT_TRUE(hits({50, 1.9f, 0}));
    child.SetLayer(Jets);
    EXPECT_FALSE(hits({50, 0, 0}, MaskOf(Default)));
    EXPECT_TRUE(hits({50, 0, 0}, MaskOf(Jets)));

    // The second collider still follows its entity after the first one was destroyed.
    Entity::DestroyNow(box);
    EXPECT_FALSE(hits({50, 0, 0}));
    parent.SetPosition({60, 0, 0});
    EXPECT_TRUE(hits({60, 5, 0}));
    // Deactivating the parent takes the child's collider out of queries, and activating it brings
    // the collider back at the same place.
    parent.SetActive(false);
    EXPECT_FALSE(hits({60, 5, 0}));
    parent.SetActive(true);
    EXPECT_TRUE(hits({60, 5, 0}));
}

TEST(Physics, TriggersNotifyBothSides) {
    World world;
    Physics& physics = Physics::Current();
    auto& zone = Make<SphereCollider>("zone", {});
    zone.SetTrigger(true);
    auto& zoneHears = zone.Owner().Add<Listener>();
    auto& body = Make<RigidBody>("body", {10, 0, 0}, Jets);
    body.SetKinematic(true);
    auto& bodyHears = body.Owner().Add<Listener>();
    // The collider sits on a child of the body. The zone therefore hears the name "part", while
    // the listener next to the RigidBody is told on behalf of its child.
    auto& part = Entity::Create("part", &body.Owner());
    part.SetLayer(Jets);
    part.Add<BoxCollider>();
    // Overlaps the zone from the start, yet is never heard: neither of the two has a RigidBody.
    Make<BoxCollider>("scenery", {});

    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take() + bodyHears.Take(), "");
    body.Owner().SetPosition({0.5f, 0, 0});
    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take(), "+part");
    EXPECT_EQ(bodyHears.Take(), "+zone");
    // The zone now ends at x = 0.1 and the box of the part begins at 0.7 - 0.5 = 0.2, so they
    // separate.
    zone.SetRadius(0.1f);
    body.Owner().SetPosition({0.7f, 0, 0});
    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take(), "-part");
    EXPECT_EQ(bodyHears.Take(), "-zone");

    physics.SetLayersTouch(Default, Jets, false);
    body.Owner().SetPosition({});
    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take(), "");
    // Names the layers in the opposite order to the call above, since the setting holds for the
    // pair and not for a direction.
    physics.SetLayersTouch(Jets, Default, true);
    body.Owner().SetPosition({0.1f, 0, 0});
    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take(), "+part");
    // Deactivating a body reports no exit, and activating it again reports a new entry.
    part.SetActive(false);
    world.RunFor(0.1);
    part.SetActive(true);
    world.RunFor(0.1);
    EXPECT_EQ(zoneHears.Take(), "+part");
    // A disabled listener isn't told of the exit, while the other side still is. What it heard
    // before is taken first, so that it can't be mistaken for news.
    bodyHears.SetEnabled(false);
    bodyHears.Take();
    body.Owner().SetPosition({10, 0, 0});
    world.RunFor(0.1);
    EXPECT_EQ(bodyHears.Take(), "");
    EXPECT_EQ(zoneHears.Take(), "-part");
}

TEST(Physics, MovedBodiesHitWhatLiesInTheirPath) {
    World world;
    auto& bullet = Make<RigidBody>("bullet", {}, Bullet);
    bullet.SetKinematic(true);
    auto& sphere = bullet.Owner().Add<SphereCollider>();
    sphere.SetTrigger(true);
    sphere.SetRadius(0.1f);
    auto& hears = bullet.Owner().Add<Listener>();
    // Created before "near" although it lies behind it, so the expected order can only come from
    // the path and not from the order of creation.
    Make<BoxCollider>("far", {0, 0, 60});
    Make<BoxCollider>("near", {0, 0, 30});
    Make<BoxCollider>("beside", {3, 0, 30});

    // Two moves before one frame form a single path. "near" lies on the first half and "far" on
    // the second, and both must be reported although the bullet ends at 100, far from either.
    bullet.MovePosition({0, 0, 50});
    bullet.MovePosition({0, 0, 100});
    EXPECT_EQ(bullet.Owner().Position(), Vector3(0, 0, 100));
    world.RunFrame(0.02);
    EXPECT_EQ(hears.Take(), "+near+far");
    world.RunFrame(0.02);
    EXPECT_EQ(hears.Take(), "-far-near");
    // SetPosition jumps without a path: going back from 100 to 0 crosses both boxes and reports
    // neither.
    bullet.Owner().SetPosition({});
    world.RunFrame(0.02);
    EXPECT_EQ(hears.Take(), "");

    // A bullet that deactivates itself at the first hit isn't notified of further ones.
    hears.then = [&] { bullet.Owner().SetActive(false); };
    bullet.MovePosition({0, 0, 100});
    world.RunFrame(0.02);
    EXPECT_EQ(hears.Take(), "+near");
}

TEST(Physics, DynamicBodiesFallTurnAndLand) {
    World world;
    // The centre at -1 and the height of 2 put the top of the floor at y = 0, so a ball of radius
    // 0.5 comes to rest at y = 0.5.
    Make<BoxCollider>("floor", {0, -1, 0}).SetSize({100, 2, 100});
    auto& ball = Make<SphereCollider>("ball", {0, 3, 0}).Owner().Add<RigidBody>();
    auto& still = Make<RigidBody>("still", {20, 5, 0});
    still.SetFrozen(FreezePositionY);
    still.SetMass(2);
    // The force acts for one step of 0.02 s: 100 / 2 * 0.02 gives a speed of 1, which carries the
    // body from x = 20 to about 23 in the following 3 s.
    still.AddForce({100, 0, 0});
    // VelocityChange sets the turning speed to 3 whatever the mass is, and without angular drag it
    // stays there.
    still.AddRelativeTorque({0, 3, 0}, ForceMode::VelocityChange);
    still.SetAngularDrag(0);

    world.RunFrame(0.02);
    EXPECT_NEAR(ball.Velocity().y, -9.81f * 0.02f, 1e-4f);
    EXPECT_NEAR(still.Velocity().x, 1, 1e-4f);
    world.RunFor(3);
    EXPECT_NEAR(ball.Owner().Position().y, 0.5f, 0.05f);
    EXPECT_NEAR(still.Owner().Position().y, 5, 1e-4f);
    EXPECT_NEAR(still.Owner().Position().x, 23, 0.1f);
    EXPECT_NEAR(still.AngularVelocity().y, 3, 1e-3f);
    // A positive rotation about the up axis turns right.
    still.Owner().SetRotation({});
    world.RunFrame(0.02);
    EXPECT_GT(still.Owner().Forward().x, 0);

    // A ball that rolls down a hill never sinks into the ground.
    auto field = std::make_shared<const HeightField>(Rect{200, -20, 40, 40}, 3, 3,
                                                     std::vector<float>{0, 0, 0, 0, 8, 0, 0, 0, 0});
    // The nine heights lie 20 apart and form one peak of 8 at x = 220, z = 0. The ball is dropped
    // a little beside it, so that it leaves the peak towards smaller x.
    Make<HeightFieldCollider>("hill", {}).SetField(field);
    ball.Owner().SetPosition({219, 12, -1});
    ball.SetVelocity({});
    bool rolled = false;
    for (int i = 0; i < 100; ++i) {
        world.RunFrame(0.02);
        Vector3 place = ball.Owner().Position();
        // The centre has to stay at least 0.4 above the ground below it, which leaves 0.1 of the
        // radius as tolerance. Checking each frame also catches a ball that sinks in and is pushed
        // out again.
        ASSERT_GT(place.y, field->HeightAt(place.x, place.z) + 0.4f);
        // Being low over the ground as well as past x = 217 shows that the ball followed the slope
        // and didn't just fly over it.
        rolled |= place.x < 217 && place.y < field->HeightAt(place.x, place.z) + 0.8f;
    }
    EXPECT_TRUE(rolled);

    ball.SetKinematic(true);
    ball.Owner().SetPosition({0, 9, 0});
    world.RunFor(0.5);
    EXPECT_FLOAT_EQ(ball.Owner().Position().y, 9);
}

TEST(Physics, SweepTestMovesTheWholeBody) {
    World world;
    auto& body = Make<RigidBody>("body", {});
    body.SetKinematic(true);
    Entity& wing = Entity::Create("wing", &body.Owner());
    wing.SetLocalPosition({5, 0, 0});
    wing.Add<BoxCollider>().SetSize({2, 0.2f, 1});
    body.Owner().Add<SphereCollider>();
    Make<BoxCollider>("post", {5, 0, 10});
    Make<BoxCollider>("wall", {0, 0, 20}).SetSize({50, 50, 1});
    RayHit hit;
    ASSERT_TRUE(body.SweepTest({0, 0, 1}, 100, hit));
    EXPECT_EQ(hit.collider->Name(), "post");
    // The wing's front is at z = 0.5 and the post's near side at 9.5, so the body can move 9. The
    // sphere would reach the wall only after 19.
    EXPECT_NEAR(hit.distance, 9, 0.01f);
    EXPECT_FALSE(body.SweepTest({0, 0, 1}, 8, hit));
    EXPECT_FALSE(body.SweepTest({0, 1, 0}, 100, hit));
}

TEST(Physics, WorldsOnSeveralThreadsShareTheirGround) {
    std::vector<float> heights(65 * 65);
    // The columns are 10 apart and rise by 0.5 each, so the height at x is x / 20, which the rays
    // compare with.
    for (size_t i = 0; i < heights.size(); ++i) heights[i] = float(i % 65) * 0.5f;
    auto field = std::make_shared<const HeightField>(Rect{0, 0, 640, 640}, 65, 65, heights);
    auto mesh = std::make_shared<const CollisionMesh>(
        std::vector<Vector3>{{0, 100, 0}, {0, 100, 640}, {640, 100, 640}, {640, 100, 0}},
        std::vector<uint32_t>{0, 1, 2, 0, 2, 3});
    // The threads only count their mistakes here, and the one expectation is checked after all of
    // them have been joined.
    std::atomic<int> wrong = 0;
    // Each thread has a World of its own, but all of them read the same field and mesh, which are
    // const for that reason.
    auto room = [&] {
        World world;
        Make<HeightFieldCollider>("ground", {}).SetField(field);
        Make<MeshCollider>("roof", {}, Cloud).SetMesh(mesh);
        for (int i = 1; i < 60; ++i) {
            float x = float(i * 10);
            RayHit hit;
            bool found = Physics::Current().Raycast({x, 200, 300}, {0, -1, 0}, 500, MaskOf(Default), hit);
            wrong += !found || std::abs(hit.point.y - x / 20) > 0.01f;
            found = Physics::Current().Raycast({x, 200, 300}, {0, -1, 0}, 500, AllLayers, hit);
            wrong += !found || std::abs(hit.point.y - 100) > 0.01f;
            Collider* ground;
            // The sphere is deep below the surface and still has to find the ground, because a
            // height field counts as solid all the way down.
            wrong += Physics::Current().OverlapSphere({x, -50, 300}, 1, AllLayers, {&ground, 1}) != 1;
        }
    };
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) threads.emplace_back(room);
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(wrong, 0);
}

TEST(Physics, CollidersAreReadFromContentAndCloned) {
    World world;
    Json description = ParseJson(R"({"name": "jet", "components": [{"type": "RigidBody", "kinematic": true},
        {"type": "MeshCollider", "trigger": true, "convex": true,
         "mesh": {"vertices": [[0, 0, 3], [2, 0, -1], [-2, 0, -1], [0, 1, -1]]}}]})");
    Entity& jet = MakeEntity(description, world.GetScenes().Active(), nullptr, "test");
    Entity& copy = jet.Clone();
    copy.SetPosition({20, 0, 0});
    EXPECT_EQ(copy.Get<MeshCollider>()->Mesh(), jet.Get<MeshCollider>()->Mesh());
    // The clone's collider must belong to the clone's own body and not to the one of the original,
    // whereas the mesh above is shared.
    EXPECT_EQ(copy.Get<MeshCollider>()->Body(), copy.Get<RigidBody>());
    RayHit hit;
    ASSERT_TRUE(Physics::Current().Raycast({20, 0.1f, 10}, {0, 0, -1}, 100, AllLayers, hit));
    EXPECT_EQ(hit.collider, copy.Get<MeshCollider>());
    // The upper edge runs from (0, 0, 3) to (0, 1, -1), so at a height of 0.1 it is at z = 2.6,
    // and 10 - 2.6 = 7.4.
    EXPECT_NEAR(hit.distance, 7.4f, 0.01f);
}
