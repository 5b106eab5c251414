/*
 * Checks how decals and paint jobs are sorted for shops, picked for bots, found by id and applied
 * to a material. Most tests parse small JSON records, hand them to a container and compare the ids
 * or pointers that come back. DecalData and PaintJobData take their records through Load, while
 * DecalCollection and PaintJobCollection are parsed whole and then need Initialize, which is also
 * what brings a decal added later into the lookup.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJob.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/NewEconomyConfiguration.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::IsEmpty;

using CosmeticsTest = DataTest;

namespace {

// Reduces a list of pointers to ids, so that an expectation can state content and order in one
// line. The items are dereferenced without a check, so the list must not hold null.
template <class List>
std::vector<std::string> Ids(const List& list) {
    std::vector<std::string> ids;
    for (auto& item : list) ids.push_back(item->id);
    return ids;
}

}  // namespace

TEST_F(CosmeticsTest, SortsDecalsForShops) {
    DecalData data;
    // "now" has no Id of its own and must get it from its key. "missing" is null and has to be
    // dropped without an error, just as the unknown rarity "odd" has to load without one.
    data.Load(Engine::FromJson<Decals>(R"({"MaxEquipped": 2, "Items": {
        "common": {"Id": "common", "Rarity": "Common"}, "odd": {"Id": "odd", "Rarity": "odd"},
        "legendary": {"Id": "legendary", "Rarity": "Legendary"}, "missing": null,
        "legendary2": {"Id": "legendary2", "Rarity": "Legendary", "LiveOpsInfo": {"Duration": "1d"}},
        "over": {"Id": "over", "Rarity": "Epic", "LiveOpsInfo": {"StartUnix": 1000, "Duration": "1d"}},
        "now": {"Rarity": "Common", "LiveOpsInfo": {"StartUnix": 1709251200, "Duration": "1d"}},
        "plain": {"Id": "plain", "LiveOpsInfo": {}}}})"));
    EXPECT_THAT(Errors(), IsEmpty());
    auto list = data.DecalItems();
    // A stable sort keeps records that compare equal in the order DecalItems gave them, which
    // makes the expected list well defined.
    std::stable_sort(list.begin(), list.end(), DecalConfig::Compare());
    // A start date outweighs rarity: "now" is Common and "over" ended long ago, yet both precede
    // the Legendary decals. A LiveOpsInfo without a start gives no such lead, so "legendary2"
    // stays behind "legendary". Unknown and absent rarities come after Common.
    EXPECT_THAT(Ids(list), ElementsAre("now", "over", "legendary", "legendary2", "common", "odd", "plain"));
    EXPECT_FALSE(data.GetById("missing"));
}

TEST_F(CosmeticsTest, SortsPaintJobsForShops) {
    PaintJobConfig low, high, live;
    low.id = "low", low.tierToUnlock = 1;
    high.id = "high", high.tierToUnlock = 5;
    // The optional has to be created before its start can be set. One second after the epoch is
    // enough to put this paint job ahead of tier 5; the others follow from the highest tier down.
    live.id = "live", live.liveOpsInfo.emplace().startUnix = 1;
    std::vector<const PaintJobConfig*> list{&low, &high, &live};
    std::stable_sort(list.begin(), list.end(), PaintJobConfig::Compare());
    EXPECT_THAT(Ids(list), ElementsAre("live", "high", "low"));
}

TEST_F(CosmeticsTest, ChoosesPaintJobsAndDecalsForBots) {
    DecalData decals;
    decals.Load(Engine::FromJson<Decals>(R"({"Items": {"a": {"Id": "a", "TierToUnlock": 1},
        "b": {"Id": "b", "TierToUnlock": 1, "DisableForBots": true}, "c": {"Id": "c", "TierToUnlock": 2}}})"));
    // The tier must match exactly: "c" of tier 2 is not offered at tier 1, and tier 3 below does
    // not fall back on lower tiers. "b" has the right tier but is excluded by its flag.
    EXPECT_THAT(Ids(decals.GetForBotsByTier(1)), ElementsAre("a"));
    EXPECT_THAT(decals.GetForBotsByTier(3), IsEmpty());

    PaintJobData paintJobs;
    // "camo" is both a skin and a pattern, to show which of the two GetById prefers.
    paintJobs.Load(Engine::FromJson<PaintJobs>(R"({
        "Skins": {"dart_red": {"Id": "dart_red", "TierToUnlock": 1, "Aircraft": "dart"}, "camo": {"Id": "camo"},
                  "titan_red": {"Id": "titan_red", "TierToUnlock": 1, "Aircraft": "titan"}},
        "Patterns": {"camo": {"Id": "camo", "TierToUnlock": 1}, "gold": {"Id": "gold", "TierToUnlock": 3}}})"));
    // Patterns fit any aircraft, so "camo" joins the skin made for "dart". "titan_red" fails on
    // the aircraft and "gold" on the tier.
    EXPECT_THAT(Ids(paintJobs.GetForBotsByAircraftAndTier("dart", 1)), ElementsAre("camo", "dart_red"));
    // Aircraft ids are compared with regard to case.
    EXPECT_THAT(paintJobs.GetSkinsByAircraftId("Dart"), IsEmpty());
    EXPECT_EQ(paintJobs.GetById("camo"), paintJobs.GetPatternById("camo"));
    EXPECT_EQ(paintJobs.GetById("titan_red")->GetNameLocalized(), "paintJobName_titan_red");

    NewEconomyConfiguration economy;
    // Without an override in the configuration the multiplier stays at 0. The values are taken
    // over during the call, so a later change to the configuration needs another call, as below.
    paintJobs.SetupNewEconomyParameters(economy);
    EXPECT_EQ(paintJobs.GetById("gold")->purchaseInfo.tierMultiplier, 0);
    economy.tierMultiplierOverride = {.decals = 2, .paintJobs = 3};
    paintJobs.SetupNewEconomyParameters(economy);
    decals.SetupNewEconomyParameters(economy);
    EXPECT_EQ(paintJobs.GetById("dart_red")->purchaseInfo.tierMultiplier, 3);
    EXPECT_EQ(decals.GetById("a")->purchaseInfo.tierMultiplier, 2);
}

TEST_F(CosmeticsTest, FindsCosmeticsById) {
    auto decals = Engine::FromJson<DecalCollection>(R"({"decals": [{"id": "a", "icon": "decal-a"}, {"id": "b"}]})");
    decals.Initialize();
    std::vector<std::string> ids{"a", "x", "b"};
    auto worn = decals.BuildListByIds(ids);
    // The result keeps one place for each requested id, with null for the unknown "x", so callers
    // can match it to their ids by position but must check the entries.
    EXPECT_THAT(worn, ElementsAre(decals.GetById("a"), nullptr, decals.GetById("b")));
    EXPECT_EQ(worn[0]->Icon(), "decal-a");
    EXPECT_EQ(worn[0]->DisplayName(), "decalName_a");
    auto newer = std::make_shared<Decal>();
    newer->SetupIdAndIcon("a", "new");
    // Adding a decal does not touch the lookup, so "a" still yields the old icon until Initialize
    // runs again. The newer decal then takes the place of the one with the same id, and the total
    // remains 2.
    decals.AddDecalToDecalList(newer);
    EXPECT_EQ(decals.GetById("a")->Icon(), "decal-a");
    decals.Initialize();
    EXPECT_EQ(decals.GetById("a")->Icon(), "new");
    EXPECT_EQ(decals.All().size(), 2u);

    auto paintJobs = Engine::FromJson<PaintJobCollection>(
        R"({"patterns": [{"id": "a"}, {"id": "b"}], "skins": [{"id": "a", "materialOverrides": {"smoothness": 1}}]})");
    paintJobs.Initialize();
    // Here the skin wins over the pattern of the same id, the reverse of PaintJobData. Both still
    // count in AllPaintJobs, which gives 2 patterns + 1 skin = 3.
    EXPECT_EQ(paintJobs.GetPaintJobById("a"), paintJobs.GetSkinById("a"));
    EXPECT_EQ(paintJobs.GetPaintJobById("b")->Scale(), 2);
    EXPECT_EQ(paintJobs.AllPaintJobs().size(), 3u);
    EXPECT_FALSE(paintJobs.GetPaintJobById("c"));

    // An id may be shared between a pattern and a skin, but not by two skins.
    auto twice = Engine::FromJson<PaintJobCollection>(R"({"skins": [{"id": "a"}, {"id": "a"}]})");
    EXPECT_THROW(twice.Initialize(), std::invalid_argument);
}

TEST_F(CosmeticsTest, ChangesTheAircraftsMaterial) {
    // Apply has to be a template to accept this local type, which needs no more than the members
    // that Apply uses.
    struct {
        float smoothness = 0.5f;
        Engine::Color emissionColor = Engine::Color::Black;
    } material;
    PaintJobMaterialOverrides overrides{.smoothness = 1, .emissionColor = Engine::Color::White};
    overrides.Apply(material);
    EXPECT_EQ(material.smoothness, 0.5f);
    // The emission colour is written once this flag is set. The smoothness of 1 in the overrides
    // leaves the material at 0.5 with or without it.
    overrides.emissionEnabled = true;
    overrides.Apply(material);
    EXPECT_EQ(material.smoothness, 0.5f);
    EXPECT_EQ(material.emissionColor, Engine::Color::White);
}
