#pragma once

#include "match/jets/MatchScene.h"
#include "match/jets/flight/FakeMoveSystem.h"

namespace Stratolance::Match {

struct ArenaWorld {
    explicit ArenaWorld(uint64_t seed) : world({.content = "content", .seed = seed}) {
        // The clock follows the world's time, so the match doesn't depend on how long the test takes.
        world.Time().SetWallClock([this] {
            return Engine::DateTime(2026, 1, 1) + Engine::TimeSpan::FromSeconds(world.Time().UnscaledNow());
        });
    }
    Engine::World world;
};

/// A world with a match scene. Tests add the jets.
class Arena : public ArenaWorld, public MatchScene {
public:
    explicit Arena(uint64_t seed = 1) : ArenaWorld(seed) {
        // Starts in the middle of a tick, so that rounding never moves a tick into the next frame.
        world.RunFrame(Clock::DeltaTime / 2);
    }

    /// Adds a jet that is ready to fly, for a player with the basic control scheme. Only its PhysicsSystem moves it:
    /// disable that to make the jet hover.
    JetSystemsController& AddJet(Team team = Team::TeamId1, Engine::Vector3 position = {0, 1000, 0},
                                 Engine::Vector3 forward = {0, 0, 1}, const std::string& aircraft = "dart") {
        JetSystemsController& jet = MakeJet(team, position, forward);
        auto launch = Launch(jet, aircraft, aircrafts);
        while (!launch.Done()) world.RunFrame(0);
        launch.Result();
        jet.Get<FakeMoveSystem>()->SetEnabled(false);
        jet.Get<BasicMoveSystem>()->SetEnabled(true);
        return jet;
    }

    /// Runs the given number of frames, each one tick long.
    void Tick(int count = 1) {
        while (count-- > 0) world.RunFrame(Clock::DeltaTime);
    }

    HeadlessAircraftCollection aircrafts;
};

}  // namespace Stratolance::Match
