#pragma once

#include <fstream>
#include <span>
#include <vector>

#include "core/performance/Tessal.h"
#include "engine/ui/DebugPanel.h"

namespace Stratolance {

/// Shows the active markers and the latest readings over the game.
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

/// Writes every reading and every marker into a file, so that a slow frame can be explained later:
///   first the loggers: int32 count, then each name;
///   for each frame byte 0 and a float32 for each logger;
///   whenever a marker starts or stops byte 1 and its name.
/// Numbers are little-endian; a text is its length in groups of 7 bits and its ASCII characters.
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
    /// Starts and stops look alike in the file, so what never started must not stop.
    std::vector<std::string> activeMarkers;
    /// Those that changed before the monitor knew its loggers.
    std::vector<std::string> earlyMarkers;
};

}  // namespace Stratolance
