#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Stratolance::Local {

class Request;

/// An entry of a leaderboard. Positions start at 1 for the highest score.
struct BoardPlace {
    int64_t position = 0, score = 0;
    std::string id;
};

/// Leaderboards of players or clans. Each has a name such as "league/12/3", and exists as soon as it has a score.
namespace Boards {
constexpr const char* Experience = "xp";
constexpr const char* Power = "power";
constexpr const char* Honor = "honor";

std::vector<BoardPlace> Top(Request& request, const std::string& board, int count);
/// Returns the places between two positions, both included. With a step, returns only every second place, every third
/// one and so on.
std::vector<BoardPlace> Places(Request& request, const std::string& board, int64_t first, int64_t last,
                               int64_t step = 1);
/// Returns position 0 and score 0 if the id isn't on the board.
BoardPlace PlaceOf(Request& request, const std::string& board, const std::string& id);
int64_t Size(Request& request, const std::string& board);
void AddScore(Request& request, const std::string& board, const std::string& id, int64_t points);
}  // namespace Boards

}  // namespace Stratolance::Local
