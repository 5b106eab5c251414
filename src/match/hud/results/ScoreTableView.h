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

/// Column titles of the score table.
class ScoreTablePlayerInfoListHeader final : public Engine::Component {
public:
    void SetPositionColumnVisibility(bool visible) { positionIcon->SetActive(visible); }
    void SetObjectivesColumnVisibility(bool visible) { objectivesIcon->SetActive(visible); }
    void SetAssistsColumnVisibility(bool visible) { assistsIcon->SetActive(visible); }
    void ShowFirstKill(bool visible) { firstKillIcon->SetActive(visible); }
    void SetObjectivesPicture(const Engine::Sprite& picture);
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

/// Score table that the player can open during the match. It updates live.
class ScoreTableView final : public RegularView {
public:
    ScoreTableView() { fadesIn = false; }
    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }

    /// Builds the table when the match starts. Throws std::invalid_argument if the number of players doesn't suit the
    /// game mode.
    void Setup(const std::string& gamemodeKey, int localPlayerId, TeamComponent& playerTeam,
               const std::vector<ScoreComponent*>& scoreComponents, MatchReferee& matchReferee);
    void Show() { scoreTableContainer->SetActive(true); }
    /// Closes the table, unless it is kept open after a death or at the end of the match.
    void Close();
    /// Moves the table to the place of this rectangle.
    void SetupForDeathCam(const Engine::RectTransform& rect);
    /// Keeps the table open until HideRespawn, and marks the killer. deathCause may be null.
    void ShowRespawn(const DamageSource* deathCause);
    void HideRespawn();
    /// Moves the table back to its default place.
    void ResetRect();
    /// Shows the final scores, which no longer update.
    void SetupForMatchEnd();
    /// Marks a player as gone. playerId is the jet index.
    void SetPlayerQuitMatch(int playerId);
    void RemoveEvents() { subscriptions.Clear(); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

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
    /// Jet indices of players who have left. Some leave before Setup.
    std::set<int> quitPlayers;
    std::vector<ScoreTablePlayerList*> scoreTablePlayerLists;
    Place defaultPlace;
    /// True while the player can't close the table.
    bool forcedOpen = false;
    Engine::Subscriptions subscriptions;
};

class ScoreTableViewController final : public ViewControllerImplementation<ScoreTableView>, public IScoreTable {
public:
    void SetPlayerQuitMatch(int jetIndex) override { view->SetPlayerQuitMatch(jetIndex); }
};

}  // namespace Stratolance::Match
