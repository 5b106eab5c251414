/*
 * Works out how many players of a league's board are promoted and demoted, by fitting the league's
 * counts to the players present and then adjusting for those without points.
 */
#include "screens/leaderboard/LeagueZones.h"

#include <algorithm>

#include "data/progress/LeaguesData.h"

namespace Stratolance {

// Drops fractions but gives at least 1: a zone of 10 in 50 becomes 4 for 23 rows.
static int ScaleZone(int zone, int whole, int rows) {
    return whole > 0 ? std::max(1, int(float(zone) / float(whole) * float(rows))) : 1;
}

LeagueZones::LeagueZones(const PlayerLeaderboard& board, const League& league, int maxBracketSize) {
    const int rows = int(board.leaders.size());
    const int up = league.promotedCount, down = league.demotedCount;
    if (rows == 0) return;
    if (rows == 1) {
        promoted = up > 0 ? 1 : 0;
    } else if (up == 0) {
        demoted = down > 0 ? ScaleZone(down, maxBracketSize, rows) : 0;
    } else if (down == 0) {
        promoted = ScaleZone(up, maxBracketSize, rows);
    } else if (down + up > rows) {
        promoted = ScaleZone(up, down + up, rows);
        demoted = rows - promoted;
    } else {
        promoted = up;
        demoted = down;
    }
    // Players without points are never promoted, and always demoted if the league demotes at all.
    const int idle = int(std::ranges::count(board.leaders, 0, &PlayerEntry::score));
    if (down > 0) demoted = std::max(demoted, idle);
    // With 10 rows, 8 demoted leave room for 2, so 3 promoted become 2.
    promoted = std::min(promoted, rows - (down > 0 ? demoted : idle));
}

}  // namespace Stratolance
