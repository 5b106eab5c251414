/*
 * Spends a jet's countermeasures and runs their two timers, counted in ticks. Shoot starts both
 * the protection and the cooldown, HandleTick counts them down, and StopImmunity ends the
 * protection, whether its time is up or the jet is destroyed. The state is kept in
 * CountermeasureComponent, and the lock flag in TargetableComponent is switched along with it.
 */
#include "match/jets/weapons/JetCountermeasureSystem.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/CountermeasureData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetCountermeasureSystem> registered;

void JetCountermeasureSystem::OnEnable() {
    subscriptions += inputComponent->OnUseCountermeasure.Subscribe([this](int32_t tick) { Shoot(tick); });
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) {
        countermeasureComponent->cooldownTimeInTicks = 0;
        StopImmunity();
    });
}

void JetCountermeasureSystem::Shoot(int32_t startingTick) {
    CountermeasureComponent& state = *countermeasureComponent;
    if (state.amount < 1 || state.cooldownTimeInTicks > 0 || !healthComponent->IsAlive()) return;
    const Countermeasure* type = MatchConfigs().PlayerCountermeasure().Get(state.countermeasureId);
    if (!type) return;
    --state.amount;
    // Set even if no protection is left after the deduction below. The next tick then still
    // reaches StopImmunity, so Finish follows each Shoot.
    state.startImmunity = true;
    // With 120 ticks of protection, a shot scheduled for tick 1000 and handled at tick 1003 has
    // 117 left.
    state.immunityTimeInTicks = Clock::ToTicks(type->immunityTime) + startingTick - NetTime::Now().tick;
    if (state.immunityTimeInTicks > 0) targetableComponent->lockImmune = true;
    // The cooldown starts to count after the protection: 117 ticks of it and a cooldown of 200
    // block the next use for 317.
    state.cooldownTimeInTicks = Clock::ToTicks(type->cooldown) + state.immunityTimeInTicks;
    state.Shoot();
}

void JetCountermeasureSystem::HandleTick(int deltaTick) {
    CountermeasureComponent& state = *countermeasureComponent;
    state.cooldownTimeInTicks = std::max(state.cooldownTimeInTicks - deltaTick, 0);
    if (!state.startImmunity) return;
    state.immunityTimeInTicks -= deltaTick;
    if (state.immunityTimeInTicks < 1) StopImmunity();
}

void JetCountermeasureSystem::StopImmunity() {
    CountermeasureComponent& state = *countermeasureComponent;
    state.startImmunity = false;
    state.immunityTimeInTicks = 0;
    targetableComponent->lockImmune = false;
    state.Finish();
}

}  // namespace Stratolance::Match
