/*
 * Adapts a jet to the player's game, where the same class serves the player's own jet, remote jets
 * and bots. Prepare loads the jet and dresses its model; then one of the three Let...Fly methods
 * switches on the systems that suit its pilot. Two values fixed at construction, the match type
 * and the index of the player's jet, decide whether the match server may correct the jet and
 * whether its enhancements are mocked. Revive, Launch and CatchUp serve a new life of the same
 * jet.
 */
#include "match/control/client/ClientJet.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/progress/RankData.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/player/Cameras.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/sync/JetRemoteSystem.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/jets/sync/JetStockSystem.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/jets/weapons/EnhancementEffects.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/jets/weapons/MatchRules.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

// The player's index is looked up once and kept, so IsOwn stays the same even if ClientData
// changes later. If the player isn't in the list, jet 0 counts as their own.
ClientJet::ClientJet(const char* jetTemplate, const ClientData& match, const Gamemode& gamemode, int jetIndex,
                     Engine::Entity& parent)
    : MatchJet(jetTemplate, match.matchData.matchInfo, gamemode, jetIndex, parent),
      matchType(match.matchData.matchType),
      playerJetIndex(match.PlayerJetIndex()) {}

/// Attaches the cameras that look at a jet to its visible model.
static void AttachCameras(JetSystemsController& jet) {
    if (!jet.GameplayAircraftVisuals()) return;
    Engine::Entity& look = jet.GameplayAircraftVisuals()->Look();
    if (auto deathCamera = jet.Get<DeathCameraComponent>()) deathCamera->SetCameraReference(look);
    if (Engine::Entity* anchor = jet.Get<TargetableComponent>()->pictureInPictureAnchor.Get()) {
        anchor->SetParent(&look, false);
    }
}

Engine::Task<> ClientJet::Prepare(GameplayJetData data) {
    // The ref is taken before the wait because the jet can be destroyed during it; afterwards it
    // is tested before any part is touched.
    Engine::Ref<JetSystemsController> jet = &Controller();
    SetName();
    Part<NameComponent>().aircraftName = Services::GetLocalizedString(data.aircraftNameKey);
    co_await MatchJet::Prepare(std::move(data));
    if (!jet) co_return;  // the match has ended meanwhile
    Part<JetOvertimeSystem>().onlyTells = matchType == MatchType::OnlineRemote;
    // Cameras and customization both work on the visible model, so they come after the loading.
    AttachCameras(*jet);
    ShowCustomization();
    // Enhancements are only visible here if a match server decides about their effects. Those of bots never have an
    // effect.
    const bool mock = !IsOwn() || matchType == MatchType::OnlineRemote;
    // mock is false in one case: the player's own jet in a match that isn't OnlineRemote.
    SetConsumables(
        EnhancementEffectFactory(*jet->healthComponent, jet->Get<IJetEffects>(), Part<JetMissileSystem>(), mock));
}

void ClientJet::ShowCustomization() {
    const GameCollections& looks = *MatchContext::Current().collections;
    const std::vector<std::string> decals(Player().decal_ids().begin(), Player().decal_ids().end());
    Controller().GameplayAircraftVisuals()->ChangeCustomization(
        looks.decals.BuildListByIds(decals), looks.paintJobs.GetPaintJobById(Player().paint_job_id()));
}

void ClientJet::SetName() {
    const MatchContext& context = MatchContext::Current();
    auto& name = Part<NameComponent>();
    name.playerName = Player().name();
    name.clanTag = Player().clan_tag();
    // A pilot without a clan keeps an empty tag instead of "[]"; "ABC" becomes "[ABC]".
    if (!name.clanTag.empty()) name.clanTag = "[" + name.clanTag + "]";
    name.flag = context.collections->flags.GetByCountryCode(Player().country_code()).Sprite();
    name.rank = context.configs->Ranks().GetByXp(Player().xp());
    name.hasDivAduzPass = Player().has_div_aduz_pass();
}

// Start calls this once the clock runs. The health system is enabled last, after
// ignoreJetCollisions is set, so that it doesn't begin with the wrong setting.
void ClientJet::LetPlayerFly() {
    Part<AutoShootSystem>().SetEnabled(true);
    Part<InputFlushSystem>().SetEnabled(true);
    if (matchType == MatchType::OnlineRemote) {
        Part<InputSyncSystem>().Initialize(JetIndex());
        Part<InputSyncSystem>().SetEnabled(true);
        Part<JetStockSystem>().SetEnabled(true);
        // The match server knows better where the other jets are.
        Part<JetHealthSystem>().ignoreJetCollisions = true;
    }
    Part<JetHealthSystem>().SetEnabled(true);
}

void ClientJet::LetServerFly() {
    Part<JetRemoteSystem>().SetEnabled(true);
}

void ClientJet::LetBotFly() {
    MatchJet::LetBotFly();
    Controller().TryApplyDumbBotSetup(Player());
    Part<JetHealthSystem>().SetEnabled(true);
}

// Does nothing for other jets or other match types, so Revive can call it for a bot as well.
void ClientJet::SetCorrected(bool value) {
    if (IsOwn() && matchType == MatchType::OnlineRemote) Part<JetRollbackSystem>().SetEnabled(value);
}

void ClientJet::Revive(int32_t invulnerabilityTick) {
    Part<JetHealthSystem>().Revive(invulnerabilityTick);
    SetCorrected(true);
}

void ClientJet::Launch(const SpawnPointSystem& places, int spawnPointIndex) {
    Place(places, spawnPointIndex);
    // Without this, the jet would keep the velocity it had before it was placed.
    Part<PhysicsSystem>().ResetVelocity();
}

void ClientJet::CatchUp(int32_t serverTick) {
    Part<JetRollbackSystem>().BeginLife(serverTick);
}

void ClientJet::ApplyDamageMultiplier(float factor) {
    Part<JetMissileSystem>().ApplyDamageMultiplier(factor);
    Part<MachineGunSystem>().ApplyDamageMultiplier(factor);
}

}  // namespace Stratolance::Match
