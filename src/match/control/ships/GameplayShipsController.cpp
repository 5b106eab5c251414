/*
 * Runs the ships of payload and skirmish matches, forwards their destruction and announces which
 * ship is the current objective. Initialize must come first: it picks the mode's ships and stores
 * the paths and numbers that the rest uses. In skirmish, the loss of a wave's last ship leads to
 * EndWave, which plans a tick; OnFrame waits for it and ReviveWave then starts the next wave.
 */
#include "match/control/ships/GameplayShipsController.h"

#include <algorithm>

#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "match/control/ships/ShipSync.h"
#include "match/jets/sync/EchoSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<GameplayShipsController> registered;

void GameplayShipsController::Describe(Engine::Fields& fields) {
    fields("payloadShips", payloadShips)("skirmishShips", skirmishShips);
}

void GameplayShipsController::Initialize(const Setup& setup) {
    const Gamemode& mode = setup.gamemode;
    gamemodeKey = setup.gamemodeKey;
    paths = &setup.paths;
    respawnCooldownTicks = Clock::ToTicks(float(mode.shipRespawnCooldown));
    if (gamemodeKey == GamemodesUtils::PayloadKey) activeShips.assign(payloadShips.begin(), payloadShips.end());
    if (gamemodeKey == GamemodesUtils::SkirmishKey) activeShips.assign(skirmishShips.begin(), skirmishShips.end());
    // In other modes activeShips is empty, which makes this 0. A mode that asks for 5 ships when
    // the scene has 3 gets 3.
    numberOfShips = std::clamp(mode.numberOfShips, 0, int(activeShips.size()));
    // With a multiplier of 1.5, a base of 200 and a constant of 50, each part gets 350.
    SetUpShips(setup, mode.shipMaxHealthMultiplier * setup.partMaxHealth + mode.shipMaxHealthConstant);
    ChangeObjective(activeShips.empty() ? nullptr : activeShips[0].Get());
    OnSetupFinish(*this);
}

void GameplayShipsController::SetUpShips(const Setup& setup, float partMaxHealth) {
    for (int i = 0; i < int(activeShips.size()); ++i) {
        Ship& ship = *activeShips[size_t(i)];
        ship.Initialize({
            .enabled = i < numberOfShips,
            .path = paths->GetPath(gamemodeKey, i),
            .numberOfParts = setup.gamemode.shipNumberOfParts,
            .partMaxHealth = partMaxHealth,
            .matchDuration = setup.gamemode.matchDuration,
            .delayTick = setup.delayTick,
            .liveEvents = setup.liveEvents,
        });
        subscriptions +=
            ship.OnPartDestroyed.Subscribe([this](const DamageSource* source) { OnPartDestroyed(source); });
        subscriptions += ship.OnDestroyed.Subscribe([this, &ship](auto source, auto& name, auto& label, Team team) {
            const bool inWaves = gamemodeKey == GamemodesUtils::SkirmishKey;
            if (inWaves) ++skirmishShipsDestroyed;
            // The maximum keeps the latest sinking even if ships are reported out of order.
            lastSinkingTick = std::max(lastSinkingTick, SinkingTick(ship));
            OnDestroyed(source, name, label, team);
            // With 3 ships per wave, the 3rd and 6th losses end one. This follows OnDestroyed, so
            // its listeners still run before the wave count changes.
            if (inWaves && skirmishShipsDestroyed % numberOfShips == 0) EndWave();
        });
    }
}

int32_t GameplayShipsController::SinkingTick(const Ship& ship) const {
    // If the remote system is enabled, its hit tick replaces the current tick, so the next wave's
    // start doesn't depend on when the loss is handled here.
    const auto remote = ship.Get<ShipRemoteSystem>();
    return remote && remote->Enabled() ? remote->HitTick() : NetTime::Now().tick;
}

void GameplayShipsController::EndWave() {
    ++skirmishShipWaveCount;
    ChangeObjective(nullptr);
    reviveTick = lastSinkingTick + respawnCooldownTicks;
}

void GameplayShipsController::OnFrame() {
    if (!reviveTick || NetTime::Now().tick < *reviveTick) return;
    // The exchange clears the plan, so a wave is revived once. The planned tick is passed on: a
    // frame at 1303 still revives for 1300.
    ReviveWave(*std::exchange(reviveTick, {}));
}

void GameplayShipsController::ReviveWave(int32_t tick) {
    const int first = skirmishShipWaveCount * numberOfShips;
    // Waves reuse the scene's ships in turn. With 3 ships and 2 per wave, the second wave has
    // indices 2 and 3, so ships 2 and 0. The path gets the index without the wrap.
    auto shipAt = [&](int index) { return skirmishShips[size_t(index) % skirmishShips.size()].Get(); };
    for (int i = first; i < first + numberOfShips; ++i) {
        if (auto remote = shipAt(i)->Get<ShipRemoteSystem>()) remote->ForgetBefore(tick);
        shipAt(i)->Revive(tick, paths->GetPath(gamemodeKey, i));
    }
    ChangeObjective(shipAt(first));
}

void GameplayShipsController::ChangeObjective(Ship* ship) {
    // Null means that there is no objective, as between two waves.
    OnObjectiveChanged(ship ? ship->objectiveComponent.Get() : nullptr);
}

void GameplayShipsController::EnabledClientSystems() {
    // Includes ships that are still disabled, because later waves may need them. Each one must
    // have the remote system.
    for (auto& ship : activeShips) {
        auto& remote = *ship->Get<ShipRemoteSystem>();
        remote.Listen();
        remote.SetEnabled(true);
    }
}

void GameplayShipsController::EnabledServerSystems(Router& router) {
    for (auto& ship : activeShips) {
        auto& sync = *ship->Get<ShipSyncSystem>();
        sync.Initialize(router);
        sync.SetEnabled(true);
        ship->Get<EchoSystem>()->SetEnabled(true);
    }
}

void GameplayShipsController::SetVisualsActive(bool active) {
    for (auto& ship : activeShips) {
        if (ship && ship->Visuals()) ship->Visuals()->SetActive(active);
    }
}

}  // namespace Stratolance::Match
