#pragma once

#include <string>
#include <vector>

#include "engine/ui/Control.h"
#include "match/control/MatchViews.h"
#include "match/control/rules/MatchReferee.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/hud/progress/UiTeamContainer.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

struct MatchData;

/// Shows the progress of the match and its remaining time. Each game mode has its own subclass.
class ShipProgressionView : public RegularView {
public:
    struct Match {
        Team localPlayerTeam = Team::None;
        std::vector<Engine::Ref<Ship>> ships;
        std::vector<JetSystemsController*> jets;
        /// Must outlive the view.
        const MatchData* matchData = nullptr;
        MatchReferee* matchReferee = nullptr;
    };

    /// Raised when the player touches the view.
    Engine::Event<> OnProgressionPressed;

    ShipProgressionView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    void Setup(Match value);
    void Show() { Owner().SetActive(true); }
    void SetTimerText(const std::string& text) { counterText->SetText(text); }

    /// Sets how much of the match has passed, as a fraction from 0 to 1. In spite of its name, it isn't the time left.
    virtual void SetNormalizedTimeLeft(float elapsed) { (void)elapsed; }
    virtual void OnJetDisabled(int jetIndex, Team team, bool willRespawn);
    virtual void OnJetRespawn(int jetIndex, Team team);
    virtual void SetPlayersPerTeam(int count);
    virtual void AddPlayer(const Engine::Sprite& flag, bool isAlly);

    void Describe(Engine::Fields& fields) override;

protected:
    virtual void SetupInternal() = 0;
    virtual PlayerJetIcon* IconOf(int jetIndex, Team team) const;

    /// Colours of the player's side and of the opponents.
    Engine::Color blueColor, redColor;
    Engine::Ref<Engine::Text> counterText;
    Engine::Ref<UiTeamContainer> team1Container, team2Container;
    Engine::Ref<Engine::Button> uiButton;
    Match match;
    Team shipsTeam = Team::None;
    Engine::Subscriptions subscriptions;
};

/// Shows how far the convoy has come, and the ships that it has lost.
class PayloadShipProgressionView final : public ShipProgressionView {
public:
    void SetNormalizedTimeLeft(float elapsed) override;
    void Describe(Engine::Fields& fields) override;

private:
    void SetupInternal() override;
    void HandleShipDestroyed(const std::string& shipLabel);
    /// Returns the horizontal position of the progress bar's end.
    float BarEnd() const;

    Engine::Ref<Engine::RectTransform> shipIcon;
    std::vector<Engine::Ref<Engine::Image>> shipLives;
    std::vector<Engine::Ref<Engine::Text>> destroyedShipsIndicator;
    Engine::Ref<Engine::Image> timeLeftProgressionBar, timeLeftProgressionBarBg;
    int lastDestroyedShip = 0;
};

/// Shows the scores of both sides.
class GenericScoreShipProgressionView : public ShipProgressionView {
public:
    void Describe(Engine::Fields& fields) override;

protected:
    void SetupInternal() override;
    virtual std::string GetAllyTeamName();
    virtual std::string GetOpponentTeamName();
    virtual void RegisterTriggers();
    virtual void UpdateScore();
    void UpdateUIWithScoreAndProgression(int allyValue, int opponentValue);

    Engine::Ref<Engine::Image> allyTeamScoreBar, opponentTeamScoreBar;
    Engine::Ref<Engine::Text> allyTeamScore, opponentTeamScore, allyTeam, opponentTeam;
    int maxScore = 0;
};

/// Progress view for Skirmish and Deathmatch.
class SkirmishShipProgressionView final : public GenericScoreShipProgressionView {};

/// Shows the player's kills and those of the best opponent.
class FreeForAllScoreShipProgressionView final : public GenericScoreShipProgressionView {
public:
    void SetPlayersPerTeam(int count) override { team1Container->SetNumberOfPlayers(count); }
    void AddPlayer(const Engine::Sprite& flag, bool) override { team1Container->SetPlayerFlag(flag); }

private:
    std::string GetAllyTeamName() override;
    std::string GetOpponentTeamName() override;
    void RegisterTriggers() override;
    void UpdateScore() override;
    PlayerJetIcon* IconOf(int jetIndex, Team team) const override;
    void HandleScoresOrderChanged();

    int mvpIndex = 0, selfJetIndex = 0;
    std::vector<int> order;
};

class ShipProgressionViewController final : public ViewControllerImplementation<ShipProgressionView>,
                                            public IShipProgression {
public:
    /// Creates the view for this game mode.
    explicit ShipProgressionViewController(std::string_view gamemodeKey);

    void Setup(Team localPlayerTeam, const GameplayShipsController& ships,
               const std::vector<JetSystemsController*>& jets, const MatchData& matchData,
               MatchReferee& matchReferee) override;
    void SetStartingEta(float seconds) override { startingEta = seconds; }
    void SetTimer(float eta, bool infinite) override;
    void SetPlayersPerTeam(int count) override { view->SetPlayersPerTeam(count); }
    void AddPlayer(const std::string& flag, bool isAlly) override { view->AddPlayer(flag, isAlly); }
    void OnJetDisabled(int jetIndex, Team team, bool willRespawn) override {
        view->OnJetDisabled(jetIndex, team, willRespawn);
    }
    void OnJetRespawn(int jetIndex, Team team) override { view->OnJetRespawn(jetIndex, team); }

private:
    float startingEta = 0;
    int lastTimerRounded = 0;
};

}  // namespace Stratolance::Match
