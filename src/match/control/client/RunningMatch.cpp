/*
 * Runs the match frame by frame, scores what happens in it and brings it to an end. Without a
 * match server, each frame asks the referee for winners; with one, queued server events are run
 * when they are due, and one of them carries the result. Both ways meet in EndMatch. The shared
 * status guards the flow: scoring needs Ongoing, and once it is Done, later results and
 * disconnections are ignored. Server events may arrive before the services or the referee exist,
 * so several handlers check for them first.
 */
#include "analytics/connection/NetMetricsQV.h"
#include "core/performance/BenchmarkInvoker.h"
#include "core/performance/Tessal.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/aircraft/AircraftData.h"
#include "data/game/ConstantsData.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/base/EnumNames.h"
#include "engine/world/World.h"
#include "libs/analytics/Analytics.h"
#include "libs/logging/Logger.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/rules/MatchResultBuilder.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/sync/JetRemoteSystem.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/net/Invitation.h"

// The match from its first tick to the result. The rest of the class is in MatchControllerClient.cpp.
namespace Stratolance::Match {

using Dravo::NetMetricsGameRoom, Dravo::NetMetricsQV;

void MatchControllerClient::OnFrame() {
    if (status != MatchStatus::Ongoing) return;
    const NetTime& now = NetTime::Now();
    // Events run here, before anything is shown, so that the HUD and the timer reflect them in the
    // same frame.
    if (serverEvents) serverEvents->RunDue(now.tick);
    // An event that just ran may have ended the match, for example through MatchReported, so the
    // status is read again.
    if (status != MatchStatus::Ongoing) return;

    const auto& rollbacks = *PlayerJet().Get<JetRollbackSystem>();
    // The last argument covers a sliding window: at tick 1000 it counts the corrections since tick
    // 600.
    services->views.hud->UpdateNetworkData(int(now.rtt), rollbacks.RollbackCount(),
                                           rollbacks.RollbacksCountSinceTick(now.tick - ConnectionQualityTickInterval));
    if (!IsRemote()) {
        const std::vector<Team> winners = matchReferee->GetWinnerTeams(TimeLeft());
        if (!winners.empty() && infiniteTime) return;
        if (!winners.empty()) {
            EndMatch(MatchResultBuilder::CreateMatchResult(match->matchData.matchInfo, match->configs->Aircrafts(),
                                                           *matchReferee, winners, activeJets));
            return;
        }
    }
    // Updated after the winner check and kept for the scoring handlers. Events run at the start of
    // the next frame therefore still use this frame's value.
    isOvertime = TimeLeft() <= 0;
    services->views.shipProgression->SetTimer(TimeLeft(), infiniteTime);
    ReportStatus();
}

void MatchControllerClient::ReportStatus() {
    constexpr float Interval = 20;
    ++reportFrames;
    // The rate is an average over the whole interval, not a momentary value: 1206 frames in 20.1
    // seconds are reported as 60.
    reportTimer += GetWorld().Time().Delta();
    if (reportTimer <= Interval) return;
    services->analytics.MatchStatusReport(float(reportFrames) / reportTimer);
    reportFrames = 0;
    reportTimer = 0;
}

JetSystemsController* MatchControllerClient::GetJet(int32_t jetIndex) const {
    return jetIndex >= 0 && size_t(jetIndex) < activeJets.size() ? activeJets[size_t(jetIndex)] : nullptr;
}

int MatchControllerClient::RollbackCount() const {
    return PlayerJet().Get<JetRollbackSystem>()->RollbackCount();
}

DamageSource MatchControllerClient::SourceOr(const DamageSource* source, int jetIndex) const {
    // Without a known source, the damage is attributed to the given jet itself.
    // ComputeJetDestroyed then finds that killer and target are the same and logs no killer.
    return source ? *source : DamageSource{.jetIndex = jetIndex};
}

// Jets

static IDeathLog::Player InDeathLog(const JetSystemsController& jet) {
    return {jet.Get<NameComponent>()->playerName, jet.teamComponent->team};
}

// Reached from HandlePlayerJetDestroyed in matches without a match server and from JetDestroyed
// for reported events. The status check also protects the referee, which is null until the match
// begins.
void MatchControllerClient::ComputeJetDestroyed(const DamageSource& source, JetSystemsController& target) {
    if (status != MatchStatus::Ongoing) return;
    const JetSystemsController* killer = GetJet(source.jetIndex);
    std::optional<IDeathLog::Player> cause;
    // A jet that destroyed itself, or an index without a jet, leaves the cause empty, and the
    // death log gets a null killer.
    if (killer && killer != &target) cause = InDeathLog(*killer);
    services->views.deathLog->AppendLog(cause ? &*cause : nullptr, InDeathLog(target), source.damageType);
    services->views.shipProgression->OnJetDisabled(target.idComponent->jetIndex, target.teamComponent->team,
                                                   target.healthComponent->lives > 0);
    matchReferee->ScoreDestruction(source, target, isOvertime, killCount,
                                   MatchResultBuilder::CreateKillLog(match->matchData.matchInfo, source, target));
}

void MatchControllerClient::DisableJet(ClientJet& jet) {
    jet.Controller().Get<JetHealthSystem>()->Kill();
    jet.SetCorrected(false);
}

void MatchControllerClient::RespawnJet(ClientJet& jet, int spawnPointIndex, int32_t tick) {
    jet.Launch(*spawnPointSystem, spawnPointIndex);
    // The invulnerability is counted from the return, not from the current tick. A return at tick
    // 500 with a duration worth 90 ticks passes 590.
    jet.Revive(tick + Clock::ToTicks(resolvedMatchGamemode.jetInvulnerabilityDuration));
    if (jet.JetIndex() == playerJetIndex) {
        // Server events are shown DelayRemote ticks late. The player's own jet takes that delay
        // off again: with a return at tick 500 and a delay of 10, it catches up from 490.
        if (IsRemote()) jet.CatchUp(tick - NetConstants::DelayRemote);
        // Must follow Launch, which puts the jet at its spawn point; otherwise the camera would
        // jump to the old place.
        if (camera) camera->JumpToJet();
    }
    services->views.shipProgression->OnJetRespawn(jet.JetIndex(), jet.Controller().teamComponent->team);
}

void MatchControllerClient::HandlePlayerJetDestroyed(const DamageSource* cause) {
    const DamageSource source = SourceOr(cause, playerJetIndex);
    DisableJet(PlayerClientJet());
    // With a match server, the jet is disabled at once, but the death log and the score wait for
    // the server's JetDestroyed event. Computing them here too would count the death twice.
    if (!IsRemote()) ComputeJetDestroyed(source, PlayerJet());
    services->views.hud->ResetInputs();
    services->analytics.PlayerDied(source);
}

void MatchControllerClient::InstantRespawn() {
    switch (match->matchData.matchType) {
        case MatchType::OnlineRemote:
            // Here the server decides about the respawn, so the local cooldown is left alone.
            router->SendEvent("instantRespawn");
            break;
        case MatchType::OnlineLocal:
            services->account.InstantRespawn();
            // OnlineLocal reports the respawn and then also ends the cooldown locally, as an
            // offline match does.
            [[fallthrough]];
        case MatchType::Offline:
            PlayerJet().healthComponent->cooldown = 0;
    }
    ++instantRespawnCount;
}

void MatchControllerClient::HandleMissileConsumed(const std::string& id, TargetableComponent* target) {
    services->analytics.MissileUsed(id, target);
}

void MatchControllerClient::HandleObjectiveChanged(ShipObjectiveComponent* objective) {
    // Null means that there is no objective now, so the container is hidden.
    if (!objective) return services->views.hud->SetObjectiveContainer(false, "", "");
    const bool isAlly = objective->Get<TeamComponent>()->team == PlayerJet().teamComponent->team;
    services->views.hud->SetObjectiveContainer(true, objective->GetDescriptionKey(isAlly), objective->GetIcon(isAlly));
}

// Events from the match server, or from the ships if there is none

void MatchControllerClient::JetDestroyed(const JetDestroyedArgs& args) {
    ComputeJetDestroyed(args.source, *activeJets[size_t(args.jetIndex)]);
}

void MatchControllerClient::JetRespawned(const RespawnJetArgs& args, int32_t tick) {
    ClientJet& jet = *jets[size_t(args.jetIndex)];
    // Only the other jets are driven by remote data, so only they begin a new life here. The
    // player's jet is brought up to date by CatchUp in RespawnJet instead.
    if (jet.JetIndex() != playerJetIndex) jet.Controller().Get<JetRemoteSystem>()->BeginLife(tick);
    RespawnJet(jet, args.spawnPointIndex, tick);
}

void MatchControllerClient::JetEvaded(const JetEvadedArgs& args) {
    // This event may come before the match begins, when there is no referee yet; it is then
    // dropped.
    if (!matchReferee) return;
    JetSystemsController* jet = GetJet(args.jetIndex);
    args.countermeasure ? matchReferee->IncrementScoreEvadesWithCountermeasure(jet)
                        : matchReferee->IncrementScoreEvadesWithoutCountermeasure(jet);
}

void MatchControllerClient::JetEnhancementUsed(const JetEnhancementArgs& args) {
    if (matchReferee) matchReferee->IncrementScoreEnhancementsUsed(GetJet(args.jetIndex));
}

void MatchControllerClient::AimedAt(bool now) {
    // Repeated reports change nothing, which keeps AddLock and RemoveLock in pairs. The sequence
    // true, true, false adds one lock and removes one.
    if (std::exchange(isAimedAt, now) == now) return;
    TargetableComponent& own = *PlayerJet().Get<TargetableComponent>();
    now ? own.AddLock() : own.RemoveLock();
}

void MatchControllerClient::ShipPartDestroyed(const DamageSource& source) {
    if (status != MatchStatus::Ongoing) return;
    matchReferee->IncrementScoreTargets(GetJet(source.jetIndex));
    services->analytics.TargetDestroyed(source);
}

void MatchControllerClient::ShipDestroyed(const ShipDestroyArgs& args) {
    if (status != MatchStatus::Ongoing) return;
    JetSystemsController* killer = GetJet(args.damageSource.jetIndex);
    // The cause stays empty if the damage came from no known jet; the referee then receives a null
    // killer as well.
    std::optional<IDeathLog::Player> cause;
    if (killer) cause = InDeathLog(*killer);
    services->views.deathLog->AppendLog(
        cause ? &*cause : nullptr,
        {.name = Stratolance::Services::GetLocalizedString(args.shipName), .team = args.shipTeam},
        args.damageSource.damageType);
    matchReferee->IncrementScoreObjectives(killer, isOvertime);
}

void MatchControllerClient::PlayerDisconnected(int32_t jetIndex) {
    if (services) services->views.scoreTable->SetPlayerQuitMatch(jetIndex);
    // Counted even if the services aren't set yet and the score table can't be told.
    ++playersDisconnected;
}

void MatchControllerClient::EnergySet(const SetEnergyArgs& energy) {
    if (services) services->account.UpdateEnergy(energy);
}

void MatchControllerClient::ForceDisconnected(const std::string& reason) {
    if (services) services->analytics.MatchAbortDueForceTermination(reason);
}

void MatchControllerClient::HandleDisconnected(const Engine::DisconnectInfo& info) {
    // A disconnection after the end is expected, because ServerEnded itself may close the
    // connection. It must not be reported as a loss.
    if (status == MatchStatus::Done) return;
    // Set before the report, because the metrics callback from MeasureConnection reads this flag.
    hasLostServer = true;
    ReportLostConnection();
    const std::string reason(Engine::EnumName(info.reason));
    Logger::GetLogger()->LogError("Lost the match server: {reason}", reason);
    services->analytics.PlayerDisconnectedDuringMatch(reason, info.socketErrorCode);
    status = MatchStatus::Done;
    clock->SetEnabled(false);
    StopMeasuring();
    // Raised last, so that listeners find the match already Done and its clock stopped.
    OnDisconnected();
}

// The end

Engine::Task<> MatchControllerClient::EndMatch(MatchResult result) {
    // Accept only one result, and only one that contains this player.
    const PlayerEndMatchResult* player = result.GetPlayerResultById(match->playerId);
    // Without a match server, a result that lacks the player is accepted; DogTagsOf then gives 0.
    if (status != MatchStatus::Ongoing || (IsRemote() && !player)) co_return;
    // Set before the first suspension, so a second result that arrives during the cutscene is
    // refused above.
    status = MatchStatus::Done;
    clock->SetEnabled(false);
    StopMeasuring();
    // The server soon stops answering, which would count as lost packets.
    if (pingController) pingController->SetEnabled(false);
    const int dogTags = DogTagsOf(player);
    services->analytics.MatchResults(result, dogTags);
    OnMatchEnded(GameModeKey(), result, dogTags);
    // The result is a by-value parameter and so lives in the coroutine until the cutscene is over,
    // however soon the caller's own copy is gone.
    co_await PlayVictory(result);
    OnMatchVictoryCutsceneEnded(result.GetWinnerTeams(), result);
}

int MatchControllerClient::DogTagsOf(const PlayerEndMatchResult* player) const {
    return player ? match->configs->IAPPiggyBanks().PointsForScore(player->score) : 0;
}

void MatchControllerClient::ServerEnded() {
    // Sent before the check, so that analytics also learn when the server ended while the match
    // was not yet Done.
    if (services) services->analytics.PlayerReceivedServerEndMatch(status);
    if (status != MatchStatus::Done) return;
    if (!match->configs->Constants().DisableImmediateDisconnectionOnMatchEnd()) matchClient->Disconnect();
}

/// Ends the performance measurement: what the player sees from now on isn't the match.
void MatchControllerClient::StopMeasuring() {
    // An empty name means that nothing is being measured. EndMatch, HandleDisconnected and SetDone
    // may therefore all call this, and the end is announced once per marker.
    if (performanceMarker.empty()) return;
    (*BenchmarkInvoker::OnMatchEnded)();
    Tessal::StopMarker(std::exchange(performanceMarker, {}));
}

void MatchControllerClient::SetDone() {
    status = MatchStatus::Done;
    StopMeasuring();
    if (!services) return;
    // Only the views are replaced. The account and analytics stay, so later server events such as
    // EnergySet still reach them.
    services->views = {};
    if (camera) camera->Initialize(nullptr);
}

void MatchControllerClient::MeasureConnection() {
    Engine::Ref<MatchControllerClient> self = this;
    // The callbacks can outlive this component, so they check the reference before use and return
    // -1 when there is no value to give. The round-trip time comes from NetTime and needs no
    // component.
    NetMetricsQV::Initialize({[] { return int(NetTime::Now().rtt); },
                              [self] { return self ? self->pingController->PacketLossPercent() : -1; },
                              [self] { return self ? self->RollbackCount() : -1; },
                              // The last sample is taken after the match.
                              [self] { return self && !self->hasLostServer; }},
                             NetMetricsGameRoom::Gameplay, services->account.RegionName(),
                             Invitation(match->matchData.matchId).MatchId());
    // Forwards the finished reports to analytics. The subscription is kept until OnDisable clears
    // it.
    subscriptions += NetMetricsQV::AddListener(
        NetMetricsGameRoom::Gameplay, [](const std::string& eventId, const Dravo::AnalyticsParameters& parameters,
                                         bool oneTime) { Dravo::Analytics::SendEvent(eventId, parameters, oneTime); });
}

void MatchControllerClient::ReportLostConnection() {
    // The state has to change before Stop, which sends the last report.
    NetMetricsQV::ConnectionStateChanged(NetMetricsGameRoom::Gameplay, NetMetricsQV::ConnectionState::Disconnected);
    NetMetricsQV::Stop(NetMetricsGameRoom::Gameplay);
}

void MatchControllerClient::OnDisable() {
    // Stop before the listener is removed, because this sends a last report.
    NetMetricsQV::Stop(NetMetricsGameRoom::Gameplay);
    subscriptions.Clear();
    // From here on OnFrame has no server events to run.
    serverEvents.reset();
}

void MatchControllerClient::OnDestroy() {
    // Callbacks that still arrive during destruction see Done and return early.
    status = MatchStatus::Done;
    GameComponent::OnDestroy();
}

}  // namespace Stratolance::Match
