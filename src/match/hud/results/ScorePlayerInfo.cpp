/*
 * Writes a player's identity, statistics and styling into the widgets of one table row.
 * SetPlayerInfo supplies the name, flag and rank, while the place and the counts arrive through
 * separate calls. Most counts are written at once through WriteCount, but SetLives first compares
 * with the number it stored last. Columns are hidden by switching off the entity of their text,
 * whereas the first-kill mark is hidden by transparency, which SetTextsColor has to preserve.
 */
#include "match/hud/results/ScorePlayerInfo.h"

#include "core/utilities/FormatUtils.h"
#include "engine/base/Format.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<ScorePlayerInfo> registered;

void WriteCount(Engine::Text& text, int count) {
    text.SetText(Engine::Format("{0}", count));
}
}  // namespace

void ScorePlayerInfo::Describe(Engine::Fields& fields) {
    fields("background", background)("killerHighlight", killerHighlight)("playerHighlight", playerHighlight);
    fields("positionText", positionText)("playerNameView", playerNameView)("livesText", livesText);
    fields("firstKillText", firstKillText)("killsText", killsText)("assistsText", assistsText);
    fields("deathsText", deathsText)("targetsText", targetsText)("clanTagColor", clanTagColor);
    fields("currentPlayerTag", currentPlayerTag)("allyColor", allyColor)("opponentColor", opponentColor);
}

void ScorePlayerInfo::SetPlayerInfo(bool isLocalPlayer, const std::string& playerName, const std::string& clanTag,
                                    bool hasDivAduz, const Engine::Sprite& flag, const Engine::Sprite& rankIcon) {
    playerHighlight->SetActive(isLocalPlayer);
    // White is set explicitly, so a row that showed the local player before doesn't keep the tint.
    positionText->SetColor(isLocalPlayer ? currentPlayerTag : Engine::Color::White);
    playerNameView->Setup(playerName, hasDivAduz, clanTag, flag, rankIcon);
}

void ScorePlayerInfo::SetPosition(int position) {
    positionText->SetText(FormatUtils::GetAbbreviatedOrdinal(position));
}

void ScorePlayerInfo::SetLives(int lives) {
    // std::exchange stores the new number and returns the old one, so the text is rewritten just
    // when the number changes. Going from 3 to 2 writes 2, and another call with 2 writes nothing.
    if (std::exchange(currentLives, lives) != lives) WriteCount(*livesText, lives);
}
void ScorePlayerInfo::SetKills(int count) {
    WriteCount(*killsText, count);
}
void ScorePlayerInfo::SetAssists(int count) {
    WriteCount(*assistsText, count);
}
void ScorePlayerInfo::SetDeaths(int count) {
    WriteCount(*deathsText, count);
}
void ScorePlayerInfo::SetTargets(int count) {
    WriteCount(*targetsText, count);
}

void ScorePlayerInfo::ShowFirstKill(bool visible) {
    // Only transparent, so that the column keeps its width.
    firstKillText->SetAlpha(visible ? 1 : 0);
}

void ScorePlayerInfo::SetPositionColumnVisibility(bool visible) {
    positionText->Owner().SetActive(visible);
}
void ScorePlayerInfo::SetObjectivesColumnVisibility(bool visible) {
    targetsText->Owner().SetActive(visible);
}
void ScorePlayerInfo::SetFirstKillColumnVisibility(bool visible) {
    // Works independently of ShowFirstKill: the alpha stays as it was while the entity is off.
    firstKillText->Owner().SetActive(visible);
}
void ScorePlayerInfo::SetAssistsColumnVisibility(bool visible) {
    assistsText->Owner().SetActive(visible);
}

void ScorePlayerInfo::SetTextsColor(Engine::Color color) {
    // The list holds the addresses of the members, because a braced list of the references
    // themselves would copy them.
    for (auto text : {&killsText, &targetsText, &assistsText, &deathsText}) (*text)->SetColor(color);
    // The alpha carries the state set by ShowFirstKill. If it is 0, an opaque color is applied
    // with alpha 0, and the mark stays hidden.
    firstKillText->SetColor(color.WithAlpha(firstKillText->Alpha()));
}

void ScorePlayerInfo::SetPlayerQuitStyle(bool enable) {
    playerNameView->SetPlayerNameFontStyle(enable ? Engine::FontStyle::Strikethrough : Engine::FontStyle::Normal);
}

}  // namespace Stratolance::Match
