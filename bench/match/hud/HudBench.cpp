/*
 * Times frames of a small flight with the pilot's display switched on or off; the run with 0 is
 * the baseline for the run with 1. The fixture launches the jets, sets up the display and warms
 * up, and after that each frame moves the other jets by formula, runs the world and paints the
 * interface.
 */
#include <benchmark/benchmark.h>

#include "engine/render/Camera.h"
#include "engine/ui/InterfaceTree.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "match/control/score/ScoreComponent.h"
#include "match/hud/display/GameplayView.h"
#include "match/hud/radar/RadarEntity.h"
#include "match/jets/Arena.h"
#include "support/Allocations.h"

using namespace Engine;

namespace Stratolance::Match {
namespace {

/// The display of a player with five moving jets in sight. Measures the display alone: the time of frames without it is
/// subtracted.
struct Flight {
    // Has to stay above the player's jet, whose initialiser calls Launch and so already uses the
    // arena.
    Arena arena;
    std::vector<JetSystemsController*> others;
    JetSystemsController& own = Launch(Team::TeamId1, {0, 1000, 0}, "match/PlayerJet");
    Camera* camera;
    GameplayView* hud;
    float time = 0;

    Flight() {
        Screen::Current().SetSize({1920, 1080});
        Entity& eye = Entity::Create("Camera");
        eye.SetPosition({0, 1006, -24});
        camera = &eye.Add<Camera>();
        for (int i = 1; i < 6; ++i) {
            // Odd numbers join the other team, which makes three opponents and two friends.
            others.push_back(
                &Launch(i % 2 ? Team::TeamId2 : Team::TeamId1, {float(i) * 60, 1000, 700}, "match/OtherJet"));
            auto& target = *others.back()->Get<TargetableComponent>();
            target.showInfo = target.showDirection = target.showLeadingIndicator = true;
            others.back()->Owner().Add<RadarEntity>();
        }
        hud = &MakeView<GameplayView>();
        hud->Owner().SetActive(true);
        hud->Setup({*own.Get<PlayerJetComponent>(), *camera, arena.collections.consumables, arena.configs,
                    "MapTexture_archipelago_deathmatch", true, 6000});
        for (int i = 0; i < 400; ++i) Frame();
    }
    JetSystemsController& Launch(Team team, Vector3 position, const char* form) {
        JetSystemsController& jet = arena.MakeJet(team, position, {0, 0, 1}, form);
        // The launch spreads over several frames, so the world is run with zero time until it is
        // done. Only then are the jet's systems switched off, which leaves the movement of the
        // other jets to Frame.
        auto launch = arena.Launch(jet, "dart", arena.aircrafts);
        while (!launch.Done()) arena.world.RunFrame(0);
        for (JetSystem* system : jet.JetSystems()) system->SetEnabled(false);
        return jet;
    }
    void Frame() {
        time += 1.0f / 60;
        for (size_t i = 0; i < others.size(); ++i) {
            // The jets follow each other one radian apart and take about 16 seconds for a round.
            // At time 0 the first is at (0, 1060, 1200). Depth stays between 600 and 1,200, in
            // front of the camera at -24.
            const float turn = time * 0.4f + float(i);
            others[i]->Owner().SetPosition(
                {400 * std::sin(turn), 1000 + 60 * std::cos(turn), 900 + 300 * std::cos(turn)});
        }
        arena.world.RunFrame(1.0f / 60);
        benchmark::DoNotOptimize(InterfaceTree::Of(arena.world).Paint().vertices.size());
    }
};

void DisplayOfAPilot(benchmark::State& state) {
    Flight flight;
    // Switched only after the full setup, so both runs share the same preparation. The 60 frames
    // that follow keep the effects of switching out of the measurement.
    flight.hud->Owner().SetActive(state.range(0) == 1);
    for (int i = 0; i < 60; ++i) flight.Frame();
    // Read after the warm-up, so the difference covers the measured frames alone.
    const size_t before = allocations;
    for (auto _ : state) flight.Frame();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    state.counters["vertices"] = double(InterfaceTree::Of(flight.arena.world).Paint().vertices.size());
}
BENCHMARK(DisplayOfAPilot)->ArgName("shown")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Stratolance::Match
