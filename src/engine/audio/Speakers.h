#pragma once

#include "engine/audio/Mixer.h"

namespace Engine {

/// Plays the output of a mixer on the computer's loudspeakers, on a separate thread.
class Speakers {
public:
    explicit Speakers(Mixer& mixer) : mixer(mixer) {}
    ~Speakers();
    Speakers(const Speakers&) = delete;
    Speakers& operator=(const Speakers&) = delete;

    /// Returns false and logs a warning if there are no loudspeakers.
    bool Open();
    bool Opened() const { return device != 0; }
    void Pause(bool paused);

private:
    Mixer& mixer;
    uint32_t device = 0;
};

}  // namespace Engine
