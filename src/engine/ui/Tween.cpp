/*
 * Computes easing curves and plays tweens and sequences on a world's clock. A new tween registers
 * with the world's TweenRunner, which advances it once per run: elapsed time becomes a loop and a
 * share of that loop, the ease bends the share, and the result goes to `apply` or, in a sequence,
 * to the parts. Adding a tween to a sequence takes it away from the runner, so that only the
 * sequence moves it. Tween and Sequence are thin handles to a shared TweenState, which ends once
 * and then drops its actions.
 */
#include "engine/ui/Tween.h"

#include <limits>

#include "engine/world/World.h"

namespace Engine {

// Eases

namespace {
float EaseOutBounce(float t) {
    // Four arcs, each a quarter as high as the one before.
    constexpr float Width = 2.75f, Steepness = 7.5625f;
    // Positions are in units of 1 / 2.75, and 7.5625 is 2.75 squared, so an arc rises by its
    // squared distance from the middle. The second one starts at (1 - 1.5)² + 0.75 = 1, where the
    // first one ended.
    for (auto [end, middle, low] : {std::array{1.0f, 0.0f, 0.0f}, std::array{2.0f, 1.5f, 0.75f},
                                    std::array{2.5f, 2.25f, 0.9375f}, std::array{2.75f, 2.625f, 0.984375f}}) {
        if (t <= end / Width) return Steepness * (t - middle / Width) * (t - middle / Width) + low;
    }
    return 1;
}

/// Returns the In variant of an ease. The Out and InOut variants are derived from it.
float EaseIn(Ease family, float t, float strength) {
    switch (family) {
        case Ease::InSine:
            return 1 - std::cos(t * Pi / 2);
        case Ease::InQuad:
            return t * t;
        case Ease::InCubic:
            return t * t * t;
        case Ease::InQuart:
            return t * t * t * t;
        case Ease::InQuint:
            return t * t * t * t * t;
        case Ease::InExpo:
            // The formula gives about 0.001 at t = 0, so the start is set to exactly 0.
            return t <= 0 ? 0 : t >= 1 ? 1 : std::exp2(10 * (t - 1));
        case Ease::InCirc:
            return 1 - std::sqrt(1 - t * t);
        case Ease::InBack:
            // Negative while t is below strength / (strength + 1), about 0.63 by default: the
            // value first moves away from its goal.
            return t * t * ((strength + 1) * t - strength);
        case Ease::InElastic:
            if (t <= 0 || t >= 1) return t;
            return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
        case Ease::InBounce:
            return 1 - EaseOutBounce(1 - t);
        default:
            return t;
    }
}

float FlashAt(float t, float strength) {
    float flashes = std::max(1.0f, std::round(strength)), turn = t * flashes;
    // The limit keeps t = 1 in the last swing. With 3 swings, t = 1 gives number 2 and share 1, so
    // the result is 1; with 2 swings it gives number 1 and the result is 0.
    float number = std::min(std::floor(turn), flashes - 1), share = turn - number;
    return int(number) % 2 == 0 ? share : 1 - share;
}
}  // namespace

float Evaluate(Ease ease, float t, float strength) {
    if (ease == Ease::None) return 1;
    if (ease == Ease::Linear) return t;
    if (ease >= Ease::Flash) {
        float slowed = t;
        if (ease == Ease::InFlash) slowed = t * t;
        if (ease == Ease::OutFlash) slowed = t * (2 - t);
        if (ease == Ease::InOutFlash) slowed = Evaluate(Ease::InOutQuad, t);
        return FlashAt(slowed, strength);
    }
    // Relies on the order of the enum: from InSine on, each family lists In, Out, InOut. OutQuad
    // has place 4, so 4 % 3 = 1 selects the Out variant and one step back gives InQuad. At t = 0.5
    // the result is 1 - 0.5² = 0.75.
    int place = int(ease) - int(Ease::InSine);
    Ease family = Ease(int(ease) - place % 3);
    if (place % 3 == 0) return EaseIn(family, t, strength);
    if (place % 3 == 1) return 1 - EaseIn(family, 1 - t, strength);
    return t < 0.5f ? EaseIn(family, t * 2, strength) / 2 : 1 - EaseIn(family, 2 - t * 2, strength) / 2;
}

// Running

namespace Detail {
namespace {
constexpr double Forever = std::numeric_limits<double>::infinity();
/// Tolerance for rounding errors, which add up over the frames: a tween of 0.5 s must end in the frame at 0.5 s.
constexpr double Slack = 1e-5;

void CallEach(const std::vector<std::function<void()>>& actions) {
    for (size_t i = 0; i < actions.size(); ++i) {
        try {
            actions[i]();
        } catch (...) {
            // An exception must not keep the other actions from being called or stop the tween
            // halfway through its bookkeeping.
            LogCurrentException("in a tween's action");
        }
    }
}
}  // namespace

// The state behind all copies of a tween. The runner calls Advance, which adds up time and calls
// Show; a sequence calls Show on its parts directly, with times that may also go backwards.
// `finished` means that the end is being shown and can be undone, while `over` is final.
struct TweenState : std::enable_shared_from_this<TweenState> {
    /// A part of a sequence: a tween or an action.
    struct Part {
        // In seconds from the start of a sequence's loop, without the sequence's own delay.
        double at;
        std::shared_ptr<TweenState> tween;
        std::function<void()> action;
    };

    Ref<Object> target;
    // Tells a tween that never had a target from one whose target has been destroyed, since
    // `target` is null in both cases.
    bool hasTarget = false;
    double seconds = 0, delay = 0;
    int loops = 1;
    LoopType loopType = LoopType::Restart;
    Ease ease = Ease::OutQuad;
    float strength = 1.70158f;
    std::optional<Curve> curve;
    bool unscaled = false;
    std::function<void()> begin;
    std::function<void(float)> apply;
    std::vector<std::function<void()>> onStart, onUpdate, onComplete, onKill;
    std::vector<TaskSource<>> waiting;
    bool isSequence = false;
    std::vector<Part> parts;  // sorted by time
    double lastPartAt = 0;

    World* world = nullptr;
    bool running = false;  // by the TweenRunner; false for parts of a sequence
    bool begun = false, finished = false, over = false, paused = false, showing = false;
    double elapsed = 0, lastTime = 0;
    double shown = -1;  // for sequences: time up to which the parts have been shown
    int shownLoop = 0;

    // The delay counts once, not per loop: a delay of 0.2 s and 3 loops of 0.5 s give 1.7 s.
    double Length() const { return loops < 0 ? Forever : delay + seconds * loops; }
    double Now() const { return unscaled ? world->Time().UnscaledNow() : world->Time().Now(); }
    bool TargetGone() const { return hasTarget && !target; }

    void Advance() {
        // lastTime moves on even while the tween is paused, so the pause isn't added to the
        // elapsed time later.
        double now = Now(), passed = now - std::exchange(lastTime, now);
        if (TargetGone()) return End();
        if (paused || showing) return;
        elapsed += std::max(passed, 0.0);
        Show(elapsed);
        // Only the runner's tweens end here. A finished part of a sequence stays usable, because
        // the next loop may rewind it or play it backwards.
        if (finished && !over) End();
    }

    /// Shows the state at a time, which includes the delay.
    void Show(double time) {
        if (over || TargetGone()) return;
        bool nested = std::exchange(showing, true);  // an action may cause another call of this function
        ShowValues(time);
        bool atEnd = time >= Length() - Slack;
        // Calls the actions only on the step from unfinished to finished. Showing an earlier time
        // clears the flag, so a part can complete again in a later loop.
        if (!std::exchange(finished, atEnd) && atEnd && !over) CallEach(onComplete);
        showing = nested;
    }

    void ShowValues(double time) {
        double since = time - delay;
        // Before its first start, a waiting tween leaves the value alone. Once begun, a time
        // within the delay shows the start value instead.
        if (since < 0 && !begun) return;
        since = std::max(since, 0.0);
        if (!begun) {
            begun = true;
            if (begin) begin();
            CallEach(onStart);
        }
        int loop = 0;
        double within = seconds;
        if (seconds > 0) {
            // With 0.5 s per loop, 1.2 s gives loop 2 and 0.2 s within it. At the very end of 2
            // loops, 1.0 s would give loop 2; the limit makes it loop 1 with the full 0.5 s, so
            // the tween stops at its end rather than at a new start. The cap of 1e9 keeps the
            // conversion to int in range.
            loop = int(std::min(std::floor((since + Slack) / seconds), 1e9));
            if (loops > 0) loop = std::min(loop, loops - 1);
            within = std::clamp(since - loop * seconds, 0.0, seconds);
            if (seconds - within < Slack) within = seconds;
        }
        float share = seconds > 0 ? float(within / seconds) : 1;
        if (loopType == LoopType::Yoyo && loop % 2 != 0) share = 1 - share;
        float eased = curve ? curve->At(share) : Evaluate(ease, share, strength);
        if (isSequence) {
            // The limits keep an ease that overshoots from leaving the sequence's timeline.
            ShowParts(loop, std::clamp(double(eased), 0.0, 1.0) * seconds);
        } else if (apply) {
            apply(eased);
        }
        if (!over) CallEach(onUpdate);
    }

    void ShowParts(int loop, double to) {
        if (loop > shownLoop && loopType == LoopType::Restart) {
            // Plays the rest of the old loop first, so that its last actions aren't lost when a
            // frame crosses the border.
            Forwards(seconds);
            // Goes from last to first, so that the earliest part sets its start value last. If two
            // parts move the same value from 0 to 1 and from 1 to 2, this leaves 0.
            for (auto part = parts.rbegin(); part != parts.rend() && !over; ++part) {
                if (part->tween) part->tween->Rewind();
            }
            // A negative time lets actions at 0 run again in the new loop.
            shown = -1;
        } else if (loop > shownLoop) {
            // The direction has changed since the last call: first goes to the end at which it changed.
            shownLoop % 2 == 0 ? Forwards(seconds) : Backwards(0);
        }
        shownLoop = loop;
        to >= shown ? Forwards(to) : Backwards(to);
    }

    void Forwards(double to) {
        double from = std::exchange(shown, to);
        for (size_t i = 0; i < parts.size() && !over && !TargetGone(); ++i) {
            Part& part = parts[i];
            if (part.at > to + Slack) break;
            if (part.action) {
                // Runs actions after `from` and up to `to`: one at 1.0 runs on the way from 0.9 to
                // 1.1, but not again from 1.1 on. The same Slack on both borders prevents a second
                // call after a rounding error.
                if (part.at > from + Slack || from < 0) CallEach({part.action});
            } else if (part.at + part.tween->Length() >= from - Slack) {
                part.tween->Show(to - part.at);
            }
        }
    }

    void Backwards(double to) {
        double from = std::exchange(shown, to);
        for (size_t i = parts.size(); i-- > 0 && !over && !TargetGone();) {
            Part& part = parts[i];
            // Skips parts that weren't reached yet, and all actions, which run only forwards.
            if (part.at > from + Slack || !part.tween) continue;
            // A part that starts after `to` is put back to its own start by the time 0.
            if (part.at + part.tween->Length() >= to) part.tween->Show(std::max(to - part.at, 0.0));
        }
    }

    /// Restores the initial state without calling any actions.
    void Rewind() {
        finished = false;
        shown = -1;
        shownLoop = 0;
        // `begun` stays set, so `begin` isn't called again and can't store a changed value as the
        // initial one.
        if (!begun || TargetGone()) return;
        if (isSequence) {
            for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
                if (part->tween) part->tween->Rewind();
            }
        } else if (apply) {
            // Evaluate returns 1 for Ease::None at any time, so its start needs a case of its own.
            apply(curve ? curve->At(0) : ease == Ease::None ? 0 : Evaluate(ease, 0, strength));
        }
    }

    /// Jumps to the final state, unless the tween repeats forever, and ends it.
    void Complete() {
        auto keep = shared_from_this();
        // The final state is that of the last loop: with 2 Yoyo loops it is the start value. Show
        // also begins a tween that is still in its delay.
        if (loops > 0) Show(elapsed = Length());
        End();
    }

    void End() {
        // Set before any action is called, so an action that ends the tween again returns here.
        if (std::exchange(over, true)) return;
        auto keep = shared_from_this();
        CallEach(onKill);
        for (auto& part : parts) {
            if (part.tween) part.tween->End();
        }
        for (auto& task : waiting) task.Complete();
        // Releases the actions now, because other code may keep the tween for long.
        if (showing) return;
        // Moves everything into a local first, so the members are already empty when the captured
        // objects are destroyed. While Show is running this is skipped, because one of these
        // functions may be the caller.
        auto actions = std::tuple(std::move(begin), std::move(apply), std::move(onStart), std::move(onUpdate),
                                  std::move(onComplete), std::move(onKill), std::move(parts));
    }
};

/// Runs all tweens of a world, except those that belong to a sequence.
class TweenRunner {
public:
    explicit TweenRunner(World& world) {
        FindSystem(world.Loop(), typeid(Phase::RunTweens))->update = [this] { Run(); };
    }

    void Add(const std::shared_ptr<TweenState>& tween) {
        tween->lastTime = tween->Now();
        if (!std::exchange(tween->running, true)) tweens.push_back(tween);
    }

    void Run() {
        // The count is taken beforehand, so tweens created by an action wait for the next run.
        // Each pointer is copied because such an addition can move the vector's contents.
        for (size_t i = 0, count = tweens.size(); i < count; ++i) {
            auto tween = tweens[i];
            if (tween->running && !tween->over) tween->Advance();
        }
        std::erase_if(tweens, [](auto& tween) {
            // Also drops tweens that a sequence has taken over, without ending them.
            if (!tween->over && tween->running) return false;
            tween->running = false;
            return true;
        });
    }

    // Returns copies, so callers can end the tweens while looping. Parts of a sequence aren't
    // found, only the sequence itself.
    std::vector<std::shared_ptr<TweenState>> Of(const Object& target) const {
        std::vector<std::shared_ptr<TweenState>> found;
        for (auto& tween : tweens) {
            if (tween->running && !tween->over && tween->target.Get() == &target) found.push_back(tween);
        }
        return found;
    }

private:
    std::vector<std::shared_ptr<TweenState>> tweens;
};
}  // namespace Detail

namespace {
const WorldLocal<Detail::TweenRunner> runner;
}

Tween::Tween(Object* target, float seconds, std::function<void()> begin, std::function<void(float)> apply)
    : state(std::make_shared<Detail::TweenState>()) {
    state->world = &World::Current();
    state->target = target;
    state->hasTarget = target != nullptr;
    state->seconds = std::max(seconds, 0.0f);
    state->begin = std::move(begin);
    state->apply = std::move(apply);
    runner->Add(state);
}

Tween& Tween::SetEase(Ease ease, float strength) {
    if (!state) return *this;
    state->ease = ease;
    state->strength = strength;
    state->curve.reset();
    // Without a duration, the tween reaches its end as soon as the delay is over.
    if (ease == Ease::None) state->seconds = 0;
    return *this;
}
Tween& Tween::SetEase(Curve curve) {
    if (state) state->curve = std::move(curve);
    return *this;
}
Tween& Tween::SetDelay(float seconds) {
    if (state) state->delay = std::max(seconds, 0.0f);
    return *this;
}
Tween& Tween::SetLoops(int count, LoopType type) {
    if (!state) return *this;
    // A count of 0 plays once, and any negative count repeats forever.
    state->loops = count < 0 ? -1 : std::max(count, 1);
    state->loopType = type;
    return *this;
}
Tween& Tween::SetUnscaled(bool value) {
    if (!state) return *this;
    state->unscaled = value;
    // The two clocks can differ widely; without a new reading, the difference would count as
    // elapsed time.
    state->lastTime = state->Now();
    return *this;
}
Tween& Tween::SetTarget(Object& target) {
    if (!state) return *this;
    state->target = &target;
    state->hasTarget = true;
    return *this;
}

Tween& Tween::OnStart(std::function<void()> action) {
    if (state) state->onStart.push_back(std::move(action));
    return *this;
}
Tween& Tween::OnUpdate(std::function<void()> action) {
    if (state) state->onUpdate.push_back(std::move(action));
    return *this;
}
Tween& Tween::OnComplete(std::function<void()> action) {
    if (state) state->onComplete.push_back(std::move(action));
    return *this;
}
Tween& Tween::OnKill(std::function<void()> action) {
    if (state) state->onKill.push_back(std::move(action));
    return *this;
}

bool Tween::IsActive() const {
    return state && !state->over && !state->TargetGone();
}
bool Tween::IsPlaying() const {
    return IsActive() && !state->paused;
}
void Tween::Complete() {
    if (IsActive()) state->Complete();
}
void Tween::Kill() {
    // An OnKill action may destroy this handle, so a copy keeps the state alive.
    auto keep = state;
    if (keep) keep->End();
}
void Tween::Pause() {
    if (state) state->paused = true;
}
void Tween::Play() {
    if (state) state->paused = false;
}
void Tween::Restart() {
    if (!IsActive()) return;
    // The delay runs again, but OnStart isn't called a second time.
    state->Rewind();
    state->elapsed = 0;
    state->paused = false;
}
float Tween::Elapsed() const {
    return state ? float(state->elapsed) : 0;
}
float Tween::Length() const {
    return state ? float(state->Length()) : 0;
}
Task<> Tween::Finished() const {
    TaskSource<> source;
    if (IsActive())
        state->waiting.push_back(source);
    else
        source.Complete();
    return source.GetTask();
}

// Sequences

Sequence::Sequence() : Tween(nullptr, 0, {}, {}) {
    state->isSequence = true;
    state->ease = Ease::Linear;
}

Sequence& Sequence::Insert(float seconds, Tween tween) {
    auto& added = tween.state;
    if (!added || added->over) return *this;
    // Makes the runner drop the tween, which would otherwise be advanced twice.
    added->running = false;
    double length = added->Length();
    if (!std::isfinite(length)) {
        Log(LogLevel::Warning, "a tween that repeats forever runs only once in a sequence");
        added->loops = 1;
        length = added->Length();
    }
    if (!state->hasTarget && added->hasTarget) {
        state->target = added->target;
        state->hasTarget = true;
    }
    double at = state->lastPartAt = std::max(seconds, 0.0f);
    // Finds the place after all parts with the same time, so these keep the order in which they
    // were added.
    auto place = std::upper_bound(state->parts.begin(), state->parts.end(), at,
                                  [](double wanted, auto& part) { return wanted < part.at; });
    state->parts.insert(place, {at, added, {}});
    state->seconds = std::max(state->seconds, at + length);
    return *this;
}
Sequence& Sequence::Append(Tween tween) {
    return Insert(float(state->seconds), std::move(tween));
}
Sequence& Sequence::Join(Tween tween) {
    return Insert(float(state->lastPartAt), std::move(tween));
}
Sequence& Sequence::Wait(float seconds) {
    // A Join after Wait therefore starts together with the wait. After a tween of 0.3 s, Wait(2)
    // makes the next Append start at 2.3 s.
    state->lastPartAt = state->seconds;
    state->seconds += double(std::max(seconds, 0.0f));
    return *this;
}
Sequence& Sequence::Call(std::function<void()> action) {
    return CallAt(float(state->seconds), std::move(action));
}
Sequence& Sequence::CallAt(float seconds, std::function<void()> action) {
    double at = std::max(seconds, 0.0f);
    auto place = std::upper_bound(state->parts.begin(), state->parts.end(), at,
                                  [](double wanted, auto& part) { return wanted < part.at; });
    // lastPartAt stays as it is, so a Join after a call still refers to the last tween or wait.
    state->parts.insert(place, {at, nullptr, std::move(action)});
    state->seconds = std::max(state->seconds, at);
    return *this;
}

// All tweens of a target

void KillTweens(Object& target) {
    for (auto& tween : runner->Of(target)) tween->End();
}
void CompleteTweens(Object& target) {
    for (auto& tween : runner->Of(target)) {
        // An action of one tween may have ended another one in the list.
        if (!tween->over) tween->Complete();
    }
}
bool IsTweening(const Object& target) {
    return !runner->Of(target).empty();
}

}  // namespace Engine
