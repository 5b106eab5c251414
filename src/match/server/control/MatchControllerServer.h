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

/// Runs one match on the match server, from placing the jets to the result. Takes the match's description from
/// ServerData. It makes all decisions; the players' games show what it sends them. It comes first in the match's scene
/// and lives as long as the scene.
class MatchControllerServer : public Engine::Component {
public:
    /// The game mode, including this match's own changes.
    const Stratolance::Gamemode& Gamemode() const { return resolvedMatchGamemode; }
    MatchStatus Status() const { return status; }
    /// Seconds until the end of the match; 0 or less in overtime.
    float TimeLeft() const { return resolvedMatchGamemode.matchDuration - NetTime::Now().time; }
    MatchReferee& Referee() const { return *matchReferee; }
    /// The jets, by jet index.
    const std::vector<JetSystemsController*>& Jets() const { return jets; }

    void EndMatch(const std::vector<Team>& winnerTeams);
    /// Ends the match as if its time were up. Returns false if it hasn't lasted long enough to count, or is already
    /// over.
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

    // Events of jets and ships. The source of damage may be null.
    JetSystemsController* JetAt(int32_t jetIndex) const;
    void HandleJetDestroyed(const DamageSource* source, int jetIndex);
    void RespawnJet(int jetIndex);
    void HandleJetEvaded(bool countermeasure, int jetIndex);
    void HandleJetEnhancementUsed(const std::string& enhancementId, int jetIndex);
    void HandleShipPartDestroyed(const DamageSource* source);
    void HandleShipDestroyed(const DamageSource* source, const std::string& name, const std::string& label, Team team);

    void HandlePeerDisconnected(const Peer& peer);
    /// Tells all players that this one isn't there.
    void TellPlayerLeft(int jetIndex);
    MatchResult ResultFor(const std::vector<Team>& winnerTeams) const;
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
    /// Jets whose players are paying for an instant respawn.
    std::set<int> payingJets;
    Engine::Subscriptions jetSubscriptions, peerSubscriptions;
};

}  // namespace Stratolance::Match
