#pragma once

#include "engine/audio/Mixer.h"

namespace Engine {

/// Plays the output of a mixer on the computer's loudspeakers, on a separate thread.
class Speakers {
public:
    explicit Speakers(Mixer& mixer) : mixer(mixer) {}
    ~Speakers() { Close(); }
    Speakers(const Speakers&) = delete;
    Speakers& operator=(const Speakers&) = delete;

    /// Returns false and logs a warning if there are no loudspeakers.
    bool Open();
    /// Opens the loudspeakers again if the computer's sound service has ended. Call it every frame, with the time in
    /// seconds.
    void KeepOpen(double now);
    /// Stays true while the sound service is away.
    bool Opened() const { return opened; }
    /// True if the mixer's output is being played, or would be if it weren't paused.
    bool Connected() const { return device != 0; }
    void Pause(bool paused);

private:
    bool Connect();
    void Close();

    Mixer& mixer;
    uint32_t device = 0;
    bool opened = false, paused = false;
    double nextTry = 0;
};

}  // namespace Engine
