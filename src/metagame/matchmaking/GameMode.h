#pragma once

#include <string>

#include "data/match/Team.h"

namespace Stratolance {

/// What the player wants to fly: a game mode against others, or a side of one in practice.
struct GameMode {
    enum class Type { None, Offline, Online };

    /// Of the configuration: "payload".
    std::string key;
    Type matchType = Type::None;
    /// The side in practice. Online the server chooses it.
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
