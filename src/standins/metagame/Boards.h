#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Stratolance::Local {

class Request;

/// A place on a board, from 1 for the highest score.
struct BoardPlace {
    int64_t position = 0, score = 0;
    std::string id;
};

/// Rankings of players and clans by a score, each under a name of its own such as "league/12/3".
namespace Boards {
constexpr const char* Experience = "xp";
constexpr const char* Power = "power";
constexpr const char* Honor = "honor";

std::vector<BoardPlace> Top(Request& request, const std::string& board, int count);
/// Position and score 0 for those who aren't on it.
BoardPlace PlaceOf(Request& request, const std::string& board, const std::string& id);
int64_t Size(Request& request, const std::string& board);
void AddScore(Request& request, const std::string& board, const std::string& id, int64_t points);
}  // namespace Boards

}  // namespace Stratolance::Local
