#pragma once

#include <array>
#include <atomic>
#include <memory>

#include "engine/generate/Sounds.h"

namespace Engine {

/// Mixes many voices into one stereo signal that never clips. The main thread adds, changes and removes voices. Another
/// thread may call Render at the same time; it never allocates or waits.
class Mixer {
public:
    static constexpr int Rate = SoundSamples::Rate;
    static constexpr int Voices = 128;
    /// Frequency of a low-pass filter that has no audible effect.
    static constexpr float Open = 20000;

    /// Properties that can change while a voice plays.
    struct Steering {
        float left = 1, right = 1;
        float pitch = 1;
        float lowPass = Open;  // hertz
        float level = 1;       // volume factor; a change starts at the next beat and takes Start::change seconds
    };
    struct Start {
        std::shared_ptr<const SoundSamples> samples;  // if null, the voice is silent and only takes time
        float seconds = 0;
        bool loop = false;
        float delay = 0, fadeIn = 0;
        float from = 0;  // seconds at the beginning that are left out
        float beat = 0, change = 0.3f;
        Steering steering;
    };

    Mixer();

    /// Adds a voice and returns its number, or -1 if all are in use. The voice starts when Begin is called. Voices that
    /// are added between two calls of Begin start at exactly the same time.
    int Add(const Start& start);
    void Begin() { batch.fetch_add(1, std::memory_order_release); }
    void Steer(int voice, const Steering& steering);
    /// Fades a voice out over a number of seconds.
    void Stop(int voice, float seconds);
    /// Returns true if the voice has ended, and frees its number. Call it until it returns true, but not afterwards.
    bool Ended(int voice);

    /// Writes the next samples: left and right alternate, in [-1, 1]. Each frame has one left and one right sample.
    void Render(float* samples, int frames);
    /// Advances all voices without computing any samples.
    void Skip(int frames);

private:
    static constexpr int Block = 64;
    /// Number of blocks that the limiter looks ahead.
    static constexpr int Ahead = 5;

    enum State { Free, Playing, Over };
    struct Voice {
        std::atomic<int> state{Free};

        // The following members don't change while the voice plays.
        std::shared_ptr<const SoundSamples> samples;
        int frames = 0;
        bool loop = false;
        int beat = 0;
        float openStep = 0, changeStep = 0;  // changes of envelope and level per frame
        uint32_t batch = 0;

        // Set by the main thread.
        std::atomic<float> left{0}, right{0}, pitch{1}, lowPass{0}, level{1};
        std::atomic<float> closeStep{0};  // if positive, the voice fades out by this amount per frame

        // Used only by the thread that calls Render or Skip.
        double position = 0, travelled = 0;
        int wait = 0, beats = 0;
        // Power and aim are squares of the level, so that the volume stays constant during a crossfade.
        float envelope = 1, power = 1, aim = 1;
        float nowLeft = 0, nowRight = 0, nowPitch = 1;
        float filter[2][2] = {};

        /// Updates envelope and level for a number of frames. Returns false if the voice has faded out.
        bool Shape(int count);
        void Move(double frames);
        bool Finished() const { return !loop && position >= frames; }
        void Mix(float* out, int count, float levelBefore, float levelAfter);
        float At(int frame, int channel) const;
        float Between(int channel) const;
    };

    /// Visits all voices that have started. A voice ends if visit returns false.
    template <class Visit>
    void EachPlaying(Visit visit);
    void NextBlock();
    void Limit();

    std::array<Voice, Voices> voices;
    std::atomic<uint32_t> batch{0};

    // The limiter delays the blocks, so that it can lower the volume before a loud one comes. Newest first.
    std::array<std::array<float, Block * 2>, Ahead> blocks{};
    // The highest gain at which each block doesn't clip, and the minimum over several blocks.
    std::array<float, Ahead> caps, lows;
    float cap = 1, gain = 1;
    int ready = 0;  // number of frames of the oldest block that Render hasn't returned yet
};

}  // namespace Engine
