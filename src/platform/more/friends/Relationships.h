#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Harrowen::Platform::Friends {

struct Friend {
    std::string AccountId;
    Engine::DateTime Since;
    friend bool operator==(const Friend&, const Friend&) = default;
};
struct Block {
    std::string AccountId;
    Engine::DateTime Since;
    friend bool operator==(const Block&, const Block&) = default;
};
/// An invitation that hasn't been answered. AccountId is the account of the other player.
struct Invite {
    std::string AccountId;
    friend bool operator==(const Invite&, const Invite&) = default;
};

/// The player's friends, invitations and blocks.
struct Relationships {
    std::vector<Friend> Friends;
    /// Invitations sent and received by the player.
    std::vector<Invite> Outgoing, Incoming;
    std::vector<Block> Blocks;
};

/// One page of a longer list.
template <class T>
struct Paginated {
    T Items;
    /// Pass it to request the next page. Empty on the last page.
    std::string NextCursor;
};

}  // namespace Harrowen::Platform::Friends
