#pragma once

#include "match/control/client/MatchControllerClient.h"
#include "match/hud/death/RespawnView.h"
#include "screens/match/GameplayViewController.h"
#include "screens/match/MatchAccount.h"
#include "screens/match/MatchAnalytics.h"
#include "screens/match/MatchCredits.h"

namespace protos {
class SimpleRewards;
}

namespace Stratolance {

struct Product;
namespace Match {
class DeathCamViewController;
class DeathLogViewController;
class FullMapViewController;
class MatchEndView;
class PictureInPictureViewController;
class PingViewController;
class ScoreTableViewController;
class ShipProgressionViewController;
}  // namespace Match

/// Screen of a match, from the first frame in the scene to the return to the hangar. Starts the match, shows what
/// happens in it, and applies the result to the cached account data.
class MatchViewController final : public GameplayViewController {
public:
    /// Shows the match that is set up in ClientData.
    explicit MatchViewController(const GameplayServices& services);

    /// Asks whether to leave the match. Does nothing before its start and after its end.
    void Back() override;
    bool IsRestartAllowed() const override { return false; }

private:
    // The screen
    void InternalSetup() override;
    void AttachViews();
    /// Updates the display of ping and frame rate twice a second.
    Engine::Routine ShowConnection(Match::PingViewController& ping);
    void SetupRespawn();
    void StartMatch();
    template <class Controller, class... Args>
    Controller& Attach(Args&&... args);

    // The match
    void HandleMatchStarted(const std::string& gamemodeKey);
    void HandlePlayerStartRespawn(const Match::DamageSource& source) override;
    Engine::Routine ShowDeath(Match::DamageSource source, bool byOther);
    void HideDeath();
    void HandlePlayerRespawned() override;
    void HandleInstantRespawn();
    /// Called when the player presses the key for a paid respawn. Asks for confirmation, so that they don't spend
    /// diamonds by accident.
    void AskForInstantRespawn();
    bool CanPayInstantRespawn() const;
    /// Subtracts the price from the cached balance. A negative amount is refunded.
    void PayInstantRespawn(int64_t amount);
    void HandleMatchEnded(const Match::MatchResult& result, int dogTags);
    void ReportLocalMatch(const Match::MatchResult& result, int dogTags);
    void ShowProgress(const Match::MatchResult& result, int dogTags);
    void ShowRewards(const Match::MatchRewardsPanel::Progress& progress, Match::MatchSoftCurrencyEarnings money,
                     const protos::SimpleRewards& rewards);
    void ShowExtraRewards(const std::vector<SimpleReward>& rewards);
    void HandleDisconnected();
    // Rewards from the match server
    void ListenForRewards();
    void HandleLootbox(const Match::GiveLootboxArgs& lootbox);
    void HandleExtraRewards(const std::vector<Match::SimpleRewardArgs>& rewards);

    // Leaving the match
    void QuitGameplay(Action onCloseConfirmed, Action onDismissed) override;
    void ReturnToMenu() override;
    void ConsumeUsedConsumables();

    const Match::MatchData& match;
    Engine::Ref<Match::MatchControllerClient> matchController;
    MatchAccount account;
    MatchCredits credits;
    MatchAnalytics analytics;
    Match::MatchViews views;

    Match::ScoreTableViewController* scoreTable = nullptr;
    Match::ShipProgressionViewController* shipProgression = nullptr;
    Match::DeathLogViewController* deathLog = nullptr;
    Match::DeathCamViewController* deathCam = nullptr;
    Match::RespawnViewController* respawn = nullptr;
    Match::FullMapViewController* fullMap = nullptr;
    Match::PictureInPictureViewController* pictureInPicture = nullptr;
    Engine::Ref<Match::MatchEndView> matchEnd;

    /// Price of an instant respawn. Null if it can't be bought, for example in practice, where it is free.
    const Product* instantRespawn = nullptr;
    std::optional<int64_t> paidForRespawn;
    Engine::Ref<ViewController> respawnQuestion;
    bool isMatchInProgress = false;
    /// Runs ShowDeath while the player's jet is destroyed.
    Engine::RoutineHandle afterDeath;
};

}  // namespace Stratolance
