/*
 * Decides how many players of a board move up and down. The league's counts are first fitted to
 * the number of players, then players without points are taken out of the promotion zone.
 */
#include "data/progress/LeagueZones.h"

#include <algorithm>

#include "data/progress/LeaguesData.h"

namespace Stratolance {

// Rounds down but gives at least 1: a zone of 10 on a full board of 40 becomes 5 for 20 players.
// The check of `whole` avoids a division by zero.
static int ScaleZone(int zone, int whole, int players) {
    return whole > 0 ? std::max(1, int(float(zone) / float(whole) * float(players))) : 1;
}

LeagueZones::LeagueZones(int players, int idle, const League& league, int maxBracketSize) {
    const int up = league.promotedCount, down = league.demotedCount;
    if (players == 0) return;
    if (players == 1) {
        promoted = up > 0 ? 1 : 0;
    } else if (up == 0) {
        demoted = down > 0 ? ScaleZone(down, maxBracketSize, players) : 0;
    } else if (down == 0) {
        promoted = ScaleZone(up, maxBracketSize, players);
    } else if (down + up > players) {
        // The zones don't fit, so they share the board in proportion: 10 up and 30 down with 20
        // players give 5 and 15. The subtraction leaves no player over.
        promoted = ScaleZone(up, down + up, players);
        demoted = players - promoted;
    } else {
        promoted = up;
        demoted = down;
    }
    // Players without points are never promoted, and always demoted if the league demotes at all.
    if (down > 0) demoted = std::max(demoted, idle);
    // Must come after the demotion zone has grown. With 5 up, 15 down and 17 idle players of 20,
    // demoted becomes 17 and promoted shrinks to 3. Without demotion, the idle players just stay.
    promoted = std::min(promoted, players - (down > 0 ? demoted : idle));
}

}  // namespace Stratolance
