/*
 * Applies two tick-driven rules to a jet: one destroys it after too long outside the battle zone,
 * the other wears it down in overtime. Each system receives its game mode through Setup, which
 * also decides whether it runs, and OnEnable then hooks HandleTick to the match clock. The zone
 * system keeps its only timing state, the moment of leaving, in BattleZoneComponent, and
 * GetTimeToAutoDestruct reads the countdown from there.
 */
#include "match/jets/weapons/MatchRules.h"

#include <cmath>

#include "data/match/GamemodesData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<BattleZoneComponent, JetBattleZoneSystem, JetOvertimeSystem> registered;

void BattleZoneComponent::MarkPlayerOutsideOfZone() {
    // HandleTick calls this on every tick spent outside. Without this check the timestamp would
    // move along and the tolerance would never run out.
    if (IsOutOfBattleZone()) return;
    leftZoneAt = NetTime::Now().time;
    OnPlayerLeftTheBattleZone();
}
void BattleZoneComponent::MarkPlayerInsideOfZone() {
    if (!IsOutOfBattleZone()) return;
    leftZoneAt = -1;
    OnPlayerReturnedToTheBattleZone();
}

void JetBattleZoneSystem::Setup(const Gamemode* mode) {
    gamemode = mode;
    SwitchOn();
}
void JetBattleZoneSystem::SwitchOn() {
    SetEnabled(gamemode && gamemode->battleZoneEnabled);
}

void JetBattleZoneSystem::SystemSetup() {
    lifeSubscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) {
        SetEnabled(false);
        battleZoneComponent->MarkPlayerInsideOfZone();  // the next life begins inside
    });
    // The revive handler has to work while the system is disabled, so it is kept apart from the
    // tick subscription that OnEnable makes.
    lifeSubscriptions += healthComponent->OnRevived.Subscribe([this] { SwitchOn(); });
}

void JetBattleZoneSystem::OnEnable() {
    if (!gamemode) return SetEnabled(false);
    subscriptions += MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
}

void JetBattleZoneSystem::HandleTick() {
    const Engine::Vector3 place = Owner().Position();
    BattleZoneComponent& zone = *battleZoneComponent;
    // Height is ignored, so the zone is an endless upright cylinder around the origin. With a
    // radius of 500, a jet at x 300 and z 400 is exactly at 500 and still counts as inside.
    if (std::hypot(place.x, place.z) > float(gamemode->battleZoneRadius)) {
        zone.MarkPlayerOutsideOfZone();
    } else {
        zone.MarkPlayerInsideOfZone();
    }
    if (zone.TimeOutOfBattleZone() > float(gamemode->toleranceOutsideOfZoneInSeconds)) {
        inputComponent->AutoDestruct(DamageType::LeftBattleZone);
    }
}

std::optional<Engine::TimeSpan> JetBattleZoneSystem::GetTimeToAutoDestruct() const {
    if (!gamemode || !battleZoneComponent) return {};
    const float left = float(gamemode->toleranceOutsideOfZoneInSeconds) - battleZoneComponent->TimeOutOfBattleZone();
    // Rounds up so that the countdown reaches 0 only when the tolerance is used up: 10 s allowed
    // and 3.2 s outside leave 6.8, reported as 7.
    return Engine::TimeSpan::FromSeconds(std::ceil(std::max(left, 0.0f)));
}

void JetOvertimeSystem::Setup(const Gamemode* mode) {
    gamemode = mode;
    lastTickApplyingDamage = -1;
    SetEnabled(gamemode && gamemode->jetOvertimeDamageEnabled);
}

bool JetOvertimeSystem::IsOvertime() const {
    return Enabled() && gamemode && gamemode->matchDuration < NetTime::Now().time;
}

void JetOvertimeSystem::OnEnable() {
    if (!gamemode) return SetEnabled(false);
    subscriptions += MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
}

void JetOvertimeSystem::HandleTick() {
    constexpr int32_t Pause = 40;
    if (onlyTells || !IsOvertime()) return;
    const int32_t now = NetTime::Now().tick;
    // Begin one tick event later. The referee looks at the score only after this one, and damage could cost the leading
    // team its win.
    if (lastTickApplyingDamage < 0) lastTickApplyingDamage = now - Pause;
    // If overtime is first seen at tick 1000, the line above stores 960 and this check still
    // returns. Tick 1001 passes and causes the first damage; the next can follow at tick 1042.
    if (lastTickApplyingDamage + Pause >= now) return;
    lastTickApplyingDamage = now;
    const DamageSource self{.jetIndex = idComponent->jetIndex, .damageType = DamageType::Overtime};
    // The setting is a percentage of full health: a value of 5 with maxHealth 200 and a multiplier
    // of 1 gives 10 damage per hit.
    const float share = gamemode->jetOvertimeDamagePerSecond / 100;
    healthComponent->DamageInternal(&self, healthComponent->damageMultiplier * healthComponent->maxHealth * share);
}

}  // namespace Stratolance::Match
