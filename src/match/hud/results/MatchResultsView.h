#pragma once

#include "match/hud/results/EndMatchScoreBreakdown.h"
#include "match/hud/results/EndMatchScoreTables.h"

namespace Stratolance::Match {

/// Shows the game mode and duration of the match.
class MatchInfoHeaderView final : public Engine::Component {
public:
    void Setup(const std::string& gameModeKey, int matchDurationInSeconds);
    void Describe(Engine::Fields& fields) override;

private:
    /// Icons by game mode.
    Engine::OrderedMap<std::string, Engine::Sprite> gameModeIcons;
    Engine::Ref<Engine::Image> gameModeIconObject;
    Engine::Ref<Engine::Text> gameModeName, matchDuration;
};

/// The match result, as a score table or as a breakdown of everybody's score in counts or in points. Hidden until one
/// of the Toggle functions is called.
class MatchResultsView final : public Engine::Component {
public:
    Engine::Event<> OnRightClick, OnLeftClick;

    void Setup(const ResultSources& sources, const MatchResult& matchResult, std::string_view localPlayerId);
    void ToggleToScoreTableView();
    void ToggleToQuantityScoreBreakDown();
    void ToggleToMultipliedScoreBreakDown();
    void HideMatchResults();
    void SetRightButtonActive(bool active) { rightButton->Owner().SetActive(active); }
    void SetLeftButtonActive(bool active) { leftButton->Owner().SetActive(active); }
    void ShowLeftButton(const std::string& label);

    // True once any result was shown, even if it is hidden again.
    bool IsShowingMatchResults() const { return face != Face::None; }
    bool IsShowingScoreTable() const { return face == Face::ScoreTable; }
    bool IsShowingQuantityScoreBreakDown() const { return face == Face::Counts; }
    bool IsShowingMultipliedScoreTable() const { return face == Face::Points; }

    bool IsShowingRightButton() const { return rightButton->Owner().ActiveInHierarchy(); }
    bool IsShowingLeftButton() const { return leftButton->Owner().ActiveInHierarchy(); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    enum class Face { None, ScoreTable, Counts, Points };
    void ShowBreakdown(Face value);

    Engine::Ref<EndMatchScoreBreakdownView> scoreBreakdownView;
    Engine::Ref<EndMatchScoreTableView> twoTeamScoreTableView;
    Engine::Ref<NoTeamScoreTableView> noTeamScoreTableView;
    Engine::Ref<Engine::Button> rightButton, leftButton;
    Engine::Ref<MatchInfoHeaderView> gameModeAndTimer;
    bool isTeamBasedGameMode = true;
    Face face = Face::None;
};

}  // namespace Stratolance::Match
