#pragma once

#include <functional>

#include "data/progress/ScoreData.h"
#include "engine/ui/Control.h"
#include "match/hud/results/EndMatchScorePlayerInfo.h"

namespace Stratolance::Match {

/// Numbers of a player's kills, assists and other achievements that bring points.
struct ScoreStats {
    int kills = 0, revengeKills = 0, maxStreak = 0, firstKill = 0, assists = 0, objectives = 0, targets = 0;
};

/// A player's row in the score breakdown.
class EndMatchScoreBreakdownItem final : public Engine::Component {
public:
    struct Player {
        bool won = false;
        std::string name, clanTag;
        Engine::Sprite flag;
        bool hasDivAduzPass = false;
        int score = 0;
        ScoreStats stats;
    };
    void Setup(std::string_view gameModeKey, const GameModeScores& scores, int placement, const Player& player,
               Engine::Color color);
    /// Shows how often the player achieved something. ShowMultipliedScore shows the points for it instead.
    void ShowQuantityScore();
    void ShowMultipliedScore();

    void Describe(Engine::Fields& fields) override;

private:
    void SetStatsTextValues(const ScoreStats& values);
    void SetTextsColor(Engine::Color color);
    void HideUnnecessaryColumns(std::string_view gameModeKey);

    Engine::Ref<Engine::Image> backgroundImage;
    Engine::Sprite defeatedBackground, winBackground;
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Text> placementText, scoreText, targetsText, revengeKillsText, maxStreakText, objectivesText,
        assistsText, killsText, firstKillText;
    ScoreStats stats;
    GameModeScores scoreConfig;
};

/// Column titles of the score breakdown. Touching a title sorts the table by that column.
class EndMatchScoreBreakdownHeader final : public Engine::Component {
public:
    void Setup(std::string_view gameModeKey, std::function<void(std::string_view)> orderBy);
    void SetSortedColumn(std::string_view key);
    void Describe(Engine::Fields& fields) override;

private:
    struct Title {
        const Engine::Ref<Engine::Button>& button;
        std::string_view key;
    };
    std::vector<Title> Titles() const;

    Engine::Ref<Engine::Button> targetsTitle, objectivesTitle, killsTitle, assistsTitle, maxStreakTitle, firstKillTitle,
        revengeKillTitle, totalTitle, playerTitle;
    Engine::Subscriptions clicks;
};

/// Score breakdown of all players: what they got their points for.
class EndMatchScoreBreakdownView final : public Engine::Component {
public:
    void Setup(const ResultSources& sources, const MatchResult& matchResult, Team playerTeam);
    /// Sorts by the column with this key. "default" restores the order of the match result.
    void OrderByColumn(std::string_view key);
    void ShowQuantityScore() { ShowScores(true); }
    void ShowMultipliedScore() { ShowScores(false); }
    bool IsShowingQuantityScores() const { return isShowingQuantityScores; }

    void Describe(Engine::Fields& fields) override;

private:
    struct ScoreBreakDownItem {
        EndMatchScoreBreakdownItem::Player player;
        bool isAlly = false;
        Stratolance::Team team = Stratolance::Team::None;
        /// Rank in the match result, starting at 1.
        int position = 0;
    };
    void ShowScores(bool quantity);
    void SortByDefault();
    void Redraw();

    Engine::Ref<EndMatchScoreBreakdownHeader> header;
    std::vector<Engine::Ref<EndMatchScoreBreakdownItem>> scoreBreakdownItems;
    Engine::Color defeatedTeamColor = Engine::Color::Rgb(0xFFF6A7), winnerTeamColor = Engine::Color::Rgb(0xFFF6A7);
    std::vector<ScoreBreakDownItem> scoreBreakDownScoreItems;
    std::string gameModeKey;
    RemoteConfigCollection* configs = nullptr;
    bool isShowingQuantityScores = false;
};

}  // namespace Stratolance::Match
