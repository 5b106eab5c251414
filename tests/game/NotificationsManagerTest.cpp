/*
 * Fills configs and caches by hand and checks which reminders the notifications manager derives
 * from them. Each test builds world, configs, collections, caches and manager in this order,
 * because each later object takes earlier ones, and the entity for the ticks is created without
 * naming a world. A local function in each test asks the manager again after a change, so the
 * expectations read like a table of states and reminders.
 */
#include <gmock/gmock.h>

#include "core/ticks/TickSystem.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/events/StratoCupData.h"
#include "data/social/ClanWarsData.h"
#include "engine/world/Entity.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"
#include "game/NotificationsManager.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "protocol/account_match/authenticate.pb.h"
#include "protocol/social/clan.pb.h"
#include "protocol/social/clan_war_info.pb.h"
#include "protocol/social/strato_cup.pb.h"

using namespace Stratolance;
using testing::Contains;
using testing::Not;

TEST(NotificationsManagerTest, RemindsOfTheCupUntilItsRewardsAreClaimed) {
    Engine::World world{{.content = Engine::FindContentFolder()}};
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    MetagameCacheCollection caches{configs, collections, Engine::Entity::Create("Ticks").Add<TickSystem>()};
    NotificationsManager notifications(caches, configs, collections.lootboxes);
    // No test clock is set here, so this is the real time. The cases keep minutes of distance from
    // each reminder, and the moments that pass during the test don't change the result.
    const int64_t now = AppDateTime::UtcNow().ToUnixSeconds();
    const auto reminders = [&](int64_t start, bool claimed) {
        configs.StratoCup().SetDefault(Engine::ParseJson(
            R"({"Cups": {"all": {"UniqueId": "spring", "Filter": {}, "LiveOpsInfo": {"StartUnix": )" +
            std::to_string(start) + R"(, "Duration": 7200, "StartingDuration": 600, "RemindAfter": 3600,
                "ClaimDuration": 3600, "RemindClaimAfter": 1800}}}})"));
        protos::GetPlayerPerfomanceResponse standing;
        // An achieved reward gives the player something to claim, and the id has to be that of the
        // configured cup.
        standing.add_achieved_rewards(true);
        standing.set_strato_cup_unique_id("spring");
        standing.set_claimed(claimed);
        caches.stratoCup->UpdateCache(standing);
        std::map<std::string, int64_t> found;
        for (auto& reminder : notifications.GetMetagameNotifications()) {
            constexpr std::string_view Cup = "notification_strato_cup_";
            if (!reminder.analyticsId.starts_with(Cup)) continue;
            // Shortens the id and counts the time from the start of the cup, so the expected
            // values stay the same wherever the cup lies.
            found[reminder.analyticsId.substr(Cup.size())] = reminder.fireUtcDate.ToUnixSeconds() - start;
        }
        return found;
    };
    using Found = std::map<std::string, int64_t>;

    // The cup lasts 7200 seconds, and claiming begins when it ends. The second reminder comes
    // after 1800 of the 3600 seconds for claims: 7200 + 1800 = 9000.
    const Found claims{{"claim_start_reminder", 7200}, {"claim_end_reminder", 9000}};
    Found all = claims;
    all["start_reminder"] = 0;
    all["end_reminder"] = 3600;
    // Only reminders that still lie ahead are returned. Before the start these are all four. After
    // 5000 seconds, those at 0 and 3600 are over. After 8000 seconds, the one at 7200 is over too,
    // and only 9000 remains, unless the rewards are claimed.
    EXPECT_EQ(reminders(now + 300, false), all);
    EXPECT_EQ(reminders(now - 5000, false), claims);
    EXPECT_EQ(reminders(now - 8000, false), (Found{{"claim_end_reminder", 9000}}));
    EXPECT_EQ(reminders(now - 8000, true), Found{});
}

TEST(NotificationsManagerTest, RemindsOfBoxesUntilOneIsOpening) {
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

    // These reminders don't need any data about the player, since the caches are still empty.
    EXPECT_EQ(notifications.GetRetentionNotifications().size(), 5u);
    EXPECT_THAT(ids(), Not(Contains("notification_forgot_unlock_lootbox")));
    protos::AuthenticateResponse player;
    auto& box = *player.add_lootboxes();
    box.set_lootbox_id("box");
    box.set_quality("gold");
    caches.lootboxes->UpdateCache(player.lootboxes());
    EXPECT_THAT(ids(), Contains("notification_forgot_unlock_lootbox"));

    // The delivery has the same id as the box, which marks that box as being opened. One reminder
    // then takes the place of the other.
    caches.pendingDeliveries->CreateDelivery("box", ItemType::Lootbox, 600);
    EXPECT_THAT(ids(), Not(Contains("notification_forgot_unlock_lootbox")));
    EXPECT_THAT(ids(), Contains("notification_delivery_claimable"));
}

TEST(NotificationsManagerTest, RemindsOfTheNextClanWarIfTheClanIsLargeEnough) {
    Engine::World world{{.content = Engine::FindContentFolder()}};
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    MetagameCacheCollection caches{configs, collections, Engine::Entity::Create("Ticks").Add<TickSystem>()};
    NotificationsManager notifications(caches, configs, collections.lootboxes);
    configs.ClanWars().SetDefault(Engine::ParseJson(R"({"Events": [{"WeekDay": 1, "StartTime": 0, "Duration": 60}]})"));
    const int64_t now = AppDateTime::UtcNow().ToUnixSeconds();
    // The start is relative to now, but `eligibleUntil` is an absolute time.
    const auto reminds = [&](const char* status, int64_t start, int64_t eligibleUntil) {
        protos::ClanWarInfo war;
        war.set_war_id("last");
        war.set_status(status);
        war.set_start_date(now + start);
        war.set_end_date(now + start + 3600);
        // Each case reuses the same war id, so the war of the previous case has to go first.
        caches.clanWars->ForgetWars();
        caches.clanWars->UpdateCache(war);
        protos::Clan clan;
        clan.set_eligible_until(eligibleUntil);
        caches.clan->UpdateCache(clan);
        return std::ranges::any_of(notifications.GetMetagameNotifications(),
                                   [](auto& one) { return one.analyticsId == "notification_clan_war_start"; });
    };
    constexpr int64_t Month = 30 * 86400;
    // The clan is reminded of a war in two hours if it stays eligible until then. Eligibility that
    // ends now is too short. A war that ended an hour ago (-7200 + 3600) and one that is halfway
    // through bring no reminder, even for an eligible clan.
    EXPECT_TRUE(reminds("none", 7200, now + Month));
    EXPECT_FALSE(reminds("none", 7200, now));
    EXPECT_FALSE(reminds("victory", -7200, now + Month));
    EXPECT_FALSE(reminds("ongoing", -1800, now + Month));
}
