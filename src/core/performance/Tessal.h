#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace Stratolance {

class ITessalLogger;
struct TessalConfig;

/// Receives every reading of the performance monitor.
class ITessalStreamer {
public:
    virtual ~ITessalStreamer() = default;
    virtual void AddFloat(const ITessalLogger& logger, float reading) = 0;
    virtual void StartMarker(const std::string& name) = 0;
    virtual void StopMarker(const std::string& name) = 0;
    virtual void PreTessalTick() {}
    virtual void PostTessalTick() {}
};

/// The performance monitor. Takes a set of readings at the start of each frame and computes statistics of them for
/// every marker, which is a named part of the game such as a match. Each world has its own.
class Tessal {
public:
    using Map = Engine::OrderedMap<std::string, std::string>;

    /// Starts measuring. Later calls do nothing. Markers can already be started and stopped before this call.
    static void Configure(const TessalConfig& config);
    static bool IsConfigured();

    /// Does nothing if the marker is active already. If it was stopped before, new readings are added to its
    /// statistics.
    static void StartMarker(const std::string& name);
    static void StopMarker(const std::string& name);

    /// Statistics by name, in the form "Marker_Logger_Statistic". Empty before Configure.
    static Map GetQuarnFormattedData();
    /// Facts about the device and the settings. Pass empty overrides to report the engine's own values.
    static Map GetQuarnFormattedMetadata(bool usingNonStandardQuality, const std::string& overrideQuality = {},
                                         const std::string& overrideTargetFramerate = {});
    static void ClearData(bool stopAllMarkers);

    /// The sources of the readings, in the order in which they are read in each frame.
    static std::span<const std::unique_ptr<ITessalLogger>> Loggers();
    /// The streamer must be removed before it is destroyed.
    static void AddStreamer(ITessalStreamer& streamer);
    static void RemoveStreamer(ITessalStreamer& streamer);
};

}  // namespace Stratolance
