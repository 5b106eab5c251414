/*
 * Follows consumables from the server's configuration to the collection that the game shows. LogIn
 * parses a message and loads it into configs. The collection was initialized with these configs
 * and rebuilds its items from them, joining each with display data by id or archetype. The tests
 * then look items up by id, tier, type and rarity. Others cover ids with tiers, the order of
 * rarities, the state before a login, and items that can't be shown.
 */
#include <gmock/gmock.h>

#include "data/RemoteConfigCollection.h"
#include "data/Support.h"
#include "data/cosmetics/PaintJob.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/Rarity.h"
#include "protocol/Message.h"
#include "protocol/economy/consumables.pb.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ConsumablesTest : public DataTest {
protected:
    ConsumablesTest() {
        Engine::ReadJson(R"({
            "consumableDisplayInfos": [{"id": "flare", "icon": "flare"}, {"id": "missile_fast"}, {"id": "energy"}],
            "rarityBackgrounds": [{"Rarity": "Rare", "Background": "frame-rare", "Color": "#0000FF"}]})",
                         items);
        auto pattern = std::make_shared<Pattern>();
        pattern->SetupIdAndIcon("camo", "");
        // The display data of a paint job comes from its pattern, not from the JSON. It is added
        // before Initialize, so it is there when items are first built.
        items.AddToConsumableDisplayInfoList(pattern);
        items.Initialize(configs);
    }

    // Only configs is touched here, and items has to notice the change. A failed ASSERT leaves
    // just this helper, so the test goes on with the earlier configuration.
    void LogIn(std::string_view consumables) {
        protos::ConsumablesConfig message;
        ASSERT_TRUE(Protocol::FromJson(consumables, message));
        configs.Consumables().LoadFromProto(&message);
    }

    // Declared before items, so it outlives the collection that was initialized with it.
    RemoteConfigCollection configs;
    ConsumableCollection items;
};

std::vector<std::string> Ids(const std::vector<const Consumable*>& list) {
    std::vector<std::string> ids;
    for (auto item : list) ids.push_back(item->id);
    return ids;
}

}  // namespace

TEST_F(ConsumablesTest, WritesAndReadsTheTierInAnId) {
    EXPECT_EQ(Consumable::AddTierToId("missile_strong", 3), "missile_strong_3");
    // Only digits after an underscore count as a tier. So "a_b_12" loses just its last part, while
    // "flare_", "flare_x" and a bare "12" stay whole.
    struct {
        const char *id, *withoutTier;
        bool hasTier;
    } cases[] = {{"missile_strong_3", "missile_strong", true},
                 {"missile_strong", "missile_strong", false},
                 {"flare_", "flare_", false},
                 {"flare_x", "flare_x", false},
                 {"a_b_12", "a_b", true},
                 {"flare", "flare", false},
                 {"12", "12", false}};
    for (auto& [id, withoutTier, hasTier] : cases) {
        EXPECT_EQ(Consumable::RemoveTierFromId(id), withoutTier);
        EXPECT_EQ(Consumable::HasTierFromId(id), hasTier) << id;
    }
}

TEST_F(ConsumablesTest, ComparesRarities) {
    std::vector<std::string> rarities{"Epic", "Common", "rare", "Legendary"};
    // A negative result puts a first. Names are case-sensitive: "rare" is unknown and ends up
    // behind Common.
    std::sort(rarities.begin(), rarities.end(), [](auto& a, auto& b) { return Rarity::CompareRarityDesc(a, b) < 0; });
    EXPECT_THAT(rarities, ElementsAre("Legendary", "Epic", "Common", "rare"));
}

TEST_F(ConsumablesTest, HasAFewItemsBeforeTheFirstLogin) {
    EXPECT_EQ(configs.Consumables().GetById("flare")->ConsumableType(), ConsumableType::Countermeasure);
    EXPECT_FALSE(configs.Consumables().GetById("chaff"));
    const ConsumableDisplayInfo& flare = *items.GetById("flare")->consumableDisplayInfo;
    EXPECT_EQ(flare.Type(), ConsumableType::None);
    // Without a configuration from the server, the rarity is only a default, and the item is in no
    // list by rarity.
    EXPECT_EQ(flare.Rarity(), "Common");
    EXPECT_EQ(flare.Background(), "");
    EXPECT_THAT(items.GetConsumableListByRarity("Common"), IsEmpty());
}

TEST_F(ConsumablesTest, CombinesServerConfigurationWithDisplayData) {
    LogIn(R"({"consumables": [
        {"id": "flare_1", "type": "countermeasure", "rarity": "Common", "tier": 1, "archetype": "flare"},
        {"id": "energy", "type": "metaItem", "rarity": "Rare", "in_lootbox": true},
        {"id": "flare_2", "type": "Countermeasure", "rarity": "Rare", "tier": 2, "archetype": "flare"},
        {"id": "camo", "type": "paintJob", "rarity": "Epic"}]})");
    EXPECT_EQ(items.GetAll().size(), 4u);
    // The map is sorted by id, unlike the lists by type and rarity below, which keep the order of
    // the configuration.
    EXPECT_EQ(items.GetAll().begin()->first, "camo");
    // The built-in item without a tier has been replaced by flare_1 and flare_2.
    EXPECT_EQ(items.GetById("flare"), nullptr);
    EXPECT_EQ(items.GetByIdAndTryWithTier("flare", 2)->tier, 2);
    EXPECT_EQ(items.GetByIdAndTryWithTier("flare", 3), nullptr);

    // All tiers share one display info, which shows the rarity of the last tier.
    const ConsumableDisplayInfo& flare = *items.GetById("flare_1")->consumableDisplayInfo;
    EXPECT_EQ(&flare, items.GetById("flare_2")->consumableDisplayInfo.get());
    EXPECT_EQ(flare.Rarity(), "Rare");
    EXPECT_EQ(flare.Background(), "frame-rare");
    EXPECT_THAT(Ids(items.GetConsumableListByType(ConsumableType::Countermeasure)), ElementsAre("flare_1", "flare_2"));
    // The server calls flare_1 Common, but the list goes by the shared display info, which says
    // Rare.
    EXPECT_THAT(Ids(items.GetConsumableListByRarity("Rare")), ElementsAre("flare_1", "energy", "flare_2"));
    EXPECT_TRUE(items.GetById("energy")->consumableDisplayInfo->IsInLootbox());
    EXPECT_EQ(items.GetById("camo")->consumableDisplayInfo->DisplayName(), "paintJobName_camo");
    // No text is loaded for this key, so the key itself is shown.
    EXPECT_EQ(items.GetById("camo")->consumableDisplayInfo->GetNameLocalized(Dravo::LocalizationPreprocess::None),
              "paintJobName_camo");
}

TEST_F(ConsumablesTest, SkipsItemsThatItCannotShow) {
    // Discards what was logged so far, so that Errors holds only the messages of this login.
    log.Take();
    LogIn(R"({"consumables": [{"id": "tank", "type": "vehicle"}, {"id": "ghost", "type": "metaItem"},
        {"id": "energy", "type": "metaItem"}]})");
    EXPECT_THAT(Errors(), ElementsAre("The consumable tank has the unknown type vehicle",
                                      "There is no display info for the consumable ghost"));
    // A faulty item is left out on its own, and those after it are still loaded.
    EXPECT_TRUE(items.GetById("energy"));
    EXPECT_FALSE(items.GetById("ghost"));
}

TEST_F(ConsumablesTest, KeepsItemsValidUntilAfterTheNextLogin) {
    LogIn(R"({"consumables": [{"id": "energy", "type": "metaItem", "rarity": "Rare"}]})");
    const Consumable* energy = items.GetById("energy");
    LogIn(R"({"consumables": []})");
    // Code that still holds an item from before the login may read it. The pointer isn't used
    // after the further load below.
    EXPECT_EQ(energy->id, "energy");
    EXPECT_FALSE(items.GetById("energy"));
    // No configuration at all empties the list, like an empty message.
    configs.Consumables().LoadFromProto(nullptr);
    EXPECT_THAT(configs.Consumables().RemoteConfig().consumables, IsEmpty());

    // Builds items from the display data alone, so missile_fast exists though no server has sent
    // it.
    items.LoadVariablesUsingDisplayInfos();
    EXPECT_TRUE(items.GetById("missile_fast"));
}
