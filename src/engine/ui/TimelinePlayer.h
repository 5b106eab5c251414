#pragma once

#include "engine/base/Event.h"
#include "engine/ui/AnimationClip.h"

namespace Engine {

/// Plays a timeline: a scripted sequence of movements and signals, from the content file timelines/<Name>.json. Without
/// one it does nothing for its duration.
class TimelinePlayer final : public Component {
public:
    /// What happens at the end.
    enum class AtEnd : uint8_t { Stop, Hold, Loop };

    Event<TimelinePlayer&> OnPlayed;
    /// Stopped by itself or by Stop. A timeline that holds never stops by itself.
    Event<TimelinePlayer&> OnStopped;
    Event<const std::string&> OnSignal;

    void Play();
    void Stop();
    void Pause();
    void Resume();
    bool IsPlaying() const { return playing; }
    /// In seconds. Setting it shows that moment; one at the end ends a timeline that doesn't hold.
    double Time() const { return time; }
    void SetTime(double value);
    double Duration() const;
    void SetDuration(double value) { duration = value; }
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
    void Show(double from);

    std::string timeline;
    AnimationClip clip;
    ClipPlayer player;
    double time = 0, duration = 1;
    float speed = 1;
    AtEnd atEnd = AtEnd::Stop;
    bool playOnEnable = false, playing = false, paused = false, loaded = false, bound = false;
};

}  // namespace Engine
