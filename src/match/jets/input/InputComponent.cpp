/*
 * Keeps a jet's input on two timelines, one for snapshots of the controls and one for single
 * actions, and plays both back in tick order. Local requests are scheduled DelayInput ticks ahead
 * and also raise a Pushed event for sending; self-destruction skips the timeline. HandleTick
 * replays the snapshots and runs the due actions in between, while Rollback repeats snapshots
 * alone.
 */
#include "match/jets/input/InputComponent.h"

#include <algorithm>

#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<InputComponent> registered;

void InputComponent::Describe(Engine::Fields& fields) {
    fields("rollbackLimit", rollbackLimit)("inputScheme", buffer.inputScheme);
}

void InputComponent::OnEnable() {
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
}

void InputComponent::HandleTick(int deltaTick) {
    const int32_t now = NetTime::Now().tick;
    // With now at 100 and a deltaTick of 3, this is 97. An action for tick 98 then splits the
    // replay: 97 to 98, the action, 98 to 100.
    int32_t next = now - deltaTick;  // first tick that wasn't replayed yet
    for (auto point : events.GetRange(next, now + 1)) {
        Replay(next, point.tick);
        next = point.tick;
        Run(point.data, point.tick);
    }
    Replay(next, now);
    // Actions must run once, so they go right away, while snapshots stay for Rollback. An action
    // added for the current tick after this point still runs, because the next range starts at
    // this tick.
    events.RemoveBefore(now + 1);
    snapshots.Prune(now - rollbackLimit);
}

void InputComponent::Replay(int32_t from, int32_t to) {
    // After the computer has slept for days, catching up on all of that time would stop the game.
    constexpr int32_t Longest = 2400;  // one minute
    // At tick 10000, nothing before tick 7600 is replayed.
    from = std::max(from, NetTime::Now().tick - Longest);
    snapshots.Simulate(from, to, [this](int32_t tick, const Snapshot& snapshot) {
        OnSnapshot(snapshot);
        OnLateSnapshot(tick);
    });
}

void InputComponent::Rollback(int32_t tick) {
    rollingBack = true;
    Replay(tick, NetTime::Now().tick);
    rollingBack = false;
}

void InputComponent::Flush() {
    // The copy keeps the sent controls equal to the scheduled ones, even if an OnFlush handler
    // writes to buffer.
    const Snapshot flushed = buffer;
    snapshots.Add(NetTime::Now().tick + NetConstants::DelayInput, flushed);
    OnFlush(flushed);
}

// Also discards snapshots that were flushed but haven't taken effect. Scheduled actions stay, and
// thrust returns to 0.5.
void InputComponent::ResetBuffer() {
    snapshots.Clear();
    Snapshot neutral;
    neutral.inputScheme = buffer.inputScheme;
    neutral.targetPosition = buffer.targetPosition;
    neutral.targetId = buffer.targetId;
    buffer = neutral;
}

// Passes on the scheduled tick, which is earlier than the current one when several ticks are
// caught up at once.
void InputComponent::Run(const Action& action, int32_t tick) {
    switch (action.kind) {
        case Action::AutoDestruct:
            return OnAutoDestruct(DamageType(action.first));
        case Action::ChangeMissile:
            return OnMissileChanged(action.first, tick, action.rush);
        case Action::ShootMissile:
            return OnShootMissile(action.first, action.shotIndex, tick, action.rush);
        case Action::UseCountermeasure:
            return OnUseCountermeasure(tick);
        case Action::ActivateEnhancement:
            return OnActivateEnhancement(action.enhancementId, tick);
    }
}

void InputComponent::AutoDestruct(DamageType damageType) {
    OnAutoDestruct(damageType);
    OnAutoDestructPushed(damageType);
}

void InputComponent::ChangeMissile(int32_t slotIndex) {
    ChangeMissile(slotIndex, NetTime::Now().tick + NetConstants::DelayInput, 0);
    OnChangeMissilePushed(slotIndex);
}

void InputComponent::ShootMissile(int32_t slotIndex) {
    // Successive requests get 0, 15, 30 and so on. The index is sent along, so both sides number
    // the shot alike.
    const int32_t shotIndex = shootMissileCount;
    shootMissileCount += ShotsPerRequest;
    ShootMissile(slotIndex, shotIndex, NetTime::Now().tick + NetConstants::DelayInput, 0);
    OnShootMissilePushed(slotIndex, shotIndex);
}

void InputComponent::UseCountermeasure() {
    UseCountermeasure(NetTime::Now().tick + NetConstants::DelayInput);
    OnUseCountermeasurePushed();
}

void InputComponent::ActivateEnhancement(const std::string& enhancementId) {
    ActivateEnhancement(enhancementId, NetTime::Now().tick + NetConstants::DelayInput);
    OnActivateEnhancementPushed(enhancementId);
}

// The overloads with a tick raise no Pushed event, so an action received from the network isn't
// sent again.
void InputComponent::AutoDestruct(DamageType damageType, int32_t tick) {
    events.Add(tick, {.kind = Action::AutoDestruct, .first = int32_t(damageType)});
}
void InputComponent::ChangeMissile(int32_t slotIndex, int32_t tick, int32_t rush) {
    events.Add(tick, {.kind = Action::ChangeMissile, .first = slotIndex, .rush = rush});
}
void InputComponent::ShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t rush) {
    events.Add(tick, {.kind = Action::ShootMissile, .first = slotIndex, .shotIndex = shotIndex, .rush = rush});
}
void InputComponent::UseCountermeasure(int32_t tick) {
    events.Add(tick, {.kind = Action::UseCountermeasure});
}
void InputComponent::ActivateEnhancement(const std::string& enhancementId, int32_t tick) {
    events.Add(tick, {.kind = Action::ActivateEnhancement, .enhancementId = enhancementId});
}

}  // namespace Stratolance::Match
