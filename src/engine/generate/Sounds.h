#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Engine {

/// One voice of a generated sound. Times are in seconds and frequencies in hertz. Effects whose value is 0 are switched
/// off.
struct SoundLayer {
    enum class Wave { Sine, Triangle, Saw, Square, Noise };

    Wave wave = Wave::Sine;
    float volume = 1;
    /// Position from -1 (left) to 1 (right).
    float pan = 0;
    float frequency = 440;
    /// Frequency that the tone reaches at the end of the layer or note.
    float glideTo = 0;
    /// Number of waves that play together, and the range in semitones over which their frequencies are spread.
    int voices = 1;
    float spread = 0.2f;
    /// Largest change of the frequency in semitones, and oscillations per second.
    float vibrato = 0, vibratoRate = 5;
    /// Largest reduction of the volume, from 0 to 1, and oscillations per second.
    float tremolo = 0, tremoloRate = 5;

    float start = 0;
    /// If 0, the layer lasts until the end of the sound.
    float length = 0;
    float attack = 0.002f, release = 0.01f;
    /// Half-life of the volume in seconds.
    float decay = 0;

    /// lowPass removes higher frequencies and can change to lowPassTo while the layer plays. highPass removes lower
    /// ones.
    float lowPass = 0, lowPassTo = 0, highPass = 0;
    /// Amount of distortion.
    float drive = 0;

    /// Notes to play instead of a single tone, such as "A2 . C3+E3 x -". Each takes one beat. In a loop, they repeat
    /// until the end of the sound. "." is a rest, "-" holds the previous note, "+" joins notes into a chord, and "x" is
    /// the layer's own frequency.
    std::string notes;
    /// Seconds per note.
    float beat = 0.25f;

    void Describe(Fields& fields);
};

/// Describes how a sound is generated.
struct SoundRecipe {
    float seconds = 1;
    /// If true, the end fits the beginning, so that the sound can be repeated without a click.
    bool loop = false;
    /// Largest amplitude of the finished sound, from 0 to 1.
    float peak = 0.8f;
    /// Strength of the reverb, from 0 to 1.
    float room = 0;
    std::vector<SoundLayer> layers;

    void Describe(Fields& fields);
};

/// A finished sound as 16-bit samples.
struct SoundSamples {
    static constexpr int Rate = 44100;

    /// 1 or 2. For stereo, left and right samples alternate, left first.
    int channels = 1;
    bool loop = false;
    std::vector<int16_t> samples;

    float Seconds() const { return float(samples.size()) / float(channels * Rate); }
};

SoundSamples MakeSound(const SoundRecipe& recipe);

}  // namespace Engine
