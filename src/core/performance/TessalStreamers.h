#pragma once

#include <fstream>
#include <span>
#include <vector>

#include "core/performance/Tessal.h"
#include "engine/ui/DebugPanel.h"

namespace Stratolance {

/// Shows the active markers and the latest readings on top of the game.
class TessalDebugStreamer final : public Engine::DebugPanel, public ITessalStreamer {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void OnPanel(Engine::DebugWidgets& gui) override;

    void AddFloat(const ITessalLogger& logger, float reading) override;
    void StartMarker(const std::string& name) override { markers.push_back(name); }
    void StopMarker(const std::string& name) override;

private:
    std::vector<std::string> markers;
    std::vector<std::pair<const ITessalLogger*, float>> latestReadings;
};

/// Writes all readings and markers to a file, so that slow frames can be explained later. The file contains:
///     the loggers: int32 count, then each name
///     for each frame: byte 0, then a float32 for each logger
///     when a marker starts or stops: byte 1, then its name
/// Numbers are little-endian. A text is its length in groups of 7 bits, followed by ASCII characters.
class TessalProfilingStreamer final : public Engine::DebugPanel, public ITessalStreamer {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void OnPanel(Engine::DebugWidgets& gui) override;

    static constexpr char DataByte = 0, MarkerByte = 1;

    void RecordDataLayout(std::span<const std::unique_ptr<ITessalLogger>> loggers);

    void AddFloat(const ITessalLogger& logger, float reading) override;
    void StartMarker(const std::string& name) override;
    void StopMarker(const std::string& name) override;
    void PreTessalTick() override;

private:
    void ToggleMarker(const std::string& name);
    void WriteMarker(const std::string& name);
    void WriteText(const std::string& text);

    std::ofstream readingsWriter;
    bool layoutWritten = false;
    /// Markers that have started. The file has the same entry for start and stop, so a marker that never started must
    /// not be stopped.
    std::vector<std::string> activeMarkers;
    /// Markers that started or stopped before the monitor had its loggers. They are written after the file's header.
    std::vector<std::string> earlyMarkers;
};

}  // namespace Stratolance
