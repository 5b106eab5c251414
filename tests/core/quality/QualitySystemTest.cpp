/*
 * Checks how a quality level, a render scale and a frame rate are chosen and applied. The first
 * tests call the parts directly with device names, screen sizes and refresh rates. The later ones
 * change the settings, the display or the context and then look at the engine's current quality
 * and target frame rate. Each of those uses its own world, since the level and the display belong
 * to it.
 */
#include "core/quality/QualitySystem.h"

#include <gtest/gtest.h>

#include "core/preferences/Settings.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "engine/world/World.h"

using namespace Stratolance;

namespace {

TEST(QualitySystem, UsesTheFirstMatchingDeviceFamily) {
    // Entries are tried in order and match any part of the device name, with case respected.
    // Mali-400 contains both Mali-4 and Mali, so the narrower entry has to come first. Foo stops
    // at the entry with -1, which is no level and gives Medium, and does not go on to the one with
    // 2.
    const AndroidGPUData data{{{"Old", "Mali-4", 0}, {"New", "Mali", 2}, {"Odd", "Foo", -1}, {"Never", "Foo", 2}}};
    EXPECT_EQ(data.LevelForDevice("ARM Mali-400"), QualityLevel::Low);
    EXPECT_EQ(data.LevelForDevice("ARM Mali-G78"), QualityLevel::High);
    EXPECT_EQ(data.LevelForDevice("Foo"), QualityLevel::Medium);
    EXPECT_EQ(data.LevelForDevice("mali"), QualityLevel::Medium);
}

TEST(QualitySystem, DrawsLargeScreensInALowerResolution) {
    ResolutionScaler scaler{1, {{1, 1}, {2.5f, 0.8f}, {3.5f, 0.7f}}, {}};
    // 2400 x 1080 is 2.59 million pixels. That passes the step at 2.5 but not the one at 3.5, so
    // the scale is 0.8.
    EXPECT_FLOAT_EQ(scaler.GetRenderScale(2400, 1080, QualityLevel::Medium), 0.8f);
    scaler.qualityMultipliers = {{QualityLevel::Medium, 0.9f}};
    // The multiplier of the level is applied on top: 0.8 * 0.9 = 0.72.
    EXPECT_FLOAT_EQ(scaler.GetRenderScale(2400, 1080, QualityLevel::Medium), 0.72f);
    // 0.31 million pixels lie below the first step, and High has no multiplier, so the scale stays
    // 1.
    EXPECT_FLOAT_EQ(scaler.GetRenderScale(640, 480, QualityLevel::High), 1);
}

TEST(QualitySystem, LowDrawsNoMorePixelsThanMediumWithoutAGraphicsCard) {
    Engine::World world;
    Engine::Quality& quality = Engine::Quality::Current();
    quality.SpareProcessors();
    EXPECT_LE(quality.Levels()[0].renderScale, quality.Levels()[1].renderScale);
}

TEST(QualitySystem, ChoosesAFrameRateThatDividesTheDisplaysRate) {
    Engine::World world;
    Engine::GraphicsDevice& device = Engine::GraphicsDevice::Current();
    struct Case {
        float display;
        int wanted, asked;
    };
    // The display's rate is divided by the largest whole number that keeps it at or above the
    // wanted rate. For 144 and 60 that is 144 / 2 = 72, since 144 / 3 = 48 is too slow; for 75 it
    // is 75 itself, since half would be 37.5. A display that reports 59 is treated as one with 60.
    for (const Case& one : {Case{60, 30, 30}, {59, 60, 60}, {59, 30, 30}, {75, 60, 75}, {90, 60, 90}, {144, 60, 72}}) {
        device.SetDisplay({.refreshRate = one.display});
        EXPECT_EQ(QualitySystem::GetPlatformFramerate(one.wanted), one.asked) << one.display;
    }
}

TEST(QualitySystem, MeasuresTheMachineOnlyOnce) {
    Engine::World world({.content = "content"});
    Settings::Load();
    // Returns a level only when it had to find one, and stores it in the settings. The second call
    // finds a stored level, applies it and returns nothing, so a player's choice is not
    // overwritten.
    const auto found = QualitySystem::ApplySettings();
    ASSERT_TRUE(found);
    EXPECT_EQ(Settings::GraphicsLevel, int(*found));
    EXPECT_EQ(Engine::Quality::Current().LevelIndex(), int(*found));
    Settings::GraphicsLevel = int(QualityLevel::Low);
    EXPECT_FALSE(QualitySystem::ApplySettings());
    EXPECT_EQ(Engine::Quality::Current().LevelIndex(), int(QualityLevel::Low));
}

TEST(QualitySystem, FollowsTheDisplay) {
    Engine::World world({.content = "content"});
    Engine::GraphicsDevice& device = Engine::GraphicsDevice::Current();
    device.SetDisplay({.width = 1280, .height = 720, .refreshRate = 60});
    Settings::Load();
    QualitySystem::ApplySettings();
    Settings::TargetFramerate = 60;
    const float inWindow = Engine::Quality::Current().RenderScale();
    // No settings are applied again here. The change of display alone must lower the render scale
    // and pick the new frame rate, 144 / 2 = 72.
    device.SetDisplay({.width = 3840, .height = 2160, .refreshRate = 144});
    EXPECT_LT(Engine::Quality::Current().RenderScale(), inWindow);
    EXPECT_EQ(world.Time().TargetFrameRate(), 72);
    device.SetDisplay({.width = 1280, .height = 720, .refreshRate = 60});
    // Compared exactly, because the scale has to be computed anew from the display. Scaling the
    // previous result would drift with each change.
    EXPECT_EQ(Engine::Quality::Current().RenderScale(), inWindow);
    EXPECT_EQ(world.Time().TargetFrameRate(), 60);
}

TEST(QualitySystem, AppliesTheLevelOfTheCurrentContext) {
    Engine::World world({.content = "content"});
    Settings::TargetFramerate = 60;
    QualitySystem::SetLevel(QualityLevel::Medium);
    QualitySystem::SetContext(QualityContext::Game);
    EXPECT_EQ(Engine::Quality::Current().LevelIndex(), 1);
    EXPECT_EQ(world.Time().TargetFrameRate(), 60);
    {
        Engine::Entity& scene = Engine::Entity::Create("Hangar");
        // Ties the hangar's quality to the life of this entity. Once it is destroyed and a frame
        // has run, the level of the game context is back without another call to SetContext.
        scene.Add<ApplyQualityOnAwake>();
        QualitySystem::SetContext(QualityContext::Hangar);
        EXPECT_EQ(Engine::Quality::Current().LevelIndex(), 4);
        EXPECT_EQ(world.Time().TargetFrameRate(), 60);
        scene.Destroy();
        world.RunFrame(0.02);
    }
    EXPECT_EQ(Engine::Quality::Current().LevelIndex(), 1);
    EXPECT_EQ(world.Time().TargetFrameRate(), 60);
}

}  // namespace
