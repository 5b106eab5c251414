#pragma once

#include <string>

#include "data/match/Team.h"

namespace Stratolance {

/// The kind of match that the player has chosen: an online game mode, or offline practice on a chosen team.
struct GameMode {
    enum class Type { None, Offline, Online };

    /// Key of the mode in the configuration, such as "payload".
    std::string key;
    Type matchType = Type::None;
    /// The player's team in practice matches. The server chooses it in online matches.
    Stratolance::Team team = Stratolance::Team::None;

    static GameMode Online(std::string key) { return {std::move(key), Type::Online}; }
    static GameMode Practice(std::string key, Stratolance::Team team = Stratolance::Team::TeamId1) {
        return {std::move(key), Type::Offline, team};
    }
    bool IsOnlineMode() const { return IsValid() && matchType == Type::Online; }
    bool IsValid() const { return !key.empty() && matchType != Type::None; }
    friend bool operator==(const GameMode& a, const GameMode& b) {
        return a.key == b.key && a.matchType == b.matchType && (a.matchType == Type::Online || a.team == b.team);
    }
};

}  // namespace Stratolance
