/*
 * Advances a clip with the world's time, applies it each frame and reports the signals it passes.
 * The clip is loaded on first need by Play or Duration, unless SetClip has supplied one.
 */
#include "engine/ui/TimelinePlayer.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<TimelinePlayer> registered;
}

void TimelinePlayer::Load() {
    // Set before reading, so a file that fails is not tried again.
    if (std::exchange(loaded, true) || timeline.empty()) return;
    try {
        ReadJson(ContentJson("timelines/" + timeline), clip);
    } catch (const std::exception& error) {
        Log(LogLevel::Error, Owner().Path() + ": " + error.what());
    }
}

void TimelinePlayer::SetClip(AnimationClip value) {
    loaded = true;
    clip = std::move(value);
    player.Bind(clip, Owner());
}

double TimelinePlayer::Duration() const {
    const_cast<TimelinePlayer*>(this)->Load();
    float length = clip.Length();
    return length > 0 ? double(length) : duration;
}

void TimelinePlayer::Play() {
    Load();
    paused = false;
    if (playing && time < Duration()) return;
    if (atEnd != AtEnd::Stop && time >= Duration()) time = 0;
    playing = true;
    // Signals count only if they lie after this time, so -1 includes those at exactly 0. Starting
    // at 2 leaves out signals up to 2.
    signalled = time > 0 ? time : -1;
    player.Bind(clip, Owner());
    player.Apply(float(time));
}

void TimelinePlayer::Stop() {
    bool was = std::exchange(playing, false);
    time = 0;
    if (was) OnStopped(*this);
}

void TimelinePlayer::SetTime(double value) {
    value = std::clamp(value, 0.0, Duration());
    // After a jump back, signals behind the new time are reported again. A jump forward leaves the
    // mark, so skipped ones follow in the next frame.
    if (value < time) signalled = value;
    time = value;
    if (playing) player.Apply(float(time));
}

void TimelinePlayer::RaiseSignals(double until) {
    // Moves the mark before calling listeners, so that a listener's own SetTime is not
    // overwritten.
    double from = std::exchange(signalled, until);
    for (size_t i = 0; i < clip.signals.size(); ++i) {
        if (double(clip.signals[i].time) > from && double(clip.signals[i].time) <= until) {
            OnSignal(std::string(clip.signals[i].name));
        }
    }
}

void TimelinePlayer::Describe(Fields& fields) {
    fields("timeline", timeline)("duration", duration)("speed", speed)("atEnd", atEnd)("playOnEnable", playOnEnable);
}

void TimelinePlayer::OnEnable() {
    if (playOnEnable) Play();
}

void TimelinePlayer::OnDisable() {
    Stop();
}

void TimelinePlayer::OnFrame() {
    if (!playing || paused) return;
    double end = Duration();
    time += double(GetWorld().Time().Delta()) * double(speed);
    // Tolerates rounding errors, which add up over the frames.
    bool over = time >= end - 1e-5;
    // At 5.2 in a loop of 5 seconds, signals up to 5 are reported, the time becomes 0.2, and those
    // from 0 to 0.2 follow below.
    if (over && atEnd == AtEnd::Loop) {
        RaiseSignals(end);
        time = end > 0 ? std::fmod(time, end) : 0;
        signalled = -1;
        over = false;
    }
    time = std::min(time, end);
    player.Apply(float(over ? end : time));
    RaiseSignals(over ? end : time);
    // Checks again whether it is playing, because a listener may have stopped it during the
    // signals.
    if (over && playing && atEnd == AtEnd::Stop) Stop();
}

}  // namespace Engine
