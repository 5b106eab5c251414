#include <gtest/gtest.h>

#include "match/control/rings/RingSystem.h"
#include "match/jets/Arena.h"

using namespace Stratolance::Match;
using Engine::Vector3;

TEST(Rings, ReportHowThePlayerCrossedThem) {
    Arena arena;
    Engine::Entity& ring = Engine::Entity::Create("Ring");
    ring.SetPosition({0, 100, 500});
    Engine::Entity& jet = Engine::Entity::Create("Jet");
    RingSystem& system = ring.Add<RingSystem>();
    system.radius = 5;
    system.ringComponent = &ring.Add<RingComponent>();
    system.playerJetComponent = &jet.Add<PlayerJetComponent>();
    int passed = 0, missed = 0;
    const auto onPassed = system.ringComponent->PlayerPassedThrough.Subscribe([&] { ++passed; });
    const auto onMissed = system.ringComponent->PlayerMissed.Subscribe([&] { ++missed; });

    const struct {
        Vector3 place;
        int passed, missed;
    } flight[] = {
        {{0, 100, 510}, 0, 0},  // The jet starts beyond the ring, so it hasn't missed it.
        // The jet flies back through the ring and covers a long distance in one frame.
        {{0, 100, 520}, 0, 0},
        {{1, 100, 480}, 1, 0},
        {{6, 100, 490}, 1, 0},
        {{6, 100, 501}, 1, 1},
    };
    for (const auto& step : flight) {
        jet.SetPosition(step.place);
        system.OnFrame();
        EXPECT_EQ(passed, step.passed) << step.place.z;
        EXPECT_EQ(missed, step.missed) << step.place.z;
    }
    EXPECT_EQ(system.ringComponent->TimesPlayerPassedThrough(), 1);
}
