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

/// An inbox message from the studio, which can contain a reward.
struct MetagameInbox {
    static constexpr const char* MessageTypePersonal = "personal";
    static constexpr const char* MessageTypeMass = "mass";
    // Keys of the links in the metadata, numbered from 1.
    static constexpr const char* LinkUrlTemplate = "linkUrl{0}";
    static constexpr const char* LinkTitleTemplate = "linkTitle{0}";

    std::string inboxId, title, message;
    /// MessageTypePersonal or MessageTypeMass.
    std::string messageType;
    Reward rewards;
    Engine::OrderedMap<std::string, std::string> metadata;
    Engine::DateTime createdAt;
    /// DateTime() if the reward hasn't been claimed.
    Engine::DateTime claimedAt;

    explicit MetagameInbox(const protos::InboxMessage& message);

    bool IsClaimed() const { return claimedAt != Engine::DateTime(); }
    bool HasRewards() const { return !rewards.IsEmpty(); }
    /// Returns whether the message has a reward, even if it has been claimed: see IsClaimed.
    bool IsClaimable() const { return HasRewards(); }
    bool HasLink() const;
};

/// The player's inbox messages, newest first.
class MetagameInboxCache final : public MetagameCache<MetagameInboxCache> {
public:
    void UpdateCache(const protos::GetPlayerInboxResponse& reply);

    const std::vector<MetagameInbox>& InboxMessages() const { return inboxMessages; }
    /// Null if there is no such message.
    const MetagameInbox* GetById(std::string_view inboxId) const;
    void SetClaimed(std::string_view inboxId);

    /// Returns whether the messages must be fetched again.
    bool Dirty() const { return dirty; }
    /// Requests a new fetch, for example after a season has ended.
    void ForceDirty() { dirty = true; }
    /// Marks all messages as seen.
    void SetLastTimeSeen();

private:
    std::vector<MetagameInbox> inboxMessages;
    bool dirty = true;
};

}  // namespace Stratolance
