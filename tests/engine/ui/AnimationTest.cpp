/*
 * Checks that clips, animators and timelines described in JSON move the fields of components and
 * report their progress through events. Tests attach players to a small tree of a root and its
 * child Panel, advance the world by exact time steps and compare the fields with values on
 * straight curves. The events append to one log string, so a single comparison checks both which
 * ones came and in what order.
 */
#include <fstream>

#include <gtest/gtest.h>

#include "engine/ui/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TimelinePlayer.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
// Describe publishes turn under its name, which is how a track can find it as "Dial.turn".
class Dial : public Component {
public:
    float turn = 0;
    void Describe(Fields& fields) override { fields("turn", turn); }
};
const RegisterComponents<Dial> registered;

class AnimationTest : public testing::Test {
protected:
    // The world comes first because the entities are created in it, and root comes before its
    // child.
    World world;
    Entity& root = Entity::Create("root");
    Entity& panel = Entity::Create("Panel", &root);
    std::string log;
};
}  // namespace

TEST_F(AnimationTest, ClipsAnimateFieldsOfEveryType) {
    auto& group = panel.Add<CanvasGroup>();
    auto& rect = RectTransform::Of(panel);
    auto& dial = root.Add<Dial>();
    ClipPlayer player;
    // A track without "of" animates the root itself. The one for "Nowhere" finds no entity and
    // must not disturb the others.
    player.Bind(FromJson<AnimationClip>(R"({"tracks": [
        {"of": "Panel", "field": "CanvasGroup.alpha", "curve": [[0, 0], [1, 1]]},
        {"of": "Panel", "field": "RectTransform.anchoredPosition.x", "curve": [[0, 0], [1, 40]]},
        {"of": "Panel", "field": "rotation.z", "curve": [[0, 0], [1, 90]]},
        {"field": "Dial.turn", "curve": [[0, 3], [1, 5]]},
        {"field": "scale", "curve": [[0, 1], [1, 2]]},
        {"of": "Nowhere", "field": "active", "curve": [[0, 1]]}]})"),
                root);
    // Halfway along each curve: 40 becomes 20, 90 degrees become 45, and the turn between 3 and 5
    // becomes 4.
    player.Apply(0.5f);
    EXPECT_FLOAT_EQ(group.Alpha(), 0.5f);
    EXPECT_FLOAT_EQ(rect.AnchoredPosition().x, 20);
    EXPECT_FLOAT_EQ(panel.LocalPosition().x, 20);
    EXPECT_NEAR(panel.LocalRotation().EulerAngles().z, 45, 1e-3f);
    EXPECT_FLOAT_EQ(dial.turn, 4);
    // A single number for scale applies to all three axes.
    EXPECT_EQ(root.LocalScale(), (Vector3{1.5f, 1.5f, 1.5f}));
    // The player still has tracks bound to the destroyed panel. It must pass over them and go on
    // animating the dial.
    panel.DestroyNow();
    player.Apply(1);
    EXPECT_FLOAT_EQ(dial.turn, 5);
}

TEST_F(AnimationTest, AnimatorsFollowTriggersAndParameters) {
    auto& dial = root.Add<Dial>();
    auto& animator = root.Add<Animator>();
    // Both transitions wait for the same trigger, and the first that fits wins, so the one without
    // a condition is the fallback. Lost has no entry among the states and can be entered all the
    // same.
    animator.SetStates(FromJson<AnimatorStates>(R"({
        "start": "Idle",
        "states": {"Idle": {}, "Open": {"clip": {"tracks": [{"field": "Dial.turn", "curve": [[0, 0], [1, 10]]}]},
                                        "next": "Idle"}},
        "transitions": [{"from": "Idle", "on": "Start", "when": {"Winner": 1}, "to": "Open"},
                        {"from": "Idle", "on": "Start", "to": "Lost"}]})"));
    auto subscription = animator.OnStateEntered.Subscribe([&](auto& state) { log += state + " "; });
    EXPECT_TRUE(animator.IsInState("Idle"));
    animator.SetBool("Winner", true);
    animator.SetTrigger("Start");
    // Setting a trigger changes nothing until the next frame.
    EXPECT_TRUE(animator.IsInState("Idle"));
    // The animator enters Open and plays half a second of it within this one frame, so the turn is
    // already 5 of 10.
    world.RunFrame(0.5);
    EXPECT_TRUE(animator.IsInState("Open"));
    EXPECT_FLOAT_EQ(dial.turn, 5);
    EXPECT_FLOAT_EQ(animator.Progress(), 0.5f);
    animator.SetTrigger("Start");  // The trigger stays set until the animator reaches the state that it leads out of.
    animator.SetBool("Winner", false);
    world.RunFrame(0.5);
    EXPECT_FLOAT_EQ(dial.turn, 10);
    world.RunFrame();
    // No transition names this trigger, so the animator enters the state of the same name, as the
    // log shows.
    animator.SetTrigger("Unknown");
    world.RunFrame();
    EXPECT_EQ(log, "Open Idle Lost Unknown ");
}

TEST_F(AnimationTest, TimelinesPlaySendSignalsAndStop) {
    auto& dial = root.Add<Dial>();
    auto& timeline = root.Add<TimelinePlayer>();
    timeline.SetClip(FromJson<AnimationClip>(R"({"duration": 2,
        "tracks": [{"field": "Dial.turn", "curve": [[0, 0], [2, 4]]}],
        "signals": [{"time": 0.5, "name": "a"}, {"time": 1.5, "name": "b"}]})"));
    auto stopped = timeline.OnStopped.Subscribe([&](auto&) { log += "stopped "; });
    auto signalled = timeline.OnSignal.Subscribe([&](auto& name) { log += name + " "; });
    timeline.Play();
    world.RunFrame(0.5);
    EXPECT_FLOAT_EQ(dial.turn, 1);
    timeline.SetSpeed(2);
    // At double speed a quarter of a second counts as half, which takes the time from 0.5 to 1.
    world.RunFrame(0.25);
    EXPECT_DOUBLE_EQ(timeline.Time(), 1);
    // Jumping to the end doesn't stop the timeline yet. The next frame sends signal b from 1.5,
    // which the jump passed over, and then stops.
    timeline.SetTime(timeline.Duration());
    EXPECT_TRUE(timeline.IsPlaying());
    world.RunFrame();
    EXPECT_FALSE(timeline.IsPlaying());
    EXPECT_FLOAT_EQ(dial.turn, 4);
    EXPECT_EQ(log, "a b stopped ");

    log.clear();
    timeline.SetAtEnd(TimelinePlayer::AtEnd::Hold);
    timeline.Play();
    // Runs far beyond the duration of 2. Holding at the end keeps the timeline playing and sends
    // each signal just once.
    world.RunFor(5);
    EXPECT_TRUE(timeline.IsPlaying());
    EXPECT_EQ(log, "a b ");
    timeline.Stop();
    timeline.SetAtEnd(TimelinePlayer::AtEnd::Loop);
    timeline.SetSpeed(1);
    timeline.Play();
    // Five steps make 2.5 seconds: a at 0.5, b at 1.5, and a again half a second into the second
    // round. The log still begins with the text from before, followed by the explicit stop.
    for (int i = 0; i < 5; ++i) world.RunFrame(0.5);
    EXPECT_EQ(log, "a b stopped a b a ");
}

TEST_F(AnimationTest, ReadsStatesAndTimelinesFromFiles) {
    auto folder = world.Options().data;
    std::filesystem::create_directories(folder / "animations");
    std::filesystem::create_directories(folder / "timelines");
    std::ofstream(folder / "animations/Door.json") << R"({"start": "Closed"})";
    std::ofstream(folder / "timelines/Intro.json") << R"({"duration": 3})";
    // Opens a second world on the folder just written, so that it finds the files as its content.
    World other({.content = folder});
    Entity& door = MakeEntity(ParseJson(R"({"components": [
        {"type": "Animator", "animation": "Door"},
        {"type": "TimelinePlayer", "timeline": "Intro", "playOnEnable": true}]})"),
                              other.GetScenes().Active(), nullptr, "test");
    // The component names the file without folder or ending, and the start state holds although
    // the file lists no states.
    EXPECT_TRUE(door.Get<Animator>()->IsInState("Closed"));
    EXPECT_TRUE(door.Get<TimelinePlayer>()->IsPlaying());
    EXPECT_EQ(door.Get<TimelinePlayer>()->Duration(), 3);
}
