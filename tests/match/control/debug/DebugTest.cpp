/*
 * Checks that cheat settings survive a round trip through the stored preferences under their key,
 * and that loading an entity's components can replace the settings in use.
 */
#include <gtest/gtest.h>

#include "engine/world/EntityLoader.h"
#include "match/control/debug/CheatData.h"
#include "match/control/debug/GameCache.h"

using namespace Stratolance::Match;

TEST(GameCache, StoresItsValueBetweenRuns) {
    Engine::World world;
    // Two caches share the key "cheats", so one can load what the other saved. The third has a key
    // of its own and must keep its defaults.
    GameCache<CheatData> cache("cheats"), later("cheats"), other("others");
    int changes = 0;
    auto subscription = cache.OnDataChanged.Subscribe([&] { ++changes; });
    cache.SetData({.showTargetSphere = true});
    EXPECT_EQ(changes, 1);
    // The text is parsed into a separate object, so the cache's own data keeps showJetDebugText
    // off.
    EXPECT_TRUE(cache.NewDataObject(R"({"ShowJetDebugText": true})").showJetDebugText);
    EXPECT_FALSE(cache.Data().showJetDebugText);
    cache.SaveToPlayerPrefs();

    later.LoadFromPlayerPrefs();
    EXPECT_TRUE(later.Data().showTargetSphere);
    other.LoadFromPlayerPrefs();
    EXPECT_FALSE(other.Data().showTargetSphere);
    // Deserializing merges: the text names only one field, and showTargetSphere, loaded just
    // before, must stay set.
    later.Deserialize(R"({"ShowJetDebugText": true})");
    EXPECT_TRUE(later.Data().showTargetSphere && later.Data().showJetDebugText);
    EXPECT_THROW(later.Deserialize("{"), Engine::JsonError);
    // The raw object is the live data itself, not a copy.
    EXPECT_EQ(static_cast<CheatData*>(later.GetRawObject().value), &later.Data());
}

TEST(CheatData, IsLoadedWithItsScene) {
    Engine::World world;
    EXPECT_TRUE(CheatData::Instance().loadTerrain);
    Engine::MakeEntity({{"components", {{{"type", "CheatDataLoader"}, {"cheatData", {{"LoadTerrain", false}}}}}}},
                       world.GetScenes().Active(), nullptr, "test");
    EXPECT_FALSE(CheatData::Instance().loadTerrain);
}
