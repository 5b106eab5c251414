#include "match/jets/input/InputSystems.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<InputFlushSystem, InputSyncSystem, InputRemoteSystem> registered;

void InputSyncArgs::OnSerialize(Scheme& scheme) {
    scheme.SetAs<int16_t>(input.inputScheme);
    scheme.SetAll(input.rotation, input.steerDirection, input.steerActive, input.braking, input.thrust,
                  input.targetPosition, input.targetId, input.shooting);
}

InputRoutes::InputRoutes(int32_t jetIndex)
    : sync(fmt::format("input#{0}/sync", jetIndex)),
      autoDestruct(fmt::format("input#{0}/autoDestruct", jetIndex)),
      shootMissile(fmt::format("input#{0}/shootMissile", jetIndex)),
      useFlare(fmt::format("input#{0}/useFlare", jetIndex)),
      activateEnhancement(fmt::format("input#{0}/activateEnhancement", jetIndex)),
      changeMissile(fmt::format("input#{0}/changeMissile", jetIndex)) {}

void InputFlushSystem::OnEnable() {
    subscription = MatchClock().OnTick.Subscribe([this](int) {
        const int32_t now = NetTime::Now().tick;
        if (now - lastTick < FlushTicks) return;
        lastTick = now;
        inputComponent->Flush();
    });
}

void InputSyncSystem::OnEnable() {
    if (!routes) throw std::logic_error("InputSyncSystem was not initialized");
    router = MatchContext::Current().router;
    InputComponent& input = *inputComponent;
    subscriptions +=
        input.OnFlush.Subscribe([this](const InputComponent::Snapshot& snapshot) { SendControls(snapshot); });
    subscriptions += input.OnAutoDestructPushed.Subscribe(
        [this](DamageType type) { router->SendEvent(routes->autoDestruct, Short(int16_t(type))); });
    subscriptions += input.OnShootMissilePushed.Subscribe([this](int32_t slotIndex, int32_t shotIndex) {
        router->SendEvent(routes->shootMissile, InputShootMissileArgs{slotIndex, shotIndex});
    });
    subscriptions += input.OnUseCountermeasurePushed.Subscribe([this] { router->SendEvent(routes->useFlare); });
    subscriptions += input.OnActivateEnhancementPushed.Subscribe(
        [this](const std::string& id) { router->SendEvent(routes->activateEnhancement, String(id)); });
    subscriptions += input.OnChangeMissilePushed.Subscribe(
        [this](int32_t slotIndex) { router->SendEvent(routes->changeMissile, InputChangeMissileArgs{slotIndex}); });
}

void InputSyncSystem::SendControls(const InputComponent::Snapshot& snapshot) {
    if (buffer.size() < Reliability) {
        buffer.emplace_back();
    } else {
        std::rotate(buffer.begin(), buffer.begin() + 1, buffer.end());
    }
    buffer.back().Stamp(InputSyncArgs{snapshot});
    router->Send(routes->sync, buffer);
}

namespace {

/// Ticks by which an input may differ from the current tick, because of the player's clock and the network. Anything
/// farther off is refused.
constexpr int32_t TickTolerance = 80;
constexpr int MaxPendingActions = 64;
constexpr size_t MaxEnhancementIdLength = 100;
/// Highest shot number that is accepted. Shots are numbered from 0, and nobody fires so many.
constexpr int32_t MaxShotIndex = 1 << 24;

bool IsNear(int32_t tick) {
    return std::abs(int64_t(tick) - NetTime::Now().tick) <= TickTolerance;
}

/// True if an input from this tick can still take effect after the usual delay.
bool IsOnTime(int32_t tick) {
    return IsNear(tick) && tick + NetConstants::DelayRemote >= NetTime::Now().tick;
}

/// Corrects values that are out of range. Returns false if the input makes no sense.
bool Check(InputComponent::Snapshot& input) {
    using Engine::Clamp;
    if (input.inputScheme < InputScheme::Disabled || input.inputScheme > InputScheme::Advanced) return false;
    const Engine::Vector3 stick{input.steerDirection.x, input.steerDirection.y, input.thrust};
    if (!IsFinite(input.rotation) || !IsFinite(input.targetPosition) || !IsFinite(stick)) return false;
    input.rotation = {Clamp(input.rotation.x, -1.0f, 1.0f), Clamp(input.rotation.y, -1.0f, 1.0f),
                      Clamp(input.rotation.z, -1.0f, 1.0f)};
    // A stick at its end can be slightly longer than 1 by rounding. The player's game flies with that value, so it must
    // stay as it is here.
    constexpr float LongestStick = 1.0001f;
    const float length = Length(input.steerDirection);
    if (length > LongestStick) input.steerDirection = input.steerDirection / length;
    input.thrust = Engine::Clamp01(input.thrust);
    return true;
}

}  // namespace

void InputRemoteSystem::Initialize(Router& matchRouter, int32_t ownerPeerId, std::string ownerPlayerId) {
    router = &matchRouter;
    peerId = ownerPeerId;
    playerId = std::move(ownerPlayerId);
}

bool InputRemoteSystem::Accepts(const Peer& peer) const {
    return peer.Id() == peerId && inputComponent->PendingActions() < MaxPendingActions;
}

bool InputRemoteSystem::Accepts(const Peer& peer, int32_t tick) const {
    return Accepts(peer) && IsNear(tick);
}

void InputRemoteSystem::OnEnable() {
    if (!router) throw std::logic_error("InputRemoteSystem was not initialized");
    const InputRoutes routes(id);
    constexpr int32_t Delay = NetConstants::DelayRemote, Rush = NetConstants::DelayCompensation;
    auto hasSlot = [this](int32_t slotIndex) {
        auto reload = Get<MissileReloadComponent>();
        return reload && slotIndex >= 0 && size_t(slotIndex) < reload->Slots().size();
    };

    subscriptions += router->RegisterRoute<InputSyncArgs>(
        routes.sync, [this](const Peer& peer, int tick, const InputSyncArgs& args) {
            if (peer.Id() == peerId && IsNear(tick)) HandleSync(tick, args);
        });
    subscriptions +=
        router->RegisterRoute<Short>(routes.autoDestruct, [this](const Peer& peer, int tick, const Short& value) {
            const auto type = DamageType(value.value);
            const bool possible =
                type == DamageType::None || type == DamageType::JetCollision || type == DamageType::LeftBattleZone;
            if (Accepts(peer) && possible) HandleAutoDestruct(tick, type);
        });
    if (auto health = Get<HealthComponent>()) {
        // The player's game launches the new jet after the same delay.
        subscriptions += health->OnRevived.Subscribe([this] { firstTick = NetTime::Now().tick + Delay; });
    }
    subscriptions += router->RegisterRoute<InputShootMissileArgs>(
        routes.shootMissile, [this, hasSlot](const Peer& peer, int tick, const InputShootMissileArgs& args) {
            if (!Accepts(peer, tick) || !hasSlot(args.slotIndex)) return;
            if (args.shotIndex < 0 || args.shotIndex > MaxShotIndex) return;
            inputComponent->ShootMissile(args.slotIndex, args.shotIndex, tick + Delay, Rush);
        });
    subscriptions += router->RegisterRoute(routes.useFlare, [this](const Peer& peer, int tick) {
        if (Accepts(peer, tick)) inputComponent->UseCountermeasure(tick + Delay);
    });
    subscriptions += router->RegisterRoute<String>(routes.activateEnhancement,
                                                   [this](const Peer& peer, int tick, const String& enhancementId) {
                                                       if (!Accepts(peer, tick)) return;
                                                       if (enhancementId.value.size() > MaxEnhancementIdLength) return;
                                                       inputComponent->ActivateEnhancement(enhancementId, tick + Delay);
                                                   });
    subscriptions += router->RegisterRoute<InputChangeMissileArgs>(
        routes.changeMissile, [this, hasSlot](const Peer& peer, int tick, const InputChangeMissileArgs& args) {
            if (Accepts(peer) && hasSlot(args.slotIndex)) HandleChangeMissile(tick, args.slotIndex);
        });
}

void InputRemoteSystem::HandleSync(int32_t tick, const InputSyncArgs& args) {
    if (tick < nextTick) return;
    InputComponent::Snapshot input = args.input;
    if (!Check(input)) return;
    nextTick = tick + 1;
    inputComponent->Push(tick + NetConstants::DelayRemote, input);
}

/// Unlike a shot, the end of a jet still counts if it arrives late. The player's game has already destroyed the jet and
/// waits for the next one.
void InputRemoteSystem::HandleAutoDestruct(int32_t tick, DamageType type) {
    if (tick < firstTick) return;
    inputComponent->AutoDestruct(type, IsOnTime(tick) ? tick + NetConstants::DelayRemote : NetTime::Now().tick);
}

/// Unlike a shot, a change that arrives late still counts. Otherwise the jet would aim with another missile than the
/// player sees, until the next change.
void InputRemoteSystem::HandleChangeMissile(int32_t tick, int32_t slotIndex) {
    constexpr int32_t Rush = NetConstants::DelayCompensation;
    if (IsOnTime(tick)) {
        inputComponent->ChangeMissile(slotIndex, tick + NetConstants::DelayRemote, Rush);
    } else if (tick >= lastMissileChange) {
        inputComponent->OnMissileChanged(slotIndex, NetTime::Now().tick, Rush);
    }
    lastMissileChange = std::max(lastMissileChange, tick);
}

}  // namespace Stratolance::Match
