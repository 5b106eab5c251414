#pragma once

#include <vector>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

class Account;
class Request;

namespace Neighbours {

/// Returns the matches that a neighbour flew last, newest first. They are invented anew at each call, always the same.
std::vector<localserver::PlayedMatch> LastMatches(Request& request, const Account& neighbour);

}  // namespace Neighbours

}  // namespace Stratolance::Local
