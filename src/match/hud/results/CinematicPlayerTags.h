#pragma once

#include "data/match/Team.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/TimelinePlayer.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance::Match {

struct CinematicPlayerTagInfo {
    Engine::Sprite flag, rankIcon;
    std::string playerName;
    /// Includes the brackets. Empty if the player has no clan.
    std::string clanTag;
    bool hasDivAduzPass = false;
};

/// Name of a player who appears in the cutscene after a match.
class CinematicPlayerTag final : public Engine::Component {
public:
    void SetInfo(const CinematicPlayerTagInfo& info);
    void Describe(Engine::Fields& fields) override { fields("playerNameView", playerNameView); }

private:
    Engine::Ref<PlayerNameView> playerNameView;
};

/// Background behind the names of the best players, in the colours of victory or defeat.
class BackgroundColoring final : public Engine::Component {
public:
    void SetVictoryColors() { SetColors(victoryLightColor, victoryDarkColor, true); }
    void SetDefeatColors() { SetColors(defeatLightColor, defeatDarkColor, false); }
    void Describe(Engine::Fields& fields) override;

private:
    void SetColors(Engine::Color light, Engine::Color dark, bool victory);

    std::vector<Engine::Ref<Engine::Image>> leftBars, rightBars;
    Engine::Ref<Engine::TimelinePlayer> backgroundTimeline;
    Engine::Ref<Engine::Image> victoryBackgroundShine, backgroundGradient, topLinesLeft, topLinesRight, baseTitle;
    Engine::Color victoryLightColor{0.25f, 0.86f, 1, 1}, victoryDarkColor{0.15f, 0.66f, 1, 1},
        defeatLightColor{1, 0.35f, 0.466f, 1}, defeatDarkColor{0.53f, 0.2f, 0.26f, 1};
};

/// Header that says whether the player's team has won.
class ResultsHeaderView final : public Engine::Component {
public:
    void Setup(const std::string& playerTeam, bool hasWon);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> resultText, playerTeamText;
    Engine::Ref<Engine::Image> headerBg, glowBg;
    Engine::Color winnerColor = Engine::Color::Rgb(0x2C80E4), loserColor = Engine::Color::Rgb(0xC93A26);
};

/// Names of a match's best players, which appear one after the other.
class CinematicPlayerTagsView : public Engine::Component {
public:
    void Setup(std::string_view gamemodeKey, const std::vector<CinematicPlayerTagInfo>& players,
               const std::vector<Team>& winnerTeam, Team localPlayerTeam);
    // Shows the names one after the other. Both times are in seconds.
    void ShowPlayerTags(float delay, float interval);
    void HidePlayerTags();
    void SetOverlayVisible();

    void Describe(Engine::Fields& fields) override;

protected:
    std::vector<Engine::Ref<CinematicPlayerTag>> playerTags;
    // Null in views without this part.
    Engine::Ref<BackgroundColoring> ostrelMotionView;
    Engine::Ref<ResultsHeaderView> resultsHeaderView;
    /// overlay covers the scene once the results are shown. stageTitle is the title above the best players. Both may be
    /// null.
    Engine::Ref<Engine::Entity> overlay, stageTitle;

private:
    Engine::Routine ShowInTurn(float delay, float interval);

    /// Number of players that have a tag.
    size_t shown = 0;
};

/// The three best players, with the result of the match.
class OstrelView final : public CinematicPlayerTagsView {
public:
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance::Match
