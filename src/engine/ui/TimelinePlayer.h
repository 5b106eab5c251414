#pragma once

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// Plays a timeline of animations and signals from the content file timelines/<Name>.json. Without a file, it only
/// waits for its duration.
class TimelinePlayer final : public Component {
public:
    /// What happens at the end of the timeline.
    enum class AtEnd : uint8_t { Stop, Hold, Loop };

    /// Called when the timeline stops, at its end or by Stop. With AtEnd::Hold or AtEnd::Loop, it doesn't stop at its
    /// end.
    Event<TimelinePlayer&> OnStopped;
    /// Called for each signal, even if SetTime has skipped it.
    Event<const std::string&> OnSignal;

    /// Starts at the current time: 0, unless SetTime was called.
    void Play();
    void Stop();
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    bool IsPlaying() const { return playing; }
    /// Current time in seconds. If it is set to the end, the timeline stops in the next frame, unless it holds or
    /// loops.
    double Time() const { return time; }
    void SetTime(double value);
    double Duration() const;
    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }
    AtEnd GetAtEnd() const { return atEnd; }
    void SetAtEnd(AtEnd value) { atEnd = value; }
    void SetClip(AnimationClip value);

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Load();
    void RaiseSignals(double until);

    std::string timeline;
    AnimationClip clip;
    ClipPlayer player;
    double time = 0, duration = 1;
    /// Time up to which signals have been reported.
    double signalled = -1;
    float speed = 1;
    AtEnd atEnd = AtEnd::Stop;
    bool playOnEnable = false, playing = false, paused = false, loaded = false;
};

}  // namespace Engine
