/*
 * Fills the configs with the game's default content and cross-checks it with the code that draws
 * pictures and models. The fixture loads everything once per test; each test then walks one table
 * and looks up every id in the places that must know it too. Pictures are judged by comparing them
 * with what an unknown name gives, and models by their size or name. The checks are EXPECTs, so
 * one run lists many gaps at once.
 */
#include <gtest/gtest.h>

#include "art/JetModel.h"
#include "art/MissileModel.h"
#include "art/Pictures.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "engine/world/World.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

/// The items and aircraft that come with the game. They are described in several files, which must fit together.
class ItemContent : public testing::Test {
protected:
    // The members are built before this body runs, so collections receives configs before the
    // defaults are in them. The tests count on it seeing what is loaded here.
    ItemContent() {
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
    }

    Engine::World world{{.content = "content"}};
    RemoteConfigCollection configs;
    const GameCollections collections{configs};
};

/// Without an icon, players see a question mark. Without an entry in its table, an item can't be used.
TEST_F(ItemContent, EveryItemHasIconsAndAnEntryInItsTable) {
    constexpr int Size = 32;
    // A name that no picture has gives the question mark. It must have the same size as the icons
    // below, or the pixels would differ for that reason alone.
    const auto questionMark = Art::DrawPicture("no such picture", Size).pixels;
    for (auto& [id, item] : collections.consumables.GetAll()) {
        const ConsumableDisplayInfo& info = *item.consumableDisplayInfo;
        const ConsumableType type = info.Type();
        // Decals and paint jobs leave the loop here, so neither their icons nor a table entry are
        // checked.
        if (type == ConsumableType::Decal || type == ConsumableType::PaintJob) continue;
        for (const std::string& icon : {info.Icon(), info.FlatIcon()}) {
            EXPECT_TRUE(Art::DrawPicture(icon, Size).pixels != questionMark)
                << "Icons.cpp doesn't draw the icon of " << id;
        }
        if (type == ConsumableType::Missile) {
            EXPECT_TRUE(configs.Missile().RemoteConfig().missiles.contains(id)) << id << " isn't in weapons.json";
        } else if (type == ConsumableType::Countermeasure) {
            EXPECT_TRUE(configs.PlayerCountermeasure().Get(id)) << id << " isn't in weapons.json";
        } else if (type == ConsumableType::Enhancement) {
            EXPECT_TRUE(configs.Enhancements().Enhancements().contains(id)) << id << " isn't in items.json";
        }
    }
}

/// Without these, a missile looks like the default one.
TEST_F(ItemContent, EveryMissileHasAModelAndEffects) {
    const Engine::Vector3 defaultSize = Art::MakeMissile(MissileType::Default)->bounds.extents;
    for (auto& [id, missile] : configs.Missile().RemoteConfig().missiles) {
        EXPECT_TRUE(MissileTemplateData::Current().Get(id)) << id << " isn't in MissileTemplates.json";
        // The comparison works in both directions. A new missile that falls back to the default
        // model gives true on the left and false on the right, and fails.
        EXPECT_EQ(Art::MakeMissile(id)->bounds.extents == defaultSize, id == MissileType::Default)
            << id << " has no size of its own in MissileModel.cpp";
        EXPECT_TRUE(collections.consumables.GetById(id))
            << id << " is missing in client.json or collections/consumables.json";
    }
}

/// Without these, an aircraft looks like another one, and players see a question mark for its shards.
TEST_F(ItemContent, EveryAircraftHasAModelAndShardIcons) {
    const auto questionMark = Art::DrawPicture("no such picture", 32);
    const auto& models = Art::JetRecipe::Presets();
    for (auto& [id, aircraft] : configs.Aircrafts().Aircrafts()) {
        const std::string& model = aircraft.prefabIdentifier;
        // Presets are pairs whose first part is the model's name. Several aircraft may share a
        // model, as only its existence is checked.
        EXPECT_TRUE(std::ranges::any_of(models, [&](auto& one) { return one.first == model; }))
            << "JetRecipe.cpp lacks the model " << model << " of " << id;
        // Each aircraft needs two pictures: one for its shards and one under its plain id.
        EXPECT_TRUE(Art::DrawPicture("shard_" + id, 32) != questionMark) << "Icons.cpp lacks shard_" << id;
        EXPECT_TRUE(Art::DrawPicture(id, 32) != questionMark) << "Alias in Pictures.cpp lacks " << id;
    }
}

}  // namespace Stratolance::Match
