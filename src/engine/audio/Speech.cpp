/*
 * Speaks a text with flite and makes it fit for the game. Speak sends the samples through a fixed
 * chain: Synthesise, Trim, Resample, RaiseTreble, then SendByRadio or ReduceBass, and finally
 * scaling to 16 bits with faded ends. The order matters: Trim's threshold relies on flite's 16-bit
 * amplitudes, and the final scaling evens out the different levels that the two filters leave.
 * Synthesise holds a lock because its voices are shared by all calls.
 */
#include "engine/audio/Speech.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <mutex>

#include <flite/flite.h>

extern "C" {
cst_voice* register_cmu_us_slt(const char*);
cst_voice* register_cmu_us_rms(const char*);
cst_voice* register_cmu_us_awb(const char*);
}

namespace Engine {
namespace {

constexpr float Rate = SoundSamples::Rate;

/// Speech with the sample rate of the synthesiser.
struct Speech {
    std::vector<float> samples;
    float rate = 0;
};

Speech Synthesise(const Speaker& speaker, const std::string& text) {
    static std::mutex lock;  // the voices keep state while they speak
    std::lock_guard guard(lock);
    // Both statics are set on the first call, in this order: flite is initialised before its
    // voices are registered.
    static const bool ready = flite_init() == 0;
    static cst_voice* const voices[] = {register_cmu_us_slt(nullptr), register_cmu_us_rms(nullptr),
                                        register_cmu_us_awb(nullptr)};
    // The number of speaker.voice is the index, so the order of the array above must match its
    // values.
    cst_voice* voice = voices[size_t(speaker.voice)];
    if (!ready || !voice) return {};
    // The stretch is the inverse of the speed: speed 2 gives 0.5, half the duration.
    feat_set_float(voice->features, "duration_stretch", 1 / Clamp(speaker.speed, 0.3f, 3.0f));
    if (speaker.pitch > 0) {
        feat_set_float(voice->features, "int_f0_target_mean", speaker.pitch);
    } else {
        // Features stay on the shared voice between calls. Without this, a speaker without a pitch
        // would get that of the previous speaker.
        feat_remove(voice->features, "int_f0_target_mean");
    }
    std::srand(1);  // the synthesiser takes its noise from std::rand, and a text should always sound the same
    cst_wave* wave = flite_text_to_wave(text.c_str(), voice);
    if (!wave) return {};
    Speech speech{{wave->samples, wave->samples + wave->num_samples}, float(wave->sample_rate)};
    delete_wave(wave);
    return speech;
}

/// Removes the silence at both ends.
void Trim(std::vector<float>& samples) {
    auto heard = [](float sample) { return std::fabs(sample) > 200; };
    // If no sample is loud enough, the search ends at the front and this erases everything, which
    // Speak then handles.
    samples.erase(std::find_if(samples.rbegin(), samples.rend(), heard).base(), samples.end());
    samples.erase(samples.begin(), std::find_if(samples.begin(), samples.end(), heard));
}

// Interpolates between neighbouring samples. At half the output rate, result[3] lies at 1.5,
// midway between samples 1 and 2. The speech must not be empty, or size() - 1 would wrap around.
std::vector<float> Resample(const Speech& speech) {
    std::vector<float> result(size_t(float(speech.samples.size()) / speech.rate * Rate));
    for (size_t i = 0; i < result.size(); ++i) {
        float at = float(i) * speech.rate / Rate;
        size_t first = size_t(at), second = std::min(first + 1, speech.samples.size() - 1);
        result[i] = Lerp(speech.samples[first], speech.samples[second], at - float(first));
    }
    return result;
}

// Returns the share of the distance to the current sample that a simple low-pass filter covers per
// step.
float LowPassCoefficient(float hertz) {
    return 1 - std::exp(-2 * Pi * hertz / Rate);
}

/// Raises consonants, which engines and wind would drown: frequencies far above 1500 Hz become four times as strong.
void RaiseTreble(std::vector<float>& samples) {
    float low = 0, open = LowPassCoefficient(1500);
    for (float& sample : samples) {
        low += (sample - low) * open;
        // Where low follows the sample, nothing changes; where it stays near 0, the sample becomes
        // 1 + 3 = 4 times as large.
        sample += 3 * (sample - low);
    }
}

/// Keeps the voice clear on small loudspeakers and beside engines, which drown low frequencies.
void ReduceBass(std::vector<float>& samples) {
    float low = 0, open = LowPassCoefficient(600);
    for (float& sample : samples) sample -= low += (sample - low) * open;
}

// Distorts the voice, adds hiss, then applies each filter twice to keep roughly 420 to 3000 Hz.
// The hiss is added before the filters so that it gets the same narrow sound. Its fixed seed keeps
// repeated results equal.
void SendByRadio(std::vector<float>& samples, float peak) {
    float low[2] = {}, high[2] = {}, lowOpen = LowPassCoefficient(3000), highOpen = LowPassCoefficient(420);
    uint32_t noise = 1;
    for (float& sample : samples) {
        noise = noise * 1664525 + 1013904223;
        float hiss = (float(noise >> 8) / float(1 << 24) - 0.5f) * 0.05f;
        float driven = std::tanh(sample / peak * 2.5f) + hiss;
        for (float& memory : low) driven = memory += (driven - memory) * lowOpen;
        for (float& memory : high) driven -= memory += (driven - memory) * highOpen;
        sample = driven;
    }
}

float PeakOf(const std::vector<float>& samples) {
    // Starts above zero because callers divide by the result.
    float peak = 1e-6f;
    for (float sample : samples) peak = std::max(peak, std::fabs(sample));
    return peak;
}

}  // namespace

void Speaker::Describe(Fields& fields) {
    fields("voice", voice)("pitch", pitch)("speed", speed)("radio", radio)("lines", lines);
}

SoundSamples Speak(const Speaker& speaker, const std::string& text) {
    Speech speech = Synthesise(speaker, text);
    Trim(speech.samples);
    // Covers failed synthesis as well as silence, and must come before Resample. The single silent
    // sample also keeps the cached file long enough for ReadSamples.
    if (speech.samples.empty()) return {1, false, {0}};
    std::vector<float> samples = Resample(speech);
    RaiseTreble(samples);
    if (speaker.radio) {
        SendByRadio(samples, PeakOf(samples));
    } else {
        ReduceBass(samples);
    }
    float scale = 0.9f * 32767 / PeakOf(samples), fade = Rate * 0.01f;
    SoundSamples result;
    for (size_t i = 0; i < samples.size(); ++i) {
        // Distance to the nearer end in samples. The volume rises from 0 to full within 10 ms and
        // falls likewise, which avoids clicks.
        float edge = float(std::min(i, samples.size() - 1 - i));
        result.samples.push_back(int16_t(samples[i] * scale * std::min(edge / fade, 1.0f)));
    }
    return result;
}

float SecondsToSay(const Speaker& speaker, const std::string& text) {
    // Estimates from the text's length, without speaking: 20 characters at speed 1 give 0.3 + 1.3
    // = 1.6 seconds. The lower limit prevents a division by zero.
    return (0.3f + 0.065f * float(text.size())) / std::max(speaker.speed, 0.1f);
}

}  // namespace Engine
