/*
 * Checks the delayed copy of an entity's colliders that EchoSystem keeps. One test flies a jet and
 * compares its echo with recorded places, then follows the echo through a ray cast, the jet's
 * death, its revival and its removal. The other builds a small hierarchy by hand to see which
 * entities are copied.
 */
#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "engine/physics/Physics.h"
#include "match/jets/Arena.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/sync/EchoSystem.h"

namespace Stratolance::Match {

TEST(Echo, FliesWhereItsJetWasBefore) {
    Arena arena;
    auto& jet = arena.AddJet();
    auto& system = *jet.Get<EchoSystem>();
    system.SetEnabled(true);
    // Starts with the place before the first tick, so places[i] is the place after i ticks.
    std::vector<Engine::Vector3> places{jet.Owner().Position()};
    for (int i = 0; i < 100; ++i) {
        arena.Tick();
        places.push_back(jet.Owner().Position());
    }
    ASSERT_TRUE(system.Echo());
    EXPECT_EQ(system.Echo()->Name(), "Echo Jet 0");
    // The echo is 28 ticks behind: after 100 ticks it is where the jet was after 72.
    EXPECT_LT(Distance(system.Echo()->Position(), places[100 - 28]), 0.01f);

    // A ray cast against echoes hits the echo and leads to its jet.
    Engine::RayHit hit;
    const Engine::Vector3 above = system.Echo()->Position() + Engine::Vector3{0, 50, 0};
    auto& physics = Engine::Physics::Of(arena.world);
    ASSERT_TRUE(physics.Raycast(above, {0, -1, 0}, 100, MaskOfLayers({Layer::Echo}), hit));
    EXPECT_EQ(hit.collider->Get<CollisionReference>()->owner, &jet.Owner());
    EXPECT_FALSE(physics.Raycast(above, {0, -1, 0}, 100, MaskOfLayers({Layer::Plane}), hit));

    // The echo of a wreck stops bullets only as long as the players still see the jet.
    jet.Get<JetHealthSystem>()->Kill();
    // One tick less than the delay, so the collider is still on. Two ticks later it is off.
    arena.Tick(27);
    EXPECT_TRUE(system.Echo()->GetInChildren<Engine::Collider>()->Enabled());
    arena.Tick(2);
    EXPECT_FALSE(system.Echo()->GetInChildren<Engine::Collider>()->Enabled());
    jet.Get<JetHealthSystem>()->Revive(0);
    // Longer than the delay, so the revival has reached the echo too.
    arena.Tick(30);
    EXPECT_TRUE(system.Echo()->GetInChildren<Engine::Collider>()->Enabled());

    // The reference becomes empty when the echo is destroyed, which has to follow from the removal
    // of its jet.
    Engine::Ref<Engine::Entity> echo = system.Echo();
    jet.Owner().DestroyNow();
    arena.Tick();
    EXPECT_FALSE(echo);
}

TEST(Echo, ContainsOnlyCollidersThatCanBeHit) {
    Arena arena;
    auto& ship = Engine::Entity::Create("Ship");
    auto& empty = Engine::Entity::Create("Empty", &ship);
    // Neither this entity nor its parent has a collider, so the whole branch is left out.
    Engine::Entity::Create("Mast", &empty);
    auto& deck = Engine::Entity::Create("Deck", &ship);
    // The deck has no collider itself but must be copied, because its offset places the tower.
    deck.SetLocalPosition({0, 10, 0});
    Engine::Entity::Create("Tower", &deck).Add<Engine::SphereCollider>().SetRadius(7);
    auto& system = ship.Add<EchoSystem>();
    arena.Tick();
    ASSERT_EQ(system.Echo()->ChildCount(), 1);
    EXPECT_EQ(system.Echo()->Child(0).LocalPosition(), deck.LocalPosition());
    EXPECT_EQ(system.Echo()->Find("Deck/Tower")->Get<Engine::SphereCollider>()->Radius(), 7);

    auto& nothing = Engine::Entity::Create("Nothing").Add<EchoSystem>();
    arena.Tick(3);
    // Without a collider there is nothing to hit, so no echo is made at all.
    EXPECT_EQ(nothing.Echo(), nullptr);
}

}  // namespace Stratolance::Match
