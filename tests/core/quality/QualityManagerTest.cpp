/*
 * Checks how quality parameters change a value and how the manager keeps the current level. A
 * parameter takes an original value and returns it clamped or replaced. The manager holds
 * containers of such parameters by type, tells subscribers about level changes and is reachable
 * through a single instance that lasts as long as its entity.
 */
#include "core/quality/QualityManager.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace HarroQualityManager;

TEST(QualityParameter, ReplacesOrClampsTheOriginalValue) {
    FloatQualityParameter distance;
    EXPECT_EQ(distance.Evaluate(1200), 1200);
    distance.hasMaxValue = true;
    distance.maxValue = 800;
    EXPECT_EQ(distance.Evaluate(1200), 800);
    EXPECT_EQ(distance.Evaluate(600), 600);
    distance.hasMinValue = true;
    distance.minValue = 900;  // The minimum lies above the maximum, so the maximum wins.
    // 600 is first raised to 900 and then cut to 800.
    EXPECT_EQ(distance.Evaluate(600), 800);
    distance.overrideValue = true;
    distance.value = 3000;
    // An override ignores the original value and both limits, so 3000 passes although the maximum
    // is 800.
    EXPECT_EQ(distance.Evaluate(600), 3000);
}

namespace {
struct Trees : QualitySettingsContainer {
    static constexpr const char* Name = "Trees";
    // Overrides with true, so Evaluate(false) returns true.
    BoolQualityParameter leaves{true, true};
    void Describe(Engine::Fields& fields) { fields("leaves", leaves); }
};
}  // namespace

TEST(QualityManager, OneInstanceNotifiesOfLevelChanges) {
    Engine::World world{{.content = "content"}};
    Engine::Entity& scene = Engine::Entity::Create("Scene");
    auto& manager = scene.Add<QualityManager>();
    // A second manager must not take the place of the first.
    Engine::Entity::Create("Second").Add<QualityManager>();
    world.RunFrame(0);
    EXPECT_EQ(QualityManager::Instance(), &manager);

    int changes = 0;
    auto subscription = manager.OnQualityChanged.Subscribe([&] { ++changes; });
    manager.SetCurrentLevel(5);
    manager.SetCurrentLevel(2);
    EXPECT_EQ(manager.CurrentLevel(), 2);
    // Two calls but one notification: a call that does not change the level stays silent.
    EXPECT_EQ(changes, 1);
    manager.SetCurrentLevelName("Low");
    EXPECT_EQ(manager.CurrentLevel(), 0);
    // An unknown name leaves the level as it was.
    manager.SetCurrentLevelName("Unheard of");
    EXPECT_EQ(manager.CurrentLevel(), 0);

    EXPECT_TRUE(manager.GetSettings<Trees>().leaves.Evaluate(false));
    // Repeated requests return the same object, so references to it can be kept.
    EXPECT_EQ(&manager.GetSettings<Trees>(), &manager.GetSettings<Trees>());
    scene.Destroy();
    world.RunFrame(0);
    EXPECT_EQ(QualityManager::Instance(), nullptr);
}
