#pragma once

#include "match/hud/results/EndMatchScorePlayerInfo.h"

namespace Stratolance::Match {

/// Final scores of both sides.
class EndMatchScoreHeaderView final : public Engine::Component {
public:
    /// Marks the team that has won. winners is empty if all players left the match.
    void Setup(const std::string& gameModeKey, int allyPoints, int enemyPoints, Team ally,
               const std::vector<Team>& winners);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> allyScore, enemyScore, allyPayloadTeamName, enemyPayloadTeamName;
    /// Layout for payload matches, and for all others.
    Engine::Ref<Engine::Entity> payloadLayout, defaultLayout;
    std::vector<Engine::Ref<Engine::Image>> allyCargoIcons, enemyCargoIcons;
    Engine::Ref<Engine::Entity> allyWinnerBadge, enemyWinnerBadge;
};

/// Column titles of one side.
class EndMatchScoreTableLabels final : public Engine::Component {
public:
    void Setup(const MatchResult& matchResult, Team team);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> firstKillLabel, killsLabel, assistsLabel, deathsLabel, objectivesLabel;
};

/// Final score table of a match between two teams: the player's on the left, the opponents on the right.
class EndMatchScoreTableView final : public Engine::Component {
public:
    void Setup(const ResultSources& sources, const MatchResult& matchResult, std::string_view localPlayerId);
    void Describe(Engine::Fields& fields) override;

private:
    std::vector<Engine::Ref<EndMatchScorePlayerInfo>> winnerTeamMembers, defeatedTeamMembers;
    Engine::Sprite winnerHeaderBg, defeatedHeaderBg;
    Engine::Ref<EndMatchScoreHeaderView> headerView;
    Engine::Ref<EndMatchScoreTableLabels> leftLabels, rightLabels;
};

/// Final score table of a match without teams.
class NoTeamScoreTableView final : public Engine::Component {
public:
    void Setup(const ResultSources& sources, const MatchResult& matchResult, std::string_view localPlayerId);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<EndMatchScorePlayerInfo> playerInfoTemplate;
    Engine::Ref<Engine::Entity> playerInfoContainer;
    Engine::Ref<EndMatchScoreTableLabels> attributesHeader;
    /// Rows that are reused for each result.
    std::vector<EndMatchScorePlayerInfo*> playerInfoInstances;
};

}  // namespace Stratolance::Match
