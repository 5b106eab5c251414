#include <gmock/gmock.h>

#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/world/Entity.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/NotificationsManager.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "protocol/account_match/authenticate.pb.h"

using namespace Stratolance;
using testing::Contains;
using testing::Not;

TEST(NotificationsManagerTest, RemindsOfBoxesUntilOneIsBeingOpened) {
    Engine::World world{{.content = Engine::FindContentFolder()}};
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    MetagameCacheCollection caches{configs, collections, Engine::Entity::Create("Ticks").Add<TickSystem>()};
    NotificationsManager notifications(caches, configs, collections.lootboxes);
    const auto ids = [&] {
        std::vector<std::string> found;
        for (auto& reminder : notifications.GetMetagameNotifications()) found.push_back(reminder.analyticsId);
        return found;
    };

    EXPECT_EQ(notifications.GetRetentionNotifications().size(), 5u);
    EXPECT_THAT(ids(), Not(Contains("notification_forgot_unlock_lootbox")));
    protos::AuthenticateResponse player;
    auto& box = *player.add_lootboxes();
    box.set_lootbox_id("box");
    box.set_quality("gold");
    caches.lootboxes->UpdateCache(player.lootboxes());
    EXPECT_THAT(ids(), Contains("notification_forgot_unlock_lootbox"));

    caches.pendingDeliveries->CreateDelivery("box", ItemType::Lootbox, 600);
    EXPECT_THAT(ids(), Not(Contains("notification_forgot_unlock_lootbox")));
    EXPECT_THAT(ids(), Contains("notification_delivery_claimable"));
}
