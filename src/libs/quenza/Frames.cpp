/*
 * Frames travel as a four-byte big-endian length followed by the encoded message: Wrap writes this
 * form and FrameReader::Next undoes it.
 */
#include "libs/quenza/Frames.h"

#include <stdexcept>
#include <utility>

#include "protocol/Message.h"

namespace Quenza::Detail {

constexpr size_t LengthBytes = 4;

std::string Wrap(const quenza::Frame& frame) {
    std::string bytes(LengthBytes, '\0');
    bytes += Protocol::Encode(frame);
    const size_t length = bytes.size() - LengthBytes;
    // The highest byte goes first: a length of 300 becomes 0, 0, 1, 44.
    for (size_t i = 0; i < LengthBytes; ++i) bytes[i] = char(length >> 8 * (LengthBytes - 1 - i));
    return bytes;
}

std::optional<quenza::Frame> FrameReader::Next() {
    const std::string_view rest = std::string_view(buffered).substr(taken);
    size_t length = 0;
    if (rest.size() >= LengthBytes) {
        for (size_t i = 0; i < LengthBytes; ++i) length = length << 8 | uint8_t(rest[i]);
        // Checked before the body has arrived, so an oversized announcement doesn't make the
        // buffer grow.
        if (length > longest) throw std::runtime_error("a frame of " + std::to_string(length) + " bytes");
    }
    if (rest.size() < LengthBytes + length) {
        // Returned frames are erased together here, which spares moving the remainder after each
        // one.
        buffered.erase(0, std::exchange(taken, 0));
        return std::nullopt;
    }
    auto frame = Protocol::Decode<quenza::Frame>(rest.substr(LengthBytes, length));
    if (!frame) throw std::runtime_error("a malformed frame");
    taken += LengthBytes + length;
    return frame;
}

}  // namespace Quenza::Detail
