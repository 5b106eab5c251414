#pragma once

#include <string>
#include <vector>

#include "engine/base/Time.h"
#include "libs/notifications/Notifications.h"

namespace Stratolance {

class LootboxCollection;
class MetagameCacheCollection;
class RemoteConfigCollection;

/// Creates the notifications that the device shows while the game isn't running: about deliveries, lootboxes, wars,
/// energy, rewards and events. They are created from the caches when the game goes to the background.
class NotificationsManager {
public:
    NotificationsManager(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs,
                         const LootboxCollection& lootboxes)
        : caches(caches), configs(configs), lootboxes(lootboxes) {}
    /// Unregisters the callbacks that create notifications.
    ~NotificationsManager();

    /// Registers the callbacks that create notifications and cancels those of the last run. Call it when the player has
    /// reached the hangar.
    void ScheduleNotifications();

    using List = std::vector<Dravo::GameNotification>;
    /// Returns five messages for players who haven't played for some time.
    List GetRetentionNotifications() const;
    List GetMetagameNotifications() const;
    /// Returns the notifications from the server's configuration.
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
