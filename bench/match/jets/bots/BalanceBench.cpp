/*
 * Lets six bots fight for simulated half hours and turns the events of the fights into figures for
 * balancing. Each iteration builds a new arena, launches the bots and subscribes to their kills,
 * damage, shots, hits and flares, then simulates the whole fight in a single call. The sums run
 * across all iterations and are converted to rates and shares at the end.
 */
#include <benchmark/benchmark.h>

#include "data/match/MissileData.h"
#include "match/jets/Arena.h"
#include "match/jets/bots/Dogfight.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"

using namespace Stratolance::Match;
using Engine::Vector3;
using Stratolance::Team;

namespace {

/// Reports what six bots do to each other in half an hour, per jet and minute or as shares. Use it to balance weapons.
void FightOfSixBots(benchmark::State& state) {
    constexpr float Minutes = 30;
    float kills[7] = {}, shots = 0, hits = 0, deflected = 0, missed = 0, bullets = 0, bulletHits = 0, flares = 0;
    float damage[7] = {};
    uint64_t seed = 0;
    for (auto _ : state) {
        // The seeds 1 to 4 make the fights differ from each other but stay the same from run to
        // run.
        Arena arena(++seed);
        AddGround();
        Dogfight fight(arena);
        for (int i = 0; i < 6; ++i) {
            auto& jet = fight.AddBot(i % 2 ? Team::TeamId2 : Team::TeamId1);
            jet.Get<CountermeasureComponent>()->countermeasureId = "flare_1";
            // About a billion flares, so the supply does not limit a fight of 30 minutes.
            jet.Get<CountermeasureComponent>()->amount = 1 << 30;
            auto launch = fight.Launch(jet, "dart", arena.aircrafts);
            while (!launch.Done()) arena.world.RunFrame(0);
            launch.Result();
            auto& launcher = *jet.Get<JetMissileSystem>();
            auto& gun = *jet.Get<MachineGunSystem>();
            fight.subscriptions += jet.healthComponent->OnDestroyed.Subscribe(
                [&](const DamageSource* source) { ++kills[int(source->damageType)]; });
            fight.subscriptions += jet.healthComponent->OnDamaged.Subscribe(
                [&](const DamageSource* source, float amount) { damage[int(source->damageType)] += amount; });
            fight.subscriptions += launcher.OnShot.Subscribe([&](MissileComponent&, int32_t) { ++shots; });
            fight.subscriptions += launcher.OnHit.Subscribe(
                [&](TargetableComponent*, const Stratolance::Missile&, const DamageReport&) { ++hits; });
            // One event feeds two counters: misses caused by a flare count as deflected, all
            // others as missed.
            fight.subscriptions += launcher.OnMissed.Subscribe(
                [&](TargetableComponent*, bool byFlare) { ++(byFlare ? deflected : missed); });
            fight.subscriptions += gun.OnShot.Subscribe([&](BulletComponent&) { ++bullets; });
            fight.subscriptions += gun.OnBulletHit.Subscribe([&] { ++bulletHits; });
            fight.subscriptions +=
                jet.Get<CountermeasureComponent>()->OnShot.Subscribe([&](const std::string&) { ++flares; });
        }
        // Simulates 1,800 seconds at once, so the subscriptions above must already be in place.
        arena.Tick(Clock::ToTicks(Minutes * 60));
    }
    float all = 0;
    // Includes causes that are not reported below, so the four shares can add up to less than 1.
    for (float count : kills) all += count;
    // Four iterations of 30 minutes with six jets make 720 jet minutes.
    const float jetMinutes = float(state.iterations()) * Minutes * 6;
    auto& out = state.counters;
    // Jet seconds per kill, less five. With 720 jet minutes and 1,440 kills that is 43,200 / 1,440
    // - 5 = 25.
    out["lifeSeconds"] = jetMinutes * 60 / all - 5;
    out["killsByMissile"] = kills[int(DamageType::Missile)] / all;
    out["killsByGun"] = kills[int(DamageType::MachineGun)] / all;
    out["killsByGround"] = kills[int(DamageType::None)] / all;
    out["killsByCollision"] = kills[int(DamageType::JetCollision)] / all;
    out["gunDamagePerMissileDamage"] = damage[int(DamageType::MachineGun)] / damage[int(DamageType::Missile)];
    out["missiles"] = shots / jetMinutes;
    // Hits, deflections and misses are shares of the missiles fired, while the missile count above
    // is a rate: 1,440 shots in 720 jet minutes give 2.
    out["missileHits"] = hits / shots;
    out["missilesDeflected"] = deflected / shots;
    out["missilesShakenOff"] = missed / shots;
    out["bullets"] = bullets / jetMinutes;
    out["bulletHits"] = bulletHits / bullets;
    out["flares"] = flares / jetMinutes;
}
BENCHMARK(FightOfSixBots)->Unit(benchmark::kSecond)->Iterations(4);

}  // namespace
