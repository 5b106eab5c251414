#include "match/control/ships/show/ShipAudioSystem.h"

#include "core/audio/AudioManager.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<ShipAudioSystem> registered;

// Events of the sound project
constexpr uint32_t SfxPlayCargoEngineLoop = 2993361100, SfxStopCargoEngineLoop = 2943623754;
constexpr uint32_t SfxAirCraftExplosionSmall = 3411384412, SfxAirCraftExplosionNormal = 3659076382;
constexpr uint32_t SfxAircraftCargoExplosion = 497037781;

uint32_t ShipAudioSystem::GetPlayEngineType() const {
    switch (engineAudioType) {
        case EngineAudioType::AirplaneA:
            return 17764309;
        case EngineAudioType::AirplaneB:
            return 4187241572;
        case EngineAudioType::AirShipA:
            return 2456469047;
        case EngineAudioType::UFO:
            return 3052992429;
        default:
            return 0;
    }
}

uint32_t ShipAudioSystem::GetStopEngineType() const {
    switch (engineAudioType) {
        case EngineAudioType::AirplaneA:
            return 4076916107;
        case EngineAudioType::AirplaneB:
            return 3006988390;
        case EngineAudioType::AirShipA:
            return 4251984293;
        case EngineAudioType::UFO:
            return 2828953223;
        default:
            return 0;
    }
}

void ShipAudioSystem::Post(uint32_t event) {
    AudioManager::SendAudioEvent(event, Owner());
}

void ShipAudioSystem::OnCreate() {
    const auto* skirmishShip = ship->Get<SkirmishShip>();
    if (!skirmishShip) return;
    engineAudioType = skirmishShip->IsUfo() ? EngineAudioType::UFO : EngineAudioType::AirShipA;
    if (skirmishShip->IsUfo()) ChangeExplosionAudioEvent(SfxPlayUfoExplosion);
}

void ShipAudioSystem::OnEnable() {
    subscriptions += ship->OnDestroyed.Subscribe([this](auto&&...) { HandleDestroyed(); });
    for (auto& part : ship->ShipParts()) {
        subscriptions += part->OnDestroyed.Subscribe([this](auto&&...) { Post(SfxAirCraftExplosionSmall); });
    }
    subscriptions += audioCulling->OnEnableCulling.Subscribe([this] { StartEngine(); });
    subscriptions += audioCulling->OnDisableCulling.Subscribe([this] { StopEngine(); });
    audioCulling->SetEnabled(true);
    if (engineAudioType != EngineAudioType::UFO) Post(SfxPlayCargoEngineLoop);
}

void ShipAudioSystem::OnDisable() {
    subscriptions.Clear();
    StopEngine();
    audioCulling->SetEnabled(false);
    Post(SfxStopCargoEngineLoop);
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
    if (ship->Get<PayloadShip>()) return Post(SfxAircraftCargoExplosion);
    Post(sfxPassByExplosion);
    Post(SfxAirCraftExplosionNormal);
}

void ShipAudioSystem::ChangeEngineAudioType(EngineAudioType type) {
    const bool wasUfo = engineAudioType == EngineAudioType::UFO, isUfo = type == EngineAudioType::UFO;
    if (wasUfo && !isUfo) Post(SfxPlayCargoEngineLoop);
    if (isUfo && !wasUfo) Post(SfxStopCargoEngineLoop);
    engineAudioType = type;
}

}  // namespace Stratolance::Match
