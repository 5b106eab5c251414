#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Random.h"

namespace Stratolance::Local {

class Account;
class Request;

/// Players whom nobody plays, so that boards, clans and the arena aren't empty. They are accounts without a token.
namespace Neighbours {

constexpr int Count = 100;

/// Makes them, unless there are any, with many from that country.
void MoveIn(Request& request, const std::string& country);
/// Every day they have flown a little more.
void LiveOn(Request& request);

/// Returns random numbers that are the same for the same text on every machine.
Engine::Random RandomFor(const std::string& text);
/// Skill of a neighbour from 0 to 1, which never changes.
double SkillOf(const std::string& id);

/// Always the same ones for the same purpose.
std::vector<std::string> Choose(Request& request, const std::string& purpose, int count);

/// What one of them has made by now of a competition from start to end, of which the best reach about that score.
int64_t PointsOf(const std::string& competition, const std::string& id, int64_t start, int64_t end, int64_t bestScore);

/// Brings those who compete on a board from start to end to where they are by now; the best reach about that score.
void Compete(Request& request, const std::string& board, int count, int64_t start, int64_t end, int64_t bestScore);

}  // namespace Neighbours

}  // namespace Stratolance::Local
