#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/WeaponArena.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;
using Stratolance::Team;

namespace {

/// Six jets that circle and aim at each other. They do no damage, so the fight never ends.
struct Melee : WeaponArena {
    std::vector<JetSystemsController*> jets;

    Melee() {
        for (int i = 0; i < 6; ++i) {
            auto& jet = AddJet(i % 2 ? Team::TeamId2 : Team::TeamId1, {float(i) * 400, 1000, float(i % 3) * 300});
            auto& controls = jet.Get<InputComponent>()->buffer;
            controls.steerActive = true;
            controls.steerDirection = {0.8f, 0.1f};
            controls.targetId = (i + 1) % 6;
            jet.healthComponent->SetForceInvulnerable(true);
            jets.push_back(&jet);
        }
    }
    void Aim() {
        for (auto* jet : jets) {
            auto& controls = jet->Get<InputComponent>()->buffer;
            controls.targetPosition = jet->Owner().Position() + jet->Owner().Forward() * 800;
        }
    }
};

/// Measures a match server's frame with one tick in which six guns fire and three hundred bullets are in the air.
void AllGunsFire(benchmark::State& state) {
    Melee melee;
    for (auto* jet : melee.jets) jet->Get<InputComponent>()->buffer.shooting = true;
    for (int i = 0; i < 400; ++i) {
        melee.Aim();
        melee.Tick();
    }
    Run(state, [&] {
        melee.Aim();
        melee.Tick();
    });
}
BENCHMARK(AllGunsFire)->Unit(benchmark::kMicrosecond);

/// Measures the same frame with six missiles in the air instead of bullets.
void MissilesInTheAir(benchmark::State& state) {
    Melee melee;
    auto& type = melee.configs.Missile().Get("missile_default");
    int frame = 0;
    auto round = [&] {
        auto& jet = *melee.jets[size_t(frame / 40 % 6)];
        auto& victim = *melee.jets[size_t(frame / 40 + 1) % 6];
        if (frame++ % 40 == 0) {
            jet.Get<JetMissileSystem>()->DeployMissile(victim.Get<TargetableComponent>(), type, NetTime::Now().tick, 0,
                                                       frame);
        }
        melee.Tick();
    };
    for (int i = 0; i < 1000; ++i) round();
    Run(state, round);
}
BENCHMARK(MissilesInTheAir)->Unit(benchmark::kMicrosecond);

/// Measures the same frame without any shots, as a baseline.
void SixQuietJets(benchmark::State& state) {
    Melee melee;
    melee.Tick(400);
    Run(state, [&] { melee.Tick(); });
}
BENCHMARK(SixQuietJets)->Unit(benchmark::kMicrosecond);

}  // namespace
