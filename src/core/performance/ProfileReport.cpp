/*
 * Turns a binary recording of frame times into a text table for each marker. The header names the
 * loggers, which fixes how many floats a frame has and which part each belongs to. After it, a
 * marker byte switches the named stretch on or off, and another byte starts a frame, which is
 * copied to the stretches active at that moment. At the end, each stretch with frames is sorted
 * and printed.
 */
#include "core/performance/ProfileReport.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <optional>
#include <stdexcept>
#include <vector>

#include "core/performance/TessalStreamers.h"
#include "engine/base/Format.h"

namespace Stratolance {
namespace {

using Engine::Format;

/// Times in milliseconds: of the whole frame, then of its parts.
enum Part { Whole, Update, Render, Other, Idle, PartCount };
// The order must match Part, because the index of a name found here is used as the part.
constexpr std::array<const char*, PartCount> LoggerOfPart{"FrameTimeLogger", "SegmentedUpdateTimeLogger",
                                                          "SegmentedRenderTimeLogger", "SegmentedOtherTimeLogger",
                                                          "SegmentedIdleTimeLogger"};
// The whole frame needs no name, since Line looks for the longest part from Update on.
constexpr std::array<const char*, PartCount> NameOfPart{"", "updating", "drawing", "other", "waiting"};

struct Frame {
    size_t number = 0;
    std::array<float, PartCount> time{};
};

struct Stretch {
    std::string marker;
    bool active = false;
    std::vector<Frame> frames;
};

// Copies the raw bytes, so the file must have this machine's byte order. Too few bytes give an
// empty result and leave the stream failed, which ReportProfile checks later.
template <class T>
std::optional<T> ReadNumber(std::istream& file) {
    T number{};
    if (!file.read(reinterpret_cast<char*>(&number), sizeof number)) return {};
    return number;
}

// The length comes first, seven bits per byte with the lowest first, and a set high bit means that
// another byte follows: 0xAC 0x02 is 44 + 2 * 128 = 300. Text that is cut off gives an empty
// string.
std::string ReadText(std::istream& file) {
    constexpr uint32_t Longest = 1000;
    uint32_t length = 0;
    for (int shift = 0; shift < 32; shift += 7) {
        const int byte = file.get();
        if (byte < 0) return {};
        length |= uint32_t(byte & 0x7F) << shift;
        if (byte < 0x80) break;
    }
    // Checked before the string is allocated, since a file of another format could yield a length
    // of gigabytes.
    if (length > Longest) throw std::runtime_error("This is no profile of frames.");
    std::string text(length, '\0');
    if (!file.read(text.data(), length)) text.clear();
    return text;
}

/// Formats one row of the table of slowest frames. It ends with the name of the part that took longest.
std::string Line(const Frame& frame) {
    std::string line = Format("{0,9}{1,9:F1}", frame.number, frame.time[Whole]);
    int longest = Update;
    for (int part = Update; part < PartCount; ++part) {
        line += Format("{0,10:F1}", frame.time[size_t(part)]);
        // On a tie the earlier part wins, so a frame without any parts is listed as updating.
        if (frame.time[size_t(part)] > frame.time[size_t(longest)]) longest = part;
    }
    return line + "  " + NameOfPart[size_t(longest)] + "\n";
}

std::string Report(Stretch& stretch) {
    constexpr size_t Slowest = 10;
    std::vector<Frame>& frames = stretch.frames;
    // With the slowest first, the entry at size / 20 has about 5 percent of the frames before it:
    // for 200 frames that is index 10. The indices below need at least one frame.
    std::sort(frames.begin(), frames.end(), [](auto& a, auto& b) { return a.time[Whole] > b.time[Whole]; });
    std::string text =
        Format("{0}: {1} frames, half of them within {2:F1} ms, 95 of 100 within {3:F1} ms\n", stretch.marker,
               frames.size(), frames[frames.size() / 2].time[Whole], frames[frames.size() / 20].time[Whole]);
    text += "    frame       ms  updating   drawing     other   waiting  mostly\n";
    for (size_t i = 0; i < std::min(frames.size(), Slowest); ++i) text += Line(frames[i]);
    return text + "\n";
}

}  // namespace

std::string ReportProfile(std::istream& readings) {
    constexpr int32_t MostLoggers = 100;
    const auto loggers = ReadNumber<int32_t>(readings);
    if (!loggers || *loggers < 0 || *loggers > MostLoggers) throw std::runtime_error("This is no profile of frames.");
    std::vector<int> partOfLogger;
    for (int32_t i = 0; i < *loggers; ++i) {
        const auto found = std::find(LoggerOfPart.begin(), LoggerOfPart.end(), ReadText(readings));
        // Unknown loggers are kept as -1, because their floats still have to be read to stay in
        // step with the file.
        partOfLogger.push_back(found == LoggerOfPart.end() ? -1 : int(found - LoggerOfPart.begin()));
    }

    std::vector<Stretch> stretches;
    size_t number = 0;
    for (int tag; (tag = readings.get()) >= 0;) {
        if (tag == TessalProfilingStreamer::MarkerByte) {
            const std::string marker = ReadText(readings);
            auto found =
                std::find_if(stretches.begin(), stretches.end(), [&](auto& one) { return one.marker == marker; });
            if (found == stretches.end()) found = stretches.insert(found, Stretch{marker});
            // A new stretch starts inactive, so the first marker opens it and the second closes
            // it. A third opens it again, and its frames join the earlier ones.
            found->active = !found->active;
            continue;
        }
        // Frames outside all markers are numbered too, so the number is the position in the
        // recording.
        Frame frame{++number};
        for (int part : partOfLogger) {
            const auto reading = ReadNumber<float>(readings);
            if (!reading) break;
            if (part >= 0 && std::isfinite(*reading)) frame.time[size_t(part)] = *reading;
        }
        // Drops a frame whose floats were cut off by the end of the file.
        if (!readings) break;
        // Prefer the sum of the parts, because a script may have replaced the clock that measures whole frames.
        const float measured = std::accumulate(frame.time.begin() + Update, frame.time.end(), 0.0f);
        // Parts of 5, 4, 1 and 6 ms make 16. If no part was recorded, the logged whole time stays.
        if (measured > 0) frame.time[Whole] = measured;
        for (Stretch& stretch : stretches) {
            if (stretch.active) stretch.frames.push_back(frame);
        }
    }
    std::string text;
    for (Stretch& stretch : stretches) {
        if (!stretch.frames.empty()) text += Report(stretch);
    }
    return text.empty() ? "No frames were measured.\n" : text;
}

}  // namespace Stratolance
