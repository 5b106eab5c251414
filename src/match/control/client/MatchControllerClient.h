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

/// Runs one match in the player's game, from the description in ClientData to the result. Without a match server it
/// decides everything; otherwise it shows what the server decides. In the scene file, place it after the match's other
/// objects. The player's jet exists as soon as the scene is loaded.
class MatchControllerClient : public GameComponent<MatchControllerClient>, private IServerEvents {
public:
    /// The HUD rates the connection by how often the player's jet was corrected during this many recent ticks.
    static constexpr int32_t ConnectionQualityTickInterval = 400;
    // In a player's first match, the damage that each team deals is multiplied by these factors.
    static constexpr float AllyDamageEnhancementFactor = 3, EnemyDamageHandicapFactor = 0.5f;

    // Passes the game mode's key
    Engine::Event<const std::string&> OnMatchStarted;
    /// Raised when the intro is over and the player can control their jet.
    Engine::Event<> OnMatchStartCutsceneEnded;
    /// Raised when the match is over, before the victory cutscene. Passes the game mode's key, the result and the
    /// number of dog tags that the player earned.
    Engine::Event<const std::string&, const MatchResult&, int> OnMatchEnded;
    Engine::Event<const std::vector<Team>&, const MatchResult&> OnMatchVictoryCutsceneEnded;
    /// Raised during the victory cutscene, when it is time to show the best player and then the best three.
    Engine::Event<> OnMatchEndCutsceneShowsMvp, OnMatchEndCutsceneShowsOstrel;
    /// Raised if the match server can't be reached or the connection to it is lost.
    Engine::Event<> OnDisconnected;

    // The player's rewards, as reported by the match server
    Engine::Event<const GiveLootboxArgs&> OnLootboxReceived;
    Engine::Event<const MatchSoftCurrencyEarnings&> OnMatchSoftCurrencyReceived;
    Engine::Event<int> OnStratoCupPointsReceived;
    Engine::Event<const BattlePassStatus&> OnBattlePassPointsReceived;
    Engine::Event<const std::vector<SimpleRewardArgs>&> OnExtraRewardsReceived;

    struct Services {
        MatchViews views;
        /// Creates the jets' models.
        const IAircraftVisualCollection& aircraftVisuals;
        IPlayerAccount& account;
        IMatchAnalytics& analytics;
    };
    /// Starts the match. Call it only once. The services must exist until SetDone or the end of the scene.
    void Initialize(const Services& services);
    /// Call it when the player leaves. The views are no longer updated, even if the match goes on.
    void SetDone();
    /// Lets the player respawn without waiting.
    void InstantRespawn();

    MatchStatus Status() const { return status; }
    const MatchData& Match() const { return match->matchData; }
    const std::string& GameModeKey() const { return match->matchData.matchInfo.gamemode_key(); }
    /// The game mode, including this match's own changes.
    const Stratolance::Gamemode& Gamemode() const { return resolvedMatchGamemode; }
    const protos::MatchPlayer& LocalPlayer() const { return PlayerClientJet().Player(); }
    const MatchPopulation& Population() const { return population; }
    /// Seconds until the end of the match; 0 or less in overtime.
    float TimeLeft() const { return resolvedMatchGamemode.matchDuration - NetTime::Now().time; }

    /// Null if there is no jet with this index.
    JetSystemsController* GetJet(int32_t jetIndex) const;
    JetSystemsController& PlayerJet() const { return PlayerClientJet().Controller(); }
    /// The jets, by jet index.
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
    /// Number of ticks by which the game delays everything that the match server reports. 0 without a match server.
    int32_t DelayTicks() const { return IsRemote() ? NetConstants::DelayRemote : 0; }

    // Starting the match, in the order of the steps
    Engine::Task<> Begin();
    Engine::Task<> Start();
    void MakePlaces();
    Engine::Task<> PrepareJet(ClientJet& jet, GameplayJetData data);
    void ListenToPlayerJet();
    void ListenToOtherJet(ClientJet& jet);
    void ShowPlayer(const ClientJet& jet);
    Engine::Task<int64_t> ConnectToServer();
    /// Returns how many milliseconds the match server's clock is ahead of the local one, or 0 without a match server.
    int64_t Skew() const { return IsRemote() ? pingController->SteadySkew() : 0; }
    void ConsumeEnergy();
    /// Measures the quality of the connection until it is lost or the component is disabled, then reports it.
    void MeasureConnection();
    /// Reports the quality of a lost connection at once: the game may restart as soon as the player leaves the match,
    /// which would end the request, and the report would be sent again.
    void ReportLostConnection();
    void StopMeasuring();
    Engine::Task<> StartClock(int64_t startTime);
    void ShowConsumables();
    void StartShips();

    // Cutscenes
    Engine::Task<> PlayIntro();
    Engine::Task<> PlayVictory(const MatchResult& result);
    ICutscene::Cast CastOfVictory(const MatchResult& result) const;
    /// Creates the cutscene from the template `film`. Null if that name is empty.
    ICutscene* MakeCutscene(const std::string& film, Engine::Vector3 place);
    void SetVisualsActive(bool active);
    void GiveControls();

    // The match
    void ReportStatus();
    DamageSource SourceOr(const DamageSource* source, int jetIndex) const;
    void ComputeJetDestroyed(const DamageSource& source, JetSystemsController& target);
    void DisableJet(ClientJet& jet);
    /// Brings a jet back into the match at a spawn point. tick is the tick of its return.
    void RespawnJet(ClientJet& jet, int spawnPointIndex, int32_t tick);
    void HandlePlayerJetDestroyed(const DamageSource* source);
    void HandleMissileConsumed(const std::string& id, TargetableComponent* target);
    void HandleObjectiveChanged(ShipObjectiveComponent* objective);
    void HandleDisconnected(const Engine::DisconnectInfo& info);

    // Events from the match server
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
    /// Shows the result and the victory cutscene.
    Engine::Task<> EndMatch(MatchResult result);
    int DogTagsOf(const PlayerEndMatchResult* player) const;

    // Objects of the scene
    Engine::Ref<Clock> clock;
    Engine::Ref<Router> router;
    Engine::Ref<MatchClient> matchClient;
    Engine::Ref<PingController> pingController;
    Engine::Ref<GameplayShipsController> shipsController;
    /// Null if the scene has no camera.
    Engine::Ref<CameraSystem> camera;
    std::string playerJetTemplate = "match/PlayerJet", jetTemplate = "match/OtherJet";
    /// Templates of the cutscenes before and after a match. Empty if there is none.
    std::string team1IntroCutscene, team2IntroCutscene, team1VictoryCutscene, team2VictoryCutscene;
    /// Milliseconds from the end of loading to the first tick, in matches without a match server.
    int matchOfflineStartDelay = 4000;
    /// If true, the match goes on although a team has won.
    bool infiniteTime = false;

    const ClientData* match = nullptr;
    std::optional<Services> services;
    Stratolance::Gamemode resolvedMatchGamemode;
    MatchPopulation population;
    /// True in a new player's first match, which is easier.
    bool isTutorial = false;
    /// Name of the running marker of the performance monitor. Empty if none is running.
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
    /// True while another jet aims at the player. Set only in matches with a match server.
    bool isAimedAt = false;
    Engine::Ref<Engine::Entity> cutscene;
    int killCount = 0, playersDisconnected = 0, instantRespawnCount = 0;
    /// True if the connection was lost before the match was over.
    bool hasLostServer = false;
    // Since the last status report
    float reportTimer = 0;
    int reportFrames = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
