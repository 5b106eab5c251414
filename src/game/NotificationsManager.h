#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "libs/notifications/Notifications.h"

namespace Stratolance {

class LootboxCollection;
class MetagameCacheCollection;
class RemoteConfigCollection;

/// What the device reminds the player of while the game is away: deliveries, boxes, wars, fuel, rewards, events. All is
/// worked out when the game goes to the background, from what the caches say then.
class NotificationsManager {
public:
    NotificationsManager(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                         const LootboxCollection& lootboxes)
        : caches(caches), configs(configs), lootboxes(lootboxes) {}
    /// Nobody asks a manager that is gone.
    ~NotificationsManager();

    /// Once the player is in the hangar.
    void ScheduleNotifications();

    using List = std::vector<Dravo::GameNotification>;
    /// Five of them, for players who stay away.
    List GetRetentionNotifications() const;
    List GetMetagameNotifications() const;
    /// Those of the server's configuration.
    List GetRemoteNotifications() const;

private:
    void AddDeliveries(List& list) const;
    void AddClanWar(List& list) const;
    void AddDailyReward(List& list) const;
    void AddRushes(List& list) const;
    void AddCup(List& list) const;
    void AddContractsAndPass(List& list) const;

    const MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    const LootboxCollection& lootboxes;
};

}  // namespace Stratolance
