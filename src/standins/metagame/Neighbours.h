#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Local {

class Account;
class Request;

/// Neighbours are simulated players. They fill the leaderboards, clans and the arena of a server with few real players.
/// Their accounts are normal ones without a login token.
namespace Neighbours {

constexpr int Count = 100;

/// Creates the neighbours, if there are none. About a third of them are from the given country.
void MoveIn(Request& request, const std::string& country);
/// Gives the neighbours the experience and aircraft that they should have by today. Does nothing if it has run today.
void LiveOn(Request& request);
/// Gives neighbours whose creation date is in the future an earlier one. Call it before LiveOn if the clock was ahead
/// when they were created.
void BeginAnew(Request& request);

/// Gives the aircraft of veterans the parts that they still lack, so that even players who have everything find equal
/// opponents in the arena. Call it only between its seasons.
void FinishUpgrades(const RemoteConfigCollection& configs, Account& account);

/// Returns the experience that a neighbour gains between two times, in Unix seconds.
int64_t ExperienceGained(const Account& neighbour, int64_t start, int64_t end);

bool IsNeighbour(Request& request, const std::string& playerId);
/// Returns the ids of up to `count` random neighbours. The same purpose always gives the same neighbours.
std::vector<std::string> Choose(Request& request, const std::string& purpose, int count);

/// Returns the ids of up to `count` neighbours whose scores on a leaderboard are closest below the given one.
std::vector<std::string> Below(Request& request, const std::string& board, int64_t score, int count);

/// Returns a neighbour's current score in a competition. It grows evenly between start and end, which are in Unix
/// seconds; the best neighbours end near `bestScore`.
int64_t PointsOf(const std::string& competition, const std::string& id, int64_t start, int64_t end, int64_t bestScore);

/// Puts `count` neighbours on a leaderboard, or updates their scores there. See PointsOf for the other parameters.
void Compete(Request& request, const std::string& board, int count, int64_t start, int64_t end, int64_t bestScore);

}  // namespace Neighbours

}  // namespace Stratolance::Local
