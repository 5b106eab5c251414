#pragma once

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// Plays a timeline: a scripted run of movements and signals, from the content file timelines/<Name>.json. Without one
/// it lets its duration pass.
class TimelinePlayer final : public Component {
public:
    /// What happens at the end.
    enum class AtEnd : uint8_t { Stop, Hold, Loop };

    /// Stopped, by itself or by Stop. One that holds or loops never stops by itself.
    Event<TimelinePlayer&> OnStopped;
    /// Those that a jump forwards passes over are raised too.
    Event<const std::string&> OnSignal;

    /// From the time that was set, else from the beginning.
    void Play();
    void Stop();
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    bool IsPlaying() const { return playing; }
    /// In seconds. A timeline that is set to its end stops in the next frame, unless it holds or loops.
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
    /// Signals up to here were raised.
    double signalled = -1;
    float speed = 1;
    AtEnd atEnd = AtEnd::Stop;
    bool playOnEnable = false, playing = false, paused = false, loaded = false;
};

}  // namespace Engine
