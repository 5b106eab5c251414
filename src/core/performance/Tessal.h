#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace Stratolance {

class ITessalLogger;
struct TessalConfig;

/// Receives the performance monitor's raw readings.
class ITessalStreamer {
public:
    virtual ~ITessalStreamer() = default;
    virtual void AddFloat(const ITessalLogger& logger, float reading) = 0;
    virtual void StartMarker(const std::string& name) = 0;
    virtual void StopMarker(const std::string& name) = 0;
    virtual void PreTessalTick() {}
    virtual void PostTessalTick() {}
};

/// The performance monitor: takes a set of readings at the start of every frame and keeps figures of each for every
/// marker, a named stretch of play. One for each world.
class Tessal {
public:
    using Map = Engine::OrderedMap<std::string, std::string>;

    /// At most once; nothing is measured before. Markers can start and stop at any time.
    static void Configure(const TessalConfig& config);
    static bool IsConfigured();

    /// A name that is already active is ignored. Starting again adds to the marker's figures.
    static void StartMarker(const std::string& name);
    static void StopMarker(const std::string& name);

    /// "Marker_Logger_Figure" and its value. Empty before Configure.
    static Map GetQuarnFormattedData();
    /// About the device and the settings. Empty overrides mean the engine's own values.
    static Map GetQuarnFormattedMetadata(bool usingNonStandardQuality, const std::string& overrideQuality = {},
                                         const std::string& overrideTargetFramerate = {});
    static void ClearData(bool stopAllMarkers);

    /// What is read in every frame, in that order.
    static std::span<const std::unique_ptr<ITessalLogger>> Loggers();
    /// Until it is removed. It must be removed before it ends.
    static void AddStreamer(ITessalStreamer& streamer);
    static void RemoveStreamer(ITessalStreamer& streamer);
};

}  // namespace Stratolance
