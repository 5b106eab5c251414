/*
 * Declares the match history tab, its row and the view of one match's results. The tab reports a
 * chosen match only through OnEntryClicked and has no link to MatchDetailsView, so whoever owns
 * both must get the result and pass it to SetupViews.
 */
#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollArea.h"
#include "match/hud/results/MatchResultsView.h"
#include "screens/common/TopBarViewController.h"

namespace protos {
// Declared here so that users of this header don't need the generated protobuf header.
class MatchHistory;
class MatchHistoryEntry;
}  // namespace protos

namespace Stratolance {

struct Aircraft;

/// Row of one of the player's last matches.
class MatchHistoryEntry final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> scoreBreakdownButton;

    void Setup(const protos::MatchHistoryEntry& entry, const Aircraft& aircraft);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> background, aircraftThumbnail, outcomeBackground;
    Engine::Ref<Engine::Text> aircraftNameText, tierText, victoryText, defeatText, teamText, gameModeText, dateText,
        timeText, scoreText;
    Engine::Ref<Engine::Entity> mvpTag, tmvpTag;
    Engine::Color WinColorBackground = Engine::Color::Rgb(0x37C871), LoseColorBackground = Engine::Color::Rgb(0xF0563F);
};

/// Profile tab with the player's last matches, newest first.
class PlayerProfileHistoryTab final : public Engine::Component {
public:
    /// Raised with the match's id.
    Engine::Event<const std::string&> OnEntryClicked;

    void Setup(const ScreenServices& services, const protos::MatchHistory& history);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::ScrollArea> historyScroll;
    Engine::Ref<MatchHistoryEntry> historyEntryTemplate;
    Engine::Ref<Engine::Entity> noMatchesLabel;
    // Rows made by the last Setup. The next call destroys them.
    std::vector<Engine::Ref<Engine::Entity>> rows;
    // One subscription for each row, cleared together with the rows.
    Engine::Subscriptions clicks;
};

/// Shows the results of one match.
class MatchDetailsView final : public Engine::Component {
public:
    // Takes result by value because it reorders the players within each team, which the caller's
    // copy must not notice.
    void SetupViews(const ScreenServices& services, Match::MatchResult result, const std::string& playerId);

    void Describe(Engine::Fields& fields) override { fields("matchResultsView", matchResultsView); }
    void OnEnable() override;
    void OnDisable() override { inputs.Clear(); }

private:
    void SwitchFace();
    void ShowScoreTable();
    void ShowPerformance();

    Engine::Ref<Match::MatchResultsView> matchResultsView;
    // Filled in OnEnable and cleared in OnDisable, so that a hidden view doesn't react to the
    // controller.
    Engine::Subscriptions inputs;
};

}  // namespace Stratolance
