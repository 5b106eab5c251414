#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "protocol/quenza/frame.pb.h"

namespace Quenza::Detail {

// Longest frames in bytes. Whatever is longer ends the connection.
constexpr size_t LongestFromStranger = 16 << 10;  // until a client has introduced itself
constexpr size_t LongestFromClient = 128 << 10;
constexpr size_t LongestFromServer = 64 << 20;  // the game's whole configuration

/// With its length in front, as it travels.
std::string Wrap(const quenza::Frame& frame);

/// Finds the frames in the bytes that come from the other side.
class FrameReader {
public:
    explicit FrameReader(size_t longest) : longest(longest) {}

    void SetLongest(size_t value) { longest = value; }
    void Add(std::string_view bytes) { buffered += bytes; }
    /// None when more bytes must come first. Throws std::runtime_error when the other side doesn't speak this protocol.
    std::optional<quenza::Frame> Next();

private:
    size_t longest;
    std::string buffered;
    size_t taken = 0;  // bytes at the beginning that were frames already
};

}  // namespace Quenza::Detail
