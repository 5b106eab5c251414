/*
 * Provides the frame rate and the processor and memory load as JSON. A routine takes a reading
 * once per real second and stores both loads, and RecordData() repeats them for each frame until
 * the next sample. Processor load comes from the difference between two readings, so
 * StartRecording() takes the first one before the routine starts. If the process can't be
 * measured, frame times and the size of the heap serve as substitutes.
 */
#include "platform/services/playtest/recording/MetricsRecorder.h"

#include <cmath>
#include <cstdio>
#include <ctime>

#include <fcntl.h>
#include <malloc.h>
#include <unistd.h>

#include "engine/device/MachineInfo.h"
#include "engine/world/World.h"

namespace Harrowen::Platform::Playtest {
namespace {

constexpr double BytesPerMegabyte = 1048576;

/// Converts a fraction to percent, rounded down to two decimals.
float Percent(double share) {
    // For example, 0.12345 becomes 1234.5, then 1234, then 12.34. Shares above 1 give 100.
    return float(std::floor(Engine::Clamp(share, 0.0, 1.0) * 10000) / 100);
}

}  // namespace

std::optional<ProcessUsage> ProcessUsage::Read() {
    timespec used{};
    if (clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &used) != 0) return std::nullopt;
    const int file = ::open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    char pages[128] = {};
    // Leaves the last byte at zero, because sscanf needs terminated text.
    const ssize_t length = ::read(file, pages, sizeof(pages) - 1);
    ::close(file);
    long whole = 0, resident = 0, shared = 0;
    if (length <= 0 || std::sscanf(pages, "%ld %ld %ld", &whole, &resident, &shared) != 3) return std::nullopt;
    // The file counts in pages. With 30000 resident pages, 10000 of them shared, and 4096 bytes
    // per page, the result is 78.125 megabytes.
    return ProcessUsage{double(used.tv_sec) + double(used.tv_nsec) * 1e-9,
                        double(resident - shared) * double(sysconf(_SC_PAGESIZE)) / BytesPerMegabyte};
}

MetricsRecorder::MetricsRecorder(std::function<std::optional<ProcessUsage>()> read) : read(std::move(read)) {}

void MetricsRecorder::StartRecording(const ExperimentMetadata&) {
    last = ReadNow();
    frameTimes = {};
    sampling.Start(SampleEverySecond());
}

DataPayload MetricsRecorder::RecordData() {
    const float frame = Engine::World::Current().Time().UnscaledDelta();
    text.clear();
    fmt::format_to(std::back_inserter(text), R"({{"FPS":{},"CPUUsage":{},"MemoryUsage":{}}})",
                   frame > 0 ? Engine::Saturate<int>(std::nearbyint(1 / frame)) : 0, cpuUsage, memoryUsage);
    return {"metrics", text};
}

MetricsRecorder::Reading MetricsRecorder::ReadNow() const {
    const Engine::Clock& clock = Engine::World::Current().Time();
    return {read(), clock.RealSinceStart(), clock.FrameCount()};
}

Engine::Routine MetricsRecorder::SampleEverySecond() {
    for (;;) {
        co_await Engine::RealSeconds{1};
        Sample();
    }
}

void MetricsRecorder::Sample() {
    const Engine::MachineInfo& machine = Engine::MachineInfo::Get();
    const Reading now = ReadNow();
    const double seconds = now.time - last.time;
    double megabytes = 0;
    if (now.process && last.process) {
        const double used = now.process->ProcessorSeconds - last.process->ProcessorSeconds;
        // The process clock adds up the time of all threads, so the share refers to all processors
        // together. Using 2 seconds of processor time within 1 second on 8 processors gives 25
        // percent.
        cpuUsage = seconds > 0 ? Percent(used / (seconds * std::max(machine.processorCount, 1))) : 0;
        megabytes = now.process->MemoryMegabytes;
    } else {
        if (seconds > 0 && now.frames > last.frames) cpuUsage = LoadOfFrames(seconds / (now.frames - last.frames));
        megabytes = double(mallinfo2().uordblks) / BytesPerMegabyte;
    }
    memoryUsage = machine.memoryMegabytes > 0 ? Percent(megabytes / machine.memoryMegabytes) : 0;
    last = now;
}

/// Estimates the processor's load if the system doesn't report it. Takes the time that frames need in relation to the
/// target frame rate, and maps it to percent by a curve that resembles real loads.
float MetricsRecorder::LoadOfFrames(double secondsPerFrame) {
    // Overwrites the oldest of the ten entries. Sample() passes only positive times, so at least
    // one entry counts below and the average never divides by zero.
    frameTimes[nextFrameTime++ % frameTimes.size()] = secondsPerFrame;
    double sum = 0;
    int count = 0;
    for (const double time : frameTimes) {
        sum += time;
        count += time > 0;
    }
    const int wanted = Engine::World::Current().Time().TargetFrameRate();
    // With an average of 1/120 second and a target of 60 frames, the share is 0.5. Raised to 0.7
    // it is about 0.6156, which gives 61.55 percent.
    return Percent(std::pow(std::min(sum / count * (wanted > 0 ? wanted : 60), 1.0), 0.7));
}

}  // namespace Harrowen::Platform::Playtest
