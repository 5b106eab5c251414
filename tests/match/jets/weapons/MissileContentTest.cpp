/*
 * Checks that the missile table, the templates, the models, the icons and the shop items agree.
 * The first loop starts from the table and looks for everything a missile needs; the second starts
 * from the items and looks for their row in the table. Both are needed, since each loop can't see
 * what is missing in its own source.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "art/MissileModel.h"
#include "art/Pictures.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

/// Without these, a missile looks like the default one, and its icon is a question mark.
TEST(MissileContent, EveryMissileHasAModelAnIconAndEffects) {
    Engine::World world({.content = "content"});
    RemoteConfigCollection configs;
    const ContentConfiguration content;
    content.SetDefaults(configs);
    configs.SetupAuthenticationConfigs(content.ClientConfig());
    const GameCollections collections{configs};
    const std::vector<std::string> pictures = Art::PictureNames();
    const Engine::Vector3 defaultSize = Art::MakeMissile(MissileType::Default)->bounds.extents;
    for (auto& [id, missile] : configs.Missile().RemoteConfig().missiles) {
        EXPECT_TRUE(MissileTemplateData::Current().Get(id)) << id << " isn't in MissileTemplates.json";
        // Only the default missile may have the default size, so both sides are true for it and
        // false for the others.
        EXPECT_EQ(Art::MakeMissile(id)->bounds.extents == defaultSize, id == MissileType::Default)
            << id << " has no size of its own in MissileModel.cpp";
        const Consumable* item = collections.consumables.GetById(id);
        // This stops the test on failure, because the next check reads through the pointer.
        ASSERT_TRUE(item) << id << " is missing in client.json or collections/consumables.json";
        EXPECT_THAT(pictures, testing::Contains(item->consumableDisplayInfo->Icon()))
            << "Icons.cpp doesn't draw the icon of " << id;
    }
    // An item without a row would let players pick a missile that has no data.
    for (const Consumable* item : collections.consumables.GetConsumableListByType(ConsumableType::Missile)) {
        EXPECT_TRUE(configs.Missile().RemoteConfig().missiles.contains(item->id))
            << item->id << " isn't in weapons.json";
    }
}

}  // namespace Stratolance::Match
