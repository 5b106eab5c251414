#pragma once

#include <array>
#include <string>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/net/Rpc.h"

namespace Stratolance::Match {

class Peer;
class Router;

/// The controls as the game sends them to the match server after each InputComponent::Flush.
struct InputSyncArgs {
    InputComponent::Snapshot input;
    void OnSerialize(Scheme& scheme);
};
struct InputShootMissileArgs {
    int32_t slotIndex = 0, shotIndex = 0;
    void OnSerialize(Scheme& scheme) { scheme.SetAll(slotIndex, shotIndex); }
};
struct InputChangeMissileArgs {
    int32_t slotIndex = 0;
    void OnSerialize(Scheme& scheme) { scheme.Set(slotIndex); }
};

/// Names of the routes for one jet's input.
struct InputRoutes {
    std::string sync, autoDestruct, shootMissile, useFlare, activateEnhancement, changeMissile;
    explicit InputRoutes(int32_t jetIndex);
};

/// Calls InputComponent::Flush every two ticks.
class InputFlushSystem : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    static constexpr int32_t FlushTicks = 2;

    Companion<InputComponent> inputComponent{this};
    int32_t lastTick = 0;
    Engine::Subscription subscription;
};

/// Sends the player's input to the match server. Each datagram repeats the previous controls, in case some were lost.
class InputSyncSystem : public Engine::Component {
public:
    static constexpr size_t Reliability = 4;

    /// Call it before the system is enabled.
    void Initialize(int32_t jetIndex) { routes.emplace(jetIndex); }

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void SendControls(const InputComponent::Snapshot& snapshot);

    Companion<InputComponent> inputComponent{this};
    Engine::Ref<Router> router;
    std::optional<InputRoutes> routes;
    /// The latest controls, oldest first.
    std::vector<Rpc> buffer;
    Engine::Subscriptions subscriptions;
};

/// Used on the match server. Validates the input that a connected player's game sends, and applies it to their jet
/// after NetConstants::DelayRemote ticks.
class InputRemoteSystem : public Engine::Component {
public:
    /// Jet index.
    int32_t id = 0;

    /// Call it before the system is enabled.
    void Initialize(Router& matchRouter, int32_t ownerPeerId, std::string ownerPlayerId);
    const std::string& PlayerId() const { return playerId; }
    int32_t PeerId() const { return peerId; }

    void Describe(Engine::Fields& fields) override { fields("id", id); }
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void HandleSync(int32_t tick, const InputSyncArgs& args);
    void HandleAutoDestruct(int32_t tick, DamageType type);
    void HandleChangeMissile(int32_t tick, int32_t slotIndex);
    /// True if this peer controls the jet and may schedule another action.
    bool Accepts(const Peer& peer) const;
    bool Accepts(const Peer& peer, int32_t tick) const;

    Companion<InputComponent> inputComponent{this};
    Engine::Ref<Router> router;
    std::string playerId;
    int32_t peerId = -1;
    /// First tick for which new controls are accepted.
    int32_t nextTick = 0;
    /// First tick in which the player can have flown their current jet. Earlier self-destructions ended the
    /// previous one.
    int32_t firstTick = 0;
    /// Tick of the newest missile change that was received.
    int32_t lastMissileChange = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
