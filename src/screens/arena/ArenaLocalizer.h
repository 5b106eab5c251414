#pragma once

#include <cstdint>
#include <string>

namespace Stratolance {

/// The arena's texts in the player's language.
namespace ArenaLocalizer {

inline constexpr const char* EditSquadViewTitleKey = "arena_squad_screen_title";

std::string PlaneNotSelected();
std::string SquadIsFull();
std::string FailedToRemoveAircraft();
// aircraftName is localized.

std::string FailedToAddAircraft(const std::string& aircraftName);
std::string FailedToMoveAircraft(const std::string& aircraftName);

std::string ArenaEditSquadErrorTitle();
std::string ArenaEditSquadErrorText();
std::string ArenaSeasonEndErrorTitle();
std::string ArenaSeasonEndErrorText();
std::string ArenaNoMoreAttemptsTitle();
std::string ArenaNoMoreAttemptsText();
std::string ArenaNoChallengersAvailableTitle();
std::string ArenaNoChallengersAvailableText();
std::string RewardsTitle();

/// Returns the text of a milestone. If isAchieved is true, the text says that the milestone is completed. Otherwise it
/// contains highestAchievedPosition, the player's best position so far, which is 0 if they have none.
std::string AchieverRankPosition(int position, int64_t highestAchievedPosition, bool isAchieved);

/// Returns the power in short form, such as "1.23k".
std::string FormatPower(int64_t value);
/// Returns the power in short form, after its icon.
std::string PowerWithIcon(int64_t value);

/// Turns a name in code style into a title by separating and capitalizing its words: "top3" becomes "Top 3",
/// "a_bestRank" becomes "Best Rank".
std::string TitleCase(std::string_view text);

}  // namespace ArenaLocalizer

}  // namespace Stratolance
