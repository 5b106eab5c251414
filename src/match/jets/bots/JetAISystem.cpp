/*
 * Flies a bot's jet by filling the input component that also takes its missile and countermeasure
 * commands. Each update takes a snapshot of the jet, drops dead targets, steers, advances the
 * state machine, then considers flares and missiles. Steering comes first because AimPoint also
 * selects the target that the missile check needs. State changes go through SetCurrentState, which
 * restarts the state's timer and raises an event; the handler here then fixes the point to fly to
 * while evading or disengaging. Random delays between noticing and acting are measured by timers
 * in the state component, which count up from zero.
 */
#include "match/jets/bots/JetAISystem.h"

#include <algorithm>
#include <limits>

#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/match/CountermeasureData.h"
#include "data/match/GamemodesUtils.h"
#include "engine/physics/Physics.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/MissileComponent.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

using Engine::Vector2;
using Engine::Vector3;

const Engine::RegisterComponents<JetAIStateComponent, JetAISystem> registered;

// The timer is cleared before the event is raised, so subscribers already see the new state at
// zero seconds. Setting the current state again restarts its time and raises the event too.
void JetAIStateComponent::SetCurrentState(JetAIStateType value) {
    currentState = value;
    stateTimer = 0;
    CurrentStateChanged(value);
}

// The timers only count up here. Whoever starts a delay sets its timer to zero and later compares
// it with a limit.
void JetAIStateComponent::OnFrame() {
    const float seconds = GetWorld().Time().Delta();
    for (float* timer : {&stateTimer, &forcedManeuverTimer, &nextShotTimer, &evadingVarianceTimer}) *timer += seconds;
}

void JetAISystem::Describe(Engine::Fields& fields) {
    fields("GamemodeKey", gamemodeKey)("IsActive", isActive)("CanShootMissile", canShootMissile);
    fields("botsWarmUpTime", botsWarmUpTime);
}

void JetAISystem::SystemSetup() {
    countermeasureData = &MatchConfigs().PlayerCountermeasure();
}

void JetAISystem::ApplyDumbBotSetup(const protos::DumbBotSetup& setup) {
    canShootMissile = setup.can_shoot();
}

void JetAISystem::OnEnable() {
    subscriptions += state->CurrentStateChanged.Subscribe([this](JetAIStateType value) { CurrentStateChanged(value); });
    // A lost lock draws a new delay, so the bot's hesitation differs from one lock to the next.
    subscriptions += targetComponent->LockLost.Subscribe([this] { CalculateDelayFirstShot(); });
    // Must come before CalculateDelayFirstShot below, which takes its range from behaviourConfig.
    behaviourConfig = ChooseBehaviour();
    canAttackShips = GamemodesUtils::CanAttackShip(gamemodeKey, teamComponent->team);
    state->SetCurrentState(JetAIStateType::WarmUp);
    CalculateDelayFirstShot();
}

// The team matters only in the payload mode, where a team other than Attacker gets the defender's
// behaviour. An unknown mode falls back to deathmatch.
const BehaviourConfig& JetAISystem::ChooseBehaviour() const {
    const EnemyBehaviourData& data = MatchConfigs().BotBehaviour();
    if (gamemodeKey == GamemodesUtils::SkirmishKey) return data.Skirmish();
    if (gamemodeKey != GamemodesUtils::PayloadKey) return data.Deathmatch();
    return teamComponent->team == Team::Attacker ? data.Attacker() : data.Defender();
}

void JetAISystem::CalculateDelayFirstShot() {
    delayFirstShot = GetWorld().Randoms().Range(behaviourConfig.minDelayFirstShot, behaviourConfig.maxDelayFirstShot);
}

void JetAISystem::SystemUpdate() {
    const Engine::Entity& self = Owner();
    // The steps below share this snapshot. CurrentStateChanged reads the entity instead, so it
    // doesn't depend on an update having run before it.
    jet = {self.Position(), self.Forward(), self.Up(), physicsComponent->velocity, Length(physicsComponent->velocity)};

    // Both references must go: SelectClosestShip looks for another ship only while
    // currentTargetShip is null, and AimPoint calls it only while currentTarget is null.
    if (canAttackShips && currentTargetShip && currentTargetShip->AlivePartCount() == 0) {
        currentTargetShip = nullptr;
        currentTarget = nullptr;
    }
    // Only the target is dropped, not its ship. After a ship's part is destroyed,
    // SelectClosestShip therefore goes on to the next living part of the same ship.
    if (currentTarget && currentTarget->healthComponent && !currentTarget->healthComponent->IsAlive()) {
        currentTarget = nullptr;
    }
    UpdateMovement();
    CheckState();
    CheckBotCountermeasure();
    CheckWeaponTarget();
}

void JetAISystem::UpdateMovement() {
    // Leaving here also skips target selection and the scheduling of evasions, because both happen
    // further down. CheckState still runs, so the states go on changing with time.
    if (physicsComponent->paused || !isActive) return;
    auto& controls = inputComponent->buffer;
    const Vector3 toAim = AimPoint() - jet.position;

    const bool obstacleAhead = IsInCollisionRoute();
    if (obstacleAhead) {
        state->isForcingManeuver = true;
        // Restarted in each frame that sees an obstacle, so the pull-up goes on until
        // ForcedManeuverTime has passed since the last warning.
        state->forcedManeuverTimer = 0;
    }

    // Upside down, the bot releases the stick, and the jet turns upright by itself.
    constexpr float Inverted = -0.9f;
    controls.steerActive = jet.up.y >= Inverted;
    controls.steerDirection =
        controls.steerActive ? Steering(Normalized(Normalized(toAim) + PushOfNeighbours())) : -controls.steerDirection;

    if (obstacleAhead) {
        controls.braking = true;
        controls.thrust = 0;
    } else {
        ChangeThrottle(toAim);
    }
    // Runs after the normal steering because ForcedUpManeuver bends the direction just written to
    // the buffer. Pulling up from an obstacle takes precedence over dodging other jets.
    if (state->isForcingManeuver) {
        controls.steerDirection = ForcedUpManeuver();
        if (state->forcedManeuverTimer >= ForcedManeuverTime) state->isForcingManeuver = false;
    } else if (const Vector3 away = WayPastOtherJets(); away != Vector3()) {
        controls.steerActive = true;
        // If the way out is at right angles to the nose, the sum points 45° off it. That is beyond
        // the 30° of Steering, so the bot dodges with full stick.
        controls.steerDirection = Steering(Normalized(jet.forward + away));
    }

    const JetAIStateType now = state->CurrentState();
    const bool breaksOff = now == JetAIStateType::Evading || now == JetAIStateType::Disengaging;
    const bool atShip = currentTarget && !currentTarget->idComponent;
    const float tooNear = atShip ? DisengageDistanceToShips : DisengageDistance;
    // Without the check of breaksOff, Disengaging would begin anew in each frame, and its timer
    // would never reach the end. During WarmUp the aim point is 800 ahead, beyond both distances,
    // so only low speed can end that state here.
    if (!breaksOff && (Length(toAim) < tooNear || jet.speed < DisengageSpeed)) {
        state->SetCurrentState(JetAIStateType::Disengaging);
    }
    ScheduleEvade();
}

// Selects a target as a side effect, but only if there is none: the bot keeps its target even when
// another comes closer. When pursuing the objective it tries ships first, and jets if that found
// nothing. During warm-up, or without a target, the point lies straight ahead, so the jet holds
// its course.
Vector3 JetAISystem::AimPoint() {
    constexpr float StraightOn = 800;
    const JetAIStateType now = state->CurrentState();
    if (now != JetAIStateType::WarmUp) {
        if (now == JetAIStateType::PursuingObjective && !currentTarget) SelectClosestShip();
        if (JetAIStateTypeExtensions::IsActiveMode(now) && !currentTarget) SelectClosestEnemy();
        if (now == JetAIStateType::Evading) return evadeTarget;
        if (now == JetAIStateType::Disengaging) return disengageTarget;
        if (currentTarget) return currentTarget->Position() + imprecisionFactor;
    }
    return jet.position + jet.forward * StraightOn;
}

/// Returns the stick's position for flying in this direction: gentle if the nose is within 30° of it, full otherwise.
Vector2 JetAISystem::Steering(Vector3 direction) const {
    constexpr float CosOfNear = 0.8660254f;
    // The stick's axes follow the camera, not the wings, so the same direction gives the same
    // stick position however the jet is banked.
    const Vector3 up = Normalized(cameraComponent->up), right = Normalized(Cross(up, jet.forward));
    Vector2 stick{Dot(direction, right), Dot(direction, up)};
    if (Dot(direction, jet.forward) < CosOfNear) return Normalized(stick);
    // Doubling joins the gentle range to the full one without a jump. With the camera's up at
    // right angles to the nose, a direction 10° off gives 0.17 * 2 = 0.35 of the stick, and one
    // 30° off gives 0.5 * 2 = 1.
    stick = stick * 2;
    return Dot(stick, stick) > 1 ? Normalized(stick) : stick;
}

/// Steers upwards and keeps a part of the current turn.
Vector2 JetAISystem::ForcedUpManeuver() const {
    const Vector2 stick = Normalized(inputComponent->buffer.steerDirection);
    // Adding 1 makes the upward part at least as large as the sideways part, which is at most 1
    // after normalizing. A stick of (1, 0) becomes (0.71, 0.71), and a downward stick is turned
    // upwards.
    return Normalized(Vector2{stick.x, std::abs(stick.y) + 1});
}

void JetAISystem::ChangeThrottle(Vector3 toAim) {
    auto& controls = inputComponent->buffer;
    const JetAIStateType now = state->CurrentState();
    // Without a target to follow there is no distance to keep, so the bot just flies at its
    // maximum throttle, or at half of it while warming up.
    if (!JetAIStateTypeExtensions::IsActiveMode(now)) {
        controls.braking = false;
        const float share = now == JetAIStateType::WarmUp ? 0.5f : 1;
        return ThrottleLerp(behaviourConfig.maximumThrottle * share);
    }
    // The bot tries to stay Gap metres behind its target, and to close half of the excess distance per second.
    constexpr float Gap = 500, Closing = 0.5f, Sensitivity = 0.02f, BrakeBelow = -0.1f;
    Vector3 velocity = jet.velocity;
    if (currentTarget && currentTarget->physicsComponent) velocity -= currentTarget->physicsComponent->velocity;
    // The throttle grows with the difference between the wanted and the actual closing speed. For
    // a target 540 ahead at equal velocity, the excess is 40, the wanted closing speed 20 and the
    // throttle 20 * 0.02 = 0.4. At 500, closing at 10 gives -0.2, and the bot brakes. Between -0.1
    // and 0 it only lets the thrust sink. A target without physics counts as standing still.
    const float excess = Dot(toAim, jet.forward) - Gap;
    const float throttle = (excess * Closing - Dot(velocity, Normalized(toAim))) * Sensitivity;
    controls.braking = throttle < BrakeBelow;
    if (controls.braking) {
        controls.thrust = 0;
    } else {
        ThrottleLerp(Engine::Clamp(throttle, 0.0f, behaviourConfig.maximumThrottle));
    }
}

void JetAISystem::ThrottleLerp(float commanded) {
    float& thrust = inputComponent->buffer.thrust;
    // The configured value applies to one frame of the match server.
    constexpr float FramesPerSecond = 40;
    // The share of the gap that remains after one server frame is raised to the number of such
    // frames in this one, so the result doesn't depend on the frame rate. With 0.1 configured and
    // a frame of 0.05 seconds, the exponent is 2 and the thrust moves by 1 - 0.81 = 19%. The clamp
    // keeps the base from being negative, for which a fractional power is undefined.
    const float rest = 1 - Engine::Clamp(behaviourConfig.throttleAcceleration, 0.0f, 1.0f);
    thrust = Engine::Lerp(thrust, commanded, 1 - std::pow(rest, FramesPerSecond * GetWorld().Time().Delta()));
}

bool JetAISystem::IsInCollisionRoute() const {
    auto& physics = Engine::Physics::Of(GetWorld());
    const float distance = behaviourConfig.minDistanceToAvoidCollision;
    // Looks further ahead the faster the jet flies. The second ray follows the jet's own belly,
    // not the vertical, so in a steep bank it checks the side towards which the belly points.
    const Vector3 ahead = jet.forward * (distance + jet.speed * behaviourConfig.timeToAvoidCollision);
    return physics.Blocked(jet.position, jet.position + ahead, GameUtils::CollisionRouteLayerMask) ||
           physics.Blocked(jet.position, jet.position - jet.up * distance, GameUtils::CollisionRouteLayerMask);
}

Vector3 JetAISystem::WayPastOtherJets() const {
    constexpr float TooNear = 45;
    float soonest = 1.4f;  // seconds; there is still time to avoid later encounters
    Vector3 away;
    for (const TargetableComponent* other : TargetableComponent::PoolList()) {
        if (other == targetableComponent.Get() || !other->idComponent || !other->physicsComponent) continue;
        const Vector3 way = other->Position() - jet.position,
                      velocity = other->physicsComponent->velocity - jet.velocity;
        // Here speed is the square of the relative speed, so closing / speed is the time until the
        // two jets are nearest. Jets that move apart, or fly at the same velocity, have closing <=
        // 0 and are skipped, which also prevents a division by zero. With the other jet 100 ahead
        // and 20 to the right, approaching at 200, closing is 20000, speed 40000 and time 0.5.
        const float closing = -Dot(way, velocity), speed = Dot(velocity, velocity);
        if (closing <= 0 || closing > soonest * speed) continue;
        const float time = closing / speed;
        // Where the other jet will be, relative to this one, when they are nearest. In the example
        // above that is 20 to the right, less than TooNear, so the way out is to the left.
        const Vector3 miss = way + velocity * time;
        if (Length(miss) > TooNear) continue;
        // Lowering the limit lets only an equally early or earlier encounter replace this one, so
        // the result belongs to the most urgent.
        soonest = time;
        // In a nearly exact collision course the miss is too short to give a useful direction, so
        // the jet's own up is taken.
        away = Length(miss) > 1 ? -Normalized(miss) : jet.up;
    }
    return away;
}

Vector3 JetAISystem::PushOfNeighbours() const {
    constexpr float Room = 60;
    Vector3 push;
    for (const TargetableComponent* other : TargetableComponent::PoolList()) {
        if (other == targetableComponent.Get() || !other->idComponent) continue;
        const Vector3 away = jet.position - other->Position();
        const float distance = Length(away);
        // The push grows from 0 at a distance of Room towards 1 at contact; a jet 15 away adds
        // 0.75. The sum isn't normalized, because UpdateMovement weighs it against an aim
        // direction of length 1.
        if (distance < Room) push += Normalized(away) * (1 - distance / Room);
    }
    return push;
}

// Only starts the reaction time; CheckState begins the evasion when it is over. The check of
// isDelayingEvade keeps a missile that is still following from restarting the delay in each frame.
void JetAISystem::ScheduleEvade() {
    if (state->isDelayingEvade || !targetableComponent->HasMissile()) return;
    if (state->CurrentState() == JetAIStateType::Evading) return;
    state->evadingVarianceTimer = 0;
    state->isDelayingEvade = true;
    currentDelayToEvade = GetWorld().Randoms().Range(MinReactionTimeToEvade, MaxReactionTimeToEvade);
}

void JetAISystem::CheckState() {
    const float seconds = state->stateTimer;
    switch (state->CurrentState()) {
        case JetAIStateType::Disengaging:
            if (seconds >= DisengageTime) ChangeToActiveState();
            break;
        case JetAIStateType::Evading:
            if (seconds >= EvadeManeuverTime || !targetableComponent->HasMissile()) ChangeToActiveState();
            break;
        case JetAIStateType::WarmUp:
            if (seconds >= botsWarmUpTime) ChangeToActiveState();
            break;
        default:
            break;
    }
    // Stands after the switch, so a due evasion replaces a state that the switch has just begun.
    // If the missile is gone by now, the next CheckState ends the evasion again.
    if (state->isDelayingEvade && state->evadingVarianceTimer >= currentDelayToEvade) {
        state->SetCurrentState(JetAIStateType::Evading);
        state->isDelayingEvade = false;
    }
}

void JetAISystem::ChangeToActiveState() {
    state->SetCurrentState(canAttackShips ? JetAIStateType::PursuingObjective : JetAIStateType::Tailing);
}

void JetAISystem::CurrentStateChanged(JetAIStateType value) {
    Engine::Random& randoms = GetWorld().Randoms();
    if (value == JetAIStateType::Disengaging) {
        // The point is fixed when the state begins and doesn't move with the jet. A scatter of
        // 2000 at a distance of 10000 turns the way back by at most about 12°.
        const Vector3 behind = Owner().Position() - Owner().Forward() * 10000;
        disengageTarget = behind + randoms.InsideUnitSphere() * 2000;
    } else if (value == JetAIStateType::Evading) {
        // The offset uses the world's axes, so the bot heads for negative x whatever its course
        // was. The climb to the point lies between about 11° and 27°.
        const float sideways = randoms.Range(-25000.0f, -20000.0f), upwards = randoms.Range(5000.0f, 10000.0f);
        evadeTarget = Owner().Position() + Vector3{sideways, upwards, 0};
    }
}

// Leaves currentTarget as it is if no enemy qualifies. There is no limit to the distance, and ship
// parts are left out because they have no idComponent.
void JetAISystem::SelectClosestEnemy() {
    float closest = std::numeric_limits<float>::infinity();
    for (TargetableComponent* candidate : TargetableComponent::PoolList()) {
        if (!candidate->idComponent || candidate->teamComponent->team == teamComponent->team) continue;
        if (!candidate->showReticle || candidate->lockImmune) continue;
        if (!candidate->healthComponent || !candidate->healthComponent->IsAlive()) continue;
        const float distance = Distance(candidate->Position(), jet.position);
        if (distance >= closest) continue;
        closest = distance;
        currentTarget = candidate;
    }
}

void JetAISystem::SelectClosestShip() {
    if (!canAttackShips) return;
    if (!currentTargetShip) {
        float closest = behaviourConfig.objectiveProximityRadius;
        for (IShip* ship : ComponentsContainer<IShip>::ListIterator()) {
            const float distance = Distance(ship->Owner().Position(), jet.position);
            // A ship exactly at the edge of the radius still counts, but between two equally
            // distant ships the first one found is kept.
            if (ship->AlivePartCount() <= 0 || distance > closest || (currentTargetShip && distance == closest))
                continue;
            closest = distance;
            currentTargetShip = ship;
        }
    }
    if (!currentTargetShip) return;
    // Takes the first living part in the ship's order, not the nearest. If none qualifies,
    // currentTarget stays null and AimPoint goes on to look for a jet.
    for (auto& part : currentTargetShip->Parts()) {
        if (!part || !part->Enabled() || !part->healthComponent || !part->healthComponent->IsAlive()) continue;
        Engine::Random& randoms = GetWorld().Randoms();
        currentTarget = part;
        // Drawn anew for each part, so the aim point lies up to about 173 from the part's
        // position.
        for (float* axis : {&imprecisionFactor.x, &imprecisionFactor.y, &imprecisionFactor.z}) {
            *axis = randoms.Range(-100.0f, 100.0f);
        }
        return;
    }
}

void JetAISystem::CheckBotCountermeasure() {
    if (physicsComponent->paused || !isActive || !countermeasureComponent) return;
    const CountermeasureComponent& flares = *countermeasureComponent;
    if (flares.amount < 1 || flares.cooldownTimeInTicks > 0) return;
    const Countermeasure* kind = countermeasureData->Get(flares.countermeasureId);
    if (!kind) return;
    const Vector3 position = targetableComponent->Position();
    for (const MissileComponent* missile : targetableComponent->TargetingMissiles()) {
        // Despite its name, minDistance is an upper limit: the bot reacts once a missile's
        // predicted position is this near or nearer. The first such missile is enough, so at most
        // one countermeasure is used per frame.
        if (Distance(missile->PredictedPosition(), position) > kind->minDistance) continue;
        return inputComponent->UseCountermeasure();
    }
}

void JetAISystem::CheckWeaponTarget() {
    if (!canShootMissile || !currentTarget || !JetAIStateTypeExtensions::IsActiveMode(state->CurrentState())) return;
    const TargetComponent& lock = *targetComponent;
    if (lock.IsJammed() || state->nextShotTimer < delayAfterShoot || lock.timeLocking < lock.timeToLock) return;
    const TargetableComponent* locked = lock.CurrentTarget();
    const bool isJet = locked && locked->idComponent;
    // Only a locked jet gets this extra grace; a ship's part can be fired at as soon as the lock
    // is complete. With a timeToLock of 2 and a delay of 1.5, the bot holds fire until timeLocking
    // has passed 3.5.
    if (isJet && lock.timeLocking <= lock.timeToLock + delayFirstShot) return;

    int32_t slotIndex = 0;
    if (missileReloadComponent) {
        if (!TryPickRandomNonEmptyMissileSlot(slotIndex)) return;
        // Asks for a charge that is ready DelayInput ticks from now, not at the current tick.
        if (!missileReloadComponent->GetReadyCharge(NetTime::Now().tick + NetConstants::DelayInput)) return;
    }
    inputComponent->ShootMissile(slotIndex);
    // The new interval counts from this shot, so the timer must be cleared with it. Before the
    // first shot the interval is 0.
    delayAfterShoot = GetWorld().Randoms().Range(0.0f, behaviourConfig.maxIntervalBetweenShots);
    state->nextShotTimer = 0;
}

bool JetAISystem::TryPickRandomNonEmptyMissileSlot(int32_t& slotIndex) const {
    auto& slots = missileReloadComponent->Slots();
    const auto isFull = [](const MissileReloadComponent::Slot& slot) { return !slot.Empty(); };
    const int full = int(std::count_if(slots.begin(), slots.end(), isFull));
    if (full == 0) return false;
    int skipped = GetWorld().Randoms().Range(0, full);
    // Empty slots are passed without using up skipped. With slots empty, full, empty, full and
    // skipped at 1, the loop passes slot 1 and stops at slot 3. There is no check for the end, so
    // skipped must be less than full.
    for (slotIndex = 0; slots[size_t(slotIndex)].Empty() || skipped-- > 0;) ++slotIndex;
    return true;
}

}  // namespace Stratolance::Match
