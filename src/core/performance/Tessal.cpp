/*
 * Takes readings once per frame and keeps running statistics of them for each marker. Configure
 * builds the monitors and loggers and hooks Tick into the frame loop. Tick refreshes the sources,
 * asks each logger for one reading and hands it to the active markers and the streamers. Data
 * later turns the collected statistics into text, while Metadata describes the device and the
 * settings. The static functions at the end forward to the TessalMain held by tessalMain.
 */
#include "core/performance/Tessal.h"

#include <algorithm>
#include <cmath>

#include "core/performance/DeviceMonitors.h"
#include "core/performance/PlayerLoopHelper.h"
#include "core/performance/SegmentedFrameTimer.h"
#include "core/performance/TessalLoggers.h"
#include "data/game/TessalConfigData.h"
#include "engine/base/Format.h"
#include "engine/device/MachineInfo.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
using Engine::Format;

// Has no content: its typeid merely identifies the tick system in the frame loop.
struct TessalUpdater {};

constexpr float BytesPerMegabyte = 1048576;

/// Statistics of one marker, in the order in which the readings first arrived.
class Marker {
public:
    // The count is in readings, not frames. With three loggers that give finite values, a count of
    // 30 is used up after ten frames.
    void SetWarmUp(int discardedReadings) { warmUpFrameCounter = discardedReadings; }

    void ProcessValue(const ITessalLogger& logger, float value) {
        // NaN and infinity are dropped before the warm-up check, so they don't use up the warm-up
        // either. A single one would otherwise spoil a running average for good.
        if (!std::isfinite(value)) return;
        if (warmUpFrameCounter >= 1) {
            --warmUpFrameCounter;
            return;
        }
        // Loggers are told apart by address, not by name, so they must stay at the same address as
        // long as the marker exists. The linear search is over one entry per logger.
        auto found = std::find_if(metrics.begin(), metrics.end(), [&](auto& one) { return one.first == &logger; });
        if (found == metrics.end()) {
            // The statistics object is made on the first accepted reading, so a logger that has
            // only given NaN has no entry at all.
            metrics.emplace_back(&logger, logger.CreateTessalStatsObject());
            found = std::prev(metrics.end());
        }
        found->second->AddMeasurement(value);
    }

    const auto& Metrics() const { return metrics; }

private:
    std::vector<std::pair<const ITessalLogger*, std::unique_ptr<ITessalStats>>> metrics;
    int warmUpFrameCounter = 0;
};

// The underscore separates the parts of a reported key, so it can't stay inside a marker's name.
// "Big Match_2" becomes "BigMatch2". Names that differ only in these characters end up with the
// same key.
std::string WithoutForbiddenChars(std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || c == '_'; });
    return text;
}

// Holds the whole state of the monitor for one world. The loggers read from the frame rate cache
// and the monitors through plain references and pointers, so those members must stay in place
// while Tick can run.
class TessalMain {
public:
    explicit TessalMain(Engine::World& world) : world(world) {}

    void Configure(const TessalConfig& config);
    bool IsConfigured() const { return isConfigured; }
    void Tick();
    void StartMarker(const std::string& name);
    void StopMarker(const std::string& name);
    void ClearData(bool stopAllMarkers);
    Tessal::Map Data() const;
    Tessal::Map Metadata(bool usingNonStandardQuality, const std::string& quality, const std::string& frameRate) const;

    std::vector<std::unique_ptr<ITessalLogger>> loggers;
    std::vector<ITessalStreamer*> streamers;

private:
    void InitializeModules(const TessalConfig& config);

    Engine::World& world;
    bool isConfigured = false;
    // Both are 0 until Configure runs, so a marker started earlier begins without a warm-up.
    int warmUpFrames = 0, minimumSamples = 0;
    FrameRateCache frameRateCache;
    std::unique_ptr<SegmentedFrameTimer> segmentedFrameTimer;
    std::unique_ptr<SlowSessionMonitor> slowSessionMonitor;
    std::unique_ptr<TessalAndroidMonitor> androidMonitor;
    std::unique_ptr<NativeMemoryMonitor> nativeMemoryMonitor;
    /// Names and kinds of the low-memory warnings that the metadata contains.
    std::vector<std::pair<const char*, MemoryEventType>> emittedMemoryEvents;
    // Entries are never erased here, because activeMarkers points at the Marker objects. Holding
    // them by unique_ptr keeps their addresses fixed when the map grows.
    Engine::OrderedMap<std::string, std::unique_ptr<Marker>> markers;
    std::vector<std::pair<std::string, Marker*>> activeMarkers;
    Engine::Subscription focus;
};

// The modules must exist before Tick is hooked in, since it uses them without further setup. The
// flag is set last and makes later calls return at once, which also prevents a second Tick per
// frame.
void TessalMain::Configure(const TessalConfig& config) {
    if (isConfigured) return;
    warmUpFrames = config.warmUpFrames;
    minimumSamples = config.minimumSamples;
    InitializeModules(config);
    // The hangar's marker begins earlier, and would count the slow first frame.
    for (auto& [name, marker] : markers) marker->SetWarmUp(warmUpFrames);
    // The handler ignores its argument, so each call restarts the warm-up of all markers,
    // including stopped ones. This keeps the uneven frames around a change of focus out of the
    // statistics.
    focus = world.OnFocus.Subscribe([this](bool) {
        for (auto& [name, marker] : markers) marker->SetWarmUp(warmUpFrames);
    });
    // Running at the beginning of EarlyUpdate puts the readings ahead of the other work in that
    // phase.
    PlayerLoopHelper::InsertPlayerLoopSystemsInto(
        typeid(Engine::Phase::EarlyUpdate), world.Loop(),
        {{{typeid(TessalUpdater), [this] { Tick(); }, {}}, PlayerLoopInsertionPoint::Beginning}});
    isConfigured = true;
}

// Creates only the monitors that an enabled logger or subsystem needs, and the loggers last,
// because they take pointers to the monitors.
void TessalMain::InitializeModules(const TessalConfig& config) {
    const LoggerConfigs& wanted = config.loggers;
    const SlowSessionData& slow = config.subsystems.slowSessionMonitor;
    // The slow session monitor belongs in this condition although it is no logger: it is given a
    // reference to the timer below, which would otherwise be null.
    if (slow.enabled || wanted.segmentedIdleTimeLogger.enabled || wanted.segmentedOtherTimeLogger.enabled ||
        wanted.segmentedRenderTimeLogger.enabled || wanted.segmentedUpdateTimeLogger.enabled) {
        segmentedFrameTimer = std::make_unique<SegmentedFrameTimer>(world);
    }
    if (slow.enabled) {
        slowSessionMonitor = std::make_unique<SlowSessionMonitor>(*segmentedFrameTimer, slow.slowSessionInterval);
    }
    // The tuples refer to the configuration instead of copying it, which is fine because the array
    // is gone when this method returns. The order here is also the order of the entries in the
    // metadata.
    const std::tuple<const LoggerData&, const char*, MemoryEventType> memoryEvents[] = {
        {wanted.memoryLowEventLogger, "MemoryLowEventCount", MemoryEventType::Low},
        {wanted.memoryModerateEventLogger, "MemoryModerateEventCount", MemoryEventType::Moderate},
        {wanted.memoryCriticalEventLogger, "MemoryCriticalEventCount", MemoryEventType::Critical},
        {wanted.memoryBackgroundEventLogger, "MemoryBackgroundEventCount", MemoryEventType::Background}};
    for (auto& [logger, key, type] : memoryEvents) {
        if (logger.enabled) emittedMemoryEvents.emplace_back(key, type);
    }
    if (wanted.batteryTemperatureLogger.enabled || wanted.thermalStatusLogger.enabled || !emittedMemoryEvents.empty()) {
        androidMonitor = std::make_unique<TessalAndroidMonitor>(world, config.subsystems.androidMonitor.sampleInterval);
    }
    const bool deviceTells = androidMonitor && androidMonitor->Running();
    // Metadata uses androidMonitor without a null check for each of these entries. Clearing them
    // here keeps that valid, and leaves the counts out instead of reporting zeros that nobody
    // measured.
    if (!deviceTells) emittedMemoryEvents.clear();
    if (wanted.nativeMemoryLogger.enabled) {
        nativeMemoryMonitor =
            std::make_unique<NativeMemoryMonitor>(world, config.subsystems.nativeMemoryMonitor.sampleInterval);
    }
    // A monitor that isn't running is passed as null, so the loggers that depend on it aren't
    // created.
    loggers = MakeTessalLoggers(wanted, {frameRateCache, segmentedFrameTimer.get(),
                                         deviceTells ? androidMonitor.get() : nullptr, nativeMemoryMonitor.get()});
}

// The sources are updated first because the loggers only read what is stored there. Each logger is
// read once per frame, and markers and streamers share that value. Streamers get it unfiltered,
// including NaN and warm-up readings, between their PreTessalTick and PostTessalTick calls.
void TessalMain::Tick() {
    frameRateCache.Update();
    if (nativeMemoryMonitor) nativeMemoryMonitor->Update();
    if (androidMonitor) androidMonitor->Update();
    if (slowSessionMonitor) slowSessionMonitor->Update();
    for (ITessalStreamer* streamer : streamers) streamer->PreTessalTick();
    for (auto& logger : loggers) {
        const float reading = logger->LogFrame();
        for (auto& [name, marker] : activeMarkers) marker->ProcessValue(*logger, reading);
        for (ITessalStreamer* streamer : streamers) streamer->AddFloat(*logger, reading);
    }
    for (ITessalStreamer* streamer : streamers) streamer->PostTessalTick();
}

// A restarted marker keeps its old statistics but goes through the warm-up again. Streamers hear
// only of real starts, not of empty names or markers that are active already.
void TessalMain::StartMarker(const std::string& name) {
    if (name.empty()) return;
    for (auto& active : activeMarkers) {
        if (active.first == name) return;
    }
    auto& marker = markers[name];
    if (!marker) marker = std::make_unique<Marker>();
    marker->SetWarmUp(warmUpFrames);
    activeMarkers.emplace_back(name, marker.get());
    for (ITessalStreamer* streamer : streamers) streamer->StartMarker(name);
}

// The statistics stay in markers, so they can still be reported after the stop. Streamers are told
// even if the marker wasn't active.
void TessalMain::StopMarker(const std::string& name) {
    std::erase_if(activeMarkers, [&](auto& active) { return active.first == name; });
    for (ITessalStreamer* streamer : streamers) streamer->StopMarker(name);
}

// Stopping goes through StopMarker so that the streamers are told. The name is copied first,
// because StopMarker takes a reference and erases the very entry that holds the string. The
// statistics objects are emptied but kept, so markers that stay active go on measuring without a
// new warm-up.
void TessalMain::ClearData(bool stopAllMarkers) {
    while (stopAllMarkers && !activeMarkers.empty()) StopMarker(std::string(activeMarkers.front().first));
    for (auto& [name, marker] : markers) {
        for (auto& [logger, stats] : marker->Metrics()) stats->ClearData();
    }
}

Tessal::Map TessalMain::Data() const {
    Tessal::Map data;
    std::vector<TessalStat> figures;
    for (auto& [name, marker] : markers) {
        const std::string prefix = WithoutForbiddenChars(name) + "_";
        for (auto& [logger, stats] : marker->Metrics()) {
            // Statistics of too few readings are left out entirely. The limit applies to each
            // logger separately, so a marker can be reported in part.
            if (stats->GetSampleAmount() < minimumSamples) continue;
            figures.clear();
            stats->PopulateStats(figures);
            for (const TessalStat& figure : figures) {
                // Quartiles are NaN below five samples, and such figures get no key at all.
                if (!std::isfinite(figure.value)) continue;
                // Gives keys such as "BigMatch2_FrameTimeLogger_Med".
                data[prefix + logger->GetName() + "_" + std::string(figure.name)] = Format("{0}", figure.value);
            }
        }
    }
    return data;
}

Tessal::Map TessalMain::Metadata(bool usingNonStandardQuality, const std::string& quality,
                                 const std::string& frameRate) const {
    const Engine::Vector2 screen = Engine::Screen::Of(world).Size();
    Tessal::Map data;
    // Reported in bytes: 4096 megabytes become 4294967296.
    data["TotalMemory"] = Format("{0}", float(Engine::MachineInfo::Get().memoryMegabytes) * BytesPerMegabyte);
    data["QualityLevel"] = quality.empty() ? Format("{0}", Engine::Quality::Current().LevelIndex()) : quality;
    data["ScreenWidth"] = Format("{0}", int(screen.x));
    data["ScreenHeight"] = Format("{0}", int(screen.y));
    data["DPI"] = Format("{0:F2}", Engine::GraphicsDevice::Current().Display().dotsPerInch);
    data["TargetFPS"] = frameRate.empty() ? Format("{0}", world.Time().TargetFrameRate()) : frameRate;
    data["NonStandardSettings"] = usingNonStandardQuality ? "True" : "False";
    // Adds the seconds from the world's options to the time since this world started.
    data["SessionTime"] = Format("{0}", world.Options().secondsBefore + world.Time().RealSinceStart());
    if (slowSessionMonitor) {
        data["SlowSessionPercentile"] = Format("{0}", slowSessionMonitor->GetSlowSessionPercentile());
    }
    for (auto& [key, type] : emittedMemoryEvents) {
        data[key] = Format("{0}", androidMonitor->GetMemoryEventCount(type));
    }
    return data;
}

Engine::WorldLocal<TessalMain> tessalMain;
}  // namespace

void Tessal::Configure(const TessalConfig& config) {
    tessalMain->Configure(config);
}
bool Tessal::IsConfigured() {
    return tessalMain->IsConfigured();
}
void Tessal::StartMarker(const std::string& name) {
    tessalMain->StartMarker(name);
}
void Tessal::StopMarker(const std::string& name) {
    tessalMain->StopMarker(name);
}
Tessal::Map Tessal::GetQuarnFormattedData() {
    return tessalMain->Data();
}
void Tessal::ClearData(bool stopAllMarkers) {
    tessalMain->ClearData(stopAllMarkers);
}

Tessal::Map Tessal::GetQuarnFormattedMetadata(bool usingNonStandardQuality, const std::string& overrideQuality,
                                              const std::string& overrideTargetFramerate) {
    return tessalMain->Metadata(usingNonStandardQuality, overrideQuality, overrideTargetFramerate);
}

// Configure fills the list, so a span taken before that is empty and stays so.
std::span<const std::unique_ptr<ITessalLogger>> Tessal::Loggers() {
    return tessalMain->loggers;
}
// Only the pointer is kept. Tick walks through this list while it calls the streamers, so they
// must not add or remove streamers from their callbacks. A streamer added late isn't told about
// markers that are active already.
void Tessal::AddStreamer(ITessalStreamer& streamer) {
    tessalMain->streamers.push_back(&streamer);
}
void Tessal::RemoveStreamer(ITessalStreamer& streamer) {
    std::erase(tessalMain->streamers, &streamer);
}

}  // namespace Stratolance
