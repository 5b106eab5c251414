#pragma once

#include <functional>
#include <memory>

#include "engine/base/Curve.h"
#include "engine/world/Entity.h"
#include "engine/world/Task.h"

namespace Engine {

class CanvasGroup;
class Graphic;
class Image;
class RectTransform;
class Slider;
class Text;

/// How a change runs from its beginning (0) to its end (1). Out eases end softly, In eases begin softly.
enum class Ease : uint8_t {
    None,  // jumps to the end at once
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
    // To the end and back, as often as the strength says; an odd number stays at the end.
    Flash,
    InFlash,
    OutFlash,
    InOutFlash
};
/// strength is the number of flashes, or how far a Back ease overshoots.
float Evaluate(Ease ease, float t, float strength = 1.70158f);

enum class LoopType : uint8_t { Restart, Yoyo };

namespace Detail {
struct TweenState;
}

/// Something that changes over time and has already begun. Copies refer to the same change. It runs on the world's
/// scaled clock, after the frame's updates, and ends with its target: then nothing of it is called any more but OnKill.
///
///     Fade(group, 1, 0.45f).OnComplete([this] { Ready(); });
///     Move(card, place, 0.5f).SetEase(Ease::OutBack).SetDelay(0.2f);
class Tween {
public:
    /// An empty one is over; everything may be called on it and does nothing.
    Tween() = default;
    /// The general form: begin runs once, when it starts, to remember the present value; apply receives the eased
    /// share.
    Tween(Object* target, float seconds, std::function<void()> begin, std::function<void(float)> apply);

    // Settings, to be made before its first frame.
    Tween& SetEase(Ease ease, float strength = 1.70158f);
    Tween& SetEase(Curve curve);
    Tween& SetDelay(float seconds);
    /// -1 repeats forever.
    Tween& SetLoops(int count, LoopType type = LoopType::Restart);
    /// Real time, whatever the time scale.
    Tween& SetUnscaled(bool value = true);
    /// The object that it ends with and by which it is found: KillTweens(target).
    Tween& SetTarget(Object& target);

    Tween& OnStart(std::function<void()> action);
    Tween& OnUpdate(std::function<void()> action);
    /// At the end of the last loop, also when it is completed ahead of time.
    Tween& OnComplete(std::function<void()> action);
    /// Whenever it ends, after OnComplete.
    Tween& OnKill(std::function<void()> action);

    /// Not over yet; perhaps paused.
    bool IsActive() const;
    bool IsPlaying() const;
    /// Jumps to the end and runs OnComplete. One that repeats forever only stops.
    void Complete();
    /// Stops where it stands.
    void Kill();
    void Pause();
    void Play();
    void Restart();
    float Elapsed() const;
    /// With delay and loops; infinite when it repeats forever.
    float Length() const;
    /// Completes when the tween is over, however it ends.
    Task<> Finished() const;

private:
    friend class Sequence;
    std::shared_ptr<Detail::TweenState> state;
};

/// Tweens and actions on one timeline. What is put in belongs to the sequence. Unless it is given a target, it ends
/// with that of its first tween.
///
///     Sequence().Append(Fade(group, 1, 0.3f)).Wait(2).Append(Fade(group, 0, 0.3f)).Call([this] { Hide(); });
class Sequence : public Tween {
public:
    /// Begins in the next run of tweens.
    Sequence();

    /// After all that is there.
    Sequence& Append(Tween tween);
    /// At the same time as the one put in last.
    Sequence& Join(Tween tween);
    /// At a time since the beginning.
    Sequence& Insert(float seconds, Tween tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> action);
    Sequence& CallAt(float seconds, std::function<void()> action);
};

/// Any number: read when it starts, written as it changes.
Tween Animate(Object& target, std::function<float()> get, std::function<void(float)> set, float to, float seconds);

Tween Fade(CanvasGroup& group, float alpha, float seconds);
Tween Fade(Graphic& graphic, float alpha, float seconds);
Tween Tint(Graphic& graphic, Color color, float seconds);
Tween Fill(Image& image, float amount, float seconds);
Tween Slide(Slider& slider, float value, float seconds);
/// In whole numbers.
Tween Count(Text& text, int64_t from, int64_t to, float seconds);

/// In world space, or in that of the parent.
Tween Move(Entity& entity, Vector3 position, float seconds);
Tween MoveLocal(Entity& entity, Vector3 position, float seconds);
Tween MoveLocalX(Entity& entity, float x, float seconds);
Tween MoveLocalY(Entity& entity, float y, float seconds);
Tween MoveY(Entity& entity, float y, float seconds);
Tween MoveAnchored(RectTransform& rect, Vector2 position, float seconds);
Tween MoveAnchoredX(RectTransform& rect, float x, float seconds);
Tween MoveAnchoredY(RectTransform& rect, float y, float seconds);
Tween Resize(RectTransform& rect, Vector2 sizeDelta, float seconds);
Tween Scale(Entity& entity, Vector3 scale, float seconds);
Tween Scale(Entity& entity, float scale, float seconds);
/// Degrees about the three axes, the short way.
Tween Rotate(Entity& entity, Vector3 degrees, float seconds);
Tween RotateLocal(Entity& entity, Vector3 degrees, float seconds);

/// Adds a turn about its own axes, full ones too.
Tween Turn(Entity& entity, Vector3 degrees, float seconds);

/// Knocks it away and lets it swing back to where it was. vibrato is how often it swings, elasticity (0 to 1) how far
/// beyond its place.
Tween PunchPosition(Entity& entity, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Entity& entity, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(Entity& entity, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);

/// Runs an action later, unless its target is gone by then.
Tween CallLater(Object& target, float seconds, std::function<void()> action);

/// All tweens of a target: stops them where they stand, or completes them.
void KillTweens(Object& target);
void CompleteTweens(Object& target);
bool IsTweening(const Object& target);

}  // namespace Engine
