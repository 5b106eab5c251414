/*
 * Checks widgets that move over time or turn a score into a bar position. Entities are built from
 * JSON or in code, then the world is stepped by hand, so positions can be compared at known
 * moments. Flight and rotation need those frames, while the bar's value is read straight after the
 * score is set.
 */
#include <gmock/gmock.h>

#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "ui/framework/widgets/MotionAnimations.h"
#include "ui/framework/widgets/SegmentedProgressSlider.h"

using namespace Stratolance;
using Engine::Entity;
using Engine::Vector3;

namespace {

struct MotionTest : testing::Test {
    // The world is a member, so it already exists when this body asks for the current screen.
    MotionTest() { Engine::Screen::Current().SetSize({1280, 720}); }
    Entity& Make(const char* content) {
        return Engine::MakeEntity(Engine::ParseJson(content), world.GetScenes().Active(), nullptr, "test");
    }
    // Splits the time into 20 equal frames, so animations advance gradually: 0.5 seconds become
    // steps of 0.025.
    void Run(float seconds) {
        for (int i = 0; i < 20; ++i) world.RunFrame(seconds / 20);
    }
    Engine::World world{{.content = "content"}};
};

TEST_F(MotionTest, EachSegmentOfTheBarStandsForTheSamePoints) {
    Entity& entity = Make(R"({"components": [{"type": "SegmentedProgressSlider", "milestonePoints": ["A", "B", "C"],
        "progressSlider": "Slider"}], "children": [{"name": "A", "components": ["RectTransform"]}, {"name": "B",
        "components": ["RectTransform"]}, {"name": "C", "components": ["RectTransform"]}, {"name": "Slider",
        "components": ["Slider"]}]})");
    // The gaps are 40 and 160 wide out of 200, so the segments take 0.2 and 0.8 of the slider.
    for (auto [name, x] : {std::pair{"A", -100.0f}, {"B", -60.0f}, {"C", 100.0f}}) {
        entity.Find(name)->Get<Engine::RectTransform>()->SetAnchoredPosition({x, 0});
    }
    auto& bar = *entity.Get<SegmentedProgressSlider>();
    const auto& slider = *entity.Find("Slider")->Get<Engine::Slider>();
    bar.Setup(50, 100);
    // Both segments stand for 50 points despite their widths. A score of 75 is the whole first
    // segment and half of the second, 0.2 + 0.4 = 0.6, and 150 stays at the end of the bar.
    for (auto [score, value] : {std::pair{0, 0.0f}, {25, 0.1f}, {50, 0.2f}, {75, 0.6f}, {100, 1.0f}, {150, 1.0f}}) {
        bar.SetScore(float(score), 100);
        EXPECT_NEAR(slider.NormalizedValue(), value, 1e-4f) << score;
    }
}

TEST_F(MotionTest, RewardsFlyInAnArc) {
    Entity& reward = Make(R"({"components": [{"type": "ParticleCollectAnimation", "particle": "Picture"}],
        "children": [{"name": "Picture", "components": ["Image"]}]})");
    auto& flight = *reward.Get<ParticleCollectAnimation>();
    const auto& image = *reward.Find("Picture")->Get<Engine::Image>();
    EXPECT_FALSE(image.Owner().ActiveSelf());
    flight.PlayAnimation({10, 20, 0}, {200, 300, 0}, 1);
    EXPECT_TRUE(image.Owner().ActiveSelf());
    Run(0.5f);
    // Halfway along a straight line the picture would be at (105, 160). A y near 120 with x beyond
    // 110 shows that the path bends.
    EXPECT_NEAR(image.Owner().Position().y, 120, 2);
    EXPECT_GT(image.Owner().Position().x, 110);
    // The total is now 1.1 seconds, past the flight's one second, so the picture is hidden and
    // rests at its target.
    Run(0.6f);
    EXPECT_FALSE(image.Owner().ActiveSelf());
    EXPECT_NEAR(Distance(image.Owner().Position(), Vector3(200, 300, 0)), 0, 1e-2f);
}

TEST_F(MotionTest, RotatesWhileItIsVisible) {
    Entity& rays = Entity::Create("Rays");
    rays.Add<RotateAnimation>();  // One rotation takes ten seconds.
    Run(2.5f);
    // A quarter turn points the right axis along y. The absolute value accepts either direction of
    // rotation.
    EXPECT_NEAR(std::abs(rays.Right().y), 1, 0.05f);
    rays.SetActive(false);
    const auto stopped = rays.LocalRotation();
    Run(1);
    EXPECT_EQ(rays.LocalRotation(), stopped);
}

}  // namespace
