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

/// The picture behind the intro of one map, with what each game mode puts into it.
class TimerEnvSceneView final : public Engine::Component {
public:
    void SetActiveSceneMap(const std::string& gamemodeKey);
    void SetSkirmishAirshipIcon(const Engine::Sprite& sprite);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> root, payload, skirmish;
    std::vector<Engine::Ref<Engine::Image>> airshipIcons, boatIcons;
};

/// Between loading and fighting: who plays against whom, for what, and how long until it begins.
class TimerView final : public RegularView {
public:
    Engine::Event<> OnPlayerTagCreated;
    /// The match begins.
    Engine::Event<> OnDone;
    /// Instructions that the player should read before; the countdown waits for them.
    std::function<Engine::Task<>()> BeforeCountDownHandler;

    /// Where instructions can stand.
    Engine::Ref<Engine::RectTransform> DialogTransformCenter, DialogTransformLeft, DialogTransformRight,
        DialogTransformTopLeft;
    /// What skirmish is about, to be shown while it is explained.
    Engine::Ref<Engine::Entity> OnboardingSkirmishAirships, OnboardingSkirmishBattleships;

    void SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team, bool isOnline,
                      const std::vector<std::string>& liveEvents);
    void AddPlayer(const ITimerView::PlayerInfo& player);
    void ShowWhoIsMissing(const std::string& players);
    void ShowMatchInfo();
    /// Until that moment in Unix milliseconds, or a later one if the player has to read something first: the result.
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

    /// Both sides' players.
    Engine::Ref<Engine::CanvasGroup> teams;
    Engine::Ref<Engine::Text> textCountdown, textPlayerTeam, textEnemyTeam, objectiveTitle, objectiveSubTitle,
        textMissing;
    std::vector<Engine::Ref<PlayerTag>> allyTags, enemyTags;
    Engine::Ref<Engine::Entity> onlineArea, practiceArea;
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
    /// That has to outlive it.
    explicit TimerViewController(const Match::MatchData& matchData);
    /// That will take part.
    int TotalPlayers() const { return totalPlayers; }
    const Match::MatchData& MatchData() const { return matchData; }

    void SetMatchInfo(const std::string& gamemodeKey, const std::string& environmentKey, Team team, bool isOnline,
                      const std::vector<std::string>& liveEvents) override {
        view->SetMatchInfo(gamemodeKey, environmentKey, team, isOnline, liveEvents);
    }
    void AddPlayer(const PlayerInfo& player) override { view->AddPlayer(player); }
    void ShowWhoIsMissing(const std::string& players) override { view->ShowWhoIsMissing(players); }
    void ShowMatchInfo() override { view->ShowMatchInfo(); }
    Engine::Task<int64_t> CountDown(int64_t startTime) override { return view->CountDown(startTime); }
    void Hide() override { view->Owner().SetActive(false); }

private:
    const Match::MatchData& matchData;
    int totalPlayers;
};

}  // namespace Stratolance::Match
