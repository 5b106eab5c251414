/*
 * Runs one match on the server, from creating the jets to reporting the result. OnCreate builds
 * the jets and the referee; Begin prepares the jets, waits for the start time and sets the status
 * to Ongoing, after which OnFrame asks the referee for winners. Events from jets and ships pass
 * through handlers that let the referee score them and then send them to the games through the
 * router. OnFrame, Settle and a debug command can all end the match, but only the first call of
 * EndMatch takes effect.
 */
#include "match/server/control/MatchControllerServer.h"

#include <utility>

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/events/SeasonalEventsData.h"
#include "data/match/EnvironmentData.h"
#include "data/progress/ScoreData.h"
#include "engine/world/EntityLoader.h"
#include "libs/logging/Logger.h"
#include "match/control/MatchEvents.h"
#include "match/control/records/GamemodeOverride.h"
#include "match/control/rules/MatchResultBuilder.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/sync/JetSyncSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/server/cluster/QuenzaServer.h"
#include "match/server/control/MatchReport.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/instant_respawn.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchControllerServer> registered;

void MatchControllerServer::Describe(Engine::Fields& fields) {
    fields("clock", clock)("shipsController", shipsController);
}

// The beginning

void MatchControllerServer::OnCreate() {
    match = &ServerData::Current();
    try {
        SetUp();
    } catch (...) {
        // Aborts the match for the room, and passes the error on so that creating this component
        // fails too.
        match->abort();
        throw;
    }
}

void MatchControllerServer::SetUp() {
    auto& context = *Get<MatchContext>();
    context.router = match->router;
    context.configs = match->configs;
    context.collections = match->collections;
    SetUpLayers(GetWorld());

    const protos::MatchInfo& info = match->matchInfo;
    // MakeJets and the referee both need the resolved game mode, and the referee also takes the
    // list of jets, so this order matters.
    resolvedMatchGamemode = ProtoMatchInfoExtensions::ResolveGamemodeWithOverrides(
        info, match->configs->GamemodesData().GetGamemode(info.gamemode_key()));
    MakeJets();
    matchReferee = MatchRefereeFactory::CreateMatchReferee(
        info, resolvedMatchGamemode, match->configs->Scores().RemoteConfig(), jets, *shipsController);
    // The exception reaches OnCreate, which aborts the match.
    if (!matchReferee) throw std::invalid_argument("there are no rules for the game mode " + info.gamemode_key());
}

// The position of a player in matchInfo is the jet's index everywhere: in gameplayJetDatas, jets,
// serverJets and the peers of the match. All of these must keep the same order.
void MatchControllerServer::MakeJets() {
    const GameplayJetDataFactory factory(aircraftVisualCollection, *match->configs);
    for (int i = 0; i < match->matchInfo.players_size(); ++i) {
        gameplayJetDatas.push_back(
            factory.CreateGameplayJetData(match->matchInfo.players(i), match->matchInfo.is_new_economy()));
        jets.push_back(&serverJets.emplace_back(*match, resolvedMatchGamemode, i, Owner()).Controller());
    }
}

void MatchControllerServer::OnEnable() {
    // The function refers to this component, so OnDisable has to replace it.
    ServerData::Current().settle = [this] { return Settle(); };
    peerSubscriptions += match->router->RegisterRoute("instantRespawn", [this](const Peer& peer, int) {
        // A peer that flies no jet in this match is ignored.
        if (auto jetIndex = match->GetJetIndex(peer)) RespawnInstantly(*jetIndex);
    });
    peerSubscriptions +=
        match->router->OnPeerDisconnected.Subscribe([this](const Peer& peer, auto&) { HandlePeerDisconnected(peer); });
    if (Environment::Current().cheatsEnabled) {
        // The command names one team, while EndMatch takes a list of winners.
        debugCommands = std::make_unique<DebugCommands>(
            DebugCommands::Targets{*match, jets, *clock, [this](Team winner) { EndMatch({winner}); }});
    }
}

void MatchControllerServer::OnDisable() {
    // From here on, the match can't be settled, and the caller is told so instead of reaching a
    // disabled component.
    ServerData::Current().settle = [] { return false; };
    peerSubscriptions.Clear();
    debugCommands.reset();
}

void MatchControllerServer::OnStart() {
    Start();
}

// OnStart doesn't wait for this task, so errors have to be handled here. Without the handler, a
// match that can't start would not be aborted.
Engine::Task<> MatchControllerServer::Start() {
    try {
        co_await Begin();
    } catch (const std::exception& error) {
        Logger::LogError("<MatchControllerServer> Match {id}: Could not start the match: {reason}", match->name,
                         error.what());
        match->abort();
    }
}

Engine::Task<> MatchControllerServer::Begin() {
    const protos::MatchInfo& info = match->matchInfo;
    const EnvironmentData& environments = match->configs->EnvironmentData();
    // Must be there before the jets are prepared, because PrepareJet begins by placing its jet on
    // a spawn point.
    spawnPointSystem = Engine::MakeFromTemplate(environments.GetSceneSpawnPointByKey(info.environment_key()), &Owner())
                           .Get<SpawnPointSystem>();
    spawnPointSystem->Initialize(info.gamemode_key(), info.spawn_points_variant(), resolvedMatchGamemode.matchDuration,
                                 0);
    shipPathsSystem = Engine::MakeFromTemplate(environments.GetSceneShipPathsByKey(info.environment_key()), &Owner())
                          .Get<ShipPathsSystem>();

    // The jets are prepared side by side, so the wait depends on the slowest one and not on the
    // sum.
    std::vector<Engine::Task<>> preparations;
    for (int i = 0; i < info.players_size(); ++i) preparations.push_back(PrepareJet(i));
    co_await Engine::WhenAll(std::move(preparations));

    // Both times are in milliseconds. A start 5000 ms ahead gives a wait of 5 seconds; a start
    // 1500 ms ago gives -1500, which is logged as 1.5 seconds, and the match starts at once.
    const int64_t delay = match->matchStartTimestamp - NetTime::UnixTime();
    if (delay < 0) {
        Logger::LogError(
            "<MatchControllerServer> Attempt to start match after matchStartTimestamp by {seconds} seconds (match "
            "{id})",
            double(-delay) / 1000, match->name);
    } else {
        co_await Engine::Delay(Engine::TimeSpan::FromMilliseconds(double(delay)));
    }
    // The debug command endMatch already works during the wait above. Going on would set a
    // finished match back to Ongoing.
    if (status == MatchStatus::Done) co_return;  // ended before it began
    StartShips();
    // The players' games count from the same moment, even if this server is late.
    clock->SetStartUnixTime(match->matchStartTimestamp);
    clock->SetEnabled(true);
    // Comes last, because OnFrame, Settle and RespawnInstantly do nothing before it, and they rely
    // on a running clock and finished ships.
    status = MatchStatus::Ongoing;
}

Engine::Task<> MatchControllerServer::PrepareJet(int jetIndex) {
    ServerJet& jet = serverJets[size_t(jetIndex)];
    // Move the jet before it can collide with anything.
    jet.Place(*spawnPointSystem, SpawnPointType::InitialPosition);
    co_await jet.Prepare(gameplayJetDatas[size_t(jetIndex)]);
    // The handlers are added only after the jet is prepared, so nothing that happens to it earlier
    // is scored or sent.
    ListenToJet(jetIndex);

    const protos::MatchPlayer& player = match->matchInfo.players(jetIndex);
    // Looked up after the wait, so a player who left while the jet was being prepared gets a bot
    // here. HandlePeerDisconnected leaves such jets alone.
    const auto& peer = match->peers[size_t(jetIndex)];
    if (peer && peer->Connection()->Connected()) {
        jet.LetPlayerFly(*peer);
    } else {
        jet.LetBotFly();
        jet.Controller().TryApplyDumbBotSetup(player);
        jet.Controller().scoreComponent->InvalidateMatchScore();
        // A jet that was planned as a bot has no player who could have left.
        if (!MatchResultBuilder::GetIsBotByJetIndex(match->matchInfo, jetIndex)) TellPlayerLeft(jetIndex);
    }
    jet.Controller().Get<PhysicsSystem>()->ResetVelocity();
}

void MatchControllerServer::ListenToJet(int jetIndex) {
    JetSystemsController& jet = *jets[size_t(jetIndex)];
    jetSubscriptions += jet.healthComponent->OnDestroyed.Subscribe(
        [this, jetIndex](const DamageSource* source) { HandleJetDestroyed(source, jetIndex); });
    // Respawning follows this event and not the destruction, so the waiting time is up to the
    // health component.
    jetSubscriptions += jet.healthComponent->OnReviveAllowed.Subscribe([this, jetIndex] { RespawnJet(jetIndex); });
    jetSubscriptions +=
        jet.Get<JetMissileSystem>()->OnMissed.Subscribe([this](TargetableComponent* target, bool deflected) {
            // The target may be missing or may be something other than a jet, and then nobody gets
            // points for evading. The index passed on is that of the jet that got away, not of the
            // one that fired.
            auto evader = target ? target->Get<JetSystemsController>() : nullptr;
            if (evader) HandleJetEvaded(deflected, evader->idComponent->jetIndex);
        });
    // Only the player of the targeted jet is told. The peer is looked up at each event, because
    // its place can be empty.
    auto tellAimedAt = [this, jetIndex](bool now) {
        if (auto& peer = match->peers[size_t(jetIndex)]) peer->SendEvent("aimedAt", Bool(now));
    };
    auto& targetable = *jet.Get<TargetableComponent>();
    jetSubscriptions += targetable.OnTargetLockAdded.Subscribe([tellAimedAt] { tellAimedAt(true); });
    jetSubscriptions += targetable.OnTargetLockLost.Subscribe([tellAimedAt] { tellAimedAt(false); });
    jetSubscriptions += jet.Get<JetEnhancementSystem>()->OnEnhancementActivated.Subscribe(
        [this, jetIndex](const std::string& id, auto) { HandleJetEnhancementUsed(id, jetIndex); });
}

void MatchControllerServer::StartShips() {
    float durability = 0;
    // Adds up to the average durability of the jets, which becomes the maximum health of a ship
    // part. Two jets with 100 and 300 add 50 and 150, so a part gets 200. Without jets, the loop
    // doesn't run and nothing is divided by zero.
    for (auto& data : gameplayJetDatas) durability += data.totalAttributes.durability / float(gameplayJetDatas.size());
    std::vector<std::string> liveEvents;
    if (match->configs->SeasonalEventsData().IsUfoAvailable()) liveEvents = {SeasonalEventsData::UfoEventKey};
    shipsController->Initialize({.gamemodeKey = match->matchInfo.gamemode_key(),
                                 .gamemode = resolvedMatchGamemode,
                                 .paths = *shipPathsSystem,
                                 .partMaxHealth = durability,
                                 .liveEvents = liveEvents});
    shipsController->EnabledServerSystems(*match->router);
    jetSubscriptions += shipsController->OnPartDestroyed.Subscribe(
        [this](const DamageSource* source) { HandleShipPartDestroyed(source); });
    jetSubscriptions += shipsController->OnDestroyed.Subscribe(
        [this](auto source, auto& name, auto& label, Team team) { HandleShipDestroyed(source, name, label, team); });
}

// The match

void MatchControllerServer::OnFrame() {
    if (status != MatchStatus::Ongoing) return;
    const std::vector<Team> winners = matchReferee->GetWinnerTeams(TimeLeft());
    if (winners.empty()) {
        // Overtime begins when the time is up and the referee still names no winner. The flag then
        // goes into the scoring of destroyed jets and ships. It isn't updated in frames that have
        // a winner, so with infinite time it keeps its last value.
        isOvertime = TimeLeft() <= 0;
    } else if (!debugCommands || !debugCommands->InfiniteTime()) {
        EndMatch(winners);
    }
}

// Returns null for an index outside the list. With four jets, 0 to 3 are valid, while -1, which
// the ship handlers use for damage without a source, and 4 give null.
JetSystemsController* MatchControllerServer::JetAt(int32_t jetIndex) const {
    return jetIndex >= 0 && size_t(jetIndex) < jets.size() ? jets[size_t(jetIndex)] : nullptr;
}

void MatchControllerServer::HandleJetDestroyed(const DamageSource* cause, int jetIndex) {
    // Without a known cause, the jet counts as the source of its own destruction.
    const DamageSource source = cause ? *cause : DamageSource{.jetIndex = jetIndex};
    JetSystemsController& jet = *jets[size_t(jetIndex)];
    jet.Get<JetSyncSystem>()->SetEnabled(false);
    jet.Get<JetHealthSystem>()->Kill();

    matchReferee->ScoreDestruction(source, jet, isOvertime, killCount,
                                   MatchResultBuilder::CreateKillLog(match->matchInfo, source, jet));
    match->router->SendEvent("jetDestroyed", JetDestroyedArgs{source, jetIndex});
}

void MatchControllerServer::RespawnJet(int jetIndex) {
    // A revival can still become due after the end of the match.
    if (status == MatchStatus::Done) return;
    // The server chooses the spawn point and sends its number along, so that the games don't have
    // to choose one themselves.
    const int place = serverJets[size_t(jetIndex)].Place(*spawnPointSystem, SpawnPointType::Random);
    // Protection is given as the tick at which it ends, not as a duration. At tick 1000, with a
    // duration of 150 ticks, it is 1150.
    serverJets[size_t(jetIndex)].Revive(NetTime::Now().tick +
                                        Clock::ToTicks(resolvedMatchGamemode.jetInvulnerabilityDuration));
    match->router->SendEvent("respawnJet", RespawnJetArgs{jetIndex, place});
}

void MatchControllerServer::HandleJetEvaded(bool countermeasure, int jetIndex) {
    if (countermeasure) {
        matchReferee->IncrementScoreEvadesWithCountermeasure(jets[size_t(jetIndex)]);
    } else {
        matchReferee->IncrementScoreEvadesWithoutCountermeasure(jets[size_t(jetIndex)]);
    }
    match->router->SendEvent("jetEvaded", JetEvadedArgs{countermeasure, jetIndex});
}

void MatchControllerServer::HandleJetEnhancementUsed(const std::string& enhancementId, int jetIndex) {
    matchReferee->IncrementScoreEnhancementsUsed(jets[size_t(jetIndex)]);
    match->router->SendEvent("jetEnhancementUsed", JetEnhancementArgs{enhancementId, jetIndex});
}

void MatchControllerServer::HandleShipPartDestroyed(const DamageSource* cause) {
    // Unlike a destroyed jet, a ship part without a known cause is credited to nobody: the index
    // -1 makes JetAt return null.
    const DamageSource source = cause ? *cause : DamageSource{.jetIndex = -1};
    matchReferee->IncrementScoreTargets(JetAt(source.jetIndex));
    match->router->SendEvent("shipPartDestroyed", source);
}

void MatchControllerServer::HandleShipDestroyed(const DamageSource* cause, const std::string& name,
                                                const std::string& label, Team team) {
    const DamageSource source = cause ? *cause : DamageSource{.jetIndex = -1};
    // The referee gets null here if no jet caused the destruction.
    matchReferee->IncrementScoreObjectives(JetAt(source.jetIndex), isOvertime);
    match->router->SendEvent("shipDestroyed", ShipDestroyArgs{name, label, team, source});
}

// Players

void MatchControllerServer::HandlePeerDisconnected(const Peer& peer) {
    auto jetIndex = match->GetJetIndex(peer);
    // Once the match is done, the result has been made, so leaving changes nothing any more.
    if (!jetIndex || status == MatchStatus::Done) return;
    // Whoever leaves too early gets no valid score. With a minimum of 60 seconds, leaving at 45
    // invalidates it and leaving at 60 doesn't.
    if (NetTime::Now().time < resolvedMatchGamemode.minimumPlayTimeToScoreInSeconds) {
        jets[size_t(*jetIndex)]->scoreComponent->InvalidateMatchScore();
    }
    // A jet that isn't ready yet gets its bot in PrepareJet.
    if (jets[size_t(*jetIndex)]->Initialized()) serverJets[size_t(*jetIndex)].LetBotFly();
    TellPlayerLeft(*jetIndex);
}

void MatchControllerServer::TellPlayerLeft(int jetIndex) {
    match->router->SendEvent("playerDisconnected", Int(jetIndex));
}

Engine::Task<> MatchControllerServer::RespawnInstantly(int jetIndex) {
    HealthComponent& health = *jets[size_t(jetIndex)]->healthComponent;
    // The insertion must stay last. It marks the jet as having a request under way and refuses a
    // second one, so a player doesn't pay twice for one life. If it came first, a request refused
    // for another reason would leave its mark and block later ones.
    if (status != MatchStatus::Ongoing || !health.reviving || !payingJets.insert(jetIndex).second) co_return;
    protos::InstantRespawnArgs args;
    args.set_player_id(match->matchInfo.players(jetIndex).id());
    try {
        // Rpc may repeat the call with another metagame server when one is gone; the match id lets
        // the server recognise that.
        co_await match->quenzaServer->Rpc<protos::Response>("matchRemote", "instantRespawn", args, match->matchId);
        // The regular respawn may have come first.
        if (health.reviving) health.AllowRevive();
    } catch (const std::exception& error) {
        Logger::LogError(
            "<MatchControllerServer> Could not perform instant respawn for player {id}: {reason} (match {match})",
            args.player_id(), error.what(), match->name);
    }
    // After a failure, the player can't ask again in this life. Otherwise, they could fill the log.
    while (health.reviving) co_await Engine::Yield();
    // The jet is no longer reviving at this point, so the player may ask again after the next
    // destruction.
    payingJets.erase(jetIndex);
}

// The end

bool MatchControllerServer::Settle() {
    const bool counts = NetTime::Now().time >= resolvedMatchGamemode.minimumPlayTimeToScoreInSeconds;
    if (status != MatchStatus::Ongoing || !counts) return false;
    EndMatch(matchReferee->GetWinnerTeamsNow());
    return true;
}

void MatchControllerServer::EndMatch(const std::vector<Team>& winnerTeams) {
    if (status == MatchStatus::Done) return;
    // Set before anything else, so that whatever the steps below set off can neither end the match
    // again nor respawn a jet.
    status = MatchStatus::Done;
    clock->SetEnabled(false);
    // Made before the jets are switched off, so that switching them off can't influence the scores
    // in it.
    const MatchResult result = ResultFor(winnerTeams);
    for (auto& peer : match->peers) {
        if (peer) peer->SendEvent("reportEndMatch", result);
    }
    // An error while switching off the jets is only logged, because the result must still be
    // reported below.
    try {
        for (JetSystemsController* jet : jets) jet->DisableAllSystems();
    } catch (const std::exception& error) {
        Logger::LogError("<MatchControllerServer> Could not finalize jets: {reason}", error.what());
    }
    ServerData::Current().hasResult = true;
    ReportMatch(*match, result);
}

MatchResult MatchControllerServer::ResultFor(const std::vector<Team>& winnerTeams) const {
    // Copy the list, because the referee sorts its own again while the result is made.
    const MatchReferee::Jets players = matchReferee->GetPlayersSorted();
    return MatchResultBuilder::CreateMatchResult(match->matchInfo, match->configs->Aircrafts(), *matchReferee,
                                                 winnerTeams, players);
}

}  // namespace Stratolance::Match
