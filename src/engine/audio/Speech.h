#pragma once

#include <string>

#include "engine/generate/Sounds.h"

namespace Engine {

/// A character from content/audio/Speakers.json: how they talk, and what they can say.
struct Speaker {
    enum class Voice { Woman, Man, Scot };

    Voice voice = Voice::Woman;
    /// Average pitch in hertz; 0 keeps the voice's own.
    float pitch = 0;
    float speed = 1;
    /// If true, the voice sounds like a radio message, with a narrow range of frequencies and some noise.
    bool radio = false;
    /// The texts that the character can say, by name. Punctuation makes pauses.
    OrderedMap<std::string, std::string> lines;

    void Describe(Fields& fields);
};

/// Generates speech. Takes a few hundredths of a second. May be called from any thread.
SoundSamples Speak(const Speaker& speaker, const std::string& text);

/// Estimates how long the speech will be.
float SecondsToSay(const Speaker& speaker, const std::string& text);

}  // namespace Engine
