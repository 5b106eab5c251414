#pragma once

#include "engine/audio/Audio.h"

namespace Engine {

/// Keeps what a world asks of its sounds, for tests.
class AudioRecording {
public:
    explicit AudioRecording(World& world);

    /// The events posted since the last call.
    std::vector<uint32_t> TakeEvents();
    /// All calls since the last one, with the names of their entities: "event 42 on Jet", "switch item gold on Jet",
    /// "state music_state hangar", "parameter speed 0.5 on Jet", "load bank combat".
    std::vector<std::string> TakeCalls();

    /// Mixes the world's sounds as its time passes, also without loudspeakers. Frames wait until sounds are made.
    void StartTape();
    /// What was heard since the last call, left and right in turn, from -1 to 1.
    std::vector<float> TakeTape();

private:
    Audio& audio;
    std::vector<uint32_t> events;
    std::vector<std::string> calls;
    Subscription subscription;
};

}  // namespace Engine
