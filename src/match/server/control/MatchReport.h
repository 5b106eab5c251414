#pragma once

#include "engine/world/Task.h"
#include "match/control/records/MatchResult.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// Tells the metagame how a match ended, gives the players what they earned and sends them home. Needs nothing of the
/// match's scene, which may be gone before it is done.
Engine::Task<> ReportMatch(ServerData match, MatchResult result);

}  // namespace Stratolance::Match
