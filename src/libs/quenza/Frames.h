#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "protocol/quenza/frame.pb.h"

namespace Quenza::Detail {

// Maximum sizes of a frame in bytes. A longer frame ends the connection.
constexpr size_t LongestFromStranger = 16 << 10;  // until the client has introduced itself
constexpr size_t LongestFromClient = 128 << 10;
constexpr size_t LongestFromServer = 64 << 20;  // enough for the game's whole configuration

/// Returns the bytes to send: the frame's length, followed by the frame.
std::string Wrap(const quenza::Frame& frame);

/// Splits received bytes into frames.
class FrameReader {
public:
    explicit FrameReader(size_t longest) : longest(longest) {}

    void SetLongest(size_t value) { longest = value; }
    void Add(std::string_view bytes) { buffered += bytes; }
    /// Returns the next frame, or null if it hasn't arrived completely. Throws std::runtime_error if the data isn't
    /// valid in this protocol.
    std::optional<quenza::Frame> Next();

private:
    size_t longest;
    std::string buffered;
    size_t taken = 0;  // number of bytes at the beginning that have already been returned as frames
};

}  // namespace Quenza::Detail
