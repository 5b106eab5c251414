#pragma once

namespace Stratolance {

/// How long the names and texts of players may be, in UTF-16 units. The game lets nobody type more, and the server
/// takes no more.
struct TextLengths {
    static constexpr int MinName = 3, MaxPlayerName = 12, MaxClanName = 15, MaxClanTag = 3, MaxClanDescription = 500;
};

}  // namespace Stratolance
