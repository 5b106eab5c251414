#pragma once

namespace Stratolance {

/// For looking at matches, in a practice scene or with --scene WatchedGame: with STRATOLANCE_PILOT=1 a bot flies the
/// player's jet, and everything that happens to it is printed with its frame. STRATOLANCE_ALBUM="/tmp/match-{0}.png 400
/// 950" saves these frames in one run with
/// --headless, "… dead 5 60" those after the first death, and so on; STRATOLANCE_ALBUM_SIZE="2400 1080" is their size.
void KeepAlbum();

}  // namespace Stratolance
