/*
 * Mixes voices block by block into a stereo signal, with a limiter behind it. The main thread
 * claims a voice in Add, alters it through atomics and frees it in Ended, while the mixing thread
 * moves it along in Render or Skip. The voice's state hands the plain members from one thread to
 * the other: Free to Playing in Add, Playing to Over in EachPlaying, Over to Free in Ended. Added
 * voices stay silent until Begin raises the batch number. Each new block passes through Limit and
 * is returned four blocks later.
 */
#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Math.h"

namespace Engine {
namespace {
/// Highest absolute value of a sample in the output.
constexpr float Ceiling = 0.97f;
/// How much the limiter raises the gain again per block. From silence to full volume takes about half a second.
constexpr float OpeningStep = 0.003f;

// Change per frame that covers the range from 0 to 1 in the given time. At least one frame is
// assumed, so 0 seconds gives a step of 1 instead of a division by zero.
float StepOf(float seconds) {
    return 1 / std::max(seconds * float(Mixer::Rate), 1.0f);
}
}  // namespace

Mixer::Mixer() {
    caps.fill(1);
    lows.fill(1);
}

// Functions for the main thread

int Mixer::Add(const Start& start) {
    for (int i = 0; i < Voices; ++i) {
        Voice& voice = voices[size_t(i)];
        if (voice.state.load(std::memory_order_acquire) != Free) continue;
        voice.samples = start.samples;
        voice.loop = start.loop;
        voice.frames = start.samples ? int(start.samples->samples.size()) / start.samples->channels
                                     : int(start.seconds * float(Rate));
        voice.frames = std::max(voice.frames, 1);
        voice.beat = int(start.beat * float(Rate) + 0.5f);
        voice.openStep = StepOf(start.fadeIn);
        voice.changeStep = StepOf(start.change);
        voice.batch = batch.load(std::memory_order_relaxed) + 1;

        Steer(i, start.steering);
        voice.closeStep.store(0, std::memory_order_relaxed);
        // Beats count from the start of the sound, so a voice that leaves out its beginning still
        // changes its level on the same beats.
        voice.position = voice.travelled = double(start.from) * Rate;
        voice.wait = int(start.delay * float(Rate));
        voice.beats = 0;
        voice.envelope = start.fadeIn > 0 ? 0 : 1;
        voice.power = voice.aim = start.steering.level * start.steering.level;
        voice.nowLeft = start.steering.left;
        voice.nowRight = start.steering.right;
        voice.nowPitch = voice.pitch.load(std::memory_order_relaxed);
        std::fill_n(&voice.filter[0][0], 4, 0.0f);
        // Must come last: the release makes the members written above visible to the mixing
        // thread, which reads the state with acquire.
        voice.state.store(Playing, std::memory_order_release);
        return i;
    }
    return -1;
}

void Mixer::Steer(int number, const Steering& steering) {
    Voice& voice = voices[size_t(number)];
    voice.left.store(steering.left, std::memory_order_relaxed);
    voice.right.store(steering.right, std::memory_order_relaxed);
    voice.pitch.store(Clamp(steering.pitch, 0.05f, 20.0f), std::memory_order_relaxed);
    voice.lowPass.store(steering.lowPass, std::memory_order_relaxed);
    voice.level.store(steering.level, std::memory_order_relaxed);
}

void Mixer::Stop(int voice, float seconds) {
    voices[size_t(voice)].closeStep.store(StepOf(seconds), std::memory_order_relaxed);
}

bool Mixer::Ended(int number) {
    Voice& voice = voices[size_t(number)];
    // The acquire pairs with the release in EachPlaying, so the mixing thread has finished with
    // the voice before its samples are dropped. Dropping them here keeps the freeing of memory off
    // the mixing thread.
    if (voice.state.load(std::memory_order_acquire) != Over) return false;
    voice.samples.reset();
    voice.state.store(Free, std::memory_order_relaxed);
    return true;
}

// Functions for the mixing thread

template <class Visit>
void Mixer::EachPlaying(Visit visit) {
    uint32_t begun = batch.load(std::memory_order_acquire);
    for (Voice& voice : voices) {
        // The signed difference stays right when the counter wraps around: batch 0 minus
        // 4294967295 is 1, so the voice still waits.
        if (voice.state.load(std::memory_order_acquire) != Playing || int32_t(voice.batch - begun) > 0) continue;
        if (!visit(voice)) voice.state.store(Over, std::memory_order_release);
    }
}

void Mixer::Skip(int frames) {
    EachPlaying([&](Voice& voice) {
        int waited = std::min(voice.wait, frames);
        voice.wait -= waited;
        if (!voice.Shape(frames - waited)) return false;
        voice.Move(double(frames - waited) * double(voice.pitch.load(std::memory_order_relaxed)));
        return !voice.Finished();
    });
}

void Mixer::Render(float* samples, int frames) {
    while (frames > 0) {
        if (ready == 0) NextBlock();
        int count = std::min(ready, frames);
        // The unread part begins at Block - ready. A request for 100 frames takes 64 from one
        // block and 36 from the next, and the following call goes on at frame 36.
        samples = std::copy_n(blocks.back().data() + (Block - ready) * 2, count * 2, samples);
        ready -= count;
        frames -= count;
    }
}

void Mixer::NextBlock() {
    std::rotate(blocks.begin(), blocks.end() - 1, blocks.end());
    blocks[0].fill(0);
    EachPlaying([&](Voice& voice) {
        if (voice.wait > 0) {
            voice.wait = std::max(voice.wait - Block, 0);
            return true;
        }
        float before = std::sqrt(voice.power) * voice.envelope;
        bool heard = voice.Shape(Block);
        float after = std::sqrt(voice.power) * voice.envelope;
        if (voice.samples && (before > 0 || after > 0)) {
            voice.Mix(blocks[0].data(), Block, before, after);
        } else {
            // Silent voices keep moving, so a loop at level 0 stays in step with the other parts
            // of its sound.
            voice.Move(double(Block) * double(voice.pitch.load(std::memory_order_relaxed)));
        }
        return heard && !voice.Finished();
    });
    Limit();
    ready = Block;
}

/// Computes the gain at the beginning and end of the oldest block. Both are averages of the lowest gains that the
/// surrounding blocks allow. So the gain changes smoothly, but no block ever exceeds the ceiling.
void Mixer::Limit() {
    float peak = 0;
    for (float sample : blocks[0]) peak = std::max(peak, std::fabs(sample));
    // The gain drops at once but rises by at most OpeningStep. A peak of 1.94 gives 0.97 / 1.94 =
    // 0.5, the next quiet block 0.503.
    cap = std::min(std::min(1.0f, cap + OpeningStep), peak > Ceiling ? Ceiling / peak : 1.0f);
    std::rotate(caps.begin(), caps.end() - 1, caps.end());
    std::rotate(lows.begin(), lows.end() - 1, lows.end());
    caps[0] = cap;
    lows[0] = *std::min_element(caps.begin(), caps.end());
    float next = 0;
    // The four lows averaged here each span the oldest block, and so did those behind the last
    // gain. Neither end of the ramp can therefore exceed that block's cap.
    for (size_t i = 0; i + 1 < lows.size(); ++i) next += lows[i] / float(lows.size() - 1);
    float now = std::exchange(gain, next);
    if (now == 1 && next == 1) return;
    for (int i = 0; i < Block; ++i) {
        float factor = now + (next - now) * float(i + 1) / float(Block);
        blocks.back()[size_t(i) * 2] *= factor;
        blocks.back()[size_t(i) * 2 + 1] *= factor;
    }
}

bool Mixer::Voice::Shape(int count) {
    float close = closeStep.load(std::memory_order_relaxed);
    envelope = Clamp01(envelope + (close > 0 ? -close : openStep) * float(count));
    float wanted = level.load(std::memory_order_relaxed);
    // The distance travelled doesn't wrap with a loop, so beats go on counting. A new level is
    // taken up in the first block that begins after a beat, or at once if beat is 0.
    if (beat == 0 || beats != int(travelled / beat)) {
        aim = wanted * wanted;
        if (beat > 0) beats = int(travelled / beat);
    }
    float most = changeStep * float(count);
    // Power moves at a constant rate, and a full swing from 0 to 1 takes the whole change time.
    // Going from level 1 to 0.5 means power 1 to 0.25, three quarters of it.
    power += Clamp(aim - power, -most, most);
    return close == 0 || envelope > 0;
}

void Mixer::Voice::Move(double distance) {
    position += distance;
    travelled += distance;
    if (loop && position >= frames) position = std::fmod(position, double(frames));
}

float Mixer::Voice::At(int frame, int channel) const {
    if (loop) {
        frame = frame < 0 ? frame + frames : frame >= frames ? frame - frames : frame;
    } else if (frame < 0 || frame >= frames) {
        return 0;
    }
    return float(samples->samples[size_t(frame * samples->channels + channel)]) * (1.0f / 32768);
}

/// Interpolates between samples with a cubic curve through the four around the position.
float Mixer::Voice::Between(int channel) const {
    int frame = int(position);
    float t = float(position - double(frame));
    float b = At(frame, channel);
    if (t == 0) return b;
    float a = At(frame - 1, channel), c = At(frame + 1, channel), d = At(frame + 2, channel);
    float slope = (c - a) / 2, bend = a - 2.5f * b + 2 * c - d / 2, twist = (d - a) / 2 + 1.5f * (b - c);
    return ((twist * t + bend) * t + slope) * t + b;
}

void Mixer::Voice::Mix(float* out, int count, float levelBefore, float levelAfter) {
    // Fractions of a change that are applied per block: most of it within 10 ms, or within 0.4 s for the pitch, because
    // an engine or a passing jet never changes its tone at once
    constexpr float Smoothing = 0.2f, PitchSmoothing = 0.005f;
    float fromLeft = nowLeft * levelBefore, fromRight = nowRight * levelBefore;
    nowLeft += (left.load(std::memory_order_relaxed) - nowLeft) * Smoothing;
    nowRight += (right.load(std::memory_order_relaxed) - nowRight) * Smoothing;
    float stepLeft = (nowLeft * levelAfter - fromLeft) / float(count);
    float stepRight = (nowRight * levelAfter - fromRight) / float(count);
    nowPitch += (pitch.load(std::memory_order_relaxed) - nowPitch) * PitchSmoothing;
    float cut = lowPass.load(std::memory_order_relaxed);
    // At Open and above the factor is 1 and the filter passes its input on. Below, two such stages
    // in a row make the cut steeper than one would.
    float open = cut < Open ? 1 - std::exp(-2 * Pi * cut / float(Rate)) : 1;
    bool wide = samples->channels == 2;
    for (int i = 0; i < count && !Finished(); ++i) {
        float in[2] = {Between(0), 0};
        if (wide) in[1] = Between(1);
        for (int channel = 0; channel <= int(wide); ++channel) {
            float* memory = filter[channel];
            memory[0] += (in[channel] - memory[0]) * open;
            memory[1] += (memory[0] - memory[1]) * open;
            in[channel] = memory[1];
        }
        out[i * 2] += in[0] * (fromLeft + stepLeft * float(i + 1));
        // The flag serves as the index too: a mono clip feeds its single channel to both sides.
        out[i * 2 + 1] += in[wide] * (fromRight + stepRight * float(i + 1));
        Move(double(nowPitch));
    }
}

}  // namespace Engine
