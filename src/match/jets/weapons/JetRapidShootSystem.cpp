/*
 * Launches the rest of a rapid-fire shot after JetMissileSystem has fired its first missile. Begin
 * stores the burst in RapidShootComponent, which JetMissileSystem reads to hold back other
 * missiles meanwhile. HandleTick then counts time and hands one missile after another to
 * DeployMissile until none remain or the system is disabled.
 */
#include "match/jets/weapons/JetRapidShootSystem.h"

#include "data/match/MissileData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetRapidShootSystem> registered;

void JetRapidShootSystem::OnEnable() {
    subscriptions += jetMissileSystem->OnRapidShot.Subscribe(
        [this](TargetableComponent* target, const Missile& type, int32_t shotIndex, int32_t delay) {
            Begin(target, type, shotIndex, delay);
        });
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) {
        const int32_t now = NetTime::Now().tick;
        // Handles each tick that the clock has skipped on its own: at tick 103 with a deltaTick of
        // 3, these are 101, 102 and 103. Each missile thus gets the tick at which it was due, and
        // DeployMissile moves it forward from there.
        for (int32_t tick = now - deltaTick + 1; tick <= now; ++tick) HandleTick(tick);
    });
}

void JetRapidShootSystem::OnDisable() {
    JetSystem::OnDisable();
    // Without this, the burst would go on when the system is enabled again.
    rapidShootComponent->isShooting = false;
    rapidShootComponent->remainingShots = 0;
}

void JetRapidShootSystem::Begin(TargetableComponent* target, const Missile& type, int32_t shotIndex, int32_t delay) {
    RapidShootComponent& state = *rapidShootComponent;
    state.target = target;
    state.delayCompensation = delay;
    // Adds to the missiles still due from an unfinished burst, which then take the new target,
    // type and delay too.
    state.remainingShots += type.extraMissile;
    state.firstShotIndex = shotIndex;
    state.isShooting = state.remainingShots > 0;
    config = &type;
}

void JetRapidShootSystem::HandleTick(int32_t tick) {
    RapidShootComponent& state = *rapidShootComponent;
    if (!state.isShooting) return;
    // stays without a target even if the jet returns in time
    if (state.target && !state.target->IsAlive()) state.target = nullptr;
    elapsedTime += Clock::DeltaTime;
    if (elapsedTime <= RapidShootComponent::RapidFireTickRate) return;
    // Keeps the remainder instead of starting from zero, so that rounding to ticks doesn't slow
    // down the burst.
    elapsedTime -= RapidShootComponent::RapidFireTickRate;
    ++state.firstShotIndex;
    --state.remainingShots;
    state.isShooting = state.remainingShots > 0;
    jetMissileSystem->DeployMissile(state.target.Get(), *config, tick, state.delayCompensation, state.firstShotIndex);
}

}  // namespace Stratolance::Match
