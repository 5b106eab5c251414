#pragma once

#include "engine/audio/Mixer.h"

namespace Engine {

/// Takes a mixer's samples to the machine's loudspeakers, on a thread of its own.
class Speakers {
public:
    explicit Speakers(Mixer& mixer) : mixer(mixer) {}
    ~Speakers();
    Speakers(const Speakers&) = delete;
    Speakers& operator=(const Speakers&) = delete;

    /// False, with a line in the log, when there are none.
    bool Open();
    bool Opened() const { return device != 0; }
    void Pause(bool paused);

private:
    Mixer& mixer;
    uint32_t device = 0;
};

}  // namespace Engine
