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
    /// Only during the call.
    std::span<const std::byte> TextureBytes;
    int FrameNumber = 0;
};

/// Makes JPEG files of pictures on a thread of its own; where no real time is followed, at once. Main thread only.
class JPGEncoder {
public:
    static constexpr const char* FileExtension = "jpg";

    JPGEncoder(int quality, const PlatformLogger& logger);
    ~JPGEncoder();
    JPGEncoder(const JPGEncoder&) = delete;
    JPGEncoder& operator=(const JPGEncoder&) = delete;

    /// In the order of the pictures, at an Update. One that can't be encoded is left out.
    Engine::Event<const EncodedTextureData&> OnEncodingComplete;
    /// Takes the pixels, and gives other memory for them.
    void EncodeAsync(ScreenCaptureData& capture);
    /// Once a frame.
    void Update();
    bool IsBusy() const { return taken != reported; }
    /// Nobody hears of the pictures that are under way.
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

    /// Used in a circle. All jobs are counted: those before encoded belong to the main thread.
    std::array<Job, 4> jobs;
    size_t taken = 0, reported = 0, firstWanted = 0;
    std::mutex lock;
    std::condition_variable wake;
    size_t waiting = 0, encoded = 0;  // under the lock
    bool isEnding = false;
    std::thread thread;
};

}  // namespace Harrowen::Platform::Playtest
