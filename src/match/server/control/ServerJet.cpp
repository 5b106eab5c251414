/*
 * Sets up a jet on the match server and switches between a player and a bot as its pilot. Prepare
 * waits for the base class and then enables the jet's echo, health and sync parts. LetPlayerFly
 * and LetBotFly turn remote input on and off, and Revive returns a jet to the match.
 */
#include "match/server/control/ServerJet.h"

#include "match/control/rules/MatchResultBuilder.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/sync/EchoSystem.h"
#include "match/jets/sync/JetSyncSystem.h"
#include "match/jets/weapons/ConsumableSystem.h"
#include "match/jets/weapons/EnhancementEffects.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

ServerJet::ServerJet(const ServerData& match, const Gamemode& gamemode, int jetIndex, Engine::Entity& parent)
    : MatchJet(MatchResultBuilder::GetIsBotByJetIndex(match.matchInfo, jetIndex) ? "match/OtherJet" : "match/ServerJet",
               match.matchInfo, gamemode, jetIndex, parent),
      router(match.router) {
    Part<InputRemoteSystem>().id = jetIndex;
}

Engine::Task<> ServerJet::Prepare(GameplayJetData data) {
    // Taken before the wait, so that the check after it doesn't need to touch this object.
    Engine::Ref<JetSystemsController> jet = &Controller();
    co_await MatchJet::Prepare(std::move(data));
    if (!jet) co_return;  // the match has ended meanwhile
    Part<EchoSystem>().SetEnabled(true);
    Part<JetHealthSystem>().SetEnabled(true);
    Part<JetSyncSystem>().SetEnabled(true);
    SetConsumables(EnhancementEffectFactory(*jet->healthComponent, nullptr, Part<JetMissileSystem>(), false));
}

// Input is accepted from this one peer, under the player's id, and the input part is enabled only
// after it knows both.
void ServerJet::LetPlayerFly(const Peer& peer) {
    Part<MachineGunComponent>().echo = true;
    Part<InputRemoteSystem>().Initialize(*router, peer.Id(), Player().id());
    Part<InputRemoteSystem>().SetEnabled(true);
}

void ServerJet::LetBotFly() {
    Part<MachineGunComponent>().echo = false;
    Part<InputRemoteSystem>().SetEnabled(false);
    // What a bot uses up isn't taken from the player whose jet it flies.
    Part<ConsumableSystem>().SetEnabled(false);
    // The qualified name reaches the base class's method; without it, this method would call
    // itself.
    MatchJet::LetBotFly();
}

// Enables the sync part first, so that it is already on when the health part revives the jet.
void ServerJet::Revive(int32_t invulnerabilityTick) {
    Part<JetSyncSystem>().SetEnabled(true);
    Part<JetHealthSystem>().Revive(invulnerabilityTick);
}

}  // namespace Stratolance::Match
