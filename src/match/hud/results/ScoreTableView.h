#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/ui/Control.h"
#include "match/control/MatchViews.h"
#include "match/control/rules/MatchReferee.h"
#include "match/hud/results/ScorePlayerInfo.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance::Match {

/// What the columns of the score table are for.
class ScoreTablePlayerInfoListHeader final : public Engine::Component {
public:
    void SetPositionColumnVisibility(bool visible) { positionIcon->SetActive(visible); }
    void SetObjectivesColumnVisibility(bool visible) { objectivesIcon->SetActive(visible); }
    void SetAssistsColumnVisibility(bool visible) { assistsIcon->SetActive(visible); }
    void ShowFirstKill(bool visible) { firstKillIcon->SetActive(visible); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> positionIcon, livesIcon, nameText, firstKillIcon, assistsIcon, objectivesIcon,
        killsIcon, deathsIcon;
};

/// The players of one team, the best on top.
class ScoreTablePlayerList final : public Engine::Component {
public:
    void Setup(int playerCount, bool withHeader);
    const std::vector<Engine::Ref<ScorePlayerInfo>>& PlayerInfos() const { return playerInfos; }
    ScoreTablePlayerInfoListHeader& Header() const { return *header; }
    bool HasHeader() const { return header->Owner().ActiveSelf(); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<ScoreTablePlayerInfoListHeader> header;
    Engine::Ref<ScorePlayerInfo> playerInfoTemplate;
    std::vector<Engine::Ref<ScorePlayerInfo>> playerInfos;
};

/// Who has achieved what in this match, as it happens.
class ScoreTableView final : public RegularView {
public:
    ScoreTableView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// When the match starts. Throws std::invalid_argument when the game mode has another number of players.
    void Setup(const std::string& gamemodeKey, int localPlayerId, TeamComponent& playerTeam,
               const std::vector<ScoreComponent*>& scoreComponents, MatchReferee& matchReferee);
    void Show() { scoreTableContainer->SetActive(true); }
    /// Unless the player can't close it.
    void Close();
    /// Lays the table over another view's place for it.
    void SetupForDeathCam(const Engine::RectTransform& rect);
    /// Until HideRespawn, with a mark on the killer.
    void ShowRespawn(const DamageSource* deathCause);
    void HideRespawn();
    /// Back to its own place.
    void ResetRect();
    /// As it is now, for good.
    void SetupForMatchEnd();
    /// By jet index.
    void SetPlayerQuitMatch(int playerId);
    void RemoveEvents() { subscriptions.Clear(); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    struct Place {
        Engine::Vector2 anchorMin, anchorMax, pivot, anchoredPosition, offsetMin, offsetMax;
    };
    void SetupRow(ScoreComponent& score, ScorePlayerInfo& row, int number, bool allied, const std::string& gamemodeKey);
    void SortPlayerInfos();
    void MarkKiller(int jetIndex);

    Engine::Ref<Engine::Entity> scoreTableContainer;
    Engine::Ref<Engine::Button> overlay;
    Engine::Ref<Engine::RectTransform> table;
    Engine::Ref<ScoreTablePlayerList> listTemplate;
    MatchReferee* matchReferee = nullptr;
    int localPlayerId = -1;
    std::map<int, ScorePlayerInfo*> scoresById;
    /// Some leave before there is a table.
    std::set<int> quitPlayers;
    std::vector<ScoreTablePlayerList*> scoreTablePlayerLists;
    Place defaultPlace;
    /// The player can't close it.
    bool forcedOpen = false;
    Engine::Subscription overlayTap;
    Engine::Subscriptions subscriptions;
};

class ScoreTableViewController final : public ViewControllerImplementation<ScoreTableView>, public IScoreTable {
public:
    void SetPlayerQuitMatch(int jetIndex) override { view->SetPlayerQuitMatch(jetIndex); }
};

}  // namespace Stratolance::Match
