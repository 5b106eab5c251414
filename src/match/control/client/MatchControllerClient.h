#pragma once

#include <functional>

#include "data/match/GamemodesData.h"
#include "match/control/MatchViews.h"
#include "match/control/client/ClientJet.h"
#include "match/control/client/Cutscene.h"
#include "match/control/client/MatchPopulation.h"
#include "match/control/client/PlayerAccount.h"
#include "match/control/client/ServerEvents.h"
#include "match/control/rules/MatchReferee.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/jets/player/CameraSystem.h"
#include "match/net/MatchClient.h"
#include "match/net/Ping.h"

namespace Stratolance::Match {

class JetRollbackSystem;

/// Runs one match on the player's machine, from the description in ClientData to the result: all of it where no match
/// server does, and otherwise what that one says. Stands below the match scene's other objects and lives as long as
/// the scene. The player's jet is there as soon as the scene is.
class MatchControllerClient : public GameComponent<MatchControllerClient>, private IServerEvents {
public:
    /// Corrections within so many ticks count for the quality of the connection.
    static constexpr int32_t ConnectionQualityTickInterval = 400;
    // Of damage in a player's first match
    static constexpr float AllyDamageEnhancementFactor = 3, EnemyDamageHandicapFactor = 0.5f;

    // With the game mode's key
    Engine::Event<const std::string&> OnMatchStarted;
    /// The player has the controls.
    Engine::Event<> OnMatchStartCutsceneEnded;
    /// With the result and the player's dog tags. The jets still fly.
    Engine::Event<const MatchResult&, int> OnMatchDecided;
    /// A moment later, before the film.
    Engine::Event<const std::string&, const MatchResult&, int> OnMatchEnded;
    Engine::Event<const std::vector<Team>&, const MatchResult&> OnMatchVictoryCutsceneEnded;
    Engine::Event<> OnMatchEndCutsceneShowsMvp, OnMatchEndCutsceneShowsOstrel;
    /// From the match server, or it could not be reached.
    Engine::Event<> OnDisconnected;

    // What a match server's player has earned
    Engine::Event<const GiveLootboxArgs&> OnLootboxReceived;
    Engine::Event<const MatchSoftCurrencyEarnings&> OnMatchSoftCurrencyReceived;
    Engine::Event<int> OnStratoCupPointsReceived;
    Engine::Event<const BattlePassStatus&> OnBattlePassPointsReceived;
    Engine::Event<const std::vector<SimpleRewardArgs>&> OnExtraRewardsReceived;

    struct Services {
        MatchViews views;
        /// Make the jets' models.
        const IAircraftVisualCollection& aircraftVisuals;
        IPlayerAccount& account;
        IMatchAnalytics& analytics;
    };
    /// Starts the match; once. What it is given has to last until SetDone or the end of the scene.
    void Initialize(const Services& services);
    /// The player leaves: the match goes on in silence, if at all.
    void SetDone();
    /// Ends the wait for the next jet.
    void InstantRespawn();
    /// Ends a match that this machine runs: who leads wins, and the others win a draw.
    void GiveUp();

    MatchStatus Status() const { return status; }
    const MatchData& Match() const { return match->matchData; }
    const std::string& GameModeKey() const { return match->matchData.matchInfo.gamemode_key(); }
    /// With the match's own changes.
    const Stratolance::Gamemode& Gamemode() const { return resolvedMatchGamemode; }
    const protos::MatchPlayer& LocalPlayer() const { return PlayerClientJet().Player(); }
    const MatchPopulation& Population() const { return population; }
    /// Seconds; 0 or less in overtime.
    float TimeLeft() const { return resolvedMatchGamemode.matchDuration - NetTime::Now().time; }
    /// A new player's first one, which is easier.
    bool IsTutorial() const { return isTutorial; }

    /// Null for an index that no jet has.
    JetSystemsController* GetJet(int32_t jetIndex) const;
    JetSystemsController& PlayerJet() const { return PlayerClientJet().Controller(); }
    /// By jet index.
    const std::vector<JetSystemsController*>& ActiveJets() const { return activeJets; }
    GameplayShipsController& Ships() const { return *shipsController; }
    /// Null until the match begins.
    Match::MatchReferee* MatchReferee() const { return matchReferee.get(); }
    int RollbackCount() const;
    int PlayersDisconnected() const { return playersDisconnected; }
    int InstantRespawnCount() const { return instantRespawnCount; }
    const std::string& SpawnPointVariant() const { return spawnPointVariant; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    bool IsRemote() const { return match->matchData.matchType == MatchType::OnlineRemote; }
    ClientJet& PlayerClientJet() const { return *jets[size_t(playerJetIndex)]; }
    /// For states that the player sees late, in a match that a server runs.
    int32_t DelayTicks() const { return IsRemote() ? NetConstants::DelayRemote : 0; }

    // The beginning, in order
    Engine::Task<> Begin();
    Engine::Task<> Start();
    void MakePlaces();
    Engine::Task<> PrepareJet(ClientJet& jet, GameplayJetData data);
    void ListenToPlayerJet();
    void ListenToOtherJet(ClientJet& jet);
    void ShowPlayer(const ClientJet& jet);
    Engine::Task<int64_t> ConnectToServer();
    void ConsumeEnergy();
    /// Until the match is switched off; then the makers learn how good it was.
    void MeasureConnection();
    void StopMeasuring();
    Engine::Task<> StartClock(int64_t startTime);
    void ShowConsumables();
    void StartShips();

    // Films
    Engine::Task<> PlayIntro();
    Engine::Task<> PlayVictory(const MatchResult& result);
    ICutscene::Cast CastOfVictory(const MatchResult& result) const;
    /// Null when there is no such film.
    ICutscene* MakeCutscene(const std::string& film, Engine::Vector3 place);
    void SetVisualsActive(bool active);
    void GiveControls();

    // The match
    void ReportStatus();
    DamageSource SourceOr(const DamageSource* source, int jetIndex) const;
    void ComputeJetDestroyed(const DamageSource& source, JetSystemsController& target);
    void DisableJet(ClientJet& jet);
    /// Where the match server says, or anywhere on its side.
    void RespawnJet(ClientJet& jet, int spawnPointIndex, int32_t tick);
    void HandlePlayerJetDestroyed(const DamageSource* source);
    void HandleMissileConsumed(const std::string& id, TargetableComponent* target);
    void HandleObjectiveChanged(ShipObjectiveComponent* objective);
    void HandleDisconnected(const Engine::DisconnectInfo& info);

    // What the match server says
    void JetDestroyed(const JetDestroyedArgs& args) override;
    void JetEvaded(const JetEvadedArgs& args) override;
    void JetEnhancementUsed(const JetEnhancementArgs& args) override;
    void JetRespawned(const RespawnJetArgs& args, int32_t tick) override;
    void AimedAt(bool now) override;
    void ShipPartDestroyed(const DamageSource& source) override;
    void ShipDestroyed(const ShipDestroyArgs& args) override;
    void PlayerDisconnected(int32_t jetIndex) override;
    void MatchReported(const MatchResult& result) override { EndMatch(result); }
    void ServerEnded() override;
    void ForceDisconnected(const std::string& reason) override;
    void LootboxGiven(const GiveLootboxArgs& lootbox) override { OnLootboxReceived(lootbox); }
    void SoftCurrencyGiven(const MatchSoftCurrencyEarnings& earnings) override {
        OnMatchSoftCurrencyReceived(earnings);
    }
    void EnergySet(const SetEnergyArgs& energy) override;
    void StratoCupScoreGiven(int32_t points) override { OnStratoCupPointsReceived(points); }
    void BattlePassStatusGiven(const BattlePassStatus& passes) override { OnBattlePassPointsReceived(passes); }
    void ExtraRewardsGiven(const SimpleRewardListArgs& rewards) override { OnExtraRewardsReceived(rewards.rewards); }

    // The end
    /// The jets fly on for that long: what decided the match is worth a look.
    Engine::Task<> EndMatch(MatchResult result, Engine::TimeSpan lastLook = Engine::TimeSpan::FromSeconds(1));
    int DogTagsOf(const PlayerEndMatchResult* player) const;

    // Objects of the scene
    Engine::Ref<Clock> clock;
    Engine::Ref<Router> router;
    Engine::Ref<MatchClient> matchClient;
    Engine::Ref<PingController> pingController;
    Engine::Ref<GameplayShipsController> shipsController;
    /// May be absent.
    Engine::Ref<CameraSystem> camera;
    std::string playerJetTemplate = "match/PlayerJet", jetTemplate = "match/OtherJet";
    /// Templates of the films before and after a match; empty for none.
    std::string team1IntroCutscene, team2IntroCutscene, team1VictoryCutscene, team2VictoryCutscene;
    /// Milliseconds from the moment at which all is ready to the first tick, where no match server says when that is.
    int matchOfflineStartDelay = 4000;
    /// A winner doesn't end the match.
    bool infiniteTime = false;

    const ClientData* match = nullptr;
    std::optional<Services> services;
    Stratolance::Gamemode resolvedMatchGamemode;
    MatchPopulation population;
    bool isTutorial = false;
    /// The performance monitor's marker, while it runs.
    std::string performanceMarker;
    std::string spawnPointVariant;
    std::vector<std::string> liveEvents;
    Engine::Ref<SpawnPointSystem> spawnPointSystem;
    Engine::Ref<ShipPathsSystem> shipPathsSystem;
    int playerJetIndex = 0;
    std::vector<std::unique_ptr<ClientJet>> jets;
    std::vector<JetSystemsController*> activeJets;
    float meanDurability = 0;
    std::unique_ptr<Match::MatchReferee> matchReferee;
    std::unique_ptr<ServerEvents> serverEvents;

    MatchStatus status = MatchStatus::Preparing;
    bool isOvertime = false;
    /// Where a match server knows it.
    bool isAimedAt = false;
    /// The film that is shown.
    Engine::Ref<Engine::Entity> cutscene;
    int killCount = 0, playersDisconnected = 0, instantRespawnCount = 0;
    /// Before the match was over.
    bool hasLostServer = false;
    // Since the last report
    float reportTimer = 0;
    int reportFrames = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
