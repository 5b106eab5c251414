#pragma once

#include "engine/audio/Audio.h"

namespace Engine {

/// Records for tests which functions of a world's Audio are called, and what the player would hear.
class AudioRecording {
public:
    explicit AudioRecording(World& world);

    /// Returns the numbers of the events that were posted since the last call.
    std::vector<uint32_t> TakeEvents();
    /// Returns descriptions of all calls since the last one, with the entities' names: "event 42 on Jet", "switch item
    /// gold on Jet", "state music_state hangar", "parameter speed 0.5 on Jet", "load bank combat".
    std::vector<std::string> TakeCalls();

    /// Starts to record the samples that the player would hear. Works without loudspeakers. From now on, a frame that
    /// starts a sound waits until the sound is generated, so that the recording is the same on every computer.
    void StartTape();
    /// Returns the samples since the last call: left and right alternate, in [-1, 1].
    std::vector<float> TakeTape();

private:
    Audio& audio;
    std::vector<uint32_t> events;
    std::vector<std::string> calls;
    Subscription subscription;
};

}  // namespace Engine
