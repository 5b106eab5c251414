#pragma once

#include "engine/world/Task.h"
#include "match/control/records/MatchResult.h"
#include "match/server/room/ServerData.h"

namespace Stratolance::Match {

/// Tells the metagame how a match ended, gives the players what they earned and sends them home. Needs nothing of the
/// match's scene, which may be gone before it is done. Until the metagame has taken it, it is told again and again.
Engine::Task<> ReportMatch(ServerData match, MatchResult result);

/// How the reports of this world's matches are doing.
struct MatchReports {
    int underWay = 0;  // the program must not end before they are done
    int lost = 0;

    static MatchReports& Current();
};

}  // namespace Stratolance::Match
