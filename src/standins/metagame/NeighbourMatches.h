#pragma once

#include <vector>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;

namespace Neighbours {

/// Returns the last matches of a neighbour (a simulated player), newest first. Neighbours don't really play: the
/// matches are generated on each call, from a seed that keeps them the same.
std::vector<localserver::PlayedMatch> LastMatches(Request& request, const Account& neighbour);

}  // namespace Neighbours

}  // namespace Stratolance::Local
