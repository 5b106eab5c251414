/*
 * Fills a table that breaks each player's score down by achievement and can be sorted by column.
 * The view turns the match result into its own list of items, sorts that list and copies it into a
 * fixed set of rows, so the order lives in the list. A click on a title goes from the header
 * through a callback to OrderByColumn, which sorts, marks the title and redraws. Cells show either
 * counts or points; the view remembers which and applies it after each redraw. Setup must run
 * before any redraw, because it stores the configs pointer that Redraw reads.
 */
#include "match/hud/results/EndMatchScoreBreakdown.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/RemoteConfigCollection.h"
#include "engine/base/Format.h"
#include "match/control/rules/MatchReferee.h"
#include "match/hud/results/Columns.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<EndMatchScoreBreakdownItem, EndMatchScoreBreakdownHeader, EndMatchScoreBreakdownView>
    registered;

/// Returns the number in a column. Null if the column has no numbers.
const int* ValueOf(const EndMatchScoreBreakdownItem::Player& player, std::string_view key) {
    const ScoreStats& stats = player.stats;
    const std::pair<std::string_view, const int*> values[] = {
        {"targets", &stats.targets},          {"objectives", &stats.objectives}, {"kills", &stats.kills},
        {"assists", &stats.assists},          {"maxStreak", &stats.maxStreak},   {"firstKill", &stats.firstKill},
        {"revengeKill", &stats.revengeKills}, {"totalScore", &player.score}};
    for (auto& [name, value] : values) {
        if (name == key) return value;
    }
    return nullptr;
}

// Turns counts into points, field by field, so that the same cells can show either. With a
// scorePerAssist of 50, for example, 3 assists become 150. Kills go through ScoreUtils instead of
// a plain multiplication. The designators must stay in the order in which ScoreStats declares its
// fields, or this won't compile.
ScoreStats PointsFor(const ScoreStats& stats, const GameModeScores& rules) {
    return {.kills = ScoreUtils::EvaluateKillsScore(stats.kills, rules),
            .revengeKills = stats.revengeKills * rules.revengeKillBonus,
            .maxStreak = stats.maxStreak * rules.scorePerStreak,
            .firstKill = stats.firstKill * rules.scorePerFirstKill,
            .assists = stats.assists * rules.scorePerAssist,
            .objectives = stats.objectives * rules.scorePerObjective,
            .targets = stats.targets * rules.scorePerTarget};
}
}  // namespace

// EndMatchScoreBreakdownItem

void EndMatchScoreBreakdownItem::Describe(Engine::Fields& fields) {
    fields("backgroundImage", backgroundImage)("placementText", placementText)("playerNameView", playerNameView);
    fields("killsText", killsText)("revengeKillsText", revengeKillsText)("maxStreakText", maxStreakText);
    fields("firstKillText", firstKillText)("assistsText", assistsText)("objectivesText", objectivesText);
    fields("targetsText", targetsText)("scoreText", scoreText);
    fields("defeatedBackground", defeatedBackground)("winBackground", winBackground);
}

void EndMatchScoreBreakdownItem::Setup(std::string_view gameModeKey, const GameModeScores& scores, int placement,
                                       const Player& player, Engine::Color color) {
    // The rules and the raw counts are kept, so the row can later switch between counts and points
    // without being set up again.
    scoreConfig = scores;
    stats = player.stats;
    playerNameView->Setup(player.name, player.hasDivAduzPass, player.clanTag, player.flag, {});
    placementText->SetText(Engine::Format("{0}", placement));
    // The total comes from the match result. It isn't summed from the cells and stays the same
    // when they switch between counts and points.
    scoreText->SetText(Engine::Format("{0}", player.score));
    backgroundImage->SetPicture(player.won ? winBackground : defeatedBackground);
    // Writes the counts first. The view's Redraw then calls ShowScores, which replaces them if
    // points are to be shown.
    SetStatsTextValues(stats);
    SetTextsColor(color);
    HideUnnecessaryColumns(gameModeKey);
}

void EndMatchScoreBreakdownItem::SetStatsTextValues(const ScoreStats& values) {
    killsText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.kills));
    revengeKillsText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.revengeKills));
    maxStreakText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.maxStreak));
    firstKillText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.firstKill));
    assistsText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.assists));
    objectivesText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.objectives));
    targetsText->SetText(FormatUtils::NumberToTextHyphenWhenZero(values.targets));
}

void EndMatchScoreBreakdownItem::SetTextsColor(Engine::Color color) {
    playerNameView->SetPlayerNameColor(color);
    // Loops over the addresses of the members, so the references themselves aren't copied.
    for (auto text : {&placementText, &scoreText, &killsText, &revengeKillsText, &maxStreakText, &firstKillText,
                      &assistsText, &objectivesText, &targetsText}) {
        (*text)->SetColor(color);
    }
}

// Only these two columns depend on the game mode. The header makes the same two checks for its
// titles, so change both together or titles and cells will no longer line up.
void EndMatchScoreBreakdownItem::HideUnnecessaryColumns(std::string_view gameModeKey) {
    objectivesText->Owner().SetActive(ShowsInBreakdown(gameModeKey, "objectives"));
    targetsText->Owner().SetActive(ShowsInBreakdown(gameModeKey, "targets"));
}

void EndMatchScoreBreakdownItem::ShowQuantityScore() {
    SetStatsTextValues(stats);
}

// Computes from the stored counts and leaves them unchanged, so repeated calls don't multiply
// twice.
void EndMatchScoreBreakdownItem::ShowMultipliedScore() {
    SetStatsTextValues(PointsFor(stats, scoreConfig));
}

// EndMatchScoreBreakdownHeader

void EndMatchScoreBreakdownHeader::Describe(Engine::Fields& fields) {
    fields("playerTitle", playerTitle)("killsTitle", killsTitle)("revengeKillTitle", revengeKillTitle);
    fields("maxStreakTitle", maxStreakTitle)("firstKillTitle", firstKillTitle)("assistsTitle", assistsTitle);
    fields("objectivesTitle", objectivesTitle)("targetsTitle", targetsTitle)("totalTitle", totalTitle);
}

// Pairs each title button with its sort key. The keys must match the names in ValueOf, except
// "default", which is missing there on purpose. Each entry refers to a button member of this
// header, so the list must not outlive it.
std::vector<EndMatchScoreBreakdownHeader::Title> EndMatchScoreBreakdownHeader::Titles() const {
    return {{targetsTitle, "targets"},         {objectivesTitle, "objectives"}, {killsTitle, "kills"},
            {assistsTitle, "assists"},         {maxStreakTitle, "maxStreak"},   {firstKillTitle, "firstKill"},
            {revengeKillTitle, "revengeKill"}, {totalTitle, "totalScore"},      {playerTitle, "default"}};
}

void EndMatchScoreBreakdownHeader::Setup(std::string_view gameModeKey, std::function<void(std::string_view)> orderBy) {
    objectivesTitle->Owner().SetActive(ShowsInBreakdown(gameModeKey, "objectives"));
    targetsTitle->Owner().SetActive(ShowsInBreakdown(gameModeKey, "targets"));
    // Drops the subscriptions of an earlier Setup. Without this, one click would sort and redraw
    // once for each time Setup has run.
    clicks.Clear();
    for (const Title& title : Titles()) {
        // Copies the key and the callback, because the list of titles is gone after the loop. The
        // key itself points to a string literal and so stays valid.
        clicks += title.button->OnClick.Subscribe([orderBy, key = title.key] { orderBy(key); });
    }
}

// Exactly one title gets the "column-on" style, as the keys in Titles are distinct. The sound
// event is also sent for the initial order, since the view's Setup goes through here too.
void EndMatchScoreBreakdownHeader::SetSortedColumn(std::string_view key) {
    for (const Title& title : Titles()) title.button->SetStyle(title.key == key ? "column-on" : "column");
    AudioManager::SendAudioEvent(AudioEvents::SfxGeneralSwitch);
}

// EndMatchScoreBreakdownView

void EndMatchScoreBreakdownView::Describe(Engine::Fields& fields) {
    fields("header", header)("scoreBreakdownItems", scoreBreakdownItems);
    fields("defeatedTeamColor", defeatedTeamColor)("winnerTeamColor", winnerTeamColor);
}

void EndMatchScoreBreakdownView::Setup(const ResultSources& sources, const MatchResult& matchResult, Team playerTeam) {
    scoreBreakDownScoreItems.clear();
    gameModeKey = matchResult.gameMode;
    // Kept for later redraws, which happen on clicks long after Setup has returned. The configs
    // must therefore outlive the view's use of them.
    configs = &sources.configs;
    const std::string firstKiller = matchResult.GetFirstKillPlayer().playerId;
    for (const PlayerEndMatchResult* result : matchResult.GetAllPlayerResults()) {
        const Team team = matchResult.GetPlayerTeam(result->playerId);
        // The check for an empty id keeps a match without a first kill from crediting a player
        // whose own id is empty.
        const bool madeFirstKill = !firstKiller.empty() && firstKiller == result->playerId;
        const PlayerDisplayInfo& shown = result->displayInfo;
        // Filled by position, so the values must follow the field order of ScoreStats. The bool
        // madeFirstKill becomes 1 or 0, which lets the column be sorted and multiplied like the
        // others.
        const ScoreStats stats{result->kills,   result->revangeKill, result->maxStreak, madeFirstKill,
                               result->assists, result->objectives,  result->targets};
        scoreBreakDownScoreItems.push_back(
            {.player = {.won = matchResult.IsPlayerWinner(result->playerId),
                        .name = shown.name,
                        .clanTag = shown.GetFormattedClanBadge(),
                        .flag = sources.collections.flags.GetByCountryCode(shown.flagId).Sprite(),
                        .hasDivAduzPass = shown.hasDivAduzPass,
                        .score = result->score,
                        .stats = stats},
             .isAlly = team == playerTeam,
             .team = team,
             .position = matchResult.GetPlayerPosition(result->playerId)});
    }
    OrderByColumn("default");
    header->Setup(gameModeKey, [this](std::string_view key) { OrderByColumn(key); });
}

// Column sorts run from the highest to the lowest number, and a second click on the same title
// doesn't reverse them. They compare counts even while points are shown. The sort is stable, so
// ties keep their previous order: sorting by kills and then by assists leaves players with equal
// assists ordered by kills.
void EndMatchScoreBreakdownView::OrderByColumn(std::string_view key) {
    auto& items = scoreBreakDownScoreItems;
    // Whether ValueOf returns null depends on the key alone, so testing the first item is enough
    // to dereference the result for every item below.
    if (!items.empty() && ValueOf(items.front().player, key)) {
        std::stable_sort(items.begin(), items.end(), [key](const auto& a, const auto& b) {
            return *ValueOf(a.player, key) > *ValueOf(b.player, key);
        });
    } else {
        SortByDefault();
    }
    header->SetSortedColumn(key);
    Redraw();
}

// Game modes with teams are ordered by result, team and score, the others by rank in the match
// result.
void EndMatchScoreBreakdownView::SortByDefault() {
    auto& items = scoreBreakDownScoreItems;
    if (GamemodesUtils::IsGameModeTeamBased(gameModeKey)) {
        // The winning team comes first
        std::stable_sort(items.begin(), items.end(), [](const auto& a, const auto& b) {
            if (a.player.won != b.player.won) return a.player.won;
            // Keeps the teams apart when both have the same result. If allies with 300 and 100
            // points draw with an enemy who has 200, the order is 300, 100, 200.
            if (a.isAlly != b.isAlly) return a.isAlly;
            return a.player.score > b.player.score;
        });
    } else {
        std::stable_sort(items.begin(), items.end(),
                         [](const auto& a, const auto& b) { return a.position < b.position; });
    }
}

// Copies the sorted items into the rows. Spare rows are hidden, and players beyond the last row
// aren't shown.
void EndMatchScoreBreakdownView::Redraw() {
    const auto& scores = configs->Scores().ScoreConfigPerGameMode();
    for (size_t i = 0; i < scoreBreakdownItems.size(); ++i) {
        const bool used = i < scoreBreakDownScoreItems.size();
        scoreBreakdownItems[i]->Owner().SetActive(used);
        if (!used) continue;
        const ScoreBreakDownItem& item = scoreBreakDownScoreItems[i];
        // The rules are looked up with the player's team as well as the game mode, so rows of one
        // table may use different ones. The placement is the row number in the current order, not
        // the rank in the match: after a sort by kills, the player with the most kills is number
        // 1.
        scoreBreakdownItems[i]->Setup(
            gameModeKey, scores.at(GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(gameModeKey, item.team)),
            int(i) + 1, item.player, item.player.won ? winnerTeamColor : defeatedTeamColor);
    }
    // Item Setup has just written counts, so the chosen display must be restored here.
    ShowScores(isShowingQuantityScores);
}

void EndMatchScoreBreakdownView::ShowScores(bool quantity) {
    isShowingQuantityScores = quantity;
    // Stops at the shorter list, because rows without a player were never set up for this match.
    for (size_t i = 0; i < std::min(scoreBreakdownItems.size(), scoreBreakDownScoreItems.size()); ++i) {
        if (quantity) {
            scoreBreakdownItems[i]->ShowQuantityScore();
        } else {
            scoreBreakdownItems[i]->ShowMultipliedScore();
        }
    }
}

}  // namespace Stratolance::Match
