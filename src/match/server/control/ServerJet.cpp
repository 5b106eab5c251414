#include "match/server/control/ServerJet.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/GamemodesData.h"
#include "engine/world/EntityLoader.h"
#include "libs/logging/Logger.h"
#include "match/control/records/GamemodesUtils.h"
#include "match/control/score/ScoreComponent.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/sync/EchoSystem.h"
#include "match/jets/sync/JetSyncSystem.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MatchRules.h"

namespace Stratolance::Match {

ServerJet::ServerJet(const ServerData& match, const Gamemode& gamemode, int jetIndex, Engine::Entity& parent)
    : match(match), gamemode(gamemode), player(match.matchInfo.players(jetIndex)), jetIndex(jetIndex) {
    Engine::Entity& jet = Engine::MakeFromTemplate("match/ServerJet", &parent);
    jet.SetName("Jet " + std::to_string(jetIndex));
    controller = jet.Get<JetSystemsController>();
    Part<IdComponent>().jetIndex = jetIndex;
    Part<TargetableComponent>().id = jetIndex;
    Part<InputRemoteSystem>().id = jetIndex;
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(match.matchInfo.gamemode_key());
    Part<TeamComponent>().team = TeamExtension::GetTeamById(inTeams ? player.team_id() : jetIndex + 1);
}

Engine::Task<> ServerJet::Prepare(GameplayJetData data) {
    Engine::Ref<JetSystemsController> jet = controller;
    const float durability = data.totalAttributes.durability;
    Part<JetDataComponent>().gameplayJetData = data;
    jet->Owner().SetActive(true);
    co_await jet->Setup(std::move(data));
    if (!jet) co_return;  // the match has ended meanwhile

    SetHealth(durability);
    Part<EchoSystem>().SetEnabled(true);
    Part<JetHealthSystem>().SetEnabled(true);
    Part<JetBattleZoneSystem>().Setup(&gamemode);
    Part<JetOvertimeSystem>().Setup(&gamemode);
    Part<JetSyncSystem>().SetEnabled(true);
    if (match.matchInfo.gamemode_key() == GamemodesUtils::PayloadKey && Part<TeamComponent>().team == Team::Defender) {
        Part<ScoreComponent>().SetTargets(GamemodesUtils::PayloadAmountOfTargets);
    }
    SetConsumables();
}

void ServerJet::SetHealth(float durability) {
    float health = durability;
    JetSystemsController::TryGetDumbBotMaxHealth(durability, player, health);
    controller->healthComponent->Initialize(health, gamemode.jetLives,
                                            Clock::ToTicks(gamemode.jetInitInvulnerabilityDuration));
}

// The controls

void ServerJet::LetPlayerFly(const Peer& peer) {
    Part<MachineGunComponent>().echo = true;
    Part<InputRemoteSystem>().Initialize(*match.router, peer.Id(), player.id());
    Part<InputRemoteSystem>().SetEnabled(true);
}

void ServerJet::LetBotFly() {
    Part<MachineGunComponent>().echo = false;
    Part<InputRemoteSystem>().SetEnabled(false);
    Part<JetAISystem>().gamemodeKey = match.matchInfo.gamemode_key();
    Part<JetAISystem>().SetEnabled(true);
    Part<AutoShootSystem>().SetEnabled(true);
    Part<TargetComponent>().machineGunAutoShoot = true;
    Part<InputFlushSystem>().SetEnabled(true);
}

void ServerJet::Revive(int32_t invulnerabilityTick) {
    Part<JetSyncSystem>().SetEnabled(true);
    Part<JetHealthSystem>().Revive(invulnerabilityTick);
}

// What it carries

void ServerJet::SetConsumables() {
    SetEnhancements();
    if (player.countermeasures_size() > 0) SetCountermeasure();
    SetMissiles();
}

void ServerJet::SetEnhancements() {
    const EnhancementEffectFactory effects(*controller->healthComponent, nullptr, Part<JetMissileSystem>(), false);
    for (auto& item : player.enhancements()) {
        const Consumable* consumable = match.collections->consumables.GetById(item.item_id());
        const Enhancement* enhancement = match.configs->Enhancements().Enhancements().Find(item.item_id());
        if (!consumable || !enhancement) continue;
        Part<EnhancementComponent>().AddEnhancement(effects.Build(*enhancement, consumable->archetype), *enhancement,
                                                    item.amount());
    }
}

void ServerJet::SetCountermeasure() {
    auto& item = player.countermeasures(0);
    const Countermeasure* countermeasure = match.configs->PlayerCountermeasure().Get(item.item_id());
    if (!countermeasure) {
        return Logger::LogError("Couldn't find countermeasure config for consumable id: {id}", item.item_id());
    }
    Part<CountermeasureComponent>().countermeasureId = countermeasure->id;
    Part<CountermeasureComponent>().amount = item.amount();
}

void ServerJet::SetMissiles() {
    auto& reload = Part<MissileReloadComponent>();
    auto slots = reload.Slots();
    for (auto& item : player.missiles()) slots.push_back({.missileId = item.item_id(), .ammo = item.amount()});
    reload.SetSlots(std::move(slots));
}

}  // namespace Stratolance::Match
