#pragma once

#include "match/hud/results/EndMatchScorePlayerInfo.h"

namespace Stratolance::Match {

/// The points of both sides.
class EndMatchScoreHeaderView final : public Engine::Component {
public:
    void Setup(const std::string& gameModeKey, int allyPoints, int enemyPoints, bool isAllyWinner, bool allyIsAttacker);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> allyScore, enemyScore, allyPayloadTeamName, enemyPayloadTeamName;
    /// Of payload matches, and of the others.
    Engine::Ref<Engine::Entity> payloadLayout, defaultLayout;
    std::vector<Engine::Ref<Engine::Image>> allyCargoIcons, enemyCargoIcons;
    Engine::Ref<Engine::Entity> allyWinnerBadge, enemyWinnerBadge;
};

/// What the columns of one side are.
class EndMatchScoreTableLabels final : public Engine::Component {
public:
    void Setup(const MatchResult& matchResult, Team team);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> firstKillLabel, killsLabel, assistsLabel, deathsLabel, objectivesLabel;
};

/// How a match of two teams ended: the player's on the left, the others on the right.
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

/// How a match without teams ended.
class NoTeamScoreTableView final : public Engine::Component {
public:
    void Setup(const ResultSources& sources, const MatchResult& matchResult, std::string_view localPlayerId);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<EndMatchScorePlayerInfo> playerInfoTemplate;
    Engine::Ref<Engine::Entity> playerInfoContainer;
    Engine::Ref<EndMatchScoreTableLabels> attributesHeader;
    /// Those of earlier results stay.
    std::vector<EndMatchScorePlayerInfo*> playerInfoInstances;
};

}  // namespace Stratolance::Match
