/*
 * Two receivers of performance readings: one draws the latest values over the game, the other
 * writes every value to a binary file. Both register with Tessal in OnCreate and leave it in
 * OnDestroy. In the file writer, PreTessalTick opens a frame, and the AddFloat calls that follow
 * append bare numbers. The first tick also writes the header, so markers that come earlier wait in
 * a list until then.
 */
#include "core/performance/TessalStreamers.h"

#include <algorithm>

#include "core/performance/TessalLoggers.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
constexpr float LinePitch = 34, LineHeight = 24;
const Engine::RegisterComponents<TessalDebugStreamer, TessalProfilingStreamer> registered;

template <class T>
void WriteNumber(std::ofstream& file, T value) {
    // The bytes are written as they lie in memory, which matches the file's format only on a
    // little-endian machine.
    static_assert(std::endian::native == std::endian::little);
    file.write(reinterpret_cast<const char*>(&value), sizeof value);
}
}  // namespace

void TessalDebugStreamer::OnCreate() {
    Tessal::AddStreamer(*this);
}

void TessalDebugStreamer::OnDestroy() {
    Tessal::RemoveStreamer(*this);
}

void TessalDebugStreamer::AddFloat(const ITessalLogger& logger, float reading) {
    // Loggers are told apart by address, and each keeps the row of its first reading. OnPanel
    // reads the names through these pointers, so a logger must live as long as its row.
    for (auto& latest : latestReadings) {
        if (latest.first == &logger) {
            latest.second = reading;
            return;
        }
    }
    latestReadings.emplace_back(&logger, reading);
}

void TessalDebugStreamer::StopMarker(const std::string& name) {
    // Removes one entry only: a name that was started twice stays on the panel until its second
    // stop. Unknown names are ignored.
    auto found = std::find(markers.begin(), markers.end(), name);
    if (found != markers.end()) markers.erase(found);
}

void TessalDebugStreamer::OnPanel(Engine::DebugWidgets& gui) {
    const float width = float(int(gui.ScreenSize().x) / 3);
    // The 2 stands for the two headings. One marker and three readings make 6 lines, so the box is
    // 6 * 34 + 20 = 224 high.
    const auto lines = markers.size() + latestReadings.size() + 2;
    gui.Box({0, 0, width, float(lines) * LinePitch + 20}, {0.25f, 0.25f, 0.25f, 0.75f});
    float y = 10;
    auto line = [&](float x, float lineWidth, std::string_view text) {
        gui.Label({x, y, lineWidth, LineHeight}, text);
    };
    line(5, width, "Markers");
    for (auto& marker : markers) y += LinePitch, line(5, width, marker);
    y += LinePitch;
    line(5, width, "Latest Readings");
    for (auto& [logger, reading] : latestReadings) {
        y += LinePitch;
        line(5, width * 0.66f, logger->GetName());
        line(width * 0.66f + 5, width * 0.34f, Engine::Format("{0:F3}", reading));
    }
}

void TessalProfilingStreamer::OnCreate() {
    const std::filesystem::path folder = GetWorld().Options().data;
    Engine::Log(Engine::LogLevel::Info, "[Tessal] Writing profile results to " + folder.string());
    const std::filesystem::path file = folder / "tessal_readings.bin";
    Engine::RemoveLink(file);
    readingsWriter.open(file, std::ios::binary | std::ios::trunc);
    Tessal::AddStreamer(*this);
}

void TessalProfilingStreamer::OnDestroy() {
    Tessal::RemoveStreamer(*this);
    readingsWriter.close();
}

void TessalProfilingStreamer::OnPanel(Engine::DebugWidgets& gui) {
    gui.Label({4, gui.ScreenSize().y - 50, gui.ScreenSize().x, 20}, "Tessal Profiling Active");
}

void TessalProfilingStreamer::RecordDataLayout(std::span<const std::unique_ptr<ITessalLogger>> loggers) {
    // Frames carry neither names nor a count. A reader relies on this header to know how many
    // floats follow each data byte, so the loggers and their order must not change afterwards.
    WriteNumber(readingsWriter, int32_t(loggers.size()));
    for (auto& logger : loggers) WriteText(logger->GetName());
    layoutWritten = true;
    // The waiting markers follow the names directly, in the order in which they came.
    for (auto& marker : std::exchange(earlyMarkers, {})) WriteMarker(marker);
}

void TessalProfilingStreamer::PreTessalTick() {
    if (!layoutWritten) RecordDataLayout(Tessal::Loggers());
    readingsWriter.put(DataByte);
}

void TessalProfilingStreamer::StartMarker(const std::string& name) {
    activeMarkers.push_back(name);
    ToggleMarker(name);
}

void TessalProfilingStreamer::StopMarker(const std::string& name) {
    if (std::erase(activeMarkers, name)) ToggleMarker(name);
}

void TessalProfilingStreamer::ToggleMarker(const std::string& name) {
    if (layoutWritten) {
        WriteMarker(name);
    } else {
        earlyMarkers.push_back(name);
    }
}

void TessalProfilingStreamer::AddFloat(const ITessalLogger&, float reading) {
    WriteNumber(readingsWriter, reading);
}

void TessalProfilingStreamer::WriteMarker(const std::string& name) {
    readingsWriter.put(MarkerByte);
    WriteText(name);
}

void TessalProfilingStreamer::WriteText(const std::string& text) {
    std::string ascii;
    for (unsigned char c : text) {
        if ((c & 0xC0) != 0x80) ascii += c < 0x80 ? char(c) : '?';  // one "?" per character, however many bytes it has
    }
    // Taken after the conversion, so that it equals the number of bytes that follow. A length of
    // 300 is written as the bytes 0xAC and 0x02: the low 7 bits with the top bit set, then 300 >>
    // 7 = 2. An empty text is a single 0.
    auto length = uint32_t(ascii.size());
    for (; length >= 0x80; length >>= 7) readingsWriter.put(char(length | 0x80));
    readingsWriter.put(char(length));
    readingsWriter << ascii;
}

}  // namespace Stratolance
