/*
 * Builds a jet from a template and the match's description and equips its components. The
 * constructor creates the entity and writes its index and team. Prepare then activates it, waits
 * for its setup and only afterwards sets health, zones and score targets. Placing, bot control and
 * consumables are separate steps for the owner of the object. They all reach the components
 * through the controller, so the entity must still exist when they are called.
 */
#include "match/control/jets/MatchJet.h"

#include <algorithm>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/match/MissileData.h"
#include "engine/world/EntityLoader.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/MatchRules.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

namespace {

// Without teams, each jet gets a team id of its own: jet 0 asks for id 1, jet 3 for id 4.
Team TeamOf(const protos::MatchInfo& match, int jetIndex) {
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(match.gamemode_key());
    return TeamExtension::GetTeamById(inTeams ? match.players(jetIndex).team_id() : jetIndex + 1);
}

/// See MatchJet::SpawnSide.
Team SpawnSideOf(const protos::MatchInfo& match, int jetIndex) {
    const Team team = TeamOf(match, jetIndex);
    // Reduces the teams of a mode without teams to the two sides: the value 3 gives 3 % 2 + 1 = 2,
    // and 4 gives 1.
    return GamemodesUtils::IsGameModeTeamBased(match.gamemode_key()) ? team : Team(int(team) % 2 + 1);
}

/// Returns the number of parts of all cargo planes that take part in the match.
int PartsOfConvoy(const Gamemode& gamemode) {
    constexpr int MostPlanes = GamemodesUtils::PayloadAmountOfObjectives;
    constexpr int MostParts = GamemodesUtils::PayloadAmountOfTargets / MostPlanes;
    // Both counts are limited before they are multiplied, so a negative number gives 0 parts and
    // an excessive one can't exceed the number of targets.
    return std::clamp(gamemode.numberOfShips, 0, MostPlanes) * std::clamp(gamemode.shipNumberOfParts, 0, MostParts);
}

}  // namespace

// The object keeps references into match, and jetIndex must be the index of one of its players.
MatchJet::MatchJet(const char* jetTemplate, const protos::MatchInfo& match, const Gamemode& gamemode, int jetIndex,
                   Engine::Entity& parent)
    : match(match), gamemode(gamemode), player(match.players(jetIndex)), jetIndex(jetIndex) {
    Engine::Entity& jet = Engine::MakeFromTemplate(jetTemplate, &parent);
    jet.SetName("Jet " + std::to_string(jetIndex));
    controller = jet.Get<JetSystemsController>();
    Part<IdComponent>().jetIndex = jetIndex;
    Part<TargetableComponent>().id = jetIndex;
    Part<TeamComponent>().team = TeamOf(match, jetIndex);
}

Engine::Task<> MatchJet::Prepare(GameplayJetData data) {
    // This copy lives in the coroutine itself, so the check after the wait doesn't need to read a
    // member of this object.
    Engine::Ref<JetSystemsController> jet = controller;
    // Must be read before data is moved into Setup below.
    const float durability = data.totalAttributes.durability;
    Part<JetDataComponent>().gameplayJetData = data;
    jet->Owner().SetActive(true);
    co_await jet->Setup(std::move(data));
    if (!jet) co_return;  // the match has ended meanwhile

    SetHealth(durability);
    Part<JetBattleZoneSystem>().Setup(&gamemode);
    Part<JetOvertimeSystem>().Setup(&gamemode);
    // Only defenders of the payload mode get the convoy's parts as score targets.
    if (match.gamemode_key() == GamemodesUtils::PayloadKey && Part<TeamComponent>().team == Team::Defender) {
        Part<ScoreComponent>().SetTargets(PartsOfConvoy(gamemode));
    }
}

void MatchJet::SetHealth(float durability) {
    float health = durability;
    // health already holds the durability, so that value stays in force unless this call replaces
    // it for a bot.
    JetSystemsController::TryGetDumbBotMaxHealth(durability, player, health);
    // A mode configured with 0 lives still gives the jet one.
    controller->healthComponent->Initialize(health, std::max(gamemode.jetLives, 1),
                                            Clock::ToTicks(gamemode.jetInitInvulnerabilityDuration));
}

Team MatchJet::SpawnSide() const {
    return SpawnSideOf(match, jetIndex);
}

int MatchJet::Place(SpawnPointSystem& places, SpawnPointType type) const {
    // GetSpawnPointIndex expects a list in which both sides take turns. But the members of a party may follow each
    // other.
    int earlier = 0;
    // Counts the jets with a lower index on the same side; each comparison adds 0 or 1.
    for (int jet = 0; jet < jetIndex; ++jet) earlier += SpawnSideOf(match, jet) == SpawnSide();
    // In an alternating list, members of one side are two apart. If the sides are 1, 1, 2, 2, jet
    // 1 has one predecessor and passes 2, while jet 2 has none and passes 0.
    const int index = places.GetSpawnPointIndex(SpawnSide(), 2 * earlier, type);
    Place(places, index);
    return index;
}

void MatchJet::Place(const SpawnPointSystem& places, int spawnPointIndex) const {
    // If there is no such point, the jet stays where it is.
    if (Engine::Entity* place = places.GetSpawnPoint(SpawnSide(), spawnPointIndex)) {
        controller->Owner().SetPlace(place->Position(), place->Rotation());
    }
}

void MatchJet::LetBotFly() {
    // The AI gets the mode's key before it is enabled, so it doesn't start without it.
    Part<JetAISystem>().gamemodeKey = match.gamemode_key();
    Part<JetAISystem>().SetEnabled(true);
    Part<AutoShootSystem>().SetEnabled(true);
    Part<TargetComponent>().machineGunAutoShoot = true;
    Part<InputFlushSystem>().SetEnabled(true);
}

// Consumables. Items that the configuration doesn't contain are left out.

void MatchJet::SetConsumables(const IEnhancementEffectFactory& effects) {
    const MatchContext& context = MatchContext::Current();
    for (auto& item : player.enhancements()) {
        const Consumable* consumable = context.collections->consumables.GetById(item.item_id());
        const Enhancement* enhancement = context.configs->Enhancements().Enhancements().Find(item.item_id());
        // Both entries are needed: the consumable supplies the archetype, the enhancement the
        // configuration of the effect. An item that lacks either is skipped without a log entry.
        if (!consumable || !enhancement) continue;
        Part<EnhancementComponent>().AddEnhancement(effects.Build(*enhancement, consumable->archetype), *enhancement,
                                                    item.amount());
    }
    if (player.countermeasures_size() > 0) SetCountermeasure();
    SetMissiles();
}

void MatchJet::SetCountermeasure() {
    // Only the first countermeasure is used; the caller has made sure that there is one.
    auto& item = player.countermeasures(0);
    const Countermeasure* countermeasure = MatchConfigs().PlayerCountermeasure().Get(item.item_id());
    if (!countermeasure) {
        return Logger::LogError("Couldn't find countermeasure config for consumable id: {id}", item.item_id());
    }
    Part<CountermeasureComponent>().countermeasureId = countermeasure->id;
    Part<CountermeasureComponent>().amount = item.amount();
}

void MatchJet::SetMissiles() {
    auto& reload = Part<MissileReloadComponent>();
    auto slots = reload.Slots();
    for (auto& item : player.missiles()) slots.push_back({.missileId = item.item_id(), .ammo = item.amount()});
    // Also checks the slots that the component had before. The remaining ones keep their order,
    // and the component receives the complete list in a single call.
    std::erase_if(slots, [&](const MissileReloadComponent::Slot& slot) {
        if (MatchConfigs().Missile().RemoteConfig().missiles.contains(slot.missileId)) return false;
        Logger::LogError("Couldn't find missile config for consumable id: {id}", slot.missileId);
        return true;
    });
    reload.SetSlots(std::move(slots));
}

}  // namespace Stratolance::Match
