/*
 * Passes pictures through a ring of jobs. EncodeAsync() fills job `taken`, the worker encodes job
 * `encoded`, and Update() raises the events from `reported` on. With a thread, reported <= encoded
 * <= waiting <= taken holds; without one, EncodeAsync() encodes the picture itself.
 */
#include "platform/services/playtest/recording/screencapture/JPGEncoder.h"

namespace Harrowen::Platform::Playtest {

JPGEncoder::JPGEncoder(int quality, const PlatformLogger& logger) : quality(quality), logger(logger) {
    if (Engine::World::Current().Options().realTime) thread = std::thread([this] { Work(); });
}

JPGEncoder::~JPGEncoder() {
    {
        std::lock_guard guard(lock);
        isEnding = true;
    }
    wake.notify_one();
    if (thread.joinable()) thread.join();
}

void JPGEncoder::EncodeAsync(ScreenCaptureData& capture) {
    // With 6 taken and 2 reported, all four jobs are in use, and picture 6 would overwrite job 2.
    if (taken - reported == jobs.size()) {
        return logger.LogWarning("Too many pictures to encode. Skipping frame " + std::to_string(capture.FrameNumber));
    }
    Job& job = JobOf(taken++);
    job.pixels.swap(capture.TextureData);
    job.frameNumber = capture.FrameNumber;
    job.size = capture.Size;
    if (!thread.joinable()) {
        Encode(job);
        encoded = taken;
        return;
    }
    {
        std::lock_guard guard(lock);
        waiting = taken;
    }
    wake.notify_one();
}

void JPGEncoder::Update() {
    size_t complete = 0;
    {
        std::lock_guard guard(lock);
        complete = encoded;
    }
    for (; reported < complete; ++reported) {
        const Job& job = JobOf(reported);
        // Dropped jobs still advance `reported`, which frees their places and lets IsBusy() become
        // false.
        if (reported < firstWanted) continue;
        if (job.file.empty()) {
            logger.LogError("Frame " + std::to_string(job.frameNumber) + " can't be encoded");
        } else {
            OnEncodingComplete({job.file, job.frameNumber});
        }
    }
}

void JPGEncoder::Encode(Job& job) {
    const auto file = writer.Write(job.pixels, job.size.width, job.size.height, quality);
    job.file.assign(file.begin(), file.end());
}

void JPGEncoder::Work() {
    std::unique_lock guard(lock);
    for (;;) {
        wake.wait(guard, [this] { return isEnding || encoded < waiting; });
        if (isEnding) return;
        Job& job = JobOf(encoded);
        // Encodes without the lock, so that the main thread can add pictures meanwhile. The job
        // stays with this thread until `encoded` passes it.
        guard.unlock();
        Encode(job);
        guard.lock();
        ++encoded;
    }
}

}  // namespace Harrowen::Platform::Playtest
