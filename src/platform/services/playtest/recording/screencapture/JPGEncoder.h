#pragma once

#include <array>
#include <condition_variable>
#include <mutex>
#include <span>
#include <thread>

#include "engine/render/JpegWriter.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/playtest/recording/screencapture/ICaptureReader.h"

namespace Harrowen::Platform::Playtest {

struct EncodedTextureData {
    /// Valid only during the call.
    std::span<const std::byte> TextureBytes;
    int FrameNumber = 0;
};

/// Encodes pictures as JPEG on a thread of its own, or immediately if the world doesn't run in real time. Main thread
/// only.
class JPGEncoder {
public:
    static constexpr const char* FileExtension = "jpg";

    JPGEncoder(int quality, const PlatformLogger& logger);
    ~JPGEncoder();
    JPGEncoder(const JPGEncoder&) = delete;
    JPGEncoder& operator=(const JPGEncoder&) = delete;

    /// Raised by Update(), in the order of the pictures. Pictures that can't be encoded are skipped.
    Engine::Event<const EncodedTextureData&> OnEncodingComplete;
    /// Takes the capture's pixels, and leaves another vector in their place.
    void EncodeAsync(ScreenCaptureData& capture);
    /// Call this once per frame.
    void Update();
    bool IsBusy() const { return taken != reported; }
    /// Discards the pictures that are being encoded, without raising an event for them.
    void DropAll() { firstWanted = taken; }

private:
    struct Job {
        std::vector<std::byte> pixels, file;
        int frameNumber = 0;
        Resolution size;
    };
    Job& JobOf(size_t number) { return jobs[number % jobs.size()]; }
    void Encode(Job& job);
    void Work();

    const int quality;
    const PlatformLogger logger;
    Engine::JpegWriter writer;

    /// A ring buffer. The counters below never wrap. Jobs numbered below `encoded` belong to the main thread.
    std::array<Job, 4> jobs;
    size_t taken = 0, reported = 0, firstWanted = 0;
    std::mutex lock;
    std::condition_variable wake;
    size_t waiting = 0, encoded = 0;  // guarded by `lock`
    bool isEnding = false;
    std::thread thread;
};

}  // namespace Harrowen::Platform::Playtest
