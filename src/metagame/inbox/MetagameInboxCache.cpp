/*
 * Converts the inbox messages of the server's reply and keeps them sorted for the screens. Each
 * reply replaces the whole list, while a claim changes a single message in place. Observers are
 * notified after the data has changed.
 */
#include "metagame/inbox/MetagameInboxCache.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/economy/inbox.pb.h"

namespace Stratolance {

MetagameInbox::MetagameInbox(const protos::InboxMessage& wire)
    : inboxId(wire.inbox_id()),
      title(wire.title()),
      message(wire.message()),
      messageType(wire.message_type()),
      rewards(Reward::BuildReward(wire.rewards())),
      createdAt(Engine::DateTime::FromUnixSeconds(wire.created_at())),
      claimedAt(Engine::DateTime::FromUnixSeconds(wire.claimed_at())) {
    // If a key occurs twice, the later entry wins.
    for (auto& entry : wire.metadata()) metadata[entry.key()] = entry.value();
}

bool MetagameInbox::HasLink() const {
    // Links are numbered from 1, so looking for "linkUrl1" is enough.
    return metadata.contains(Engine::Format(LinkUrlTemplate, 1));
}

void MetagameInboxCache::UpdateCache(const protos::GetPlayerInboxResponse& reply) {
    inboxMessages = {reply.inboxes().begin(), reply.inboxes().end()};
    // Stable, so messages created in the same second keep the order of the reply.
    std::stable_sort(inboxMessages.begin(), inboxMessages.end(),
                     [](auto& a, auto& b) { return a.createdAt > b.createdAt; });
    // Cleared before the notification, so observers don't see fresh messages as outdated.
    dirty = false;
    NotifyObservers();
}

const MetagameInbox* MetagameInboxCache::GetById(std::string_view inboxId) const {
    auto found = std::find_if(inboxMessages.begin(), inboxMessages.end(),
                              [&](auto& message) { return message.inboxId == inboxId; });
    // Points into the vector: the next UpdateCache makes it invalid.
    return found == inboxMessages.end() ? nullptr : &*found;
}

void MetagameInboxCache::SetClaimed(std::string_view inboxId) {
    for (MetagameInbox& message : inboxMessages) {
        if (message.inboxId != inboxId) continue;
        message.claimedAt = AppDateTime::UtcNow();
        // An unknown id never gets here, so it changes nothing and notifies nobody.
        return NotifyObservers();
    }
}

void MetagameInboxCache::SetLastTimeSeen() {
    EnvPlayerPrefs::InboxLastDateSeen = AppDateTime::UtcNow().ToUnixSeconds();
    NotifyObservers();
}

}  // namespace Stratolance
