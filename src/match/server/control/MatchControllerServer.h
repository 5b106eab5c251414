#pragma once

#include <memory>
#include <set>

#include "data/match/GamemodesData.h"
#include "match/control/records/MatchData.h"
#include "match/control/rules/MatchReferee.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/control/spawn/SpawnPointSystem.h"
#include "match/jets/model/HeadlessAircraft.h"
#include "match/server/control/DebugCommands.h"
#include "match/server/control/ServerJet.h"

namespace Stratolance::Match {

/// Runs one match on the match server: what ServerData describes, from the jets on their starting points to the result.
/// It decides, and the phones show what it tells them. It stands first in the match's scene and lives as long as that.
class MatchControllerServer : public Engine::Component {
public:
    /// With the match's own changes.
    const Stratolance::Gamemode& Gamemode() const { return resolvedMatchGamemode; }
    MatchStatus Status() const { return status; }
    /// Seconds; 0 or less in overtime.
    float TimeLeft() const { return resolvedMatchGamemode.matchDuration - NetTime::Now().time; }
    MatchReferee& Referee() const { return *matchReferee; }
    /// By jet index.
    const std::vector<JetSystemsController*>& Jets() const { return jets; }

    void EndMatch(const std::vector<Team>& winnerTeams);
    /// As if its time were up. False when it hasn't lasted long enough to count, or is over.
    bool Settle();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override { status = MatchStatus::Done; }

private:
    void SetUp();
    void MakeJets();
    Engine::Task<> Start();
    Engine::Task<> Begin();
    Engine::Task<> PrepareJet(int jetIndex);
    void ListenToJet(int jetIndex);
    void StartShips();

    // What happens to jets and ships. A source may be absent.
    JetSystemsController* JetAt(int32_t jetIndex) const;
    void HandleJetDestroyed(const DamageSource* source, int jetIndex);
    void RespawnJet(int jetIndex);
    void HandleJetEvaded(bool countermeasure, int jetIndex);
    void HandleJetEnhancementUsed(const std::string& enhancementId, int jetIndex);
    void HandleShipPartDestroyed(const DamageSource* source);
    void HandleShipDestroyed(const DamageSource* source, const std::string& name, const std::string& label, Team team);

    void HandlePeerDisconnected(const Peer& peer);
    MatchResult ResultFor(const std::vector<Team>& winnerTeams) const;
    /// The metagame pays players for what they did themselves, not for a bot that took their place.
    MatchResult WithoutSubstitutes(MatchResult result) const;
    Engine::Task<> RespawnInstantly(int jetIndex);

    Engine::Ref<Clock> clock;
    Engine::Ref<GameplayShipsController> shipsController;

    const ServerData* match = nullptr;
    Stratolance::Gamemode resolvedMatchGamemode;
    HeadlessAircraftCollection aircraftVisualCollection;
    std::vector<GameplayJetData> gameplayJetDatas;
    std::vector<ServerJet> serverJets;
    std::vector<JetSystemsController*> jets;
    std::unique_ptr<MatchReferee> matchReferee;
    Engine::Ref<SpawnPointSystem> spawnPointSystem;
    Engine::Ref<ShipPathsSystem> shipPathsSystem;
    std::unique_ptr<DebugCommands> debugCommands;

    MatchStatus status = MatchStatus::Preparing;
    int killCount = 0;
    bool isOvertime = false;
    /// Jets whose early return is being paid for.
    std::set<int> payingJets;
    /// As they were when they left.
    std::vector<PlayerEndMatchResult> leavers;
    Engine::Subscriptions jetSubscriptions, peerSubscriptions;
};

}  // namespace Stratolance::Match
