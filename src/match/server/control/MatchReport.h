#pragma once

#include "engine/world/Task.h"
#include "match/control/records/MatchResult.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// Reports a match's result to the metagame, sends the players their rewards and disconnects them. Retries until the
/// metagame has received the result. Doesn't need the match's scene, which may be unloaded before that.
Engine::Task<> ReportMatch(ServerData match, MatchResult result);

/// Counts the reports of all matches in this world.
struct MatchReports {
    int underWay = 0;  // unfinished reports; the program must not end before they are done

    static MatchReports& Current();
};

}  // namespace Stratolance::Match
