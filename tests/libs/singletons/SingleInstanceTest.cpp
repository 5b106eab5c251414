/*
 * Tests two bases for components of which a world has one instance. Instance returns the existing
 * component or makes one: AutoCreateManager on a new entity, AutoLoadManager from a template in
 * the content folder that is named after the type, such as Sample.Rules.json. IsValid only looks
 * and creates nothing. The static calls work with the world that was created last.
 */
#include "libs/singletons/SingleInstance.h"

#include <fstream>

#include <gtest/gtest.h>

#include "support/LogLines.h"

namespace Sample {
class Sounds : public Dravo::AutoCreateManager<Sounds> {};
class Rules : public Dravo::AutoLoadManager<Rules> {
public:
    int lives = 0;
    void Describe(Engine::Fields& fields) override { fields("lives", lives); }
};
// The templates below name their component as text, so the types have to be registered before a
// test loads one.
const Engine::RegisterComponents<Sounds, Rules> registered;
}  // namespace Sample

using namespace Engine;
using Sample::Rules;
using Sample::Sounds;

TEST(AutoCreateManager, CreatesAnInstanceThatSurvivesSceneChanges) {
    World world;
    world.GetScenes().Define("Next", [](Scene&) {});
    Sounds* sounds = Sounds::Instance();
    ASSERT_TRUE(sounds);
    EXPECT_EQ(sounds->Name(), "Sample.Sounds");
    world.GetScenes().Load("Next");
    world.RunFrame();
    // The manager must be neither destroyed with its scene nor created a second time.
    EXPECT_EQ(Sounds::Instance(), sounds);
    EXPECT_EQ(world.FindAll<Sounds>().size(), 1u);

    Sounds::Reset();
    EXPECT_FALSE(Sounds::IsValid());
    EXPECT_TRUE(Sounds::Instance());
}

TEST(AutoCreateManager, RefusesASecondInstance) {
    World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    // A manager that was placed by hand is adopted, so Instance creates none.
    Sounds& placed = Entity::Create("placed").Add<Sounds>();
    EXPECT_EQ(Sounds::Instance(), &placed);
    Sounds& second = Entity::Create("second").Add<Sounds>();
    // The newcomer is switched off and logged; the first one stays in charge.
    EXPECT_FALSE(second.IsActiveAndEnabled());
    EXPECT_EQ(Sounds::Instance(), &placed);
    auto log = lines.Take();
    ASSERT_EQ(log.size(), 1u);
    EXPECT_NE(log[0].find("Duplicated manager"), std::string::npos);
}

// While the world quits, Instance gives null, so callers at that time have to check it.
TEST(AutoCreateManager, CreatesNoInstanceWhileTheWorldIsQuitting) {
    World world;
    world.Quit();
    EXPECT_FALSE(Sounds::Instance());
    EXPECT_TRUE(world.FindAll<Sounds>().empty());
}

TEST(AutoLoadManager, IsCreatedFromTheTemplateOfItsName) {
    World empty;
    EXPECT_FALSE(Rules::Instance());
    // Borrows the folder of the first world as content. The template is written only afterwards,
    // because it isn't read before Instance asks for it.
    World world({.content = empty.Options().data});
    std::ofstream(empty.Options().data / "Sample.Rules.json") << R"({"components": [{"type": "Rules", "lives": 3}]})";
    ASSERT_TRUE(Rules::Instance());
    EXPECT_EQ(Rules::Instance()->lives, 3);
    EXPECT_EQ(Rules::Instance()->Name(), "Sample.Rules");
}

TEST(AutoLoadManager, CanBeCreatedInTheNextFrame) {
    World empty;
    World world({.content = empty.Options().data});
    std::ofstream(empty.Options().data / "Sample.Rules.json") << R"({"components": [{"type": "Rules", "lives": 3}]})";
    Rules::CreateAsync();
    // CreateAsync has only requested the instance; it exists after the next frame.
    EXPECT_FALSE(Rules::IsValid());
    world.RunFrame();
    ASSERT_TRUE(Rules::IsValid());
    // A second call finds the existing instance.
    Rules::CreateAsync();
    world.RunFrame();
    EXPECT_EQ(world.FindAll<Rules>().size(), 1u);
}
