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

/// The curve of a change from its start (0) to its end (1). Curves named In… start slowly, those named Out… end slowly.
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
    // These swing to the end and back. `strength` is the number of swings; an odd number stops at the end.
    Flash,
    InFlash,
    OutFlash,
    InOutFlash
};
/// Returns the eased value for a t from 0 to 1. `strength` is the number of swings of a Flash ease, or how far a Back
/// ease overshoots.
float Evaluate(Ease ease, float t, float strength = 1.70158f);

enum class LoopType : uint8_t { Restart, Yoyo };

namespace Detail {
struct TweenState;
}

/// An animation that starts when it is created. Copies refer to the same animation. It runs on the world's scaled
/// clock, after the frame's updates. If its target is destroyed, the tween ends and calls only OnKill.
///
///     Fade(group, 1, 0.45f).OnComplete([this] { Ready(); });
///     Move(card, place, 0.5f).SetEase(Ease::OutBack).SetDelay(0.2f);
class Tween {
public:
    /// Creates an empty tween, which has already ended. All functions can be called on it but do nothing.
    Tween() = default;
    /// Creates a tween of any kind. `begin` is called once at the start, to store the initial value. `apply` is called
    /// in each frame with the eased progress.
    Tween(Object* target, float seconds, std::function<void()> begin, std::function<void(float)> apply);

    // Settings. Change them before the tween's first frame.
    Tween& SetEase(Ease ease, float strength = 1.70158f);
    Tween& SetEase(Curve curve);
    Tween& SetDelay(float seconds);
    /// Sets how often the tween plays; -1 repeats it forever.
    Tween& SetLoops(int count, LoopType type = LoopType::Restart);
    /// Uses real time, which the time scale doesn't affect.
    Tween& SetUnscaled(bool value = true);
    /// Ends the tween when this object is destroyed, and lets KillTweens(target) find it.
    Tween& SetTarget(Object& target);

    Tween& OnStart(std::function<void()> action);
    Tween& OnUpdate(std::function<void()> action);
    /// Called at the end of the last loop, and by Complete.
    Tween& OnComplete(std::function<void()> action);
    /// Called whenever the tween ends, after OnComplete.
    Tween& OnKill(std::function<void()> action);

    /// Returns true until the tween has ended, even while it is paused.
    bool IsActive() const;
    bool IsPlaying() const;
    /// Jumps to the end and calls OnComplete. A tween that repeats forever only stops.
    void Complete();
    /// Ends the tween without changing the current value.
    void Kill();
    void Pause();
    void Play();
    void Restart();
    float Elapsed() const;
    /// Total duration in seconds, with delay and loops. Infinite if the tween repeats forever.
    float Length() const;
    /// Returns a task that completes when the tween ends for any reason.
    Task<> Finished() const;

private:
    friend class Sequence;
    std::shared_ptr<Detail::TweenState> state;
};

/// Plays tweens and actions on one timeline, and controls the tweens that are added to it. Unless you set a target, the
/// sequence uses that of its first tween.
///
///     Sequence().Append(Fade(group, 1, 0.3f)).Wait(2).Append(Fade(group, 0, 0.3f)).Call([this] { Hide(); });
class Sequence : public Tween {
public:
    /// Starts by itself, after the updates of the current frame. Add all parts before that.
    Sequence();

    /// Adds a tween after everything else.
    Sequence& Append(Tween tween);
    /// Adds a tween that starts together with the last added tween.
    Sequence& Join(Tween tween);
    /// Adds a tween that starts at the given time of the sequence.
    Sequence& Insert(float seconds, Tween tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> action);
    Sequence& CallAt(float seconds, std::function<void()> action);
};

/// Animates any number. `get` is called once at the start, `set` in each frame.
Tween Animate(Object& target, std::function<float()> get, std::function<void(float)> set, float to, float seconds);

Tween Fade(CanvasGroup& group, float alpha, float seconds);
Tween Fade(Graphic& graphic, float alpha, float seconds);
Tween Tint(Graphic& graphic, Color color, float seconds);
Tween Fill(Image& image, float amount, float seconds);
Tween Slide(Slider& slider, float value, float seconds);
/// Counts in whole numbers.
Tween Count(Text& text, int64_t from, int64_t to, float seconds);

/// Move and MoveY use world space; MoveLocal… use the parent's space.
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
/// Rotates to an orientation, given as Euler angles in degrees, by the shortest way.
Tween Rotate(Entity& entity, Vector3 degrees, float seconds);
Tween RotateLocal(Entity& entity, Vector3 degrees, float seconds);

/// Rotates by the given angles around the entity's own axes. Angles above 360 give several turns.
Tween Turn(Entity& entity, Vector3 degrees, float seconds);

/// Pushes the value away and lets it swing back to where it was. `vibrato` is the number of swings per second,
/// `elasticity` (0 to 1) how far it swings past its starting point.
Tween PunchPosition(Entity& entity, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Entity& entity, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1);

/// Calls an action later, unless the target has been destroyed by then.
Tween CallLater(Object& target, float seconds, std::function<void()> action);

/// End all tweens of a target: KillTweens at their current values, CompleteTweens at their final ones.
void KillTweens(Object& target);
void CompleteTweens(Object& target);
bool IsTweening(const Object& target);

}  // namespace Engine
