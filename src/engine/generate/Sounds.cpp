/*
 * Turns a recipe into 16-bit samples. Mixer adds the voices of each layer to float channels, one
 * sample at a time, then adds reverb to the sum, and finally scales the result to the recipe's
 * peak. Because of this last step, the volumes of layers matter only relative to each other. In a
 * loop, whatever runs past the end is added at the beginning, and layers without an end are fitted
 * to the loop's length.
 */
#include "engine/generate/Sounds.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/generate/Noise.h"
#include "engine/generate/StableMath.h"

namespace Engine {

void SoundLayer::Describe(Fields& fields) {
    fields("wave", wave)("volume", volume)("pan", pan)("frequency", frequency)("glideTo", glideTo);
    fields("voices", voices)("spread", spread)("vibrato", vibrato)("vibratoRate", vibratoRate);
    fields("tremolo", tremolo)("tremoloRate", tremoloRate)("start", start)("length", length)("attack", attack);
    fields("release", release)("decay", decay)("lowPass", lowPass)("lowPassTo", lowPassTo)("highPass", highPass);
    fields("drive", drive)("notes", notes)("beat", beat);
}

void SoundRecipe::Describe(Fields& fields) {
    fields("seconds", seconds)("loop", loop)("peak", peak)("room", room)("layers", layers);
}

namespace {

constexpr float Rate = SoundSamples::Rate;
/// Number of samples after which filters and frequencies are updated.
constexpr int Block = 32;

/// Removes the frequencies above (Low) or below (High) a limit.
class Filter {
public:
    // Leaves the filter's memory alone, so the limit can move while a sound plays. The clamp stays
    // below half the sample rate, where the tangent would grow without bound.
    void SetFrequency(float hertz) {
        float g = Stable::Tan(Clamp(hertz, 10.0f, Rate * 0.45f) / Rate * Pi);
        a1 = 1 / (1 + g * (g + Damping));
        a2 = g * a1;
        a3 = g * a2;
    }
    float Low(float in) {
        Step(in);
        return low;
    }
    float High(float in) {
        Step(in);
        return in - Damping * band - low;
    }

private:
    static constexpr float Damping = 1.3f;
    // Advances the filter by one sample. Low and High both call it, so a filter must serve only
    // one of them, once per sample.
    void Step(float in) {
        float rest = in - second;
        band = a1 * first + a2 * rest;
        low = second + a2 * first + a3 * rest;
        first = 2 * band - first;
        second = 2 * low - second;
    }
    // With these initial coefficients, Low returns 0 and High returns its input, so SetFrequency
    // has to come before the first sample.
    float a1 = 1, a2 = 0, a3 = 0, first = 0, second = 0, band = 0, low = 0;
};

/// Smooths the jump of a saw or square wave, which would otherwise cause audible artefacts.
float EdgeCorrection(float phase, float step) {
    // The correction covers one step on each side of the jump at phase 0. A saw at phase 0 would
    // be -1; subtracting the -1 returned here gives 0, the middle of the jump.
    if (phase < step) {
        float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

float WaveAt(SoundLayer::Wave wave, float phase, float step) {
    switch (wave) {
        case SoundLayer::Wave::Triangle:
            return 1 - 4 * std::fabs(phase - 0.5f);
        case SoundLayer::Wave::Saw:
            return 2 * phase - 1 - EdgeCorrection(phase, step);
        case SoundLayer::Wave::Square: {
            // The square wave also jumps down at phase 0.5. Shifting the phase by half a turn lets
            // the same correction serve there, with the opposite sign.
            float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
            return (phase < 0.5f ? 1.0f : -1.0f) + EdgeCorrection(phase, step) - EdgeCorrection(half, step);
        }
        default:
            return Stable::Sin(phase * 2 * Pi);
    }
}

struct Note {
    float start, length, frequency;
};

class Mixer {
public:
    // Even a recipe of 0 seconds gets one sample, so that divisions by count are valid. One layer
    // with a pan is enough to make the whole sound stereo.
    explicit Mixer(const SoundRecipe& recipe)
        : recipe(recipe), count(std::max(1, int(Clamp(recipe.seconds, 0.0f, 300.0f) * Rate))) {
        bool wide = std::any_of(recipe.layers.begin(), recipe.layers.end(), [](auto& l) { return l.pan != 0; });
        channels.resize(wide ? 2 : 1, std::vector<float>(size_t(count)));
    }

    SoundSamples Mix() {
        for (const SoundLayer& layer : recipe.layers) {
            // Gives each layer its own random values. Inserting a layer therefore changes the
            // noise and starting phases of those after it.
            ++seed;
            if (layer.notes.empty()) {
                Play(layer,
                     {layer.start, layer.length > 0 ? layer.length : recipe.seconds - layer.start, layer.frequency},
                     recipe.loop && layer.length <= 0);
            } else {
                for (const Note& note : NotesOf(layer)) Play(layer, note, false);
            }
        }
        if (recipe.room > 0) {
            // The second channel's delay lines are 23 samples longer, so its echoes differ from
            // the first's and the room sounds wide.
            for (size_t i = 0; i < channels.size(); ++i) AddRoom(channels[i], int(i) * 23);
        }
        return Finish();
    }

private:
    // Reads a letter, an optional # and a final octave digit. A4 gives 440; C3 lies 21 semitones
    // lower and gives about 130.8. Returns 0 for a rest such as ".".
    static float ToneOf(std::string_view name) {
        static constexpr int Steps[] = {9, 11, 0, 2, 4, 5, 7};  // semitones from C, for the notes A to G
        if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return 0;
        int step = Steps[name[0] - 'A'] + (name[1] == '#'), octave = name.back() - '0';
        return 440 * Stable::Exp2(float(step - 9 + 12 * (octave - 4)) / 12);
    }

    std::vector<Note> NotesOf(const SoundLayer& layer) const {
        std::vector<Note> notes;
        // The lower limit guarantees that time advances, as a loop has no other way to leave the
        // for statement below.
        const float beat = std::max(layer.beat, 0.01f);
        std::string_view rest = layer.notes;
        size_t held = 0;
        for (int i = 0; recipe.loop || !rest.empty(); ++i) {
            const float time = layer.start + float(i) * beat;
            // The margin drops a beat that rounding puts just before the end. With 2 seconds and a
            // beat of 0.25, the last note starts at 1.75.
            if (time >= recipe.seconds - 0.001f) break;
            if (rest.empty()) rest = layer.notes;
            size_t end = std::min(rest.find(' '), rest.size());
            std::string_view word = rest.substr(0, end);
            rest.remove_prefix(std::min(end + 1, rest.size()));
            if (word == "-") {
                // held counts the notes of the latest word other than "-", so a whole chord is
                // lengthened. After a rest it is 0 and nothing changes.
                for (size_t i = notes.size() - std::min(held, notes.size()); i < notes.size(); ++i)
                    notes[i].length += beat;
            } else {
                held = 0;
                while (!word.empty()) {
                    size_t plus = std::min(word.find('+'), word.size());
                    std::string_view tone = word.substr(0, plus);
                    float frequency = tone == "x" ? layer.frequency : ToneOf(tone);
                    if (frequency > 0) {
                        notes.push_back({time, layer.length > 0 ? layer.length : beat, frequency});
                        ++held;
                    }
                    word.remove_prefix(std::min(plus + 1, word.size()));
                }
            }
        }
        return notes;
    }

    /// Adjusts a frequency so that a loop contains a whole number of oscillations, and its end meets its beginning.
    float Fitting(float rate, bool endless) const {
        // In a loop of 2 seconds, 440.3 Hz would make 880.6 turns; rounding to 881 gives 440.5 Hz.
        // At least one turn is kept, so slow rates can rise noticeably.
        float turns = rate * float(count) / Rate;
        return endless ? std::max(1.0f, std::floor(turns + 0.5f)) * Rate / float(count) : rate;
    }

    void Play(const SoundLayer& layer, const Note& note, bool endless) {
        int voices = layer.wave == SoundLayer::Wave::Noise ? 1 : Clamp(layer.voices, 1, 16);
        for (int voice = 0; voice < voices; ++voice) {
            // Spreads the voices evenly from -1 to 1: three voices get -1, 0 and 1. This place
            // sets both the detuning and, in stereo, the pan.
            float place = voices == 1 ? 0 : float(voice) / float(voices - 1) * 2 - 1;
            float pan = Clamp(layer.pan + (channels.size() == 2 ? place * 0.5f : 0), -1.0f, 1.0f);
            float detune = Stable::Exp2(place * layer.spread / 2 / 12);
            // Voices with unrelated phases add up by power, not amplitude, hence the square root.
            PlayVoice(layer, note, endless, detune, pan, layer.volume / std::sqrt(float(voices)), uint32_t(voice));
        }
    }

    void PlayVoice(const SoundLayer& layer, const Note& note, bool endless, float detune, float pan, float volume,
                   uint32_t voice) {
        int first = int(note.start * Rate);
        int length = endless ? count * 2 : int((note.length + layer.release) * Rate);
        // fade is the factor per sample. With a decay of 0.5 seconds, 22050 multiplications halve
        // the strength.
        float seconds = std::max(note.length, 0.001f),
              fade = layer.decay > 0 ? Stable::Exp2(-1 / (layer.decay * Rate)) : 1;
        // Glide and sweep are measured in octaves, so 220 to 440 Hz is 1. Endless layers have
        // neither, because their end must meet their beginning.
        float glide = layer.glideTo > 0 && !endless ? Stable::Log2(layer.glideTo / note.frequency) : 0;
        float sweep =
            layer.lowPassTo > 0 && layer.lowPass > 0 && !endless ? Stable::Log2(layer.lowPassTo / layer.lowPass) : 0;
        // Keeps the total power constant: both factors are 1 in the middle, and about 1.41 and 0
        // at the far left.
        float left = std::sqrt((1 - pan) / 2) * 1.41421356f, right = std::sqrt((1 + pan) / 2) * 1.41421356f;
        // A single voice starts at phase 0. Several voices start at scattered phases, so that they
        // don't all peak together.
        float phase = HashFraction(HashCell(int(voice), first, seed)) * float(layer.voices > 1), strength = 1, step = 0;
        float base = Fitting(note.frequency * detune, endless), vibratoRate = Fitting(layer.vibratoRate, endless);
        float tremoloRate = Fitting(layer.tremoloRate, endless), tremolo = 1, firstPhase = phase, correction = 0;
        Filter lowPass, highPass;
        for (int i = 0; i < length; ++i) {
            float time = float(i) / Rate, share = std::min(time / seconds, 1.0f);
            if (endless && i == count) {
                // At the end of the second round, the wave must have the same phase as after the first, even if the
                // vibrato has shifted it.
                float drift = phase - firstPhase;
                // Only the fraction of a turn matters, taken the shorter way: a drift of 0.98
                // counts as -0.02. Spreading the opposite amount over the whole round keeps the
                // change of pitch tiny.
                correction = -(drift - std::floor(drift + 0.5f)) / float(count);
                firstPhase = phase;
            }
            // The costly functions run once per block. The first pass has i = 0, so step and the
            // filters are set before their first use.
            if (i % Block == 0) {
                float bend = glide * share;
                if (layer.vibrato > 0) bend += layer.vibrato / 12 * Stable::Sin(time * vibratoRate * 2 * Pi);
                // The limit keeps the two ranges in EdgeCorrection apart, and lets a single
                // subtraction bring the phase back below 1.
                step = std::min(base * Stable::Exp2(bend) / Rate, 0.45f);
                if (layer.tremolo > 0)
                    tremolo = 1 - layer.tremolo * (0.5f + 0.5f * Stable::Sin(time * tremoloRate * 2 * Pi));
                if (layer.lowPass > 0) lowPass.SetFrequency(layer.lowPass * Stable::Exp2(sweep * share));
                if (layer.highPass > 0) highPass.SetFrequency(layer.highPass);
            }
            float sample;
            if (layer.wave == SoundLayer::Wave::Noise) {
                // Both rounds of an endless layer use the same noise, so the filters reach the
                // loop's start in the state that its end leaves behind.
                sample = HashFraction(HashCell(endless ? i % count : i + first, int(seed), voice)) * 2 - 1;
            } else {
                sample = WaveAt(layer.wave, phase, step);
                phase += step + correction;
                phase -= float(phase >= 1);
            }
            if (layer.lowPass > 0) sample = lowPass.Low(sample);
            if (layer.highPass > 0) sample = highPass.High(sample);
            // Lifts quiet samples more than loud ones. With a drive of 1, 0.1 becomes 0.5, while 1
            // stays 1.
            if (layer.drive > 0) sample = sample * (1 + layer.drive * 8) / (1 + std::fabs(sample) * layer.drive * 8);
            // A looping layer is computed twice. Only the second round is used, because the filters need time to
            // settle.
            if (endless && i < count) continue;
            if (!endless) {
                sample *= strength * std::min(1.0f, time / std::max(layer.attack, 1e-4f));
                // Stays at 1 until the note's length is over, then falls to 0 during the release.
                sample *= Clamp01((note.length + layer.release - time) / std::max(layer.release, 1e-4f));
                strength *= fade;
            }
            int at = first + i;
            if (at >= count) {
                if (!recipe.loop) break;
                at %= count;
            }
            sample *= volume * tremolo;
            channels[0][size_t(at)] += channels.size() == 2 ? sample * left : sample;
            if (channels.size() == 2) channels[1][size_t(at)] += sample * right;
        }
    }

    /// Adds reverb: four delay lines with feedback, then two all-pass filters that blur the echoes.
    void AddRoom(std::vector<float>& samples, int offset) const {
        struct Delay {
            std::vector<float> line;
            size_t at = 0;
            float dull = 0;
        };
        auto delay = [&](int length) { return Delay{std::vector<float>(size_t(length + offset))}; };
        // The lines last between about 38 and 57 milliseconds. Their different lengths keep the
        // echoes from falling together.
        std::array combs{delay(1687), delay(1931), delay(2269), delay(2521)};
        std::array smears{delay(347), delay(113)};
        // Stays between 0.7 and 0.92. Feedback below 1 makes the echoes die away.
        float keep = 0.7f + 0.22f * Clamp01(recipe.room);
        std::vector<float> dry = samples;
        // In a loop, the first round fills the delay lines, so that the beginning contains the
        // echoes of the end. The second overwrites its output, reading from dry again.
        for (int round = recipe.loop ? 0 : 1; round < 2; ++round) {
            for (size_t i = 0; i < samples.size(); ++i) {
                float sum = 0;
                for (Delay& comb : combs) {
                    float& slot = comb.line[comb.at];
                    // Smooths the feedback, so each echo loses more of its high frequencies.
                    comb.dull += (slot - comb.dull) * 0.45f;
                    sum += slot;
                    slot = dry[i] + comb.dull * keep;
                    comb.at = (comb.at + 1) % comb.line.size();
                }
                for (Delay& smear : smears) {
                    float& slot = smear.line[smear.at];
                    float out = slot - sum * 0.5f;
                    slot = sum + out * 0.5f;
                    sum = out;
                    smear.at = (smear.at + 1) % smear.line.size();
                }
                samples[i] = dry[i] + sum * 0.3f * recipe.room;
            }
        }
    }

    SoundSamples Finish() const {
        float highest = 0;
        for (auto& channel : channels) {
            for (float sample : channel) highest = std::max(highest, std::fabs(sample));
        }
        // Silence gets a scale of 0 instead of a division by zero. With a peak of 0.8, the loudest
        // sample becomes 26214.
        float scale = highest > 0 ? Clamp01(recipe.peak) * 32767 / highest : 0;
        SoundSamples result{int(channels.size()), recipe.loop, {}};
        result.samples.reserve(size_t(count) * channels.size());
        int tail = recipe.loop ? 0 : std::min(count, int(0.02f * Rate));  // fades out the last samples to avoid a click
        for (int i = 0; i < count; ++i) {
            float fade = tail > 0 ? std::min(1.0f, float(count - 1 - i) / float(tail)) : 1;
            for (auto& channel : channels) {
                result.samples.push_back(int16_t(std::floor(channel[size_t(i)] * scale * fade + 0.5f)));
            }
        }
        return result;
    }

    // Only a reference, so the recipe must outlive the mixer.
    const SoundRecipe& recipe;
    int count;
    uint32_t seed = 0;
    std::vector<std::vector<float>> channels;
};

}  // namespace

// Each sound needs a new Mixer, because Mix adds to the channels and advances the seed.
SoundSamples MakeSound(const SoundRecipe& recipe) {
    return Mixer(recipe).Mix();
}

}  // namespace Engine
