#pragma once

#include <cstdint>
#include <string>

namespace Stratolance {

/// The arena's texts, as its screens show them.
namespace ArenaLocalizer {

inline constexpr const char* EditSquadViewTitleKey = "arena_squad_screen_title";

std::string PlaneNotSelected();
std::string SquadIsFull();
std::string FailedToRemoveAircraft();
// With the aircraft's name in the player's language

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

/// A milestone: that it is reached, or how far the player has come. 0 is no position yet.
std::string AchieverRankPosition(int position, int64_t highestAchievedPosition, bool isAchieved);

/// "1.23k"
std::string FormatPower(int64_t value);
/// Behind the sign that stands for it.
std::string PowerWithIcon(int64_t value);

/// A sentence begins with a capital, words written together come apart: "top3" is "Top 3", "a_bestRank" "Best Rank".
std::string TitleCase(std::string_view text);

}  // namespace ArenaLocalizer

}  // namespace Stratolance
