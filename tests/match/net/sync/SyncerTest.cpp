/*
 * Checks how state is packed, applied and smoothed, and how often it is sent. Most tests need no
 * network: they write a component to bytes and read these into another one, or call the steps of a
 * component directly in a single world. Only the last test connects peers, because the rate of
 * updates depends on where each player is.
 */
#include <gmock/gmock.h>

#include "engine/physics/Collider.h"
#include "match/net/sync/AntiFlicker.h"
#include "match/net/sync/RigidbodySyncer.h"
#include "match/net/sync/SyncNetwork.h"

using namespace SyncKit;
using Engine::Vector3;

namespace {
// The distance must be strictly below the tolerance. A failure prints the actual position.
void ExpectNear(Vector3 a, Vector3 b, float tolerance = 1e-3f) {
    EXPECT_LT(Engine::Distance(a, b), tolerance) << a.x << ' ' << a.y << ' ' << a.z;
}

/// Builds an entity from a description, as scenes do.
Engine::Entity& Make(Engine::World& world, const Engine::Json& description) {
    return Engine::MakeEntity(description, world.GetScenes().Active(), nullptr, "test");
}

// Uses the same OnSerialize as Read does, and the kind of scheme decides the direction. Both must
// be given the same isSpawning, since a spawn message holds more than an update.
template <class T>
std::string Write(T& component, bool isSpawning) {
    SchemeWriter writer;
    std::optional<SyncFilter> none;
    component.OnSerialize(writer, isSpawning, 0, none);
    return writer.ToBinary();
}
template <class T>
void Read(T& component, bool isSpawning, std::string_view bytes) {
    SchemeReader reader(bytes);
    std::optional<SyncFilter> none;
    component.OnSerialize(reader, isSpawning, 0, none);
}
}  // namespace

TEST(CustomVectorCompression, UsesTheConfiguredBitsOfEachAxis) {
    const CustomVectorCompression compression{{32, 0, 16}, {0, 0, -360}, {0, 0, 360}};
    SchemeWriter writer;
    Vector3 vector{0.1f, 2, 0};
    Process(compression, writer, vector);
    // The axes take 32, 0 and 16 bits, which makes 48 bits or 6 bytes.
    EXPECT_EQ(writer.Bytes().size(), 6u);
    Vector3 back{9, 9, 9};
    SchemeReader reader(writer.Bytes());
    Process(compression, reader, back);
    // The axis without bits isn't sent, so y keeps the 9 that the receiver had before.
    EXPECT_EQ(back, (Vector3{0.1f, 9, 0}));

    // One value is no number. The other is finite, as a float reaches about 3.4e38, but far too
    // large for a position.
    for (float value : {std::numeric_limits<float>::quiet_NaN(), 3e38f}) {
        writer.Clear();
        writer.Write(value);
        SchemeReader poisoned(writer.Bytes());
        EXPECT_THROW(Process(std::nullopt, poisoned, back), SchemeSerialization::SchemeError);
        // An invalid value of the sender's own object must not make receivers reject the message.
        Vector3 astray{value, -value, 1};
        writer.Clear();
        // The writer has to turn x and y into something that the reader below accepts. Only z is
        // compared, so what replaces them is left open.
        Process(std::nullopt, writer, astray);
        SchemeReader told(writer.Bytes());
        Process(std::nullopt, told, back);
        EXPECT_EQ(back.z, 1);
    }
}

TEST(RigidbodySyncer, SendsMovementAndOnceTheMass) {
    Engine::World world;
    const Engine::Json description{
        {"components", {{{"type", "RigidBody"}}, {{"type", "SyncObject"}}, {{"type", "RigidbodySyncer"}}}}};
    // Two entities in one world play the sender and the receiver.
    Engine::Entity &from = Make(world, description), &to = Make(world, description);
    auto &body = *from.Get<Engine::RigidBody>(), &copy = *to.Get<Engine::RigidBody>();
    from.SetPlace({1, 2, 3}, Engine::Quaternion::Euler(10, 20, 30));
    body.SetVelocity({4, 5, 6});
    body.SetAngularVelocity({7, 8, 9});
    body.SetMass(10);

    const std::string update = Write(*from.Get<RigidbodySyncer>(), false);
    Read(*to.Get<RigidbodySyncer>(), false, update);
    ExpectNear(to.Position(), {1, 2, 3});
    EXPECT_LT(Engine::Angle(to.Rotation(), from.Rotation()), 0.1f);
    EXPECT_EQ(copy.Velocity(), body.Velocity());
    EXPECT_EQ(copy.AngularVelocity(), body.AngularVelocity());
    // An update leaves the mass out, so the copy still has its default of 1. Only the spawn
    // message below brings the 10.
    EXPECT_EQ(copy.Mass(), 1);
    Read(*to.Get<RigidbodySyncer>(), true, Write(*from.Get<RigidbodySyncer>(), true));
    EXPECT_EQ(copy.Mass(), 10);
}

TEST(RigidbodySyncer, ExtrapolatesOnlyUpToObstacles) {
    Engine::World world;
    Engine::Entity& entity = Make(world, {{"components",
                                           {{{"type", "RigidBody"}, {"useGravity", false}},
                                            {{"type", "SphereCollider"}, {"radius", 0.5}},
                                            {{"type", "SyncObject"}},
                                            {{"type", "RigidbodySyncer"}, {"extrapolatedPrediction", true}}}}});
    auto& syncer = *entity.Get<RigidbodySyncer>();
    entity.Get<Engine::RigidBody>()->SetVelocity({10, 0, 0});
    // Half a second at 10 units per second moves the object by 5.
    syncer.OnReceivedSync(0.5f);
    ExpectNear(entity.Position(), {5, 0, 0});
    // The sphere's front is at 5.5 and the near side of the box at 7.5. The full 5 units would
    // carry the sphere into the box, so the step has to be cut.
    Make(world, {{"position", {8, 0, 0}}, {"components", {{{"type", "BoxCollider"}}}}});
    syncer.OnReceivedSync(0.5f);
    ExpectNear(entity.Position(), {6, 0, 0}, 0.05f);  // Two units are free, and the object has moved half of them.
}

TEST(AntiFlicker, SmoothsSmallCorrectionsButAppliesLargeOnesAtOnce) {
    Engine::World world;
    Engine::Entity& entity = Make(
        world, {{"components", {{{"type", "AntiFlicker"}, {"model", "Model"}}}}, {"children", {{{"name", "Model"}}}}});
    AntiFlicker& flicker = *entity.Get<AntiFlicker>();
    Engine::Entity& model = entity.Child(0);
    // The jump must lie between the two calls, so that the component can compare the pose before
    // it with the one after it. OnFrame then places the model.
    auto correct = [&](Vector3 position, float heading) {
        flicker.SuppressFlicker();
        entity.SetPlace(position, Engine::Quaternion::Euler(0, heading, 0));
        flicker.EncloseFlicker();
        flicker.OnFrame();
    };
    correct({2, 0, 0}, 90);
    // The entity has jumped by 2, but its model is still drawn at the old place.
    ExpectNear(model.Position(), {});
    EXPECT_LT(Engine::Angle(model.Rotation(), {}), 0.1f);
    flicker.OnFixedStep();
    flicker.OnFrame();
    // One fixed step has taken 0.1 off the distance, so 1.9 are left. With the next 2 units that
    // makes 3.9, and 4 - 3.9 keeps the model at 0.1 below.
    ExpectNear(model.Position(), {0.1f, 0, 0});
    correct({4, 0, 0}, 90);  // The new correction is added to what is left of the first one.
    ExpectNear(model.Position(), {0.1f, 0, 0});
    world.RunFor(5);
    ExpectNear(model.Position(), {4, 0, 0});
    EXPECT_LT(Engine::Angle(model.Rotation(), entity.Rotation()), 0.1f);
    // The first correction turned by 90 degrees too and was smoothed, so here it is the 5 units
    // that make the model follow at once.
    correct({9, 0, 0}, 0);
    ExpectNear(model.Position(), {9, 0, 0}, 0.01f);
}

TEST_F(SyncNetwork, MovingObjectsAreSentOftenToNearbyPlayers) {
    templates.Add("Ball", "Server", {{{"type", "TransformSyncer"}}});
    SyncPeer &neighbour = AddConnectedClient(), &distant = AddConnectedClient();
    distant.In([](SyncManager& manager) {
        manager.SetPeerContext(manager.LocalPeerId(), SyncFilter::AllGroups, {1000, 0, 0});
    });
    neighbour.In(
        [](SyncManager& manager) { manager.SetPeerContext(manager.LocalPeerId(), SyncFilter::AllGroups, {}); });
    // One second, in which both positions can reach the server before the ball exists.
    RunSteps(50);
    SyncObject& ball = server.Make("Ball");
    Run([&] { return neighbour.ObjectCount() == 1 && distant.ObjectCount() == 1; });
    int near = 0, far = 0;
    auto count = [&](SyncPeer& peer, int& updates) {
        return peer.Object(*ball.GetUid())->Get<TransformSyncer>()->onReceivedSync.Subscribe([&](float) { ++updates; });
    };
    auto nearCount = count(neighbour, near), farCount = count(distant, far);

    for (int i = 0; i < 250; ++i) {  // 5 seconds, with a check every 0.1 seconds.
        // The ball moves in every step but stays between 0 and 9, so it remains close to one
        // player and about 1000 units from the other.
        ball.Owner().SetPosition({float(i % 10), 0, 0});
        RunSteps(1);
    }
    // 5 seconds hold about 50 checks. The near player must get most of them as updates, the
    // distant one only a small part.
    EXPECT_GT(near, 35);
    EXPECT_THAT(far, testing::AllOf(testing::Ge(6), testing::Le(12)));
    // Lets the last updates of the movement arrive, so that they aren't counted for the ball at
    // rest.
    RunSteps(10);
    near = far = 0;
    RunSteps(250);
    // A resting object is still sent now and then, and equally often to both players, as the
    // distance no longer matters.
    EXPECT_THAT(near, testing::AllOf(testing::Ge(1), testing::Le(4)));
    EXPECT_NEAR(far, near, 1);  // The last message may still be on its way to one of the clients.
}
