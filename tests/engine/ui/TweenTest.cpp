/*
 * Checks easing curves, single tweens and sequences. A tween is set up by chained calls and moves
 * on only when the world runs frames, so the tests choose the length of each frame and then
 * compare positions. Callbacks made by Note append letters to a shared log, which shows which
 * callbacks ran, how often and in what order.
 */
#include "engine/ui/Tween.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Engine;

namespace {
class TweenTest : public testing::Test {
protected:
    World world;
    Entity& entity = Entity::Create("e");
    std::string log;

    float X() const { return entity.LocalPosition().x; }
    std::function<void()> Note(char letter) {
        // The callback holds a pointer to the fixture, so it may only run while the test lives.
        return [this, letter] { log += letter; };
    }
};
}  // namespace

TEST(Ease, RunsFromZeroToOne) {
    // The loop stops before the flashing easings, because these may end at 0.
    for (int i = int(Ease::Linear); i < int(Ease::Flash); ++i) {
        EXPECT_NEAR(Evaluate(Ease(i), 0), 0, 1e-5f) << EnumName(Ease(i));
        EXPECT_NEAR(Evaluate(Ease(i), 1), 1, 1e-5f) << EnumName(Ease(i));
        // The easings come in groups of three: the second is the first one reversed, and the third is symmetric.
        if (i > int(Ease::Linear) && (i - int(Ease::InSine)) % 3 == 0) {
            EXPECT_NEAR(Evaluate(Ease(i), 0.3f), 1 - Evaluate(Ease(i + 1), 0.7f), 1e-5f) << EnumName(Ease(i));
            EXPECT_NEAR(Evaluate(Ease(i + 2), 0.5f), 0.5f, 1e-5f) << EnumName(Ease(i));
        }
    }
    EXPECT_NEAR(Evaluate(Ease::OutQuad, 0.5f), 0.75f, 1e-6f);
    // The fifth power of 0.5.
    EXPECT_NEAR(Evaluate(Ease::InQuint, 0.5f), 1 / 32.0f, 1e-6f);
    // The square root of 1 - 0.6 * 0.6.
    EXPECT_NEAR(Evaluate(Ease::OutCirc, 0.4f), 0.8f, 1e-6f);
    // This easing overshoots its target before it settles.
    EXPECT_GT(Evaluate(Ease::OutBack, 0.7f), 1);
    // Five flashes divide the time into parts of 0.2 that lead to the target and back in turn. 0.3
    // is the middle of the second part, halfway back.
    EXPECT_NEAR(Evaluate(Ease::Flash, 0.3f, 5), 0.5f, 1e-5f);
    // An odd number of flashes ends at the target, an even one at the start.
    EXPECT_EQ(Evaluate(Ease::OutFlash, 1, 5), 1);
    EXPECT_EQ(Evaluate(Ease::OutFlash, 1, 4), 0);
}

TEST_F(TweenTest, ChangesAValueOverTimeAndCallsBack) {
    entity.SetLocalPosition({10, 0, 0});
    Tween tween = MoveLocalX(entity, 20, 0.5f).SetEase(Ease::Linear).SetDelay(0.1f);
    tween.OnStart(Note('s')).OnComplete(Note('c')).OnKill(Note('k'));
    entity.SetLocalPosition({0, 5, 0});  // The tween starts from the value at the end of its delay.
    world.RunFor(0.1);
    world.RunFor(0.25);
    // The value moves by 40 units a second, so this range lets the tween lag by up to 0.018
    // seconds.
    EXPECT_NEAR(X(), 10 - 0.33f, 0.4f);
    EXPECT_TRUE(tween.IsActive());
    EXPECT_TRUE(IsTweening(entity));
    world.RunFor(0.3);
    // Only x is tweened: y keeps the 5 that was set after the tween was made.
    EXPECT_EQ(entity.LocalPosition(), (Vector3{20, 5, 0}));
    EXPECT_FALSE(tween.IsActive());
    // OnKill is called after a normal end too, behind OnComplete.
    EXPECT_EQ(log, "sck");
}

TEST_F(TweenTest, CompletesKillsAndPauses) {
    Tween completed = MoveLocalX(entity, 1, 5).OnComplete(Note('c')).OnKill(Note('k'));
    // Sets the final value at once, before any frame has run.
    CompleteTweens(entity);
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(log, "ck");

    Tween killed = MoveLocalX(entity, 3, 1).SetEase(Ease::Linear).OnComplete(Note('c')).OnKill(Note('k'));
    // A frame without length starts the tween at x = 1, so that the next 0.5 seconds lead exactly
    // to the middle between 1 and 3.
    world.RunFrame(0);
    world.RunFrame(0.5);
    killed.Pause();
    // The 0.3 seconds of the pause don't count: after 0.25 more seconds, 0.75 of the way is done.
    world.RunFrame(0.3);
    EXPECT_FLOAT_EQ(X(), 2);
    killed.Play();
    world.RunFrame(0.25);
    EXPECT_FLOAT_EQ(X(), 2.5f);
    KillTweens(entity);
    world.RunFor(1);
    EXPECT_FLOAT_EQ(X(), 2.5f);
    // A killed tween keeps its value and calls only OnKill.
    EXPECT_EQ(log, "ckk");
    // A task that is requested after the tween's end is done from the beginning.
    Task<> over = killed.Finished();
    EXPECT_TRUE(over.Done());
}

TEST_F(TweenTest, StopsIfItsTargetIsDestroyed) {
    Tween tween = Move(entity, {9, 9, 9}, 1).OnUpdate(Note('u')).OnComplete(Note('c')).OnKill(Note('k'));
    Task<> finished = tween.Finished();
    CallLater(entity, 0.5f, Note('l'));
    world.RunFrame();
    entity.DestroyNow();
    world.RunFor(2);
    // The destroyed entity ends both its tweens. Only one update ran, neither the completion nor
    // the delayed call follows, and whoever waits for the tween is released.
    EXPECT_EQ(log, "uk");
    EXPECT_TRUE(finished.Done());
}

TEST_F(TweenTest, LoopsAndUsesItsClock) {
    Tween restart = MoveLocalX(entity, 1, 1).SetEase(Ease::Linear).SetLoops(-1);
    world.RunFrame(0);
    world.RunFrame(0.25);
    world.RunFrame(0.25);
    world.RunFrame(0.25);
    world.RunFrame(0.5);
    // After 1.25 seconds, the second round is 0.25 seconds old: the time beyond a round's end is
    // carried over.
    EXPECT_FLOAT_EQ(X(), 0.25f);
    // An endless tween has no last value to jump to.
    restart.Complete();
    EXPECT_FLOAT_EQ(X(), 0.25f);

    entity.SetLocalPosition({});
    Tween yoyo = MoveLocalX(entity, 1, 1).SetEase(Ease::Linear).SetLoops(2, LoopType::Yoyo).OnComplete(Note('c'));
    Tween real = CallLater(entity, 0.6f, Note('r')).SetUnscaled();
    // Stops the world's time. Only the unscaled call still counts the frames, and is due after
    // 0.61 seconds.
    world.Time().SetScale(0);
    world.RunFrame(0.3);
    world.RunFrame(0.31);
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_EQ(log, "r");
    world.Time().SetScale(2);
    world.RunFrame(0.3);
    world.RunFrame(0.3);
    // 0.6 seconds at double speed are 1.2: the way there and 0.2 of the way back.
    EXPECT_FLOAT_EQ(X(), 0.8f);
    world.RunFrame(0.4);
    // The remaining 0.8 seconds end the second round at the start value.
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_EQ(log, "rc");
}

TEST_F(TweenTest, PunchesReturnToTheStart) {
    entity.SetLocalPosition({0, 7, 0});
    PunchPosition(entity, {0, -20, 0}, 0.3f);
    float lowest = 7, highest = 7;
    // Runs for 0.6 seconds, twice the length of the punch.
    for (int i = 0; i < 60; ++i) {
        world.RunFrame(0.01);
        lowest = std::min(lowest, entity.LocalPosition().y);
        highest = std::max(highest, entity.LocalPosition().y);
    }
    EXPECT_LT(lowest, -10);
    // The entity swings beyond its start to the other side too.
    EXPECT_GT(highest, 8);
    EXPECT_EQ(entity.LocalPosition(), (Vector3{0, 7, 0}));
}

TEST_F(TweenTest, SequencesRunTheirPartsInOrder) {
    Entity& other = Entity::Create("other");
    Sequence sequence;
    // The first move lasts from 0 to 0.5 with the joined one beside it, b is called at 0.5, the
    // pause ends at 1, and the way back ends at 1.5. The inserted move lasts from 1.25 to 2.25 and
    // so defines the length. Insert and CallAt take times from the start and don't shift the other
    // parts.
    sequence.Append(MoveLocalX(entity, 10, 0.5f).SetEase(Ease::Linear).OnComplete(Note('a')))
        .Join(MoveLocalX(other, 4, 0.25f).SetEase(Ease::Linear))
        .Call(Note('b'))
        .Wait(0.5f)
        .Append(MoveLocalX(entity, 0, 0.5f).SetEase(Ease::Linear))
        .Insert(1.25f, MoveLocalX(other, 5, 1))
        .CallAt(0.1f, Note('0'));
    sequence.OnComplete(Note('c'));
    EXPECT_FLOAT_EQ(sequence.Length(), 2.25f);
    world.RunFrame(0);
    world.RunFrame(0.25);
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_FLOAT_EQ(other.LocalPosition().x, 4);
    world.RunFrame(0.3);
    // At 0.55 seconds, the part that ends at 0.5 has completed before the call that is due at the
    // same time.
    EXPECT_EQ(log, "0ab");
    EXPECT_FLOAT_EQ(X(), 10);
    world.RunFrame(0.7);
    // At 1.25 seconds, half of the way back from 10 is done.
    EXPECT_NEAR(X(), 5, 1e-4f);
    world.RunFrame(1);
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_FLOAT_EQ(other.LocalPosition().x, 5);
    EXPECT_EQ(log, "0abc");
    EXPECT_FALSE(sequence.IsActive());
}

TEST_F(TweenTest, SequencesLoopCompleteAndStopWithTheirFirstTarget) {
    Sequence looping;
    looping.Append(MoveLocalX(entity, 1, 0.5f).SetEase(Ease::Linear)).Call(Note('.')).SetLoops(3);
    world.RunFrame(0);
    for (int i = 0; i < 5; ++i) world.RunFrame(0.25);
    // 1.25 seconds are two rounds of 0.5 and half of the third.
    EXPECT_EQ(log, "..");
    EXPECT_NEAR(X(), 0.5f, 1e-4f);
    // Completing also makes the calls that are still ahead in the last round.
    looping.Complete();
    EXPECT_FLOAT_EQ(X(), 1);
    EXPECT_EQ(log, "...");

    Sequence ended;
    ended.Append(MoveLocalX(entity, 5, 0.5f)).Call(Note('!'));
    world.RunFrame();
    entity.DestroyNow();
    world.RunFor(1);
    // The sequence ends with the entity of its first part, so its call isn't made.
    EXPECT_EQ(log, "...");
}

TEST_F(TweenTest, ActionsMayEndTheirOwnTween) {
    Tween tween;
    // The callback refers to the variable, not to a copy. That is why the tween is declared first
    // and assigned here: the variable is filled by the time the callback runs.
    tween = MoveLocalX(entity, 1, 1).OnUpdate([&] {
        log += 'u';
        tween.Kill();
    });
    tween.OnComplete(Note('c'));
    Sequence sequence;
    // The first call ends the sequence, so the second one, due at the same moment, must not
    // follow.
    sequence.Call([&] { sequence.Kill(); }).Call(Note('n')).Wait(1);
    world.RunFor(2);
    EXPECT_EQ(log, "u");

    // A callback may complete all tweens of the entity, including its own.
    MoveLocalX(entity, 1, 1).OnComplete([&, end = std::string("an end that is long enough for the heap")] {
        CompleteTweens(entity);
        // Reads the captured string after the tween was completed from inside, so the callback
        // must outlive its own call. The single letter in the log shows that it isn't called a
        // second time.
        log += end.front();
    });
    world.RunFor(2);
    EXPECT_EQ(log, "ua");
}
