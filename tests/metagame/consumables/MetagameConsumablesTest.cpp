/*
 * Calls the consumables cache directly to check how it counts items, edits loadouts and lists what
 * the player owns but has not equipped. Loadout changes outlive the cache object: a newly
 * constructed cache starts with the loadout that the previous one left behind. Slots are counted
 * from zero.
 */
#include "metagame/Support.h"
#include "metagame/consumables/MetagameConsumablesCache.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using MetagameConsumablesTest = MetagameTest;

TEST_F(MetagameConsumablesTest, CountsThePlayersItems) {
    MetagameConsumablesCache& cache = *caches.consumables;
    cache.Add("flare_1", 3);
    cache.Add("flare_1", 2);
    // 3 + 2 - 1 leaves 4 flares. An item the player does not own is skipped, and its amount stays
    // zero rather than going below.
    cache.Consume({{"flare_1", 1}, {"missile_default", 5}, {"unknown", 1}});
    EXPECT_EQ(cache.GetAmount("flare_1"), 4);
    cache.Consume({{"flare_1", 9}});
    EXPECT_EQ(cache.GetAmount("flare_1"), 0);
    EXPECT_EQ(cache.GetAmount("unknown"), 0);
    // Consuming does not lower the amount of missile_default: it is -1 while none were added, and
    // stays 5 after two of five are used.
    EXPECT_EQ(cache.GetAmount("missile_default"), -1);
    cache.Add("missile_default", 5);
    cache.Consume({{"missile_default", 2}});
    EXPECT_EQ(cache.GetAmount("missile_default"), 5);
}

/// Operators give this number of items to players who shall never run out of them.
TEST_F(MetagameConsumablesTest, EndlessItemsStayEndless) {
    // Three gifts add up to 2,999,999,997. A plain signed 32-bit sum ends at 2,147,483,647 and
    // would turn negative here.
    for (int gift = 0; gift < 3; ++gift) caches.consumables->Add("missile_fast_1", 999'999'999);
    EXPECT_GE(caches.consumables->GetAmount("missile_fast_1"), 999'999'999);
}

TEST_F(MetagameConsumablesTest, StoresLoadouts) {
    MetagameConsumablesCache& cache = *caches.consumables;
    EXPECT_THAT(cache.MissileLoadout(), ElementsAre("missile_fast_1", "missile_strong_1", "missile_tracking_1"));
    // The valid slots are 0 to 2, so slot 3 is ignored and the loadout does not grow.
    cache.AddToLoadout(ConsumableType::Missile, "missile_cluster_1", 3);
    EXPECT_EQ(cache.MissileLoadout().size(), 3u);
    cache.AddToLoadout(ConsumableType::Missile, "missile_cluster_1", 1);
    // The missile already sits in slot 1, so this call changes nothing. Before the removal the
    // loadout is fast, cluster, tracking; then slot 2 goes and the other two swap places.
    cache.AddToLoadout(ConsumableType::Missile, "missile_cluster_1", 0);
    cache.RemoveFromLoadout(ConsumableType::Missile, 2);
    cache.SwapLoadoutElements(ConsumableType::Missile, "missile_fast_1", "missile_cluster_1");
    EXPECT_THAT(cache.MissileLoadout(), ElementsAre("missile_cluster_1", "missile_fast_1"));
    EXPECT_EQ(cache.GetIndexInLoadout(ConsumableType::Missile, "fast"), 1u);
    EXPECT_FALSE(cache.IsLoadoutFull(ConsumableType::Missile));
    EXPECT_TRUE(cache.IsLoadoutFull(ConsumableType::Countermeasure));
    EXPECT_TRUE(cache.IsLoadoutFull(ConsumableType::Decal));

    EXPECT_THAT(MetagameConsumablesCache().MissileLoadout(), ElementsAre("missile_cluster_1", "missile_fast_1"));
    EnvPlayerPrefs::SetConsumableLoadouts({.missiles = {"missile_fast"}, .countermeasures = {"flare_1"}});
    EXPECT_THAT(MetagameConsumablesCache().CountermeasureLoadout(), IsEmpty());
}

TEST_F(MetagameConsumablesTest, ListsItemsThatAreNotInTheLoadout) {
    for (const char* id : {"flare_1", "chaff_1", "missile_fast_1", "missile_cluster_1"}) caches.consumables->Add(id, 1);
    // An entry with an amount of zero is not owned, so it must not be listed.
    caches.consumables->Add("missile_long_range_1", 0);
    ConsumableLoadouts unequipped = caches.consumables->GetUnequippedConsumables(collections.consumables);
    EXPECT_THAT(unequipped.missiles, ElementsAre("missile_cluster_1"));
    EXPECT_THAT(unequipped.countermeasures, ElementsAre("chaff_1"));
}
