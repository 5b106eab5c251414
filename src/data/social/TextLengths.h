#pragma once

namespace Stratolance {

/// Limits for the length of names and texts that players enter, in UTF-16 units. Checked by the game and by the server.
struct TextLengths {
    static constexpr int MinName = 3, MaxPlayerName = 12, MaxClanName = 15, MaxClanTag = 3, MaxClanDescription = 500;
};

}  // namespace Stratolance
