/*
 * Turns the events of a ship into sound events posted on the ship's entity. OnCreate picks the
 * engine type, OnEnable subscribes to the ship, its parts and the audio culling, and the culling
 * then starts and stops the engine sound. A separate cargo engine loop runs while the component is
 * enabled, except for UFOs.
 */
#include "match/control/ships/show/ShipAudioSystem.h"

#include "core/audio/AudioManager.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ShipAudioSystem> registered;

// Sound events of the engines

uint32_t ShipAudioSystem::GetPlayEngineType() const {
    switch (engineAudioType) {
        case EngineAudioType::AirplaneA:
            return AudioEvents::SfxPlayAirplaneEngineA;
        case EngineAudioType::AirplaneB:
            return AudioEvents::SfxPlayAirplaneEngineB;
        case EngineAudioType::AirShipA:
            return AudioEvents::SfxPlayBattleShipEngineA;
        case EngineAudioType::UFO:
            return AudioEvents::SfxPlayUfoEngine;
        default:
            return 0;
    }
}

// Has to name the counterpart of each event in GetPlayEngineType, or an engine that was started
// would go on sounding.
uint32_t ShipAudioSystem::GetStopEngineType() const {
    switch (engineAudioType) {
        case EngineAudioType::AirplaneA:
            return AudioEvents::SfxStopAirplaneEngineA;
        case EngineAudioType::AirplaneB:
            return AudioEvents::SfxStopAirplaneEngineB;
        case EngineAudioType::AirShipA:
            return AudioEvents::SfxStopBattleShipEngineA;
        case EngineAudioType::UFO:
            return AudioEvents::SfxStopUfoEngine;
        default:
            return 0;
    }
}

void ShipAudioSystem::Post(uint32_t event) {
    AudioManager::SendAudioEvent(event, Owner());
}

void ShipAudioSystem::OnCreate() {
    const auto* skirmishShip = ship->Get<SkirmishShip>();
    // Ships without a SkirmishShip component keep the default engine type and explosion.
    if (!skirmishShip) return;
    engineAudioType = skirmishShip->IsUfo() ? EngineAudioType::UFO : EngineAudioType::AirShipA;
    if (skirmishShip->IsUfo()) ChangeExplosionAudioEvent(SfxPlayUfoExplosion);
}

void ShipAudioSystem::OnEnable() {
    subscriptions += ship->OnDestroyed.Subscribe([this](auto&&...) { HandleDestroyed(); });
    for (auto& part : ship->ShipParts()) {
        subscriptions +=
            part->OnDestroyed.Subscribe([this](auto&&...) { Post(AudioEvents::SfxAirCraftExplosionSmall); });
    }
    // Subscribed before the culling is enabled below, so that an event raised while enabling it
    // already finds its handler.
    subscriptions += audioCulling->OnEnableCulling.Subscribe([this] { StartEngine(); });
    subscriptions += audioCulling->OnDisableCulling.Subscribe([this] { StopEngine(); });
    audioCulling->SetEnabled(true);
    if (engineAudioType != EngineAudioType::UFO) Post(AudioEvents::SfxPlayCargoEngineLoop);
}

void ShipAudioSystem::OnDisable() {
    // The subscriptions go first, so that disabling the culling below can't call StopEngine a
    // second time.
    subscriptions.Clear();
    StopEngine();
    audioCulling->SetEnabled(false);
    Post(AudioEvents::SfxStopCargoEngineLoop);
}

void ShipAudioSystem::StartEngine() {
    AudioManager::IncreaseJetEnginesCount();
    Post(GetPlayEngineType());
}

void ShipAudioSystem::StopEngine() {
    AudioManager::DecreaseJetEnginesCount();
    Post(GetStopEngineType());
}

void ShipAudioSystem::HandleDestroyed() {
    // A payload ship has a single explosion sound. Other ships play two: the one that
    // ChangeExplosionAudioEvent can replace, and the normal one.
    if (ship->Get<PayloadShip>()) return Post(AudioEvents::SfxAircraftCargoExplosion);
    Post(sfxPassByExplosion);
    Post(AudioEvents::SfxAirCraftExplosionNormal);
}

// Switches the cargo loop only when the type changes to or from UFO; going from AirplaneA to
// AirplaneB posts nothing. The old type has to be compared before it is overwritten.
void ShipAudioSystem::ChangeEngineAudioType(EngineAudioType type) {
    const bool wasUfo = engineAudioType == EngineAudioType::UFO, isUfo = type == EngineAudioType::UFO;
    if (wasUfo && !isUfo) Post(AudioEvents::SfxPlayCargoEngineLoop);
    if (isUfo && !wasUfo) Post(AudioEvents::SfxStopCargoEngineLoop);
    engineAudioType = type;
}

}  // namespace Stratolance::Match
