#pragma once

#include <string>

#include "engine/generate/Sounds.h"

namespace Engine {

/// How somebody of content/audio/Speakers.json talks, and what he can say.
struct Speaker {
    enum class Voice { Woman, Man, Scot };

    Voice voice = Voice::Woman;
    /// Hertz, on average; 0: the voice's own.
    float pitch = 0;
    float speed = 1;
    /// Over the air, with a narrow band and some noise.
    bool radio = false;
    /// By name; punctuation makes pauses.
    OrderedMap<std::string, std::string> lines;

    void Describe(Fields& fields);
};

/// Takes some hundredths of a second; any thread may call it.
SoundSamples Speak(const Speaker& speaker, const std::string& text);

/// About how long that will be.
float SecondsToSay(const Speaker& speaker, const std::string& text);

}  // namespace Engine
