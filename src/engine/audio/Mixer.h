#pragma once

#include <array>
#include <atomic>
#include <memory>

#include "engine/generate/Sounds.h"

namespace Engine {

/// Mixes voices into one stereo stream that never clips. The main thread adds, steers and removes voices; the samples
/// are taken by one thread at a time, which neither allocates nor waits.
class Mixer {
public:
    static constexpr int Rate = SoundSamples::Rate;
    static constexpr int Voices = 128;
    /// A low pass from here on changes nothing that can be heard.
    static constexpr float Open = 20000;

    /// What can change while a voice plays.
    struct Steering {
        float left = 1, right = 1;
        float pitch = 1;
        float lowPass = Open;  // hertz
        float level = 1;       // reached over the voice's change time, in turn with its beat
    };
    struct Start {
        std::shared_ptr<const SoundSamples> samples;  // none: it only takes its time
        float seconds = 0;
        bool loop = false;
        float delay = 0, fadeIn = 0;
        float beat = 0, change = 0.3f;
        Steering steering;
    };

    Mixer();

    /// The voice's number; -1 when all are busy. It begins with the next Begin, together with all that were added
    /// since the last one.
    int Add(const Start& start);
    void Begin() { batch.fetch_add(1, std::memory_order_release); }
    void Steer(int voice, const Steering& steering);
    void Stop(int voice, float seconds);
    /// Asked until it is true; then the number is free again.
    bool Ended(int voice);

    /// Left and right in turn, from -1 to 1.
    void Render(float* samples, int frames);
    /// Lets time pass without a sound.
    void Skip(int frames);

private:
    static constexpr int Block = 64;
    /// Blocks that the limiter knows in advance.
    static constexpr int Ahead = 5;

    enum State { Free, Playing, Over };
    struct Voice {
        std::atomic<int> state{Free};

        // Fixed while it plays
        std::shared_ptr<const SoundSamples> samples;
        int frames = 0;
        bool loop = false;
        int beat = 0;
        float openStep = 0, changeStep = 0;  // in a frame
        uint32_t batch = 0;

        // Set by the main thread
        std::atomic<float> left{0}, right{0}, pitch{1}, lowPass{0}, level{1};
        std::atomic<float> closeStep{0};  // above 0: it fades out, so much in a frame

        // The mixing thread's own
        double position = 0, travelled = 0;
        int wait = 0, beats = 0;
        float envelope = 1, power = 1, aim = 1;  // power and aim are squares, so that cross-fades stay equally loud
        float nowLeft = 0, nowRight = 0, nowPitch = 1;
        float filter[2][2] = {};

        /// Envelope and level after so many frames. False when it has faded out.
        bool Shape(int count);
        void Move(double frames);
        bool Finished() const { return !loop && position >= frames; }
        void Mix(float* out, int count, float levelBefore, float levelAfter);
        float At(int frame, int channel) const;
        float Between(int channel) const;
    };

    /// Visits those that have begun; what visit returns says whether it goes on.
    template <class Visit>
    void EachPlaying(Visit visit);
    void NextBlock();
    void Limit();

    std::array<Voice, Voices> voices;
    std::atomic<uint32_t> batch{0};

    // The limiter holds blocks back until it knows how loud the next ones are. Newest first.
    std::array<std::array<float, Block * 2>, Ahead> blocks{};
    std::array<float, Ahead> caps, lows;  // the gain that a block allows, and the lowest of it and the next ones
    float cap = 1, gain = 1;
    int ready = 0;  // frames of the oldest block that are still to be handed out
};

}  // namespace Engine
