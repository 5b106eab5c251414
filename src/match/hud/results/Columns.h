#pragma once

#include <algorithm>

#include "data/match/GamemodesUtils.h"

namespace Stratolance::Match {

/// Whether score tables of that game mode have a column.
inline bool ShowsColumn(std::string_view gamemodeKey, std::string_view column) {
    auto columns = GamemodesUtils::AttributesToShow(gamemodeKey);
    return std::find(columns.begin(), columns.end(), column) != columns.end();
}

/// Whether the breakdown of scores has it.
inline bool ShowsInBreakdown(std::string_view gamemodeKey, std::string_view column) {
    auto hidden = GamemodesUtils::AttributesToHideOnScoreBreakdown(gamemodeKey);
    return std::find(hidden.begin(), hidden.end(), column) == hidden.end();
}

/// Who defends the payload has nothing to destroy.
inline bool ShowsObjectives(std::string_view gamemodeKey, Team team) {
    const bool defends = gamemodeKey == GamemodesUtils::PayloadKey && team == Team::Defender;
    return ShowsColumn(gamemodeKey, "objectives") && !defends;
}

}  // namespace Stratolance::Match
