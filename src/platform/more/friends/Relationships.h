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
/// An invitation that waits for an answer; the account is the other one's.
struct Invite {
    std::string AccountId;
    friend bool operator==(const Invite&, const Invite&) = default;
};

/// How the player stands to others.
struct Relationships {
    std::vector<Friend> Friends;
    /// Sent by him, and received.
    std::vector<Invite> Outgoing, Incoming;
    std::vector<Block> Blocks;
};

/// One page of what the service keeps.
template <class T>
struct Paginated {
    T Items;
    /// What the next page is asked for with; empty after the last one.
    std::string NextCursor;
};

}  // namespace Harrowen::Platform::Friends
