#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/economy/Reward.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class GetPlayerInboxResponse;
class InboxMessage;
}  // namespace protos

namespace Stratolance {

/// A message from the game's makers, perhaps with a gift.
struct MetagameInbox {
    static constexpr const char* MessageTypePersonal = "personal";
    static constexpr const char* MessageTypeMass = "mass";
    // Keys of its links in the metadata, numbered from 1
    static constexpr const char* LinkUrlTemplate = "linkUrl{0}";
    static constexpr const char* LinkTitleTemplate = "linkTitle{0}";

    std::string inboxId, title, message;
    /// One of the above.
    std::string messageType;
    Reward rewards;
    Engine::OrderedMap<std::string, std::string> metadata;
    Engine::DateTime createdAt;
    /// The smallest date until then.
    Engine::DateTime claimedAt;

    explicit MetagameInbox(const protos::InboxMessage& message);

    bool IsClaimed() const { return claimedAt != Engine::DateTime(); }
    bool HasRewards() const { return !rewards.IsEmpty(); }
    bool IsClaimable() const { return HasRewards(); }
    bool HasLink() const;
};

/// The player's messages, the newest first.
class MetagameInboxCache final : public MetagameCache<MetagameInboxCache> {
public:
    void UpdateCache(const protos::GetPlayerInboxResponse& reply);

    const std::vector<MetagameInbox>& InboxMessages() const { return inboxMessages; }
    /// Null when there is none.
    const MetagameInbox* GetById(std::string_view inboxId) const;
    void SetClaimed(std::string_view inboxId);

    /// Whether there may be new ones to fetch.
    bool Dirty() const { return dirty; }
    void ForceDirty() { dirty = true; }
    /// The player looks at them now.
    void SetLastTimeSeen();

private:
    std::vector<MetagameInbox> inboxMessages;
    bool dirty = true;
};

}  // namespace Stratolance
