#pragma once

#include <functional>
#include <optional>

#include "engine/ui/Canvas.h"
#include "engine/world/Task.h"
#include "match/control/MatchViews.h"
#include "match/control/records/MatchData.h"
#include "match/hud/intro/PlayerTag.h"
#include "match/jets/state/Identity.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// Picture of a map behind the match intro, with details for each game mode.
class TimerEnvSceneView final : public Engine::Component {
public:
    void SetActiveSceneMap(const std::string& gamemodeKey);
    void SetSkirmishAirshipIcon(const Engine::Sprite& sprite);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> root, payload, skirmish;
    std::vector<Engine::Ref<Engine::Image>> airshipIcons, boatIcons;
};

/// The intro between loading and fighting: both teams, the objective, and a countdown.
class TimerView final : public RegularView {
public:
    Engine::Event<> OnPlayerTagCreated;
    /// Raised when the countdown ends and the match begins.
    Engine::Event<> OnDone;
    /// Optional: shows instructions to the player. The countdown starts when the task completes.
    std::function<Engine::Task<>()> BeforeCountDownHandler;

    /// Places for instruction dialogs.
    Engine::Ref<Engine::RectTransform> DialogTransformCenter, DialogTransformLeft, DialogTransformRight,
        DialogTransformTopLeft;
    /// Pictures that are shown while the tutorial explains the Skirmish mode.
    Engine::Ref<Engine::Entity> OnboardingSkirmishAirships, OnboardingSkirmishBattleships;

    void SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team, bool isOnline,
                      const std::vector<std::string>& liveEvents);
    void AddPlayer(const ITimerView::PlayerInfo& player);
    void ShowMatchInfo();
    /// Counts down to startTime, in Unix milliseconds. If BeforeCountDownHandler takes time, the start is delayed by as
    /// much. Returns the final start time.
    Engine::Task<int64_t> CountDown(int64_t startTime);
    int64_t RemainingTime() const;
    int RemainingTimeSeconds() const;

    int TagsCount() const { return int(allyFilled.size() + enemyFilled.size()); }
    const std::vector<PlayerTag*>& AllyTags() const { return allyFilled; }
    const std::vector<PlayerTag*>& EnemyTags() const { return enemyFilled; }
    PlayerTag* LocalPlayerTag() const { return localPlayerTag; }

    std::vector<std::string> OnboardingSteps() const override;
    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnDisable() override;

private:
    PlayerTag* TakeSlot(Team team);
    void StopAudioLoop();
    void ShowCountdown();

    /// Contains the players of both sides.
    Engine::Ref<Engine::CanvasGroup> teams;
    Engine::Ref<Engine::Text> textCountdown, textPlayerTeam, textEnemyTeam, objectiveTitle, objectiveSubTitle;
    std::vector<Engine::Ref<PlayerTag>> allyTags, enemyTags;
    Engine::Ref<Engine::Entity> onlineArea, practiceArea;
    /// Turns until all players are ready.
    Engine::Ref<Engine::Entity> waitingSign;
    Engine::Ref<TimerEnvSceneView> archipelagoScene, desertScene, volcanoScene;
    Engine::Sprite ufoIcon;

    std::vector<PlayerTag*> allyFilled, enemyFilled;
    PlayerTag* localPlayerTag = nullptr;
    std::string gameModeKey;
    Team playerTeam = Team::None;
    std::optional<int64_t> startTime;
    int lastRemainingInt = 0;
    bool playingAudioLoop = false;
};

class TimerViewController final : public ViewControllerImplementation<TimerView>, public ITimerView {
public:
    /// matchData must outlive the controller.
    explicit TimerViewController(const Match::MatchData& matchData);
    /// Number of players that the game mode needs.
    int TotalPlayers() const { return totalPlayers; }
    const Match::MatchData& MatchData() const { return matchData; }

    void SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team, bool isOnline,
                      const std::vector<std::string>& liveEvents) override {
        view->SetMatchInfo(gamemodeKey, environmentKey, team, isOnline, liveEvents);
    }
    void AddPlayer(const PlayerInfo& player) override { view->AddPlayer(player); }
    void ShowMatchInfo() override { view->ShowMatchInfo(); }
    Engine::Task<int64_t> CountDown(int64_t startTime) override { return view->CountDown(startTime); }
    void Hide() override { view->Owner().SetActive(false); }

private:
    const Match::MatchData& matchData;
    int totalPlayers;
};

}  // namespace Stratolance::Match
