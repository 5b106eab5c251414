/*
 * Declares a table row that its owner fills piece by piece through small setters. Numbers reach it
 * in two ways: the Set functions write a given value, and the Increment functions raise a counter
 * in the row and pass the result to the matching Set function. Derived rows can reach the widgets
 * and colors and can replace ShowFirstKill.
 */
#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance::Match {

/// A player's row in a score table.
class ScorePlayerInfo : public Engine::Component {
public:
    void SetPlayerInfo(bool isLocalPlayer, const std::string& playerName, const std::string& clanTag, bool hasDivAduz,
                       const Engine::Sprite& flag, const Engine::Sprite& rankIcon);
    // A bool chooses between the two team colors and forwards to the overload below, which takes
    // any color.
    void SetNameColor(bool isInPlayerTeam) { SetNameColor(isInPlayerTeam ? currentPlayerTag : opponentColor); }
    void SetNameColor(Engine::Color color) { playerNameView->SetPlayerNameColor(color); }
    /// Shows the player's rank in the table, starting at 1.
    void SetPosition(int position);
    void SetLives(int lives);
    void SetKills(int count);
    void SetAssists(int count);
    void SetDeaths(int count);
    void SetTargets(int count);
    // Counts before writing, so a counter at 2 becomes 3 and the row shows 3. The deaths and
    // assists below work alike.
    void IncrementKills() { SetKills(++currentKills); }
    void IncrementDeaths() { SetDeaths(++currentDeaths); }
    void IncrementAssists() { SetAssists(++currentAssists); }
    // Marks this row's player. Whether the column exists at all is decided by
    // SetFirstKillColumnVisibility.
    virtual void ShowFirstKill(bool visible);

    void SetPositionColumnVisibility(bool visible);
    void SetObjectivesColumnVisibility(bool visible);
    void SetFirstKillColumnVisibility(bool visible);
    void SetAssistsColumnVisibility(bool visible);
    void SetBackgroundColor(Engine::Color color) { background->SetColor(color); }
    void SetTextsColor(Engine::Color color);
    /// Strikes the name through, for players who have left the match.
    void SetPlayerQuitStyle(bool enable);
    void SetKillerHighlight(bool enable) { killerHighlight->SetActive(enable); }
    void SetRankVisibility(bool visible) { playerNameView->SetRankObjectVisibility(visible); }

    void Describe(Engine::Fields& fields) override;

protected:
    Engine::Ref<Engine::Text> positionText, livesText, targetsText, assistsText, killsText, deathsText, firstKillText;
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Entity> killerHighlight, playerHighlight;
    Engine::Ref<Engine::Image> background;
    Engine::Color clanTagColor = Engine::Color::Rgb(0xFFF6A7), currentPlayerTag = Engine::Color::Rgb(0x87E7FF),
                  allyColor = Engine::Color::Rgb(0x87E7FF), opponentColor = Engine::Color::Rgb(0xFF5977);

private:
    // Lives start at -1 so that the first SetLives differs from the stored value and writes its
    // text, even for 0 lives.
    int currentLives = -1, currentKills = 0, currentDeaths = 0, currentAssists = 0;
};

}  // namespace Stratolance::Match
