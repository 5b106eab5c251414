#pragma once

namespace Stratolance {

/// Prints what happens in a match and saves screenshots of it. Use it in a practice scene or with --scene WatchedGame.
/// Does nothing unless one of the first two environment variables is set:
/// - STRATOLANCE_PILOT=1: a bot flies the player's jet, and every event is printed with its frame number.
/// - STRATOLANCE_ALBUM="/tmp/match-{0}.png 400 950": saves screenshots of these frames (with --headless). A word before
/// the numbers, as in "… dead 5 60", counts the frames from the first event with that name.
/// - STRATOLANCE_ALBUM_SIZE="2400 1080": size of the screenshots.
void KeepAlbum();

}  // namespace Stratolance
