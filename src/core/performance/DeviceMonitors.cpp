/*
 * Polls the device, the process memory and the frame timer for the performance monitors, which do
 * their work in Update. The two that ask the system remember when the next sample is due and
 * return early until then; the one for slow frames counts at each call. A rejected reply from the
 * device keeps the previous metrics, while a failed memory reading replaces the last one with NaN.
 */
#include "core/performance/DeviceMonitors.h"

#include <algorithm>
#include <cmath>
#include <fstream>

#include "core/performance/SegmentedFrameTimer.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/MachineInfo.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
// Lower limit for both constructors: a requested interval of 1 becomes 5, while 30 stays 30.
constexpr float ShortestSampleInterval = 5;
constexpr float NoReading = std::numeric_limits<float>::quiet_NaN();
/// Later Android versions also report the temperature.
constexpr int LastVersionWithoutHeat = 9;

/// Kilobytes, or -1 if the system doesn't tell.
int64_t ReadMemoryFromProcSelfStatus() {
    std::ifstream file("/proc/self/status");
    if (!file) return -1;
    int64_t kilobytes = 0;
    int found = 0;
    // Stops once both lines are found. If one is missing, the loop runs to the end of the file and
    // the sum holds only the other.
    for (std::string line; found < 2 && std::getline(file, line);) {
        if (!line.starts_with("VmRSS") && !line.starts_with("VmSwap")) continue;
        const size_t digits = line.find_first_of("0123456789");
        if (digits != std::string::npos) kilobytes += std::strtoll(line.c_str() + digits, nullptr, 10);
        ++found;
    }
    // This is 0 if neither line was there, which Update treats like -1.
    return kilobytes;
}

// Gives 12 for "Android 12.1", and 0 for text without digits, which selects the monitor without
// heat.
int FirstNumberIn(const std::string& text) {
    const size_t digits = text.find_first_of("0123456789");
    return digits == std::string::npos ? 0 : int(std::strtol(text.c_str() + digits, nullptr, 10));
}
}  // namespace

TessalAndroidMonitor::TessalAndroidMonitor(Engine::World& world, float sampleInterval)
    : world(world), sampleInterval(std::max(sampleInterval, ShortestSampleInterval)) {
    // Until a first reply is accepted, the getters return NaN, which can't be mistaken for a real
    // 0.
    latestMetrics.fill(NoReading);
    const int version = FirstNumberIn(Engine::MachineInfo::Get().operatingSystem);
    const char* name = version > LastVersionWithoutHeat ? "TessalAndroidMonitorThermal" : "TessalAndroidMonitor";
    try {
        auto& device = Engine::Device::Of(world);
        if (!device.HasClass(name)) return;
        device.Call(name, "createMonitor");
        // Set only after createMonitor has returned, so an exception leaves Running() false and
        // Update idle.
        javaMonitor = name;
    } catch (const std::exception& error) {
        Engine::Log(Engine::LogLevel::Error, std::string("The device's monitor can't be made: ") + error.what());
    }
}

void TessalAndroidMonitor::Update() {
    const double now = world.Time().RealSinceStart();
    if (!javaMonitor || now < nextUpdate) return;
    // Set before the call, so that a rejected reply also waits a full interval before the next
    // attempt.
    nextUpdate = now + sampleInterval;
    const Engine::Json metrics = Engine::Device::Of(world).Call(javaMonitor, "getMetrics");
    // Takes a reply as a whole or not at all: the getters use fixed indices, so it must have
    // exactly six numbers.
    if (!metrics.is_array() || metrics.size() != latestMetrics.size()) return;
    if (!std::all_of(metrics.begin(), metrics.end(), [](auto& one) { return one.is_number(); })) return;
    for (size_t i = 0; i < latestMetrics.size(); ++i) latestMetrics[i] = metrics[i].template get<float>();
}

NativeMemoryMonitor::NativeMemoryMonitor(Engine::World& world, float sampleInterval)
    : world(world), sampleInterval(std::max(sampleInterval, ShortestSampleInterval)) {}

void NativeMemoryMonitor::Update() {
    const double now = world.Time().RealSinceStart();
    if (now < nextTime) return;
    nextTime = now + sampleInterval;
    const int64_t kilobytes = ReadMemoryFromProcSelfStatus();
    latestReading = kilobytes > 0 ? float(kilobytes) * 1024 : NoReading;
}

void SlowSessionMonitor::Update() {
    const double interval = timer.LastFrameRoundtripInterval();
    // An interval that isn't finite enters neither count, so it doesn't distort the fraction.
    if (!std::isfinite(interval)) return;
    ++sampleCount;
    if (interval > slowSessionThreshold) ++slowSessionFrameCount;
}

}  // namespace Stratolance
