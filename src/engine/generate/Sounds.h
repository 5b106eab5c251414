#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Engine {

/// One voice of a sound. Times are seconds, frequencies hertz; 0 leaves a feature out.
struct SoundLayer {
    enum class Wave { Sine, Triangle, Saw, Square, Noise };

    Wave wave = Wave::Sine;
    float volume = 1;
    /// From -1 (left) to 1 (right).
    float pan = 0;
    float frequency = 440;
    /// The frequency glides to this one while the layer (or a note) lasts.
    float glideTo = 0;
    /// Several waves side by side, spread over this many semitones.
    int voices = 1;
    float spread = 0.2f;
    /// Semitones up and down, and how often a second.
    float vibrato = 0, vibratoRate = 5;
    /// How much softer it gets (0 to 1), and how often a second.
    float tremolo = 0, tremoloRate = 5;

    float start = 0;
    /// Until the sound's end when 0.
    float length = 0;
    float attack = 0.002f, release = 0.01f;
    /// It has lost half its strength after this time, and so on.
    float decay = 0;

    /// What lies above the one and below the other is taken away; the first glides.
    float lowPass = 0, lowPassTo = 0, highPass = 0;
    /// Above 0 a rough edge.
    float drive = 0;

    /// Plays notes instead of one tone, again and again until the end: "A2 . C3+E3 x -", each a beat long. A dot is a
    /// rest, a dash holds the note before it, + joins the tones of a chord, x is the layer's own frequency.
    std::string notes;
    float beat = 0.25f;

    void Describe(Fields& fields);
};

/// How a sound is made.
struct SoundRecipe {
    float seconds = 1;
    /// It can be repeated without a seam.
    bool loop = false;
    /// The highest peak, 0 to 1.
    float peak = 0.8f;
    /// How much of it comes back from walls and hills, 0 to 1.
    float room = 0;
    std::vector<SoundLayer> layers;

    void Describe(Fields& fields);
};

struct SoundSamples {
    static constexpr int Rate = 44100;

    /// 1, or 2 with the left sample first.
    int channels = 1;
    bool loop = false;
    std::vector<int16_t> samples;

    float Seconds() const { return float(samples.size()) / float(channels * Rate); }
};

SoundSamples MakeSound(const SoundRecipe& recipe);

}  // namespace Engine
