#pragma once

#include <algorithm>

#include "data/match/GamemodesUtils.h"

namespace Stratolance::Match {

/// Returns true if score tables of this game mode have the column.
inline bool ShowsColumn(std::string_view gamemodeKey, std::string_view column) {
    auto columns = GamemodesUtils::AttributesToShow(gamemodeKey);
    return std::find(columns.begin(), columns.end(), column) != columns.end();
}

/// Returns true if the score breakdown of this game mode has the column.
inline bool ShowsInBreakdown(std::string_view gamemodeKey, std::string_view column) {
    auto hidden = GamemodesUtils::AttributesToHideOnScoreBreakdown(gamemodeKey);
    return std::find(hidden.begin(), hidden.end(), column) == hidden.end();
}

/// Returns true if the team can destroy objectives. Defenders of the payload have none.
inline bool ShowsObjectives(std::string_view gamemodeKey, Team team) {
    const bool defends = gamemodeKey == GamemodesUtils::PayloadKey && team == Team::Defender;
    return ShowsColumn(gamemodeKey, "objectives") && !defends;
}

}  // namespace Stratolance::Match
