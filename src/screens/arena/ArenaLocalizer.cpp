/*
 * Looks up the arena's texts by key and shapes them for display. Most titles and short messages
 * pass through ArenaTitle, which applies TitleCase to the localized text, while longer texts are
 * returned as they were localized. Numbers of power go through FormatPower, so that they look the
 * same with and without the icon.
 */
#include "screens/arena/ArenaLocalizer.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "engine/base/Text.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Dravo::LocalizationManager;

// The arguments fill the placeholders before TitleCase runs, so an inserted name is processed
// together with the text around it.
template <class... Args>
static std::string ArenaTitle(std::string_view key, const Args&... arguments) {
    return ArenaLocalizer::TitleCase(LocalizationManager::GetLocalizedString(key, arguments...));
}

std::string ArenaLocalizer::PlaneNotSelected() {
    return ArenaTitle("arena_no_plane_selected");
}
std::string ArenaLocalizer::SquadIsFull() {
    return ArenaTitle("arena_full_squad");
}
std::string ArenaLocalizer::FailedToRemoveAircraft() {
    return ArenaTitle("arena_fail_to_remove_aircraft");
}
std::string ArenaLocalizer::FailedToAddAircraft(const std::string& aircraftName) {
    return ArenaTitle("arena_fail_to_add_aircraft", aircraftName);
}
std::string ArenaLocalizer::FailedToMoveAircraft(const std::string& aircraftName) {
    return ArenaTitle("arena_fail_to_move_aircraft", aircraftName);
}

std::string ArenaLocalizer::ArenaEditSquadErrorTitle() {
    return ArenaTitle("arena_title");
}
std::string ArenaLocalizer::ArenaEditSquadErrorText() {
    return LocalizationManager::GetLocalizedString("arena_squad_error");
}
std::string ArenaLocalizer::ArenaSeasonEndErrorTitle() {
    return ArenaTitle("arena_season_title");
}
std::string ArenaLocalizer::ArenaSeasonEndErrorText() {
    return LocalizationManager::GetLocalizedString("arena_season_over_error");
}
std::string ArenaLocalizer::ArenaNoMoreAttemptsTitle() {
    return CapitalText("arena_no_more_attempts_title");
}
std::string ArenaLocalizer::ArenaNoMoreAttemptsText() {
    return LocalizationManager::GetLocalizedString("arena_no_more_attempts_text");
}
std::string ArenaLocalizer::ArenaNoChallengersAvailableTitle() {
    return ArenaTitle("arena_title");
}
std::string ArenaLocalizer::ArenaNoChallengersAvailableText() {
    return ArenaTitle("arena_no_challengers_message");
}
std::string ArenaLocalizer::RewardsTitle() {
    return ArenaTitle("rewards");
}

std::string ArenaLocalizer::AchieverRankPosition(int position, int64_t highestAchievedPosition, bool isAchieved) {
    // For position 10 and a best position of 25, the result is the label followed by "(25/10)", or
    // by " - " and the completed text once it is achieved.
    const std::string label = ArenaTitle("arena_achieve_rank_label", position);
    if (isAchieved) return label + " - " + ArenaTitle("completed_2");
    return Engine::Format("{0} ({1}/{2})", label, highestAchievedPosition, position);
}

std::string ArenaLocalizer::FormatPower(int64_t value) {
    return FormatUtils::FormatPowerOfThousandIntegerShort(value, 2, true);
}
std::string ArenaLocalizer::PowerWithIcon(int64_t value) {
    return TextUtils::GetIconMesh("icon-ace-club-blue") + " " + FormatPower(value);
}

std::string ArenaLocalizer::TitleCase(std::string_view text) {
    const auto isUpper = [](char c) { return c >= 'A' && c <= 'Z'; };
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    // Treats letters beyond ASCII as lower-case.
    const auto isLower = [](char c) { return (c >= 'a' && c <= 'z') || uint8_t(c) >= 0x80; };

    // Drops a one-letter prefix, so "a_bestRank" continues as "bestRank".
    std::string_view rest = text.size() > 1 && text[1] == '_' ? text.substr(2) : text;
    std::string title;
    // Starts as an underscore, so that the first character begins a word.
    char before = '_';
    // The step also runs after continue, so a skipped underscore is still remembered as the
    // character before the next one.
    for (size_t i = 0; i < rest.size(); before = rest[i++]) {
        const char letter = rest[i];
        if (letter == '_') continue;
        const bool afterWord = before == '_' || isLower(before);
        // A capital after another capital or a digit begins a word only if a small letter follows:
        // "HTTPServer" becomes "HTTP Server". A digit doesn't split from a digit, so "top10"
        // becomes "Top 10". Characters after a space begin no word here, so ordinary sentences
        // keep their spacing and case.
        const bool beginsWord = isUpper(letter)   ? afterWord || ((isUpper(before) || isDigit(before)) &&
                                                                i + 1 < rest.size() && isLower(rest[i + 1]))
                                : isDigit(letter) ? afterWord || isUpper(before)
                                                  : isLower(letter) && (before == '_' || isDigit(before));
        if (beginsWord && !title.empty()) title += ' ';
        title += beginsWord && letter >= 'a' && letter <= 'z' ? char(letter - 'a' + 'A') : letter;
    }
    // Text with nothing left, such as "a_", is returned unchanged. FirstToUpper handles a first
    // letter beyond ASCII, which the loop leaves as it is.
    return title.empty() ? std::string(text) : Engine::FirstToUpper(title, FormatUtils::LocalCultureInfo());
}

}  // namespace Stratolance
